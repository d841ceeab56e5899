/*
 * Turns the configuration into the numbers and buff definitions that abilities use during one
 * match. The constructor scales the limits, works out a power factor for each team and then makes
 * a BuffDefinition from each usable buff row. For that, AddProperties decides which attributes a
 * row names, and AddProperty looks each one up and appends it. The definitions point into the
 * configuration table, so the shared pointer in `table` has to live as long as they do.
 */
#include "match/skills/SkillConstants.h"

#include "data/ConfigMgr.h"
#include "data/MatchData.h"
#include "match/MatchConstants.h"
#include "math/GameLog.h"

namespace drevan {

namespace {

using Config::PlayerBuffDefine;

/// Adds a value for the attribute with that ID to the buff. Returns false if there is no such attribute.
bool AddProperty(const Config::Table& table, int32_t id, int32_t value, BuffDefinition& buff)
{
    constexpr int32_t kHundredths = 1, kFactor = 2;
    const auto add = [&](const auto* row, bool isGreen, int32_t addType) {
        // The divisor tells how to read the stored value: 2500 stands for 25 with divisor 100, and
        // for 0.25 with divisor 10000.
        buff.properties.push_back(
            {isGreen, row->PropertyNum, addType == kFactor, row->PropertyType == kHundredths ? 100 : 10000, value});
        return true;
    };
    if (id < GameDefines::KGreenPropStartID) {
        const auto* row = table.GetPropertyListByID(id);
        // PropertyType does two jobs for a plain attribute: type 1 gives divisor 100, and type 2
        // gives a factor with divisor 10000. Combat rows have AddType for the second choice.
        return row && add(row, false, row->PropertyType);
    }
    const auto* row = table.GetPropertyListCombatByID(id);
    return row && add(row, true, row->AddType);
}

/// Adds the row's attributes to the buff. Returns false if one of them doesn't exist. Lists of the wrong length are
/// left out.
bool AddProperties(const Config::Table& table, const PlayerBuffDefine& row, BuffDefinition& buff)
{
    const std::vector<int32_t>&transform = row.PropTransform, &ids = row.BuffPropID, &values = row.BuffPropVal;
    if (Config::First(transform) != 0 && transform.size() != 4) {
        GameLog::Error("Buff {} needs four numbers in PropTransform", row.ID);
    } else if (Config::First(transform) != 0) {
        // This has to run before the attributes of BuffPropID are added, because `isTransformed`
        // refers to the first property.
        if (!AddProperty(table, transform[3], 0, buff)) return false;
        buff.isTransformed = true;
    }
    const int32_t first = Config::First(ids);
    if (first == 0) return true;
    if (first < 0) { // all attributes of one kind
        for (const Config::PropertyListDefine& property : table.PropertyList) {
            // The negated number is a PropertyType: -2 picks the plain attributes of type 2 whose
            // StatType isn't 0. They all get the first number of BuffPropVal.
            const bool isMeant = property.StatType != 0 && property.PropertyType == -first;
            if (isMeant && property.ID < GameDefines::KGreenPropStartID)
                AddProperty(table, property.ID, Config::First(values), buff);
        }
        return true;
    }
    if (ids.size() != values.size()) {
        GameLog::Error("Buff {} needs one value in BuffPropVal for each attribute", row.ID);
        return true;
    }
    // A failure can leave the buff half filled, so the caller must discard it, as the constructor
    // does.
    for (size_t i = 0; i < ids.size(); ++i)
        if (!AddProperty(table, ids[i], values[i], buff)) return false;
    return true;
}

} // namespace

SkillConstants::SkillConstants(const MatchConstants& constants, const MatchData& data)
    : table(ConfigMgr::Instance().Table())
{
    const auto share = [](int32_t value) { return SFix::FromRatio(value, 10000); };
    const auto region = [&](const auto& pair) { return Region{share(pair.first), share(pair.second)}; };
    const Config::Variables& variables = table->Variables;
    defenseFactor = share(variables.DefenseFactor);
    critBaseEffect = share(variables.CriBaseEffect);
    damagePercentLowerLimit = share(variables.DamegePercentLowerLimit);
    damagePercentRegion = region(variables.DamegePercentRegion);
    critDamagePercentRegion = region(variables.CriDamegePercentRegion);
    campDamagePercentRegion = region(variables.CampDamegePercentRegion);

    const int32_t powers[] = {data.GetTeamData(0)->TeamPower, data.GetTeamData(1)->TeamPower};
    // Without a row for the match, both factors keep their initial 0 and team power changes
    // nothing here.
    if (const auto* row = constants.defineId == 0 ? nullptr : table->GetMatchDefineByID(constants.defineId))
        teamPowerFactor = {TeamPowerFactor(powers[0], powers[1], *row), TeamPowerFactor(powers[1], powers[0], *row)};

    for (const PlayerBuffDefine& row : table->PlayerBuff) {
        BuffDefinition buff = {&row, {}, false};
        if (AddProperties(*table, row, buff))
            buffs.emplace(row.ID, std::move(buff));
        else
            GameLog::Error("Buff {} names an attribute that doesn't exist", row.ID);
    }
}

SFix SkillConstants::TeamPowerFactor(int32_t ownPower, int32_t otherPower, const Config::MatchDefineDefine& row)
{
    const auto percent = [](const std::vector<int32_t>& list, size_t i) {
        return i < list.size() ? SFix::FromRatio(list[i], 100) : SFix();
    };
    const SFix ratio = SFix::FromRatio(ownPower, otherPower);
    const SFix least = percent(row.InvalidRegion, 0), most = percent(row.InvalidRegion, 1);
    SFix factor;
    // Only the distance beyond the region counts. With a region of 90 to 110 and a Formula1Factor2
    // of 2, a power ratio of 0.8 gives (0.8 - 0.9) / 2 = -0.05, which Formula1Region then limits.
    if (ratio < least)
        factor = (ratio - least) / SFix(row.Formula1Factor2);
    else if (ratio > most)
        factor = (ratio - most) / SFix(row.Formula1Factor1);
    return SFix::Clamp(factor, percent(row.Formula1Region, 0), percent(row.Formula1Region, 1));
}

} // namespace drevan
