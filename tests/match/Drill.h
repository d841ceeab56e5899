/*
 * Stages short scenes for one or two players and records how they meet the ball. A scene calls
 * Begin, which makes a new match and installs a callback that offers each player his possible
 * actions, and then places the players and the ball. The caller goes on with Step, which fills
 * `contacts`; the callbacks of some scenes read them back through Touches to choose what comes
 * next. MakeWild stands apart: it works on a match handed to it and uses neither the cast nor the
 * contacts.
 */
#pragma once

#include "match/ai/Kicks.h"
#include "match/DemoMatch.h"

namespace drevan {

/// Scenes in which one or two players follow instructions, with nobody else on the pitch.
class Drill : public DemoMatch {
public:
    using enum PlayerAction;
    static constexpr PlayerIndex kKeeper = 0, kFirst = 5, kSecond = 9;

    /// A planned meeting of a body and the ball.
    struct Contact {
        PlayerIndex player;
        PlayerAction action;
        std::string clip, bone;
        double distance; ///< between the bone and the ball, in metres
        // False if the meeting was planned for this tick but the player didn't touch the ball in
        // it.
        bool touched;
    };
    std::vector<Contact> contacts;

    /// Runs one tick and records the contacts with the ball.
    void Step()
    {
        // Has to be read before the tick runs, because plans and touches are compared with the
        // time at which the tick began.
        const uint64_t now = match->SimTime();
        Run(1);
        for (const PlayerIndex index : cast) {
            const MatchPlayer& player = Player(index);
            const AnimationPlan& plan = player.CurrentPlan();
            // A plan lasts for many ticks, but its contact is recorded just in the tick for which
            // it was planned.
            if (!plan.HasBallContact() || plan.speedChangeTime != now) continue;
            const HumanoidAnimation& clip = player.Humanoid().CurrentAnimation();
            const std::string& bone = clip.properties.contactBone;
            const int64_t distance =
                IntVector3::Distance(player.Humanoid().BonePosition(bone), match->ball.CurrentPos());
            // Distances are in 0.1 mm, so 2500 is stored as 0.25 m.
            contacts.push_back({index, plan.action, clip.Name(), bone, static_cast<double>(distance) / 10000,
                                player.LastTouchTime() == now});
        }
    }
    // Counts real touches and leaves out missed contacts. None stands for every action.
    int32_t Touches(PlayerIndex player, PlayerAction action = None) const
    {
        return static_cast<int32_t>(std::ranges::count_if(contacts, [=](const Contact& contact) {
            return contact.touched && contact.player == player && (action == None || contact.action == action);
        }));
    }

    /// The most interesting place to watch: the position of the player nearest to the ball.
    IntVector3 Focus()
    {
        const auto distance = [this](PlayerIndex player) {
            return IntVector3::Distance(Player(player).Position(), match->ball.CurrentPos());
        };
        // Needs a scene that has begun, since an empty cast has no nearest player.
        return Player(*std::ranges::min_element(cast, {}, distance)).Position();
    }

    // The scenes

    /// One player runs to a rolling ball, takes it along, turns and passes to another, who shoots. `heading` turns the
    /// whole scene, in 1/10000 rad.
    void Play(int64_t heading, SFix agility)
    {
        // Everything below is built from these two directions, which is how `heading` turns the
        // whole scene. Each is 1 m long as a distance, or 1 m/s as a velocity.
        const IntVector3 ahead = IntVector3::AxisX.RotatedXYL(heading), aside = IntVector3::AxisY.RotatedXYL(heading);
        Begin({kFirst, kSecond}, [=, this](MatchPlayer& player, ActionCandidateList& list) {
            const MatchPlayer &first = Player(kFirst), &second = Player(kSecond);
            const bool isFirst = &player == &first, passed = Touches(kFirst, ShortPass) > 0;
            const int32_t touches = Touches(kFirst);
            // The first player is done once he has passed. The second waits for that pass and is
            // done after his shot. Whoever has nothing to do stands and faces the other.
            if (isFirst ? passed : !passed || Touches(kSecond, Shot) > 0) {
                const IntVector3 other = (isFirst ? second : first).Position() - player.Position();
                return list.push_back(MakeCandidate(Movement, player, other.NormalizedOr(ahead), 0));
            }
            if (isFirst && touches > 4) list.push_back(Kick(ShortPass, player, &second));
            if (!isFirst && player.HasBallInReach()) list.push_back(Kick(Shot, player, nullptr));
            // The number of touches drives the first player: he speeds up from the second, turns
            // aside from the third and may pass from the fifth. With four touches, for example, he
            // runs aside at 8 and isn't offered the pass yet.
            const IntVector3 direction = isFirst && touches > 2 ? aside : ahead;
            const SFix speed = !isFirst ? 3 : touches < 2 ? 5 : 8;
            list.push_back(MakeCandidate(player.HasBallInReach() ? BallControl : Trap, player, direction, speed));
            // Offered in any case, so that the player has a run to make while he can't play the
            // ball.
            list.push_back(Chase(player));
        });
        for (const PlayerIndex player : cast)
            Player(player).GetPlayerData().SetStat(PlayerStat::PhyAgility, agility, true);
        // The first player starts 8 m behind the ball, and the second 14 m ahead and 24 m to the
        // side. The ball rolls aside at 3 m/s and comes towards the first player at 1 m/s.
        Player(kFirst).PlaceAt(ahead * -8, {});
        Player(kSecond).PlaceAt(ahead * 14 + aside * 24, {});
        PlaceBall({0, 0, BallFlight::kGroundHeight}, aside * 3 - ahead);
    }

