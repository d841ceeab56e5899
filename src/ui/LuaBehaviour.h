#pragma once

#include "script/Value.h"
#include "services/TableFunctions.h"
#include "ui/View.h"

namespace drevan {

/// Ties a script's table to a scene object: calls its functions "Start", "Update", "LateUpdate" and "OnDestroy" when
/// their time comes, each with the table itself.
class LuaBehaviour : public View {
public:
    using View::Init;
    /// `args` is also passed to "Start". If it is nil, a panel's "Start" gets an empty list instead, any other gets
    /// only the table. `type` isn't used.
    void Init(script::Table table, int type, script::Value args);
    /// Calls the function that the table has under the empty name.
    void CallFunc();

    script::Table L_table;
    script::Value args;

protected:
    void OnStart() override;
    void OnFrame() override { functions.L_Update.Call(L_table); }
    void OnLateFrame() override { functions.L_LateUpdate.Call(L_table); }
    void OnDestroy() override;

private:
    TableFunctions functions;
};

} // namespace drevan
