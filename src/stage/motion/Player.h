#pragma once

#include "engine/Component.h"
#include "engine/Subsystem.h"

#include <vector>

namespace drevan::engine {
class Engine;
}

namespace drevan::stage {

/// Base of components that play something: late frames find what they moved where it belongs.
class Player : public engine::Component {
protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Players;
    virtual void OnPlay() = 0;
};

/// Calls all players in each frame.
class Players : public engine::Subsystem {
public:
    explicit Players(engine::Engine&) {}

private:
    friend class Player;
    void OnPlay() override;

    std::vector<Player*> all; ///< null for those that have left
};

} // namespace drevan::stage
