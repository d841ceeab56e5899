#pragma once

#include "engine/Component.h"

namespace drevan {

/// Runs the routines of screens that go on whatever scene is loaded.
class UIRoutineHost : public engine::Component {
public:
    /// The one that there is, made when it is first asked for.
    static UIRoutineHost& host();

protected:
    void OnCreate() override;

private:
    static inline engine::Handle<UIRoutineHost> mInstance;
};

} // namespace drevan
