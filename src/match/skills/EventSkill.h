#pragma once

#include "data/PlayerAction.h"
#include "match/skills/SkillEvent.h"
#include "match/Words.h"
#include "math/Rollback.h"
#include "math/SFix.h"

#include <array>
#include <string>

namespace drevan {

class Match;
class MatchPlayer;
class MatchTeam;
struct MatchEvent;

/// All times are in ms of playing time; 0 is none.
struct AbilityState {
    PlayerIndex owner = kNobody;
    uint64_t activationTime = 0, activeUntil = 0, cooldownEnd = 0;
    uint64_t buttonWindowEnd = 0, useTipsWindowEnd = 0;
    std::array<uint64_t, kSkillInputKinds> inputLocks = {}; ///< until when each is locked
    PlayerIndex foundTeammate = kNobody;
    int32_t eventFrameCount = 0;
    SFix routinePower;
    std::vector<SkillEventRun> eventRuns; ///< by event
};

/// An ability: a list of events, each with its conditions and actions, that a file describes.
class EventSkill : public Rollback<AbilityState> {
public:
    EventSkill(MatchTeam& team, PlayerIndex owner, int32_t id, SkillKind kind);
    virtual ~EventSkill() = default;

    int32_t Id() const { return id; }
    const std::string& DisplayName() const { return displayName; }

    virtual void Tick();
    virtual void OnActive();
    bool IsReady() const;
    /// What is left of the cooldown, 0 to 1.
    float CooldownRemainingRatio() const;
    bool IsActiveTimeRunning() const;
    bool IsInputLocked(SkillInputKind input) const;
    void ResetSituation();
    void ResetForRecording();

protected:
    MatchTeam& team;
    int32_t id;
    SkillKind kind;
    std::string displayName;
};

class PlayerSkill : public EventSkill {
public:
    PlayerSkill(MatchPlayer& player, int32_t id);
    ButtonFunction GetButtonFunction() const { return buttonFunction; }

private:
    ButtonFunction buttonFunction = e_ButtonFunction_Size;
};

class PlayerTechnique : public EventSkill {
public:
    PlayerTechnique(MatchPlayer& player, int32_t id);
    void Activate() { OnActive(); }
};

class TeamStrategySkill : public EventSkill {
public:
    TeamStrategySkill(MatchTeam& team, int32_t id);
    void ActivateWith(MatchPlayer& finisher, SFix power);
};

} // namespace drevan
