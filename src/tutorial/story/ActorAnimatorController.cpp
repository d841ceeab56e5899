/*
 * Loads an actor's action prefabs and plays them on the two animated objects of the model. Init
 * fills actionList with a body and a head prefab for each name; Play looks the action up there,
 * gives the prefab's clips to the object's own Animation and starts the clip named like the
 * action.
 */
#include "tutorial/story/ActorAnimatorController.h"

#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "stage/motion/Animation.h"

namespace drevan {

void ActorAnimatorController::Init(const std::string& folderName, const script::Table& names)
{
    const auto load = [&](const char* part, const std::string& action) {
        // With folder "Coach" and action "Wave", the body's path ends in
        // Coach/controller/Coach_body_Wave.
        const std::string path =
            fmt::format("UIAnimation/DialogAni/{0}/controller/{0}_{1}_{2}", folderName, part, action);
        engine::Log::Info("{}", path);
        return GetEngine().resources.Load<stage::Prefab>(path);
    };
    actionList.clear();
    for (const auto& action : script::Value(names).As<std::vector<std::string>>())
        actionList[action] = {load("body", action), load("head", action)};
}

void ActorAnimatorController::Play(const std::string& name) const
{
    const auto action = actionList.find(name);
    if (action == actionList.end()) return engine::Log::Error("动作不存在 {}", name);
    for (const auto& [part, controller] : {std::pair("Body", action->second.body), {"Head", action->second.head}}) {
        auto* animator = Object().FindComponent<stage::Animation>(part);
        const auto* source = controller ? controller->Original().GetComponent<stage::Animation>() : nullptr;
        // A part that lacks its component or prefab is skipped, and the other one still moves.
        if (!animator || !source) continue;
        animator->Stop();
        animator->clips = source->clips;
        animator->Play(name);
    }
}

} // namespace drevan
