#pragma once

#include "engine/Component.h"
#include "engine/Subsystem.h"

#include <vector>

namespace drevan::engine {
class Engine;
}

namespace drevan::stage {

/// Base class of components that play clips. They run before the OnLateFrame of all components, which therefore sees
/// the positions that the clips have set.
class ClipPlayer : public engine::Component {
protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class ClipPlayers;
    virtual void OnPlay() = 0;
};

/// Calls all clip players in every frame.
class ClipPlayers : public engine::Subsystem {
public:
    explicit ClipPlayers(engine::Engine&) {}

private:
    friend class ClipPlayer;
    void OnPlay() override;

    std::vector<ClipPlayer*> all; ///< null for clip players that were disabled since the last frame
};

} // namespace drevan::stage
