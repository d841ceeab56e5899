#pragma once

#include "engine/Component.h"
#include "script/Value.h"
#include "stage/Prefab.h"

#include <map>
#include <string>

namespace drevan {

/// The movements of an actor in a story. Each has clips for the objects "Body" and "Head".
class ActorAnimatorController : public engine::Component {
public:
    /// Prefabs whose Animation components hold the clips.
    struct ActorAnimator {
        engine::Asset<stage::Prefab> body, head;
    };
    std::map<std::string, ActorAnimator> actionList; ///< by the name of the action

    /// Loads the named actions from a folder of the built-in resources.
    void Init(const std::string& folderName, const script::Table& names);
    void Play(const std::string& name) const;
};

} // namespace drevan
