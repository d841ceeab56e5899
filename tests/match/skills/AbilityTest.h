#pragma once

#include "data/PitchAreaMgr.h"
#include "match/PosedMatch.h"
#include "match/skills/SkillEventXmlReader.h"
#include "match/skills/SkillUtil.h"
#include "math/FixLiteral.h"

#include <deque>

namespace drevan {

constexpr PlayerIndex kMate = 7, kStriker = 9, kKeeper = 11, kOpponent = 13;

/// An ability with events that are written in the test.
class TestAbility : public EventSkill {
public:
    TestAbility(MatchPlayer& player, const std::string& events, AbilityProfile profile)
        : EventSkill(player.GetTeam(), player.GetPlayerIndex(), std::move(profile))
    {
        const auto keepTime = [&](SkillUtil::Parameters p) { return SkillUtil::GetKeepTime(player, p); };
        SetEvents(SkillEventXmlReader::ReadEvents("<Ability>" + events + "</Ability>", "test.xml", keepTime));
    }
};

// Build the elements of an ability file from their numbers, which SkillKinds.h lists.
inline std::string Attributes(int id, const std::string& rest)
{
    return " ID='" + std::to_string(id) + "' Name='' Comment='' Color='1,2,3' " + rest + "/>";
}
inline std::string Condition(int id, const std::string& values = "")
{
    return "<Condition" + Attributes(id, "StrValue='" + values + "'");
}
inline std::string Action(int id, const std::string& attributes = "") { return "<Action" + Attributes(id, attributes); }
/// An event that also reacts to triggers from outside the ability. `out` is the trigger that it raises afterwards.
inline std::string On(SkillTrigger trigger, const std::string& steps, int out = 0)
{
    return "<Event ID='" + std::to_string(static_cast<int>(trigger)) + "' Name='' Comment=''><PreEvent PreEvent='1'/>" +
           steps + "<OutEvent OutEvent='" + std::to_string(out) + "'/></Event>";
}

/// A striker has the ball in the opponents' half, with an opponent 5 m in front of him and everybody else far away.
class AbilityTest : public PosedMatch {
protected:
    AbilityTest()
    {
        auto& state = State(*match);
        state.isBallInPlay = state.hasKickedOff = true;
        match->JumpToMinute(8);
        EXPECT_EQ(match->PlayingTime(), 20000);
        PitchAreaMgr::Init(*ConfigMgr::Instance().Table());
        state.ballOwner = kStriker;
        State(match->referee).active = false;
        for (PlayerIndex i = 0; i < kMaxPlayers; ++i)
            PlacePlayer(i, {-300000, i * 20000 - 200000, 0});
        PlacePlayer(kKeeper, {520000, 0, 0});
        PlacePlayer(kStriker, {200000, 50000, 0});
        PlacePlayer(kOpponent, {250000, 42000, 0});
        PlaceBall({205000, 50000, 0});
        State(match->TeamAt(0)).activePlayer = kStriker;
        State(match->TeamAt(1)).activePlayer = kOpponent;
    }

    ~AbilityTest() override { PitchAreaMgr::Clear(); }

    /// Adds an ability with these events to a player.
    TestAbility& Give(PlayerIndex player, const std::string& events, int32_t id = 7000)
    {
        AbilityProfile profile = {.id = id, .kind = SkillKind::Technich, .displayName = "Test"};
        profile.rageRequire = {10, 0, 100};
        profile.cooldown = 10000;
        profile.activeTime = 3000;
        return abilities.emplace_back(Player(player), events, profile);
    }
    std::deque<TestAbility> abilities;
};

} // namespace drevan
