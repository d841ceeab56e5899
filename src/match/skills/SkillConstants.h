#pragma once

#include "math/SFix.h"

#include <array>
#include <map>
#include <memory>
#include <vector>

namespace drevan {

namespace Config {
class Table;
struct MatchDefineDefine;
struct PlayerBuffDefine;
} // namespace Config
class MatchData;
struct MatchConstants;

/// What a buff adds to one attribute.
struct BuffProperty {
    bool isGreen = false;
    int32_t stat = 0;      ///< a PlayerStat, or a StatKind if `isGreen`
    bool isFactor = false; ///< the value is a share of the player's own attribute
    int32_t divisor = 100; ///< by which the value has to be divided
    int32_t value = 0;     ///< from the table; 0 if it is worked out when the buff is given
};

struct BuffDefinition {
    const Config::PlayerBuffDefine* row;
    std::vector<BuffProperty> properties; ///< a value that is worked out when the buff is given comes first
    bool isTransformed = false;           ///< the first property has such a value
};

/// Values of the configuration that abilities need in a match.
struct SkillConstants {
    struct Region {
        SFix least, most;
        SFix Limit(SFix value) const { return SFix::Clamp(value, least, most); }
    };

    SkillConstants(const MatchConstants& constants, const MatchData& data);

    std::shared_ptr<const Config::Table> table;
    SFix defenseFactor, critBaseEffect, damagePercentLowerLimit;
    Region damagePercentRegion, critDamagePercentRegion, campDamagePercentRegion;
    std::array<SFix, 2> teamPowerFactor = {}; ///< by side
    std::map<int32_t, BuffDefinition> buffs;

    const BuffDefinition* FindBuff(int32_t id) const
    {
        const auto found = buffs.find(id);
        return found == buffs.end() ? nullptr : &found->second;
    }
    /// Returns by what share a team's abilities have more or less effect because of its power; 0 if both teams are
    /// about equal.
    static SFix TeamPowerFactor(int32_t ownPower, int32_t otherPower, const Config::MatchDefineDefine& row);
};

} // namespace drevan
