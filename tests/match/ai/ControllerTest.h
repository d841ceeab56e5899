#pragma once

#include "animation/HumanoidAnimation.h"
#include "match/PosedMatch.h"

namespace drevan {

inline void PrintTo(const IntVector3& v, std::ostream* out) { *out << v.ToString(); }

/// Open play on a pitch with only those players whom the test puts there. All are fresh, have 0.7 in every attribute,
/// and have no preferences. Side 0 belongs to the user and attacks towards +x. Positions and speeds are in metres.
class ControllerTest : public PosedMatch {
protected:
    ControllerTest()
    {
        for (PlayerIndex i = 0; i < kMaxPlayers; ++i) {
            State(Player(i)).isActive = false;
            const auto set = [&](PlayerStat first, PlayerStat end, SFix value) {
                for (auto stat = static_cast<int>(first); stat < static_cast<int>(end); ++stat)
                    Player(i).GetPlayerData().SetStat(static_cast<PlayerStat>(stat), value, true);
            };
            set(PlayerStat::TechShortPass, PlayerStat::SpecialShotAngle, SFix::kDotSeven);
            set(PlayerStat::SpecialDribbleBias, PlayerStat::TaticEnergyAdd, 0);
        }
        State(*match).isBallInPlay = true;
        State(*match).difficulty = 1;
        PutBall({});
    }

    static constexpr IntVector3 Metres(double x, double y, double z = 0)
    {
        const auto scaled = [](double metres) {
            return static_cast<int64_t>(metres * 10000 + (metres < 0 ? -0.5 : 0.5));
        };
        return {scaled(x), scaled(y), scaled(z)};
    }

    /// Sets an attribute so that its effective value, with all bonuses and fatigue, is the given one.
    void SetStat(MatchPlayer& player, PlayerStat stat, float value)
    {
        player.GetPlayerData().SetStat(stat, 1, true);
        player.GetPlayerData().SetStat(stat, value / player.GetStat(stat), true);
    }

    /// Brings on another player of this side with this role. His current clip is already over, so he can act at once.
    MatchPlayer& Put(int32_t side, PlayerRole role, IntVector3 position, IntVector3 velocity = {})
    {
        for (MatchPlayer* player : match->TeamAt(side).Players()) {
            if (player->IsActive() || player->GetFormationEntry().role != role) continue;
            State(*player).isActive = true;
            State(*player).formationSlot = player->GetPlayerIndex() % GameDefines::kPlayerNum;
            PlacePlayer(player->GetPlayerIndex(), position, velocity);
            State(player->Body()).plan.frame = player->Humanoid().CurrentAnimation().FrameCount();
            return *player;
        }
        ADD_FAILURE() << "no such player";
        return Player(0);
    }

    /// Places the ball, and sets its prediction to a straight line for the next three seconds.
    void PutBall(IntVector3 position, IntVector3 velocity = {})
    {
        BallState& ball = State(match->ball);
        ball.now.position = position;
        ball.now.velocity = velocity;
        for (int32_t i = 0; i < BallState::kSteps; ++i)
            ball.predictedPositions[i] = position + velocity * i / 100;
    }

    /// Puts the ball at the player's feet, as if he had had it for `ms`.
    void GiveBall(MatchPlayer& player, int32_t ms = 0)
    {
        PutBall(player.Position() + player.FacingDirection() * 3 / 10);
        State(*match).ballOwner = player.GetPlayerIndex();
        State(*match).possessingSide = State(*match).lastTouchTeamIndex = player.TeamIndex();
        TeamState& side = State(player.GetTeam());
        side.activePlayer = side.lastToucher = player.GetPlayerIndex();
        State(player).possessionTime = ms;
    }

    /// Updates when each player reaches the ball, and how much space he has.
    void UpdateReach()
    {
        Look();
        for (const int32_t side : {0, 1, 0}) { // side 0 again, as its result depends on that of side 1
            const SFix momentum = match->TeamAt(side).Momentum();
            match->TeamAt(side).UpdateBallReach();
            State(match->TeamAt(side)).momentum = momentum;
            for (MatchPlayer* player : match->TeamAt(side).Players())
                if (player->IsActive()) player->UpdateRangeState();
        }
    }

    /// Lets everybody see the pitch as it is now, without delay.
    PerceptionFrame Look()
    {
        State(*match).lastRestartTime = match->SimTime();
        match->CapturePerception();
        return match->PerceptionFrameAt(0);
    }
};

} // namespace drevan
