#pragma once

#include "animation/HumanoidAnimation.h"
#include "match/PosedMatch.h"

namespace drevan {

inline void PrintTo(const IntVector3& v, std::ostream* out) { *out << v.ToString(); }

/// A pitch with nobody on it but those whom a test puts there. Places and speeds are in metres.
class MindTest : public PosedMatch {
protected:
    MindTest()
    {
        for (PlayerIndex i = 0; i < kMostPlayers; ++i)
            State(Player(i)).IsActive = false;
        PutBall({});
    }

    static constexpr IntVector3 Metres(double x, double y, double z = 0)
    {
        const auto scaled = [](double metres) {
            return static_cast<int64_t>(metres * 10000 + (metres < 0 ? -0.5 : 0.5));
        };
        return {scaled(x), scaled(y), scaled(z)};
    }

    /// Somebody of that side with that role who isn't on the pitch yet; his clip is over.
    MatchPlayer& Put(int32_t side, PlayerRole role, IntVector3 position, IntVector3 velocity = {})
    {
        for (MatchPlayer* player : match->TeamAt(side).Players()) {
            if (player->IsActive() || player->GetFormationEntry().role != role) continue;
            State(*player).IsActive = true;
            State(*player).formationSlot = player->GetPlayerIndex() % GameDefines::kPlayerNum;
            Pose(player->GetPlayerIndex(), position, velocity);
            State(player->Body()).plan.frame = player->Humanoid().CurrentAnimation().FrameCount();
            return *player;
        }
        ADD_FAILURE() << "no such player";
        return Player(0);
    }

    /// Lets the ball go straight on for the next three seconds.
    void PutBall(IntVector3 position, IntVector3 velocity = {})
    {
        BallState& ball = State(match->ball);
        ball.now.position = position;
        ball.now.velocity = velocity;
        for (int32_t i = 0; i < BallState::kSteps; ++i)
            ball.predictedPositions[i] = position + velocity * i / 100;
    }

    /// Everybody sees the pitch as it is.
    PerceptionFrame Look()
    {
        State(*match).LastRestartTime = match->SimTime();
        match->CapturePerception();
        return match->PerceptionFrameAt(0);
    }
};

} // namespace drevan
