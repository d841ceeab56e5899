#pragma once

#include "driver/MatchWatcher.h"
#include "engine/Component.h"
#include "engine/Vector2.h"
#include "hud/PartColumn.h"

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace drevan {

namespace engine {
class Scene;
}
namespace stage {
class Widget;
}
class GuideLayer;
class MatchRegion;
class MatchView;
class TutorialHints;

/// What the regions of the match screen hang on, from below.
enum class MatchRoot {
    Masks,    ///< "MatchMask": over the whole picture
    Bars,     ///< "MatchCanvas": above the players, while the ball is in play
    Shade,    ///< over the pitch and its players, beneath all that is touched
    Controls, ///< "TouchControlsCanvas": stick and buttons, while the ball is in play
    Play,     ///< all else that is there only while the ball is in play
    Always,   ///< what stays between a whistle and the restart
    Replay,   ///< what is there while a goal is shown again
    Guide,    ///< "Canvas_Guide": what teaches
    Panels,   ///< windows that hold the match
};

/// The key of what is said when a slow machine has got simpler pictures: a little (1) or as simple as they can be (2).
const char* SimplerPicturesText(int32_t quality);

/// The frame of the match screen: it has its regions, each in a class of its own, and decides which of them are there.
class MatchPanelView : public engine::Component, public MatchWatcher {
public:
    MatchPanelView(Launch& launch, MatchView* picture);
    ~MatchPanelView() override;
    /// Puts it over all pictures. Null, with an error line, when the UI packages "Common" and "Match" aren't there.
    static MatchPanelView* Create(engine::Scene& scene, Launch& launch, MatchView* picture = nullptr);
    /// The one that there is, or null.
    static MatchPanelView* Instance() { return mInstance; }

    Launch& GetLaunch() const { return *launch; }
    /// Null for a match without a picture.
    MatchView* GetPicture() const { return picture.Get(); }
    /// Null in a match that teaches nothing.
    GuideLayer* Guide() const { return guide; }
    /// Null unless the match gives hints by itself.
    TutorialHints* Hints() const { return hints; }
    /// One of its pages holds the match.
    bool HasGuidePage() const;
    /// Whether the user plays himself: not while he watches, or a lesson shows him something.
    bool IsSteered(const Match& match) const;
    /// Whether the user may leave his side to the computer now.
    bool OpenAutoMode(const Match& match) const;
    engine::SceneObject& Root(MatchRoot root) const { return *roots[static_cast<size_t>(root)]; }

    /// Where a place of the scene is seen, in the frame of a part of the screen; nothing for what isn't in front of the
    /// camera.
    std::optional<engine::Vector2> Locate(engine::Vector3 place, const engine::SceneObject& part) const;
    /// That part fades while something else matters more: the ball or the user's player beneath it, or what a guide
    /// lights.
    void FadeOverPlay(stage::Widget& part) { overPlay.push_back({&part}); }
    /// The match scene's object of that name; a new one in a scene that has none.
    engine::SceneObject& TakeSceneObject(const char* name);
    /// For so many seconds nothing of the play is there.
    void HideFor(double seconds);

    // What the regions tell each other
    bool isChatOpen = false;   ///< in the place of the stick
    bool isHidden = false;     ///< a menu takes the place of all
    bool isCovered = false;    ///< likewise a question, whatever menu there is
    bool showsKeys = false;    ///< at the right
    bool hasWords = false;     ///< the referee's, at the top centre, where there is room for one thing
    bool showsRoutine = false; ///< there as well
    bool hasBoard = false;     ///< the big one with the score
    PartColumn belowScore{88}, belowMenus{104};

    // What the application gives
    std::function<int32_t()> getPing; ///< ms to the server
    std::function<void()> onLeave;

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;
    void OnHandOver(Match& match) override;

private:
    struct FadingPart {
        stage::Widget* widget;
        bool isFaint = false;
    };

    void MakeRoots();
    template <class Region, class... Args>
    Region& Add(Args&... args)
    {
        return static_cast<Region&>(*regions.emplace_back(std::make_unique<Region>(*this, args...)));
    }
    void LeaveRoomForNotch();
    /// Whether the ball or the user's player is seen beneath a part of the screen, or close by.
    bool CoversPlay(const stage::Widget& part, const Match& match) const;
    void FadeParts();
    /// What the end of the match means for all around it.
    void MatchEndEvent();
    void ProposeQuality() const;
    void ShowResult();
    void LeaveWithoutResult();

    static inline MatchPanelView* mInstance = nullptr;

    const engine::Handle<MatchView> picture;
    std::array<engine::SceneObject*, 9> roots{}; ///< by MatchRoot
    std::vector<std::unique_ptr<MatchRegion>> regions;
    std::vector<FadingPart> overPlay;
    GuideLayer* guide = nullptr;
    TutorialHints* hints = nullptr;
    double hiddenUntil = 0; ///< in seconds since the start of the program
    std::optional<double> overSince;
    bool hasShownResult = false;
};

} // namespace drevan
