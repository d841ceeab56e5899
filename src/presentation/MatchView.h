#pragma once

#include "driver/MatchWatcher.h"
#include "engine/SceneObject.h"
#include "presentation/BallAverage.h"
#include "presentation/BallRoute.h"
#include "presentation/BallView.h"
#include "presentation/BodyView.h"
#include "presentation/CameraFollow.h"
#include "presentation/EffectHelper.h"
#include "presentation/GoalNet.h"
#include "presentation/GoalReplay.h"
#include "presentation/MatchEffects.h"
#include "presentation/MatchFacts.h"
#include "presentation/TacticRouteDisplay.h"

#include <array>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace drevan {

namespace engine {
class Scene;
}
class GhostEffect;
class MatchAudioMgr;

/// Shows a running match with its sounds: the stadium, everybody on the pitch, the ball, and the camera that follows
/// them. Copies everything visible at each hand-over, draws frames between the last two copies, and replays goals.
/// Nothing flows back into the match.
class MatchView : public engine::Component, public MatchWatcher {
public:
    /// Creates a view of the launch's match; call Launch::InitGame first. The view also shows the replacement when a
    /// story match starts again. It ends when its object is destroyed.
    static MatchView& Create(engine::Scene& scene, Launch& launch);

    explicit MatchView(Launch& launch) : MatchWatcher(launch) {}

    bool IsReplaying() const { return isReplaying; }
    /// Shows an effect that the match hasn't sent itself. Only allowed during a hand-over.
    void Show(EffectShown effect);
    const GoalReplay& Replay() const { return *replay; }
    /// Jumps to the given share of the replay, from 0 to 1.
    void GoToInReplay(float share);
    bool isReplayPaused = false;
    /// Returns null if there is no such player.
    BodyView* Player(PlayerIndex index) const;
    /// Returns the player's object, or null if he isn't on the pitch.
    const CameraFollow::FindBody bodyOf = [this](PlayerIndex player) {
        const BodyView* body = Player(player);
        return body && body->IsOnPitch() ? &body->Object() : nullptr;
    };
    BallView& GetBall() { return *ball; }
    /// The facts at the last hand-over.
    const MatchFacts& Facts() const { return facts; }
    stage::Camera& GetCamera() { return *camera; }

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;
    void OnMatch(Match& match) override;
    void OnHandOver(Match& match) override;

private:
    void Build(const Match& match);
    /// Adds the shadows that models have at night, and tells the replay whose bones to record. To be called whenever
    /// there are new models.
    void PrepareModels();
    void AddCamera();
    void AddEffects(const Match& match);
    void HideAssistantReferees(const Match& match);
    void FollowPlay();
    void CopyState(Match& match);
    /// Shows the effects that players get from their formation slots.
    void ShowFormationEffects(const Match& match);
    void MoveClubTitle(const MatchTeam& team);
    void StartReplay();

    void AdvanceTime();
    void PlayReplay();
    void ShowMatch();
    void ShowNets(bool isTouched);
    void ShowLines();
    void HideEffects();

    std::vector<std::unique_ptr<BodyView>> people; ///< players by index, then the referee and his assistants
    std::optional<BallView> ball;
    std::vector<GoalNet> nets; ///< the net at -x first
    std::optional<GoalReplay> replay;
    BallAverage* followed = nullptr; ///< follows the ball or the scorer smoothly; the camera follows it
    stage::Camera* camera = nullptr;
    CameraFollow* cameraFollow = nullptr;
    MatchAudioMgr* sounds = nullptr;
    std::optional<EffectHelper> effectPools;
    std::optional<MatchEffects> effects;
    std::array<PlayerIndex, 2> titleBearers{kNobody, kNobody}; ///< who shows the effect of the club's title, by side
    std::vector<TacticRouteDisplay> routines;                  ///< show tactic routines, one per side
    std::optional<BallRoute> passRoute;
    GhostEffect* ballTrail = nullptr;
    std::set<std::string, std::less<>> effectNames; ///< copies, because effects may outlive the match and its strings

    // Copies from the hand-overs
    MatchFacts facts;
    uint64_t previousTime = 0, latestTime = 0;
    uint64_t goalTime = 0; ///< match time of the last goal, or the current time if there is none
    float pace = 1;        ///< speed of the match; below 1 in slow motion
    bool ballTouchesNet = false;
    bool canBeReplayed = true;
    bool isCameraStarted = false, areSoundsStarted = false;
    bool showsFormationEffects = false;

    double shownTime = 0;     ///< match time in ms, between the last two hand-overs
    bool hasNewState = false; ///< there was a hand-over since the last frame
    bool isReplaying = false;
    /// Keeps the last frame on the screen until the next match's first tick has put everybody in place.
    bool waitsForFirstTick = false;
};

} // namespace drevan
