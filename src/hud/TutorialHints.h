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

/// What a first match says by itself, by the rows of the table TutorialGuide: hints on what to press now, while play
/// goes on, and pages that hold the match until they are touched.
class TutorialHints : public MatchRegion {
public:
    TutorialHints(MatchPanelView& view, GuideLayer& guide);

    bool HasPage() const { return page; }
    // Pages that others know when to show, if it is time for them
    void ShowFatiguePage();
    void ShowRoutinePage() { ShowPageIfDue(23); }

    /// How things stand, as hints and pages go by it.
    struct Situation;

private:
    using Row = Config::TutorialGuideDefine;

    void OnMatch(Match& match) override;
    void OnHandOver(Match& match) override;
    void UpdateTutorial(const Situation& now);
    Situation Look(Match& match);
    /// Whether the row may be shown at all: so often, in that minute, there, in that match.
    bool IsDue(const Row& row, const Situation& now) const;
    const Row* FindDue(int32_t id, const Situation& now) const;
    void StoreCounts();

    bool ShowDirection(const Situation& now);
    void CheckHints(const Situation& now);
    void ActivateTutorial(const Row& row, int32_t control, const Situation& now);
    void DeactivateTip(Match& match);

    /// Whether a page is there now.
    bool CheckPages(const Situation& now);
    void ShowPageIfDue(int32_t id);
    void ShowGuidePage(const Row& row, Match& match);
    /// Once it was touched, or has been there for long.
    void CloseGuidePage(Match& match);

    GuideLayer& guide;
    const std::shared_ptr<const Config::Table> table; ///< whose rows are kept below
    std::map<int32_t, int32_t> tutorialCounts;        ///< how often each row may still be shown
    bool hasStored = false;
    stage::Animation& arrow = Get<stage::Animation>("Guide_Attack");
    engine::Timer hideArrow;

    const Row* hint = nullptr;        ///< the one that is shown
    PlayerIndex hintPlayer = kNobody; ///< whom the user had when it came
    uint64_t tipGuideTimeInv = 0;     ///< when the last one came or went, in ms of playing time
    bool showSkillTips = false, manualSkillGuided = false;

    const Row* page = nullptr; ///< the one that is open
    engine::SceneObject &pageWindow = GetObject("GuidePage"), &pageKey = GetObject("GuidePage/bg/miniBtn");
    stage::Label &title = Get<stage::Label>("GuidePage/bg/title"), &text = Get<stage::Label>("GuidePage/bg/Text"),
                 &goOn = Get<stage::Label>("GuidePage/bg/Tips");
    std::optional<uint64_t> lastShowGuideTime; ///< on the shown clock, in ms
    double timeStamp = 0;                      ///< when it was opened, in seconds since the start of the program
    bool isTapped = false;
    engine::Timer openPage;
    int32_t skipState = 0;           ///< 2 when the rest of the match may be skipped
    std::optional<double> autoSince; ///< when the computer took over from the user
};

} // namespace drevan
