#pragma once

#include "driver/MatchWatcher.h"
#include "engine/Component.h"
#include "ui/Layout.h"

#include <optional>
#include <set>
#include <string>

namespace drevan {

class MatchView;

/// What lies on the grass for the user: a ring under his player, with an arrow that says where he wants to go, one
/// under whom he would get now, and where his restart goes; as a coach he sees whom he has picked. Abilities add tips
/// around his player.
class PlayerHubMgr : public engine::Component, public MatchWatcher {
public:
    PlayerHubMgr(Launch& launch, MatchView& picture);

    /// An effect of the folder "SkillUI" for so long in playing time; at scale 10 it is as large as it is made.
    void AddSkillUITips(const std::string& name, int32_t scale, int32_t ms);
    void RemoveSkillUITips(PlayerIndex player, const std::string& name);

    /// Where a corner lands that was charged that much, from 0 to 1, in metres.
    static float CornerLength(float charge);

protected:
    void OnCreate() override;
    void OnLateFrame() override;
    void OnHandOver(Match& match) override;

private:
    /// What the user's hands wanted at the last hand-over.
    struct Wish {
        std::optional<engine::Vector3> heading{};
        bool isSprinting = false, isAttack = true;
        int32_t chargeMs = 0; ///< of a restart
        bool isShot = false;
    };

    void ChangePlayer(PlayerIndex next);
    void ClearSkillTips();

    void PutUnder(engine::SceneObject& mark, PlayerIndex player) const;
    void UpdateDirectionArrow();
    void PutAimLine(engine::Vector3 from, engine::Vector3 aim);
    void PutPlaceKick(engine::Vector3 ball, engine::Vector3 aim);

    const engine::Handle<MatchView> picture;
    std::optional<Layout> hub, kick, cross;
    engine::SceneObject *ring = nullptr, *next = nullptr, *direction = nullptr, *arrow = nullptr, *sprint = nullptr,
                        *line = nullptr, *picked = nullptr;
    Wish wish;
    bool wasAttack = true;
    PlayerIndex player = kNobody, pickedPlayer = kNobody;
    std::set<std::string> tips; ///< of the player
};

} // namespace drevan
