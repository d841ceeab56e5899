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

/// Shows what abilities do to players and ball, between two players and over the whole screen. Times are in ms and
/// stand still with the play: so do the abilities.
class MatchEffects {
public:
    /// The model of a player; null when he isn't there.
    using FindModel = std::function<const SHumanoidInfo*(PlayerIndex)>;

    MatchEffects(EffectHelper& helper, engine::SceneObject& ball, FindModel findModel)
        : helper(helper), ball(ball), findModel(std::move(findModel))
    {
    }

    /// What it names has to live as long as the effect.
    void Apply(const EffectShown& change, uint64_t now);
    /// Lets those go whose time is over, and has the others turn with their players. To be called for each picture.
    void Advance(uint64_t now);
    /// An effect on the ball is its maker's alone: gives those that end when somebody touches the ball.
    std::vector<EffectShown> LostToOthers(PlayerIndex toucher) const;
    /// He has got another model, and keeps what he has.
    void MoveToNewModel(PlayerIndex player);
    void Clear();

private:
    struct Effect {
        EffectShown shown;
        engine::Handle<engine::SceneObject> object;
        uint64_t finish;           ///< from then on nothing new comes
        uint64_t end = UINT64_MAX; ///< and then it has gone
        std::optional<LinkLine> line{};
    };

    Effect* Find(const EffectShown& effect);
    engine::SceneObject* PlaceOf(const EffectShown& effect) const;
    void Start(Effect& effect) const;
    void Turn(Effect& effect) const;
    static void Finish(Effect& effect);
    void Release(Effect& effect) const;

    EffectHelper& helper;
    engine::SceneObject& ball; ///< what follows it belongs below this one
    const FindModel findModel;
    std::vector<Effect> effects;
};

} // namespace drevan
