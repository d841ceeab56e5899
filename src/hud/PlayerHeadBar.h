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

/// Everything above one player's head: his bar, while there is a reason to show it, and floating numbers and names. The
/// bar moves gradually when he gains or loses stamina.
class PlayerHeadBar {
public:
    PlayerHeadBar(HeadBarPool& pool, engine::SceneObject& parent, const MatchPlayer& player);

    // Events
    void ChangeStamina(const StaminaChanged& changed);
    void AddText(const FloatingText& text);

    /// Updates the bar at a hand-over. `charge` is how far the player's kick is charged, up to 1.
    void Put2D(const Match& match, bool isCameraStopped, float charge);
    void Hide2D();
    /// Places the bar; to be called every frame. `head` is the position of the head in screen units, or nothing if it
    /// is out of view. Where `taken` already covers the place, bar and texts fade; otherwise their own area is added to
    /// it.
    void Place(std::optional<engine::Vector2> head, std::vector<stage::Rect>& taken);

private:
    enum class StaminaAnim { None, Add, Reduce };
    /// Whether the player has a bar now, and how it looks.
    struct Look {
        bool isVisible = false;
        HeadBarDisplayMode mode = HeadBarDisplayMode::None;
        int tag = -1; ///< index of the sign above the bar in PlayerHeadBarWidget::tags, or -1 for none
    };

    Look Decide(const Match& match, bool isCameraStopped) const;
    bool IsMainPlayer(const Match& match) const;
    void ShowBar(const Match& match, const Look& look, float charge);
    void ReleaseBar();
    /// Shows the given stamina at once, without moving the bars.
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
    stage::Rect CoveredArea() const;

    HeadBarPool& pool;
    const MatchPlayer* player;
    const bool isOwn;
    engine::SceneObject &root, &textRoot;
    stage::Widget& area; ///< fades the bar and the texts together

    PlayerHeadBarWidget* widget = nullptr;
    HeadBarDisplayMode shownMode = HeadBarDisplayMode::None;

    // Stamina in percent
    float current, front, back; ///< the player's value, and those that the two bars show
    float step = 0;             ///< change of the moving bar per hand-over
    float pending = 0;          ///< reported change that the bars don't show yet
    bool isByAbility = false;   ///< an ability caused the pending change
    StaminaAnim anim = StaminaAnim::None;
    int framesLeft = 0; ///< hand-overs for which the last change keeps the bar visible
    MatchPhase lastPeriod = MatchPhase::FirstHalf;

    // Texts, the newest last. Times are match time in ms.
    uint64_t now = 0, nextNumber = 0, nextText = 0, hidesNameUntil = 0;
    std::vector<FloatingTextRecord> queuedNumbers, queuedTexts, shownNumbers, shownTexts;
};

} // namespace drevan
