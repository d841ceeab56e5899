/*
 * Makes the controller and its body and head pairs usable from scripts. ActorAnimator has a
 * constructor here, so a script can build pairs itself and put them into actionList without
 * calling Init.
 */
#include "script/Class.h"
#include "tutorial/story/ActorAnimatorController.h"

namespace drevan {

void RegisterActorAnimatorController(script::State& state)
{
    using Controller = ActorAnimatorController;
    script::Class<Controller::ActorAnimator>(state, "ActorAnimator")
        .Constructor<>()
        .Field("body", &Controller::ActorAnimator::body)
        .Field("head", &Controller::ActorAnimator::head);
    script::Class<Controller>(state, "ActorAnimatorController")
        .Base<engine::Component>()
        .Function("Init", &Controller::Init)
        .Function("Play", &Controller::Play)
        .Field("actionList", &Controller::actionList);
}

} // namespace drevan
