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

/// The picture of a running match, with its sounds: the stadium, everybody on the pitch, the ball, and the camera that
/// follows them. It copies at each hand-over what there is to see, draws what lies between the last two, and shows
/// goals again. Nothing of it goes back into the match.
class MatchView : public engine::Component, public MatchWatcher {
public:
    /// Shows the match that the launch has made, also when its story begins anew, until the view's object is destroyed.
    /// Another match needs another view. To be called after InitGame.
    static MatchView& Create(engine::Scene& scene, Launch& launch);

    explicit MatchView(Launch& launch) : MatchWatcher(launch) {}

    bool IsReplaying() const { return isReplaying; }
    /// Beside the effects that the match itself tells of. At a hand-over.
    void Show(EffectShown effect);
    const GoalReplay& Replay() const { return *replay; }
    /// The replay goes on from where so much of it has been seen, from 0 to 1.
    void GoToInReplay(float share);
    bool holdsReplay = false; ///< it stands still
    /// Null when there is no such player.
    BodyView* Player(PlayerIndex index) const;
    /// Null when he isn't on the pitch.
    const CameraFollow::FindBody bodyOf = [this](PlayerIndex player) {
        const BodyView* body = Player(player);
        return body && body->IsOnPitch() ? &body->Object() : nullptr;
    };
    BallView& GetBall() { return *ball; }
    /// As they were at the last hand-over.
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
    /// To be called whenever there are new ones.
    void TakeUpModels();
    void AddCamera();
    void AddEffects(const Match& match);
    void HideAssistants(const Match& match);
    void FollowPlay();
    void Take(Match& match);
    /// What a place in the formation gives to see, as long as the match goes on.
    void ShowFormationEffects(const Match& match);
    void MoveClubTitle(const MatchTeam& team);
    void StartReplay();

    void AdvanceTime();
    void PlayReplay();
    void ShowMatch();
    void ShowNets(bool isTouched);
    void ShowLines();
    void HideEffects();

    std::vector<std::unique_ptr<BodyView>> people; ///< footballers by their numbers, then referee and assistants
    std::optional<BallView> ball;
    std::vector<GoalNet> nets; ///< that at -x first
    std::optional<GoalReplay> replay;
    BallAverage* followed = nullptr;
    stage::Camera* camera = nullptr;
    CameraFollow* view = nullptr;
    MatchAudioMgr* sounds = nullptr;
    std::optional<EffectHelper> effectPools;
    std::optional<MatchEffects> effects;
    std::array<PlayerIndex, 2> titleBearers{kNobody, kNobody}; ///< who has the effects of the clubs' titles
    std::vector<TacticRouteDisplay> routines;                  ///< of both sides
    std::optional<BallRoute> passRoute;
    GhostEffect* ballTrail = nullptr;
    std::set<std::string, std::less<>> effectNames; ///< those of a match may go with it

    // Copies from the hand-overs
    MatchFacts facts;
    uint64_t previousTime = 0, latestTime = 0;
    uint64_t goalTime = 0; ///< when the last goal fell; until then the time that it is
    float pace = 1;        ///< of the match: less in slow motion
    bool touchesNet = false;
    bool canBeReplayed = true;
    bool hasEntered = false, hasBegun = false;
    bool showsFormationEffects = false;

    double shownTime = 0; ///< of the match in ms, between the last two hand-overs
    bool isNew = false;   ///< there was a hand-over since the last picture
    bool isReplaying = false;
    bool waitsForPlaces = false; ///< the next match's first tick puts all where they begin; the last picture stays
};

} // namespace drevan
