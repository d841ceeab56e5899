#pragma once

#include "match/ai/PlayersNear.h"

namespace drevan {

/// Players who run into each other: who gives way, who is dragged along, and who falls.
class BodyContests {
public:
    explicit BodyContests(Match& match);

    /// Once a tick.
    void Resolve();

private:
    struct PlayerContact {
        const MatchPlayer* other = nullptr;
        SFix weight;
    };
    /// A player with those who touch him in this tick.
    struct Contestant {
        MatchPlayer* player = nullptr;
        FixedList<PlayerContact, kMostPlayers> contacts;
    };
    /// Two players close to each other, seen from the first.
    struct Meeting {
        MatchPlayer &a, &b;
        int64_t distance;
        IntVector3 away; ///< from b toward a, with length 10000
        SFix balance;    ///< 1 when a is the stronger, -1 when b is
        SFix share;      ///< of the room that b has to give
    };

    void Meet(Contestant& first, Contestant& second);
    static void DragAlong(const Contestant& contestant);
    bool Jostle(Contestant& first, Contestant& second, int64_t distance);
    SFix Balance(const Meeting& meeting) const;
    bool DrainStamina(const Meeting& meeting);
    void Separate(const Meeting& meeting);
    void BringDown(const Meeting& meeting, bool hasDrained);
    void Tackle(MatchPlayer& attacker, MatchPlayer& victim);
    void Fall(MatchPlayer& player, IntVector3 direction, int32_t level, MatchPlayer& opponent);

    SFix StrengthShare(const MatchPlayer& a, const MatchPlayer& b) const;
    SFix Power(const MatchPlayer& player, const MatchPlayer& other) const;

    Match& match;
    // Of the configuration
    SFix attackFactor, defenceFactor, skillFactor, strengthFactor, teamFactor, staminaFactor, averageStat;
};

} // namespace drevan
