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

/// Something that the story asks of its user.
struct StoryMatchTask {
    const Config::RPMatchTaskDefine& define;
    const PlayerData* scorer = nullptr; ///< whose goals count, when it asks for those of somebody
    bool Done = false;                  ///< at this moment; a lead can be lost again
};

/// Watches over a match of a story: what its user has achieved, and whether the match is over, lost, or may be skipped.
/// Stories aren't played in step with others, so no rollback takes it back.
class StoryMatchDirector {
public:
    explicit StoryMatchDirector(Match& match);

    void Tick();
    const std::vector<StoryMatchTask>& Tasks() const { return tasks; }
    void RefreshTasks();
    /// When the rest may be skipped, in words; empty when the story doesn't say.
    std::string SkipTip() const;
    /// Goes on from the director of the match that was lost.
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
    const uint64_t startTime; ///< of play
    std::vector<StoryMatchTask> tasks;

    int32_t attackingSide = -1; ///< the one that had the ball first
    bool isAttackOver = false;
    int32_t ticksToEnd = 0;
    bool isFinished = false, hasFailed = false;
    // How the user may end the match: once the story allows it, and after some time
    bool maySkip = false, maySkipInTime = false;
};

} // namespace drevan
