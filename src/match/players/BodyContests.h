#pragma once

#include "match/ai/PlayersNear.h"

namespace drevan {

/// Settles collisions between players: who gives way, who is dragged along, and who falls.
class BodyContests {
public:
    explicit BodyContests(Match& match);

    /// Has to be called once a tick.
    void Resolve();

private:
    struct PlayerContact {
        const MatchPlayer* other = nullptr;
        SFix weight; ///< how strongly `other` drags the player along
    };
    /// A player, and the others who touch him in this tick.
    struct Contestant {
        MatchPlayer* player = nullptr;
        FixedList<PlayerContact, kMaxPlayers> contacts;
    };
    /// Two players close to each other, from `a`'s point of view.
    struct Encounter {
        MatchPlayer &a, &b;
        int64_t distance;
        IntVector3 away; ///< from b towards a, with length 10000
        SFix balance;    ///< from -1, if b is much stronger, to 1, if a is
        SFix share;      ///< share of the overlap that b has to clear
    };

    void ResolvePair(Contestant& first, Contestant& second);
    static void DragAlong(const Contestant& contestant);
    bool Jostle(Contestant& first, Contestant& second, int64_t distance);
    SFix Balance(const Encounter& encounter) const;
    bool DrainStamina(const Encounter& encounter);
    void Separate(const Encounter& encounter);
    void BringDown(const Encounter& encounter, bool hasDrained);
    void Tackle(MatchPlayer& attacker, MatchPlayer& victim);
    void Fall(MatchPlayer& player, IntVector3 direction, int32_t level, MatchPlayer& opponent);

    SFix StrengthShare(const MatchPlayer& a, const MatchPlayer& b) const;
    SFix Power(const MatchPlayer& player, const MatchPlayer& other) const;

    Match& match;
    // From the configuration
    SFix attackFactor, defenceFactor, skillFactor, strengthFactor, teamFactor, staminaFactor, averageStat;
};

} // namespace drevan
