#pragma once

#include "driver/MatchWatcher.h"
#include "engine/Component.h"
#include "ui/Layout.h"

#include <optional>
#include <set>
#include <string>

namespace drevan {

class MatchView;

/// The user's marks on the grass: a ring with a direction arrow under their player, a ring under the player whom they
/// would switch to, the aim of a set piece and, in coach mode, the selected player. Abilities add tips around the
/// user's player.
class PlayerHubMgr : public engine::Component, public MatchWatcher {
public:
    PlayerHubMgr(Launch& launch, MatchView& matchView);

    /// Shows an effect of the folder "SkillUI" at the user's player for `ms` of playing time. At scale 10 it has its
    /// original size.
    void AddSkillUITips(const std::string& name, int32_t scale, int32_t ms);
    void RemoveSkillUITips(PlayerIndex owner, const std::string& name);

    /// Returns how far a corner flies in metres, for a charge from 0 to 1.
    static float CornerLength(float charge);

protected:
    void OnCreate() override;
    void OnLateFrame() override;
    void OnHandOver(Match& match) override;

private:
    /// The user's input at the last hand-over.
    struct Intent {
        std::optional<engine::Vector3> heading{};
        bool isSprinting = false, isAttack = true;
        int32_t chargeMs = 0; ///< how long the kick button was held at a set piece
        bool isShot = false;
    };

    void ChangePlayer(PlayerIndex next);
    void ClearSkillTips();

    void PutUnder(engine::SceneObject& mark, PlayerIndex index) const;
    void UpdateDirectionArrow();
    void PutAimLine(engine::Vector3 from, engine::Vector3 aim);
    void PutPlaceKick(engine::Vector3 ball, engine::Vector3 aim);

    const engine::Handle<MatchView> matchView;
    // The marks around players, the arrow of a place kick, and the mark where a long corner will land
    std::optional<Layout> hub, kick, cross;
    // The parts of the hub, which PlayerHubNew.xml explains, and the mark under the player selected in coach mode
    engine::SceneObject *ring = nullptr, *next = nullptr, *direction = nullptr, *arrow = nullptr, *sprint = nullptr,
                        *line = nullptr, *picked = nullptr;
    Intent intent;
    bool wasAttack = true;
    PlayerIndex player = kNobody, pickedPlayer = kNobody;
    std::set<std::string> tips; ///< shown around the player
};

} // namespace drevan