    /// A shot from 16 m, at `speed` m/s over the ground. `aside` and `height` give its target from the middle of the
    /// goal line, in 0.1 mm.
    void Save(int64_t aside, int64_t height, int32_t speed)
    {
        Begin({kKeeper}, [](MatchPlayer& player, ActionCandidateList& list) {
            ActionCandidate deflect;
            deflect.action = Deflect;
            list.push_back(deflect);
            // With speed 0 the keeper stays where he is and faces the pitch, away from his own
            // goal.
            list.push_back(MakeCandidate(Movement, player, IntVector3::AxisX * -player.GetTeam().OwnGoalSide(), 0));
        });
        // The side is known only after Begin, which creates the match and its teams.
        const IntVector3 goal{GameDefines::pitchHalfWL * Player(kKeeper).GetTeam().OwnGoalSide(), 0, 0};
        const IntVector3 out = -goal.NormalizedOr({}),
                         from = goal + out * 16 + IntVector3(0, 0, BallFlight::kGroundHeight);
        Player(kKeeper).PlaceAt(goal + out * 8 / 10, {});
        // The shot is aimed at the plane in which the keeper stands, 0.8 m in front of the line. A
        // height of 10000 therefore means 1 m above the ground there.
        PlaceBall(from, KickTo(from, goal + out * 8 / 10 + IntVector3(0, aside, height), speed));
    }

    /// A throw-in.
    void Throw()
    {
        Begin({kFirst, kSecond}, [this](MatchPlayer& player, ActionCandidateList& list) {
            const MatchPlayer& other = Player(&player == &Player(kFirst) ? kSecond : kFirst);
            // The thrower waits until 300 ms have passed, and the throw is offered only while he
            // is the forced owner of the ball. After that he just faces the other player.
            if (match->ForcedBallOwner() == &player && match->SimTime() > 300)
                list.push_back(Kick(HighPass, player, &other));
            list.push_back(MakeCandidate(Movement, player, (other.Position() - player.Position()).NormalizedOr({}), 0));
        });
        Player(kFirst).PlaceAt({0, GameDefines::pitchHalfHL, 0}, {});
        // The receiver is 2 m along the line and 12 m inside the pitch.
        Player(kSecond).PlaceAt({20000, GameDefines::pitchHalfHL - 120000, 0}, {});
        Player(kFirst).Body().StartBallHoldIdle();
    }

    /// A slide at a ball that rolls by.
    void Slide()
    {
        Begin({kFirst}, [this](MatchPlayer& player, ActionCandidateList& list) {
            // Aims at where the ball will be in 300 ms, and slides once that point is less than
            // 1.8 m away. After a touch he chases the ball instead of sliding again.
            const IntVector3 toBall = match->ball.PredictL(300).Flat() - player.Position();
            if (toBall.Length() < 18000 && Touches(kFirst) == 0)
                list.push_back(MakeCandidate(Sliding, player, toBall.NormalizedOr({}), 8));
            list.push_back(Chase(player));
        });
        Player(kFirst).PlaceAt({-100000, 0, 0}, {});
        // The ball starts 3 m beside the player's line and rolls towards it at 3 m/s, so it gets
        // there after about a second, while he comes from 10 m away.
        PlaceBall({0, -30000, BallFlight::kGroundHeight}, {0, 30000, 0});
    }

