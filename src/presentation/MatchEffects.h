#pragma once

#include "engine/Handle.h"
#include "match/Outbox.h"
#include "presentation/LinkLine.h"

#include <functional>
#include <optional>
#include <vector>

namespace drevan {

class EffectHelper;
class SHumanoidInfo;

/// Shows the effects of abilities on players and ball, between two players and over the whole screen. Times are in ms
/// of playing time, which stops while the ball is dead, as abilities do.
class MatchEffects {
public:
    /// Returns a player's model, or null if he isn't there.
    using FindModel = std::function<const SHumanoidInfo*(PlayerIndex)>;

    MatchEffects(EffectHelper& helper, engine::SceneObject& ball, FindModel findModel)
        : helper(helper), ball(ball), findModel(std::move(findModel))
    {
    }

    /// Starts, restarts or ends an effect. The name in `change` has to live as long as the effect.
    void Apply(const EffectShown& change, uint64_t now);
    /// Ends the effects whose time is over, and turns the others with their players. To be called in each frame.
    void Advance(uint64_t now);
    /// Returns the changes that end effects on the ball when a player touches it. His own effects stay.
    std::vector<EffectShown> EndedByTouch(PlayerIndex toucher) const;
    /// Moves a player's effects to his new model.
    void MoveToNewModel(PlayerIndex player);
    void Clear();

private:
    struct Effect {
        EffectShown shown;
        engine::Handle<engine::SceneObject> object;
        uint64_t finish;           ///< when the effect begins to fade out
        uint64_t end = UINT64_MAX; ///< when the effect is removed
        std::optional<LinkLine> line{};
    };

    Effect* Find(const EffectShown& effect);
    engine::SceneObject* PlaceOf(const EffectShown& effect) const;
    void Start(Effect& effect) const;
    void Turn(Effect& effect) const;
    static void Finish(Effect& effect);
    void Release(Effect& effect) const;

    EffectHelper& helper;
    engine::SceneObject& ball; ///< the parent of effects on the ball
    const FindModel findModel;
    std::vector<Effect> effects;
};

} // namespace drevan
