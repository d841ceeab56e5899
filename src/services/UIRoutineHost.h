#pragma once

#include "engine/Component.h"

namespace drevan {

/// A component for routines of screens that have to keep running when another scene is loaded.
class UIRoutineHost : public engine::Component {
public:
    /// The only instance, which is created when it is first asked for.
    static UIRoutineHost& host();

protected:
    void OnCreate() override;

private:
    static inline engine::Handle<UIRoutineHost> mInstance;
};

} // namespace drevan