    /// A running player is brought down from the side; the higher the level, the harder the fall. With level 0 he runs
    /// on.
    void Fall(int32_t level, SFix agility = 1)
    {
        Begin({kFirst}, [](MatchPlayer& player, ActionCandidateList& list) {
            list.push_back(MakeCandidate(Movement, player, IntVector3::AxisX, 8));
        });
        Player(kFirst).GetPlayerData().SetStat(PlayerStat::PhyAgility, agility, true);
        Player(kFirst).PlaceAt({-100000, 0, 0}, {});
        // Lies 20 m to the side, out of the runner's way.
        PlaceBall({0, 200000, BallFlight::kGroundHeight});
        // Lets the player get into his run before the trip. The caller's own steps then show the
        // fall.
        for (int tick = 0; tick < 150; ++tick)
            Step();
        Player(kFirst).RequestTrip(IntVector3::AxisY, level);
    }

    /// Makes all players run about and try random actions with the ball. A few slide or charge.
    static void MakeWild(Match& wild)
    {
        State(wild).isBallInPlay = true;
        // The callback is stored in the match that it refers to, so the match must stay at the
        // same address.
        wild.inputs.drill = [&wild](const MatchPlayerBase& person, ActionCandidateList& list) {
            if (person.GetPlayerIndex() >= kMaxPlayers) return false; // an official
            MatchPlayer& player = *wild.PlayerByIndex(person.GetPlayerIndex());
            const auto second = static_cast<uint32_t>(wild.SimTime() / 1000);
            // The seed changes once a second, so a player draws from the same sequence in each
            // tick of that second, and a run can be repeated. Player 4 at 2500 ms gets 2 * 31 + 4
            // * 1001 = 4066.
            FixRandom random(second * 31 + player.GetPlayerIndex() * 1001);
            const auto oneIn = [&](int32_t n) { return random.Range(0, n) == 0; };
            const auto turned = [&](IntVector3 direction, int32_t most) {
                return direction.RotatedXYL(random.Range(-most, most));
            };
            const bool holdsBall = wild.ForcedBallOwner() == &player;
            for (const PlayerAction action :
                 {Sliding, Charge, Interfere, FakeShot, BallControl, Trap, ShortPass, HighPass, Shot}) {
                // Slides and charges come up once in 30 draws, the others once in 3. A player who
                // has to hold the ball is offered all of them, so that he gets rid of it.
                if (!oneIn(action == Sliding || action == Charge ? 30 : 3) && !holdsBall) continue;
                // Up to 0.8 rad to either side of where he faces.
                const IntVector3 direction = turned(player.FacingDirection(), 8000);
                ActionCandidate candidate = MakeCandidate(action, player, direction, random.Range(0, 8));
                candidate.target.aimDirection = candidate.target.launchDirection = direction;
                candidate.target.kickPower = candidate.target.kickStrength = SFix::kDotTwo;
                list.push_back(candidate);
            }
            if (player.IsGoalkeeper()) list.push_back(MakeCandidate(Deflect, player, {}, 0));
            const IntVector3 toBall = wild.ball.PredictL(300).Flat() - player.Position();
            // Half of the draws lead to where the ball will be in 300 ms, the rest in any
            // direction, since 31416 is half a turn either way.
            const IntVector3 direction =
                oneIn(2) ? toBall.NormalizedOr(IntVector3::AxisX) : turned(IntVector3::AxisX, 31416);
            // Added without a draw, so the list is never empty.
            list.push_back(MakeCandidate(Movement, player, direction, 8));
            return true;
        };
    }

    // Instructions for players

