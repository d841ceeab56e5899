/*
 * Creates the host on demand; host() relies on OnCreate() having set mInstance by the time
 * AddComponent() returns.
 */
#include "services/UIRoutineHost.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"

namespace drevan {

UIRoutineHost& UIRoutineHost::host()
{
    if (!mInstance) engine::Engine::Current().scene.Create("UIRoutineHost").AddComponent<UIRoutineHost>();
    return *mInstance;
}

void UIRoutineHost::OnCreate()
{
    Object().SurviveLoads();
    mInstance = this;
}

} // namespace drevan
