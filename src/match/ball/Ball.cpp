#include "match/ball/Ball.h"

#include "match/Match.h"

namespace drevan {

IntVector3 Ball::PredictL(int32_t ms) const
{
    return state.predictedPositions[std::clamp(ms / 10, 0, BallState::kSteps - 1)];
}

} // namespace drevan
