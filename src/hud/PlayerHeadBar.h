#pragma once

#include "hud/HeadBarPool.h"
#include "match/Outbox.h"
#include "stage/screen/Rect.h"

#include <optional>
#include <string>
#include <vector>

namespace drevan {

class Match;
class MatchPlayer;

/// What hangs above one player: his bar, while there is a reason to show it, and the numbers and names that rise from
/// him. What he gained or lost moves his bar slowly.
class PlayerHeadBar {
public:
    PlayerHeadBar(HeadBarPool& pool, engine::SceneObject& screen, const MatchPlayer& player);

    // News of him
    void ChangeStamina(const StaminaChanged& changed);
    void AddText(const FloatingText& text);

    /// At a hand-over. The charge is that of his kick, up to 1.
    void Put2D(const Match& match, bool isCameraStopped, float charge);
    void Hide2D();
    /// In each picture: where his head is seen, in units of the screen; nothing for who isn't in front of the camera.
    /// All above it fades where something else has taken the room, else it takes that itself.
    void Place(std::optional<engine::Vector2> head, std::vector<stage::Rect>& taken);

private:
    enum class StaminaAnim { None, Add, Reduce };
    /// Whether he has a bar now, and which.
    struct Look {
        bool isVisible = false;
        HeadBarDisplayMode mode = HeadBarDisplayMode::None;
        int tag = -1;
    };

    Look Decide(const Match& match, bool isCameraStopped) const;
    bool IsMarked(const Match& match) const;
    void ShowBar(const Match& match, const Look& look, float charge);
    void ReleaseBar();
    void Snap(float stamina);
    void MoveStamina();
    void ShowKick(float charge) const;
    void ShowCoolDown(const Match& match) const;
    void ShowBuffs() const;

    void ShowTexts();
    void Expire(std::vector<FloatingTextRecord>& shown);
    void ShowNumber();
    void ShowName();
    void Stack();
    stage::Rect Room() const;

    HeadBarPool& pool;
    const MatchPlayer* player;
    const bool isOwn;
    engine::SceneObject &root, &textRoot;
    stage::Widget& area; ///< of all that he has

    PlayerHeadBarWidget* widget = nullptr;
    HeadBarDisplayMode shownMode = HeadBarDisplayMode::None;

    // Stamina in percent
    float current, front, back; ///< his own, and what the two bars show
    float step = 0, pending = 0;
    bool isColoured = false; ///< what is pending came from an ability
    StaminaAnim anim = StaminaAnim::None;
    int framesLeft = 0;
    MatchPhase lastPeriod = MatchPhase::FirstHalf;

    // Texts, the newest last; times of the match in ms
    uint64_t now = 0, nextNumber = 0, nextText = 0, keepsBarUntil = 0;
    std::vector<FloatingTextRecord> queuedNumbers, queuedTexts, shownNumbers, shownTexts;
};

} // namespace drevan
