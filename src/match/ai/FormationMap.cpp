#include "match/ai/FormationMap.h"

#include "data/ConfigTable.h"
#include "data/PitchAreaMgr.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

namespace AiEvaluator {

namespace {

int64_t Blend(int64_t from, int64_t to, SFix share) { return SFix::ToLong((1 - share) * from + share * to); }

/// How near a position is to a focus: 1 at the focus, 0 at a distance of the block's whole length or more.
SFix Nearness(int64_t focus, int64_t at, int64_t length)
{
    return 1 - SFix::Clamp(SFix(std::abs(focus - at)) / std::abs(length), 0, 1);
}

/// Moves a point towards the ball. Points more than 50 m away stay where they are.
IntVector3 DrawnToBall(IntVector3 point, IntVector3 ball, SFix strength)
{
    const IntVector3 toBall = (ball - point) * IntVector3(10000, 8000, 0);
    const SFix distance = SFix(toBall.Length()) / 500000;
    if (distance >= 1) return point;
    // Points within 20 m of the ball are pulled a little more, most of all at 7.5 m.
    const SFix ring = 1 - FixMath::InverseLerp(SFix::Abs(distance - 0.15_fix), 0, 0.25_fix);
    const SFix ease = FixMath::SineEase(1 - distance, 0.3_fix) + ring * 0.1_fix;
    const SFix share = SFix::Clamp(ease, 0, 1) * strength * (1 - distance);
    const IntVector3 target = {ball.x, ball.y * 7 / 10 + point.y * 3 / 10, ball.z};
    return point * (1 - share) + target * share;
}

} // namespace

IntVector3 MapFormationSlot(const MatchPlayer& player, const FormationBlock& block)
{
    const FormationEntry& entry = block.useCoveredSlot ? player.OwnFormationEntry() : player.GetFormationEntry();
    IntVector3 slot = IntVector3::FromSVector3(entry.position);

    // Midfielders move towards the back or the front of the block.
    if (block.midfieldFocusStrength > 0) {
        const SFix middle = FixMath::Unscaled(std::clamp<int64_t>(10000 - std::abs(12 * slot.x) / 10, 0, 10000));
        slot.x = Blend(slot.x, SFix::ToLong((block.midfieldFocus * 2 - 1) * 10000),
                       block.midfieldFocusStrength * FixMath::SineEase(middle, 1));
    }

    const int64_t length = block.xMax - block.xMin, width = block.yMax - block.yMin;
    // Slots beyond three quarters of the half width go to the edge of the block.
    const int64_t across = -player.GetTeam().OwnGoalSide() * (slot.y * 4 / 3) / 2 + 5000;
    int64_t x = block.xMin + (slot.x / 2 + 5000) * length / 10000;
    int64_t y = std::clamp(block.yMin + across * width / 10000, block.yMin, block.yMax);

    if (length != 0 && block.focusXStrength > 0) {
        const SFix wave = 0.5_fix - SFix::Cos(Nearness(block.focusX, x, length) * SFix::kPi) * 0.5_fix;
        x = Blend(x, block.focusX, block.focusXStrength * SFix::Pow(wave, 0.8_fix));
    }
    if (width != 0 && block.focusYStrength > 0) {
        const SFix wide = SFix(std::abs(block.focusY)) / GameDefines::pitchHalfHL;
        y = Blend(y, block.focusY,
                  block.focusYStrength * Nearness(block.focusY, y, width) * (0.2_fix + wide * 0.8_fix));
    }
    const IntVector3 point = {x, y, slot.z};
    return block.microStrength > 0 ? DrawnToBall(point, block.microFocus, block.microStrength) : point;
}

int32_t ClassifyCrossZone(const MatchTeam& team)
{
    const Config::AIConfigDefine* config = team.GetMatch().skillConstants.table->GetAIConfigByID(1);
    if (!config) return 0;

    // The configuration gives the zones in metres on a pitch of standard size, with the attacked goal at +x.
    const IntVector3 place = team.ActivePlayer().Position();
    const int64_t x = place.x * team.AttackSide() * PitchAreaMgr::FieldWidth() * 10000 / (GameDefines::pitchHalfWL * 2);
    const int64_t y = place.y * PitchAreaMgr::FieldHeight() * 10000 / (GameDefines::pitchHalfHL * 2);
    const auto isIn = [&](const std::vector<int32_t>& corners) {
        const auto between = [](int64_t v, int64_t a, int64_t b) {
            return std::min(a, b) * 10000 < v && v < std::max(a, b) * 10000;
        };
        return corners.size() == 4 && between(x, corners[0], corners[2]) && between(y, corners[1], corners[3]);
    };
    return isIn(config->CrossZoneA1) ? 1 : isIn(config->CrossZoneA2) ? 2 : 0;
}

} // namespace AiEvaluator

} // namespace drevan
