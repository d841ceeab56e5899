#pragma once

#include "engine/Component.h"
#include "script/Value.h"
#include "stage/Prefab.h"

#include <map>
#include <string>

namespace drevan {

/// The movements that an actor of a story knows: each has clips for his "Body" and for his "Head".
class ActorAnimatorController : public engine::Component {
public:
    /// Prefabs whose Animation has the clips.
    struct ActorAnimator {
        engine::Asset<stage::Prefab> body, head;
    };
    std::map<std::string, ActorAnimator> actionList; ///< by action

    /// Takes these actions from a folder of the built-in resources.
    void Init(const std::string& folderName, const script::Table& names);
    void Play(const std::string& name) const;
};

} // namespace drevan
