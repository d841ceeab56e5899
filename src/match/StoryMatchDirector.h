#pragma once

#include "math/SFix.h"

#include <cstdint>
#include <string>
#include <vector>

namespace drevan {

namespace Config {
struct RPMatchTaskDefine;
}
class Match;
class PlayerData;
struct StoryMatchDefine;

/// A task that the story sets its user.
struct StoryMatchTask {
    const Config::RPMatchTaskDefine& define;
    const PlayerData* scorer = nullptr; ///< the player whose goals count, if the task names one
    bool Done = false;                  ///< may become false again, as when a lead is lost
};

/// Follows a story match: checks the user's tasks, and whether the match is finished, lost, or may be skipped. Needs no
/// rollback, since stories are never played against a rival.
class StoryMatchDirector {
public:
    explicit StoryMatchDirector(Match& match);

    void Tick();
    const std::vector<StoryMatchTask>& Tasks() const { return tasks; }
    void RefreshTasks();
    /// Returns the text that says when the rest of the match may be skipped; empty if the story has no such condition.
    std::string SkipTip() const;
    /// Takes over from the director of a lost match that the user plays again.
    void Continue(const StoryMatchDirector& lost);

private:
    int32_t UserGoals() const;
    int32_t Lead() const;
    int32_t HeroGoals() const;
    int32_t ValueOf(const StoryMatchTask& task) const;
    bool IsAttackOver() const;
    bool IsFinished() const;
    bool IsFailed() const;
    void CheckFinish();
    void CheckFailure();
    void EndMatch();
    void UpdateEndButton();
    void ShowEndButton();

    Match& match;
    const StoryMatchDefine& story;
    const PlayerData* hero;
    const uint64_t startTime; ///< in playing time
    std::vector<StoryMatchTask> tasks;

    int32_t attackingSide = -1; ///< the side that had the ball first
    bool isAttackOver = false;
    int32_t ticksToEnd = 0;
    bool isFinished = false, hasFailed = false;
    bool maySkip = false;        ///< the user may end the match
    bool isEndButtonDue = false; ///< the match has lasted long enough for the button to appear, if only disabled
};

} // namespace drevan
