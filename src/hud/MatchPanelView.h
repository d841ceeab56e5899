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

/// The layers of the match screen, from back to front. Each region belongs to one of them.
enum class MatchRoot {
    Masks,    ///< "MatchMask": over the whole screen
    Bars,     ///< "MatchCanvas": above the players, while the ball is in play
    Shade,    ///< darkens the pitch and the players, below all controls
    Controls, ///< "TouchControlsCanvas": stick and buttons, while the ball is in play
    Play,     ///< everything else that is hidden when the ball goes out of play
    Always,   ///< everything that stays between a whistle and the restart
    Replay,   ///< the controls of a replay
    Guide,    ///< "Canvas_Guide": the tutorial
    Panels,   ///< windows that stop the match
};

/// Returns the text key that tells the user that the graphics quality was lowered on a slow machine: to medium for 1,
/// to the lowest for 2.
const char* LowerQualityText(int32_t quality);

/// The match screen. It owns the regions, each in a class of its own, and decides which of them are visible.
class MatchPanelView : public engine::Component, public MatchWatcher {
public:
    MatchPanelView(Launch& launch, MatchView* matchView);
    ~MatchPanelView() override;
    /// Creates the match screen. Returns null and logs an error if the UI packages "Common" and "Match" are missing.
    static MatchPanelView* Create(engine::Scene& scene, Launch& launch, MatchView* matchView = nullptr);
    /// The current match screen, or null.
    static MatchPanelView* Instance() { return mInstance; }

    Launch& GetLaunch() const { return *launch; }
    /// The view that draws the match, or null if nothing does.
    MatchView* GetMatchView() const { return matchView.Get(); }
    /// Null in a match without a tutorial or hints.
    GuideLayer* Guide() const { return guide; }
    /// Null in a match without hints.
    TutorialHints* Hints() const { return hints; }
    /// True while a page of the hints stops the match.
    bool HasGuidePage() const;
    /// True if the user steers a player now: not as a spectator or a coach, nor while a tutorial demonstrates
    /// something.
    bool IsSteered(const Match& match) const;
    /// True if the user may let the computer play now.
    bool OpenAutoMode(const Match& match) const;
    engine::SceneObject& Root(MatchRoot root) const { return *roots[static_cast<size_t>(root)]; }

    /// Converts a position of the scene to the coordinates of a screen part. Returns nothing if it is behind the
    /// camera.
    std::optional<engine::Vector2> Locate(engine::Vector3 place, const engine::SceneObject& part) const;
    /// Fades the part whenever it covers the ball or the user's player, or a tutorial highlights a button.
    void FadeOverPlay(stage::Widget& part) { fadingParts.push_back({&part}); }
    /// Takes over the object of that name from the match scene, or creates one if the scene has none.
    engine::SceneObject& TakeSceneObject(const char* name);
    /// Hides everything that belongs to play for some seconds.
    void HideFor(double seconds);

    // State that the regions share
    bool isChatOpen = false;   ///< the chat takes the place of the stick
    bool isHidden = false;     ///< a menu replaces the match screen
    bool isCovered = false;    ///< a question replaces the match screen, independently of the menu
    bool showsKeys = false;    ///< the list of keys, on the right
    bool showsBanner = false;  ///< the banner is visible at the top centre, which has room for one thing
    bool showsRoutine = false; ///< a tactic routine is visible there
    bool hasBoard = false;     ///< the big score board is visible
    PartColumn belowScore{88}, belowMenus{104}; ///< columns on the left and right of the screen

    // Set by the application
    std::function<int32_t()> getPing; ///< round trip to the server in ms
    std::function<void()> onLeave;    ///< leaves the match without showing its result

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
    /// True if the part covers the ball or the user's player, or nearly does.
    bool CoversPlay(const stage::Widget& part, const Match& match) const;
    void FadeParts();
    /// Stops the camera, closes a confirmation and reports a lost connection at the end of the match.
    void MatchEndEvent();
    void ProposeQuality() const;
    void ShowResult();
    void LeaveWithoutResult();

    static inline MatchPanelView* mInstance = nullptr;

    const engine::Handle<MatchView> matchView;
    std::array<engine::SceneObject*, 9> roots{}; ///< indexed by MatchRoot
    std::vector<std::unique_ptr<MatchRegion>> regions;
    std::vector<FadingPart> fadingParts;
    GuideLayer* guide = nullptr;
    TutorialHints* hints = nullptr;
    double hiddenUntil = 0;        ///< in seconds since the start of the program
    std::optional<double> endTime; ///< when the match ended, in seconds since the start of the program
    bool hasShownResult = false;
};

} // namespace drevan
