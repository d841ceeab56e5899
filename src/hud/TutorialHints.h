#pragma once

#include "engine/Timers.h"
#include "hud/GuideLayer.h"
#include "stage/motion/Animation.h"

#include <map>

namespace drevan {

namespace Config {
class Table;
struct TutorialGuideDefine;
} // namespace Config

/// The hints of a first match, from the rows of the table TutorialGuide. Some say what to press while play continues,
/// others are pages that stop the match until they are touched.
class TutorialHints : public MatchRegion {
public:
    TutorialHints(MatchPanelView& view, GuideLayer& guide);

    bool HasPage() const { return page; }
    // Pages that are shown on request, and only if they are due
    void ShowFatiguePage();
    void ShowRoutinePage() { ShowPageIfDue(23); }

    /// The state of the match by which hints and pages are chosen.
    struct Situation;

private:
    using Row = Config::TutorialGuideDefine;

    void OnMatch(Match& match) override;
    void OnHandOver(Match& match) override;
    void UpdateTutorial(const Situation& now);
    Situation GetSituation(Match& match);
    /// True if the row may be shown now, by how often, in which minutes, where on the pitch and in which matches it is
    /// allowed.
    bool IsDue(const Row& row, const Situation& now) const;
    const Row* FindDue(int32_t id, const Situation& now) const;
    void StoreCounts();

    bool ShowDirection(const Situation& now);
    void CheckHints(const Situation& now);
    void ActivateTutorial(const Row& row, int32_t control, const Situation& now);
    void DeactivateTip(Match& match);

    /// Opens a page if one is due. Returns true if a page is open now.
    bool CheckPages(const Situation& now);
    void ShowPageIfDue(int32_t id);
    void ShowGuidePage(const Row& row, Match& match);
    /// Closes the page once it was touched or has been open for long.
    void CloseGuidePage(Match& match);

    GuideLayer& guide;
    const std::shared_ptr<const Config::Table> table; ///< owns the rows that the pointers below refer to
    std::map<int32_t, int32_t> tutorialCounts;        ///< how often each row may still be shown
    bool hasStored = false;
    stage::Animation& arrow = Get<stage::Animation>("Guide_Attack");
    engine::Timer hideArrow;

    const Row* hint = nullptr;        ///< the hint that is shown, or null
    PlayerIndex hintPlayer = kNobody; ///< the user's player when the hint appeared
    uint64_t tipGuideTimeInv = 0;     ///< when a hint last appeared or disappeared, in ms of playing time
    // Set when the page about using a skill opens. The hint that follows it clears showSkillTips again.
    bool showSkillTips = false, manualSkillGuided = false;

    const Row* page = nullptr; ///< the page that is open, or null
    engine::SceneObject &pageWindow = GetObject("GuidePage"), &pageKey = GetObject("GuidePage/bg/miniBtn");
    stage::Label &title = Get<stage::Label>("GuidePage/bg/title"), &text = Get<stage::Label>("GuidePage/bg/Text"),
                 &continueText = Get<stage::Label>("GuidePage/bg/Tips");
    std::optional<uint64_t> lastShowGuideTime; ///< when the last page opened, on the shown clock in ms
    double timeStamp = 0;                      ///< when the last page opened, in seconds since the program's start
    bool isTapped = false;
    engine::Timer openPage;
    int32_t skipState = 0;           ///< 2 when the rest of the match may be skipped
    std::optional<double> autoSince; ///< when the computer took over from the user; empty while the user plays
};

} // namespace drevan
