#pragma once

#include "match/players/MatchPlayerBase.h"

#include <array>

namespace drevan {

class MatchPlayer;

/// Decides what the referee or an assistant does.
class OfficialBehaviour : public ControllerBase {
public:
    OfficialBehaviour(Match& match, OfficialType kind) : ControllerBase(match), kind(kind) {}

    void Think(ActionCandidateList& list) override;
    int32_t ReactionDelayMs() const override { return 60; }
    IntVector3 AimPoint() const override;
    SFix WishedSpeed() const override;

private:
    struct Target {
        IntVector3 position, lookAt;
    };
    /// Returns the player to whom the referee is about to show a card, or null.
    const MatchPlayer* Offender() const;
    void ShowCard(ActionCandidateList& list, IntVector3 offender) const;
    ActionCandidate MoveTo(const Target& target, int64_t speed) const;
    Target RefereeTarget(IntVector3 place) const;
    Target LinesmanTarget(IntVector3 place) const;

    OfficialType kind;
};

/// The referee or one of his assistants on the pitch. They don't affect the match, so a rollback doesn't restore them.
class MatchOfficial : public MatchPlayerBase {
public:
    MatchOfficial(Match& match, PlayerIndex index, PlayerData& data, OfficialType kind);

    void Tick() override;
    SHumanoidBase& Body() override { return body; }
    ControllerBase& Controller() override { return behaviour; }

private:
    SHumanoidBase body;
    OfficialBehaviour behaviour;
};

/// The referee and his assistants on the pitch. The rules are applied by Referee.
class MatchOfficials {
public:
    static constexpr PlayerIndex kFirstIndex = kMaxPlayers;

    explicit MatchOfficials(Match& match);
    /// Puts the officials in their places for the first kick-off.
    void Place();
    void Tick();
    MatchOfficial& operator[](int32_t i) { return officials[i]; }

private:
    Match& match;
    PlayerData data; // default attributes, shared by all officials
    std::array<MatchOfficial, 3> officials;
};

} // namespace drevan
