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
class Player : public engine::Component {
protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Players;
    virtual void OnPlay() = 0;
};

/// Calls all players in every frame.
class Players : public engine::Subsystem {
public:
    explicit Players(engine::Engine&) {}

private:
    friend class Player;
    void OnPlay() override;

    std::vector<Player*> all; ///< null for players that were disabled since the last frame
};

} // namespace drevan::stage
