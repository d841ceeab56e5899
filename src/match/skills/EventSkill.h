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
struct InputState;
struct MatchEvent;
struct SkillMoment;

/// What the tables say about an ability. Times are in ms.
struct AbilityProfile {
    int32_t id = 0;
    SkillKind kind = SkillKind::None;
    std::string displayName{}; ///< a text key; that of a strategy is the name itself
    std::string icon{}, color{};
    int32_t triggerType = 0; ///< 1 for a press of its button, 2 for a press with a swipe
    int32_t buttonType = 0;
    BehaviorKind behaviorKind = BehaviorKind::None;
    PlayerAction actionKind = PlayerAction::None;
    std::array<int32_t, 3> rageRequire = {}; ///< the least stamina, and the least and the most of what he can have
    std::vector<int32_t> tacticEnergyFactor{};
    uint64_t initCooldown = 0;
    int32_t cooldown = 0, activeTime = 0;
    int32_t restrainId = 0; ///< of a skill that others can answer
    int32_t skillType = 0;  ///< 1 a skill of attackers, 2 of defenders
};

/// All times are in ms of playing time; 0 is none.
struct AbilityState {
    PlayerIndex owner = kNobody;
    uint64_t activationTime = 0, activeUntil = 0, cooldownEnd = 0;
    bool hearsTemporarily = false; ///< an activation has let its temporary events hear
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
    virtual ~EventSkill() = default;

    const AbilityProfile& Profile() const { return profile; }
    int32_t Id() const { return profile.id; }
    int32_t Number() const { return number; } ///< among the abilities of the match
    const std::string& DisplayName() const { return profile.displayName; }
    const std::vector<SkillEvent>& Events() const { return events; }
    /// Null for a strategy that was never activated, and when he has left the pitch.
    MatchPlayer* Owner() const;
    MatchTeam& Team() const { return team; }

    // Events
    /// Whether temporary events of that trigger hear of it now.
    bool HearsTemporary(SkillTrigger trigger) const;
    void Hear(const MatchEvent& event);

    // Its life
    virtual void Tick();
    virtual void OnActive();
    /// For those who only look. The match itself asks `BecomeReady`.
    bool IsReady() const { return Now() >= state.cooldownEnd; }
    /// Whether it is ready. The end of a cooldown ends what is left of the last activation.
    bool BecomeReady();
    /// What is left of the cooldown, 0 to 1.
    float CooldownRemainingRatio() const;
    bool IsActiveTimeRunning() const { return state.activeUntil != 0 && state.activeUntil >= Now(); }
    bool IsInputLocked(SkillInputKind input) const;
    void ResetSituation();
    void ResetForRecording();

    /// The player whom a condition asks whether a user steers him.
    virtual MatchPlayer* ConditionPlayer() const { return Owner(); }

protected:
    EventSkill(MatchTeam& team, PlayerIndex owner, AbilityProfile profile);

    void LoadEvents();
    void TakeEvents(std::vector<SkillEvent> newEvents);
    uint64_t Now() const;
    /// Whether what its user presses now fires it.
    virtual bool IsButtonTriggered() const { return false; }
    const InputState* UserInput() const;

    MatchTeam& team;
    Match& match;
    AbilityProfile profile;

private:
    const SkillEvent* FindEvent(SkillTrigger trigger) const;
    SkillMoment MomentOf(const SkillEvent& event, const MatchEvent& cause);
    /// Fires the events of a trigger. What comes from outside reaches only those that hear.
    void DoEvent(const MatchEvent& cause, bool isFromOutside);
    void FireOutEvent(const SkillEvent& event, PlayerIndex player, SpecialMove move);
    void RunConstantEvents();
    bool Hears(const SkillEvent& event) const;
    bool IsPressedByUser() const;
    void MeetOpponent(const MatchEvent& event);

    void StartCooldownAndActiveTime();
    void EndActivation();
    void ResetRuns();

    int32_t number = -1;
    std::vector<SkillEvent> events;
    bool hasConstantEvents = false;
};

/// An ability that sits on a button of its player.
class PlayerAbility : public EventSkill {
public:
    /// e_ButtonFunction_Size for none.
    ButtonFunction GetButtonFunction() const { return buttonFunction; }
    ControlButton GetControlButton() const { return controlButton; }
    /// Whether its user finds it there while his side attacks or, else, defends.
    bool HasButton(bool isAttack) const;

protected:
    PlayerAbility(MatchPlayer& player, AbilityProfile profile);
    bool IsButtonPressed(const InputState& input, SwipeDirection swipe) const;

private:
    ButtonFunction buttonFunction = e_ButtonFunction_Size;
    ControlButton controlButton = ControlButton::Sprint_Offense;
};

class PlayerSkill : public PlayerAbility {
public:
    PlayerSkill(MatchPlayer& player, int32_t id);
    void OnActive() override;

private:
    bool IsButtonTriggered() const override;
};

class PlayerTechnique : public PlayerAbility {
public:
    PlayerTechnique(MatchPlayer& player, int32_t id);
    void Activate() { OnActive(); }

private:
    bool IsButtonTriggered() const override;
};

/// What a finished tactic routine does for its side.
class TeamStrategySkill : public EventSkill {
public:
    TeamStrategySkill(MatchTeam& team, int32_t id);
    void ActivateWith(MatchPlayer& finisher, SFix power);
    MatchPlayer* ConditionPlayer() const override;
};

} // namespace drevan
