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

/// The clock of a match as it is shown. It stands still while a half goes on beyond its time.
struct ShownClock {
    explicit ShownClock(const Match& match);
    std::string text;
    bool isExtra = false;
};

/// Score and clock; below them what has just happened. A goal gets a banner, each kick-off the big board.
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

    template <class T>
    std::array<T*, 2> GetPair(const std::string& path)
    {
        return {&Get<T>(path + "1"), &Get<T>(path + "2")};
    }
    Counter GetCounter(const std::string& path)
    {
        return {Get<stage::Label>(path + "/Num"), Get<stage::Animation>(path)};
    }

    stage::Widget& small = Get<stage::Widget>("ScoreBoard_Small");
    const float usualWidth = small.size.x;
    std::array<stage::Label*, 2> names = GetPair<stage::Label>("ScoreBoard_Small/Team");
    std::array<stage::Image*, 2> bars = GetPair<stage::Image>("ScoreBoard_Small/t");
    std::array<stage::Label*, 2> scores = GetPair<stage::Label>("ScoreBoard_Small/Score/Score");
    stage::Animation& newScore = Get<stage::Animation>("ScoreBoard_Small/Score");
    stage::Label &clock = Get<stage::Label>("ScoreBoard_Small/Time"),
                 &extra = Get<stage::Label>("ScoreBoard_Small/Extra");
    stage::Image& ping = Get<stage::Image>("Ping");

    engine::SceneObject& strip = Get<stage::Widget>("n41").Object();
    stage::Image& eventIcon = Get<stage::Image>("n41/Icon");
    stage::Label &eventName = Get<stage::Label>("n41/Name"), &eventText = Get<stage::Label>("n41/Event"),
                 &eventMinute = Get<stage::Label>("n41/Time");
    std::deque<Event> playerEventQueue;
    std::optional<uint64_t> preShowSubInfoTime; ///< in playing time
    bool hasEvent = false;

    Counter damage = GetCounter("LeagueScore/n55"), mostDamage = GetCounter("LeagueScore/n56");

    Notice& goal = MakeNotice("Goal");
    stage::Image& goalSide = Get<stage::Image>("Goal/Side");
    stage::Label &scorer = Get<stage::Label>("Goal/Scorer"), &minute = Get<stage::Label>("Goal/Minute");
    std::array<stage::Image*, 2> goalCrests = GetRow<stage::Image, 2>("Goal/Crest");
    stage::Label& goalScore = Get<stage::Label>("Goal/Score");

    Notice& big = MakeNotice("ScoreBoard_Big");
    std::array<stage::Image*, 2> crests = GetPair<stage::Image>("ScoreBoard_Big/Team");
    std::array<stage::Label*, 2> bigNames = GetPair<stage::Label>("ScoreBoard_Big/Name");
    std::array<stage::Label*, 2> goalLists = GetPair<stage::Label>("ScoreBoard_Big/GoalList");
    stage::Label& bigScore = Get<stage::Label>("ScoreBoard_Big/Score");
    engine::Timer bigBoardAhead;
};

} // namespace drevan
