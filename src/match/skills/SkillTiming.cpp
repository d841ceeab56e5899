// How long abilities last, how their cooldowns change, and how much energy they add to a routine.

#include "match/Match.h"
#include "match/skills/SkillUtil.h"
#include "math/GameLog.h"

namespace drevan::SkillUtil {

// The result is the base duration times 1 + atan(excess / 30) * weight / 100, so the gain flattens
// out for very high attributes. With a base of 2000, an attribute of 1.0 and a weight of 50, the
// excess is 30, atan(1) is about 0.785, and the effect lasts about 2785 ms.
int32_t GetKeepTime(const MatchPlayer& player, Parameters p)
{
    if (p.size() != 3) return 0;
    const int32_t base = p[0], weight = p[2];
    // Without a weight the attribute plays no part, and a negative base still gives 0.
    if (base == 0 || weight == 0) return std::max(base, 0);
    const int32_t excess = SFix::ToInt(player.GetPropertyValue(p[1], false) * 100 - 70); // over 70
    const SFix factor = 1 + SFix::Atan(SFix::FromRatio(excess, 30)) * weight / 100;
    return std::max(SFix::ToInt(SFix(base) * factor), 0);
}

SFix GetStrategyEnergy(const MatchPlayer& player, Parameters factors)
{
    constexpr int32_t kByLevel = 0, kByProperty = 1;
    SFix energy;
    // Reads triples of source, a and b; an incomplete triple at the end is ignored.
    for (; factors.size() >= 3; factors = factors.subspan(3)) {
        const int32_t a = factors[1], b = factors[2];
        switch (factors[0]) {
        case kByProperty: energy += player.GetPropertyValue(a, false) * b / 100; break;
        // Level 1 gives just a. At level 5, a = 5 and b = 50 give 5 + 4 * 50 / 100 = 7.
        case kByLevel: energy += a + (player.GetPlayerData().Level - 1) * b / 100; break;
        default: GameLog::Error("Unknown source {} in TacticEnergyFactor", factors[0]);
        }
    }
    return energy;
}

uint64_t ChangeCooldown(uint64_t cooldownEnd, uint64_t cooldownLength, int32_t mode, int32_t amount)
{
    const auto size = static_cast<uint64_t>(std::abs(int64_t{amount}));
    // In percent mode, a length of 8000 and an amount of -25 end the cooldown 2000 ms earlier.
    const uint64_t change = mode == 1 ? size : cooldownLength * size / 100;
    if (amount >= 0) return cooldownEnd + change;
    // The times are unsigned, so a larger cut has to stop at 0 or it would wrap to a huge end
    // time.
    return change > cooldownEnd ? 0 : cooldownEnd - change;
}

} // namespace drevan::SkillUtil
