#pragma once

#include "script/Value.h"
#include "services/TableFunctions.h"
#include "ui/View.h"

namespace drevan {

/// Lets a script table live with a scene object: calls its functions "Start", "Update", "LateUpdate" and "OnDestroy",
/// each with the table.
class LuaBehaviour : public View {
public:
    using View::Init;
    /// "Start" gets `args` too unless it is nil; that of a panel gets an empty list then. The type isn't used.
    void Init(script::Table table, int type, script::Value args);
    /// Calls the table's function without a name.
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