    static ActionCandidate MakeCandidate(PlayerAction action, const MatchPlayer& player, IntVector3 direction,
                                         SFix speed)
    {
        ActionCandidate candidate;
        candidate.action = action;
        candidate.hasDirection = candidate.hasTargetPosition = true;
        candidate.desiredDirection = direction;
        candidate.desiredSpeed = speed;
        // A point 10 m away for a direction of normal length. A zero direction gives the player's
        // own position.
        candidate.targetPosition = player.Position() + direction * 10;
        return candidate;
    }
    /// A pass to the receiver, or a shot.
    ActionCandidate Kick(PlayerAction action, MatchPlayer& player, const MatchPlayer* receiver)
    {
        // Without a receiver the target is the middle of the goal that the player's team attacks.
        const IntVector3 goal{GameDefines::pitchHalfWL * player.GetTeam().AttackSide(), 0, 0};
        const IntVector3 toTarget = (receiver ? receiver->Position() : goal) - player.Position();
        ActionCandidate candidate = MakeCandidate(action, player, toTarget.NormalizedOr(IntVector3::AxisX), 5);
        candidate.target.aimDirection = candidate.target.launchDirection = candidate.desiredDirection;
        candidate.target.kickPower = candidate.target.kickStrength = SFix::kDotSix;
        candidate.target.autoDirection = candidate.target.autoPower = 1;
        // A pass is worked out further by BuildKick, which gets the target with the values set
        // above. It therefore has to come after them. A shot keeps those values as they are.
        if (receiver) {
            candidate.target.suggestedReceiver = receiver->GetPlayerIndex();
            AiEvaluator::BuildKick(player, SpecialMove::None, action, candidate.target, false, receiver);
        }
        return candidate;
    }

private:
    using Think = std::function<void(MatchPlayer&, ActionCandidateList&)>;

    // Has to be the first step of a scene: it replaces the match, so anything placed before, and
    // any reference to an earlier player, is lost.
    void Begin(std::vector<PlayerIndex> players, Think think)
    {
        cast = std::move(players);
        // The instructions depend on the number of touches, which must start at zero.
        contacts.clear();
        match = MakeMatch();
        State(*match).isBallInPlay = true;
        State(*match).shownClock = 1000; // at 0, players without the ball would stand at ease
        // Everyone outside the cast is made inactive, so nobody else can interfere.
        for (PlayerIndex player = 0; player < kMaxPlayers; ++player)
            State(Player(player)).isActive = std::ranges::find(cast, player) != cast.end();
        match->inputs.drill = [this, think](const MatchPlayerBase& person, ActionCandidateList& list) {
            if (person.GetPlayerIndex() >= kMaxPlayers) return false; // an official
            think(Player(person.GetPlayerIndex()), list);
            return true;
        };
    }

    /// Returns a run to the point where the player can meet the ball.
    ActionCandidate Chase(const MatchPlayer& player)
    {
        constexpr int64_t kSpeed = 70; // 0.1 mm per ms
        const auto ballAt = [this](int32_t ms) { return match->ball.PredictL(ms).Flat(); };
        int32_t ms = 0;
        // Looks, in steps of 50 ms, for the first moment at which the player could have reached
        // the ball at 7 m/s. For a ball at rest 7 m away, 70000 > 70 * ms holds until ms is 1000.
        // If there is no such moment, he heads for the place at 2900 ms.
        while (ms < 2900 && IntVector3::Distance(ballAt(ms), player.Position()) > kSpeed * ms)
            ms += 50;
        const IntVector3 toBall = ballAt(ms) - player.Position();
        // Slows to 3 within 0.8 m of the meeting point, so that he doesn't run past it.
        return MakeCandidate(Movement, player, toBall.NormalizedOr(IntVector3::AxisX), toBall.Length() < 8000 ? 3 : 8);
    }

    /// Returns the velocity of a kick with this speed over the ground that comes nearest to the target.
    static IntVector3 KickTo(IntVector3 from, IntVector3 to, int32_t speed)
    {
        IntVector3 best;
        int64_t least = INT64_MAX;
        // Tries 24 upward speeds from 0 to 11.5 m/s and follows the flight of each, while the
        // speed over the ground stays the same.
        for (int64_t rise = 0; rise < 120000; rise += 5000) {
            const IntVector3 kick = (to - from).Flat().NormalizedOr({}) * speed + IntVector3(0, 0, rise);
            BallMotion ball{from, kick};
            // Runs until the ball is as far from its start as the target is over the ground.
            // Nothing else ends the loop, so `speed` must be enough to carry the ball there.
            while ((ball.position - from).SqrLength() < (to - from).Flat().SqrLength())
                BallFlight::Step(ball);
            const int64_t off = IntVector3::Distance(ball.position, to);
            // Of two equally good kicks the flatter one stays, because it was tried first.
            if (off < least) least = off, best = kick;
        }
        return best;
    }

    // The players of the current scene, set by Begin. Step looks for contacts of these alone.
    std::vector<PlayerIndex> cast;
};

} // namespace drevan
