#pragma once

#include "engine/Timers.h"
#include "hud/MatchRegion.h"
#include "stage/Label.h"
#include "stage/motion/Animation.h"
#include "stage/screen/Image.h"
#include "stage/screen/Widget.h"

#include <deque>

namespace drevan {

class MatchData;

/// The match clock as text. It stops at the end of regular time, and `isExtra` is set during stoppage time.
struct ShownClock {
    explicit ShownClock(const Match& match);
    std::string text;
    bool isExtra = false;
};

/// Score and clock, with the latest event below them. A goal gets a banner, and the big score board appears before each
/// kick-off.
class ScoreBoard : public MatchRegion {
public:
    explicit ScoreBoard(MatchPanelView& view);
    void OnFrame() override { view.hasBoard = big.Object().IsActiveSelf(); }

private:
    /// A card, an injury or a goal.
    struct Event {
        PlayerEventKind kind;
        std::string name, minute;
    };
    /// A number that grows during the match.
    struct Counter {
        stage::Label& number;
        stage::Animation& animation;
        int32_t shown = 0;
        void Show(int32_t value);
    };

    void OnMatch(Match& match) override;
    void OnHandOver(Match& match) override;
    void ShowGoal(const GoalScored& scored, const Match& match);
    void ShowScore(const MatchData& data);
    void ShowBigBoard(Match& match);
    void ShowEvents(uint64_t playingTime);
    void ShowEvent(const Event& event);
    void ShowPing();

    Counter GetCounter(const std::string& path)
    {
        return {Get<stage::Label>(path + "/Num"), Get<stage::Animation>(path)};
    }

    stage::Widget& small = Get<stage::Widget>("ScoreBoard_Small");
    const float usualWidth = small.size.x;
    std::array<stage::Label*, 2> names = GetRow<stage::Label, 2>("ScoreBoard_Small/Team", 1);
    std::array<stage::Image*, 2> bars = GetRow<stage::Image, 2>("ScoreBoard_Small/t", 1);
    std::array<stage::Label*, 2> scores = GetRow<stage::Label, 2>("ScoreBoard_Small/Score/Score", 1);
    stage::Animation& newScore = Get<stage::Animation>("ScoreBoard_Small/Score");
    stage::Label &clock = Get<stage::Label>("ScoreBoard_Small/Time"),
                 &extra = Get<stage::Label>("ScoreBoard_Small/Extra");
    stage::Image& ping = Get<stage::Image>("Ping");

    engine::SceneObject& strip = GetObject("n41");
    stage::Image& eventIcon = Get<stage::Image>("n41/Icon");
    stage::Label &eventName = Get<stage::Label>("n41/Name"), &eventText = Get<stage::Label>("n41/Event"),
                 &eventMinute = Get<stage::Label>("n41/Time");
    std::deque<Event> playerEventQueue;
    std::optional<uint64_t> preShowSubInfoTime; ///< when the last event was shown, in playing time
    bool hasEvent = false;

    // In matches that count damage instead of goals: the total, and the most that a single hit has done
    Counter damage = GetCounter("LeagueScore/n55"), mostDamage = GetCounter("LeagueScore/n56");

    Notice& goal = MakeNotice("Goal");
    stage::Image& goalSide = Get<stage::Image>("Goal/Side");
    stage::Label &scorer = Get<stage::Label>("Goal/Scorer"), &minute = Get<stage::Label>("Goal/Minute");
    std::array<stage::Image*, 2> goalCrests = GetRow<stage::Image, 2>("Goal/Crest");
    stage::Label& goalScore = Get<stage::Label>("Goal/Score");

    Notice& big = MakeNotice("ScoreBoard_Big");
    std::array<stage::Image*, 2> crests = GetRow<stage::Image, 2>("ScoreBoard_Big/Team", 1);
    std::array<stage::Label*, 2> bigNames = GetRow<stage::Label, 2>("ScoreBoard_Big/Name", 1);
    std::array<stage::Label*, 2> goalLists = GetRow<stage::Label, 2>("ScoreBoard_Big/GoalList", 1);
    stage::Label& bigScore = Get<stage::Label>("ScoreBoard_Big/Score");
    engine::Timer showBigBoard;
};

} // namespace drevan
