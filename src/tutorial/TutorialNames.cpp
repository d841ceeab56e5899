#include "tutorial/TutorialNames.h"

#include "engine/Engine.h"
#include "stage/ComponentNames.h"
#include "tutorial/DisableNotifier.h"
#include "tutorial/TutorialTimeline.h"

namespace drevan {

void AddTutorialNames(engine::Engine& engine)
{
    auto& components = engine.Get<stage::ComponentNames>();
    components.Add<DisableNotifier>("DisableNotifier");
    components.Add<TutorialTimeline>("TutorialTimeline");
}

} // namespace drevan
