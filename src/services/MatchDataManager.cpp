/*
 * Holds the two teams and the statistics of a match between the scripts and the simulation, and
 * turns the outcome into texts. InitMatchTeamData creates or reuses the match data and fills both
 * sides; the functions for teams, shirts and players then change it, and CanPlay checks it before
 * the start. Most access goes through MatchData(), which waits for running ticks first, so that a
 * tick doesn't change the data meanwhile. mySideID is the user's side, 0 or 1, and the opponent's
 * side is 1 - mySideID.
 */
#include "services/MatchDataManager.h"

#include "data/AppConst.h"
#include "data/ConfigMgr.h"
#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "match/MatchContent.h"
#include "match/teams/MatchTeam.h"
#include "math/GameLog.h"
#include "script/Value.h"
#include "services/Util.h"

#include <cmath>

namespace drevan {

// Constructor and destructor are defined here because the header only declares MatchContent, and
// unique_ptr needs the complete type to delete it.
MatchDataManager::MatchDataManager() = default;
MatchDataManager::~MatchDataManager() = default;

// The type is written as drevan::MatchData because inside the class the method of the same name
// hides it.
const std::shared_ptr<drevan::MatchData>& MatchDataManager::MatchData() const
{
    if (const Launch* launch = Launch::Instance()) launch->AwaitTicks();
    return matchData;
}

const MatchContent* MatchDataManager::Content()
{
    // A failed read leaves `content` null, so the next call tries again.
    if (!content) content = MatchContent::Read(Util::DataPath() + "animations.morva3d");
    return content.get();
}

void MatchDataManager::ForgetContent() { content = nullptr; }

bool MatchDataManager::CanPlay()
{
    const MatchSetting& setting = MatchSetting::Instance();
    // The order matters: the teams are dereferenced only after the check that there is match data.
    if (Content() && matchData && MatchTeam::CanPlay(*matchData->GetTeamData(0), setting.MatchPlayer1) &&
        MatchTeam::CanPlay(*matchData->GetTeamData(1), setting.MatchPlayer2))
        return true;
    engine::Log::Error("Can't start a match: clips, teams or line-ups are missing");
    return false;
}

void MatchDataManager::InitMatchTeamData(const script::Table& myTeam, const script::Table& otherTeam)
{
    const int32_t mySide = myTeam.Get<int32_t>("Side"), otherSide = otherTeam.Get<int32_t>("Side");
    // Both conditions are needed: sides 2 and -1 would pass the second one alone, and 0 and 0 the
    // first. The check comes before any change, so a wrong call leaves the previous match data
    // intact.
    if ((mySide != 0 && mySide != 1) || otherSide != 1 - mySide) {
        GameLog::Error("{} and {} aren't valid sides for two teams", mySide, otherSide);
        return;
    }
    mySideID = mySide;
    // Existing data is reset rather than replaced, so whoever holds the shared pointer sees the
    // new teams too. MatchData() also waits for the ticks before the reset.
    if (MatchData())
        matchData->Reset(true);
    else
        matchData = std::make_shared<drevan::MatchData>(0, 0);
    matchData->SetTeamData(mySide, std::make_shared<TeamData>(myTeam));
    matchData->SetTeamData(otherSide, std::make_shared<TeamData>(otherTeam));
}

void MatchDataManager::InitMatchData()
{
    // Afterwards there is no match data at all until InitMatchTeamData creates it.
    MatchSetting::Instance().ClearTeamBuff();
    UnloadData();
}

void MatchDataManager::UnloadData()
{
    // Only this reference is dropped; the data lives on while somebody else still holds the shared
    // pointer.
    matchData = nullptr;
    mySideID = 0;
}

void MatchDataManager::ResetMatchData()
{
    if (!MatchData()) return;
    // The steps up to the move need the old mySideID to find the user's team, so it becomes 0 only
    // after them.
    matchData->RestoreTeam(mySideID);
    if (mySideID == 1) matchData->SetTeamData(0, matchData->GetTeamData(1));
    mySideID = 0;
    matchData->Reset(true);
}

void MatchDataManager::ResetDefaultTeamData()
{
    // Without match data the condition fails at once and nothing happens.
    for (int32_t side = 0; MatchData() && side < 2; ++side) {
        // The id and name have to be copied before SetTeamData puts the new team in the old one's
        // place.
        const auto& old = matchData->GetTeamData(side);
        auto team = std::make_shared<TeamData>(old->DatabaseID);
        team->Name = old->Name;
        matchData->SetTeamData(side, std::move(team));
    }
}

std::shared_ptr<TeamData> MatchDataManager::GetTeamData(int32_t side) const
{
    // This is the common check for the functions below: they only test for null, as the error has
    // been logged here.
    if (MatchData() && (side == 0 || side == 1)) return matchData->GetTeamData(side);
    GameLog::Error("There is no team on side {}", side);
    return nullptr;
}

int32_t MatchDataManager::GetTeamID(int32_t side) const
{
    const auto team = GetTeamData(side);
    // 0 stands for "no team", which InitTeamColor relies on.
    return team ? team->DatabaseID : 0;
}

void MatchDataManager::ChangeTeamID(int32_t id, int32_t side)
{
    const auto old = GetTeamData(side);
    if (!old) return;
    // If the team already has this id, its data is kept, but it is still marked as changed and the
    // shirts are chosen again.
    if (old->DatabaseID != id) {
        const std::vector<script::Value> results = Util::CallMethod("Game", "CreateNPCTeamData", {id, side});
        const auto table = results.empty() ? script::Table() : results[0].As<script::Table>();
        // An id of 0 means that the scripts supplied no team. The old one then stays, and neither
        // the setting nor the shirts are touched.
        if (table.Get<int32_t>("DatabaseID") == 0) {
            GameLog::Error("The scripts don't know team {}", id);
            return;
        }
        matchData->SetTeamData(side, std::make_shared<TeamData>(table));
    }
    // The team is fetched again because `old` may no longer be the one on this side. The mark
    // makes CheckTeamData request side 0 anew.
    GetTeamData(side)->IsDirty = true;
    if (side == 1) GetEngine().settings.SetInt(AppConst::SettingKey("AI_TeamID"), id);
    InitTeamColor();
}

void MatchDataManager::ChangeTeamData(const script::Table& team) { Util::CallMethod("Game", "ChangeTeamData", {team}); }

void MatchDataManager::CheckTeamData()
{
    const auto team = GetTeamData(0);
    if (mySideID != 0 || (team && team->IsDirty)) Util::CallMethod("Network", "OnCSGetTeamData");
}

void MatchDataManager::ChangeTeamShirt(const std::vector<int32_t>& pool, int32_t side)
{
    if (const auto team = GetTeamData(side)) team->SetTeamShirtPool(pool);
}

void MatchDataManager::InitTeamColor()
{
    // This also ensures that neither GetTeamData call below returns null.
    if (GetTeamID(0) == 0 || GetTeamID(1) == 0) {
        GameLog::Log("初始化球队颜色需要两支队伍都有合法ID");
        return;
    }
    const int32_t other = 1 - mySideID;
    const Shirts shirts = CalculateTeamShirtType(GetTeamData(mySideID)->ShirtIDPool, GetTeamData(other)->ShirtIDPool);
    // The result is relative to the user, not to sides 0 and 1, so it is stored by way of
    // mySideID.
    MatchSetting::Instance().SetTeamShirtID(mySideID, shirts.own);
    MatchSetting::Instance().SetTeamShirtID(other, shirts.other);
}

MatchDataManager::Shirts MatchDataManager::CalculateTeamShirtType(const std::vector<int32_t>& own,
                                                                  const std::vector<int32_t>& other)
{
    if (own.size() < 2 || other.size() < 2) {
        engine::Log::Warning("Both teams need two shirts to choose from");
        // The defaults in Shirts are used here, own 1 and other 3, whatever the pools contain.
        return {};
    }
    const auto table = ConfigMgr::Instance().Table();
    const auto typeOf = [&](int32_t shirt) {
        const Config::TeamShirtDefine* row = table->GetTeamShirtByID(shirt);
        // A shirt without a row gets type 0, so two unknown shirts count as a clash.
        return row ? row->ShirtColorType : 0;
    };
    // Types 2 and 3 count as the same colour.
    const auto isTwoOrThree = [](int32_t type) { return type == 2 || type == 3; };
    const int32_t ownType = typeOf(own[0]), otherType = typeOf(other[0]);
    const bool clash = ownType == otherType || (isTwoOrThree(ownType) && isTwoOrThree(otherType));
    if (!clash) return {own[0], other[0]};
    // Normally the opponent changes to the second shirt. If the own type is 2 and the opponent's
    // types are 3 and 2, that wouldn't help, so the own team changes instead. With 3 and 1, the
    // opponent changes.
    if (isTwoOrThree(ownType) && isTwoOrThree(typeOf(other[1]))) return {own[1], other[0]};
    return {own[0], other[1]};
}

void MatchDataManager::SwitchPlayersIndex(int32_t side, int32_t index1, int32_t type1, int32_t index2, int32_t type2)
{
    if (const auto team = GetTeamData(side)) team->SwitchPlayers(index1, type1, index2, type2);
}

void MatchDataManager::SwitchPlayers(int32_t side, int32_t databaseID1, int32_t databaseID2)
{
    const auto team = GetTeamData(side);
    if (!team) return;
    // Both players have to be found before anything is swapped.
    if (team->GetPlayerDataByDatabaseID(databaseID1, false) && team->GetPlayerDataByDatabaseID(databaseID2, false))
        team->SwapPlayers(databaseID1, databaseID2);
    else
        GameLog::Log("队伍{} 18人大名单不包含{} 和{}", side, databaseID1, databaseID2);
}

std::vector<std::string> MatchDataManager::GetMatchEndTeamStatistical() const
{
    // Waits for the ticks by way of MatchData(); the static overload works on whatever data it is
    // given and doesn't wait.
    return MatchData() ? GetMatchEndTeamStatistical(*matchData) : std::vector<std::string>();
}

std::vector<std::string> MatchDataManager::GetMatchEndTeamStatistical(const drevan::MatchData& data)
{
    const MatchStats& stats = data.State();
    // In the default rounding mode nearbyint rounds halves to the even number, so a share of 0.125
    // gives 12.
    const auto percent = [](float share) { return static_cast<int32_t>(std::nearbyint(share * 100)); };

    // Scripts may have set fewer than two values.
    std::vector<int32_t> possession = data.FakeTeamPossessionPercent, passes = data.FakeTeamPassPercent;
    possession.resize(2);
    passes.resize(2);
    // A first value of 0 means that no possession was preset, and both values are then calculated.
    if (possession[0] == 0) {
        // The extra 1000 ms keep the divisor above zero when nobody has had the ball, which gives
        // 100% and 0%. With 29000 and 30000 ms the result is 50% each. The second value is 100
        // minus the first, so rounding can't spoil the sum.
        const float own = static_cast<float>(stats.possessionMs[0] + 1000);
        const float other = static_cast<float>(stats.possessionMs[1]);
        possession = {percent(own / (own + other)), 100 - percent(own / (own + other))};
    }
    // Here too the first value decides for both sides. A side without passes is left out to avoid
    // dividing by zero. 7 successful passes out of 9 give 78%.
    if (passes[0] == 0) {
        for (int32_t side = 0; side < 2; ++side) {
            if (stats.pass[side] > 0)
                passes[side] =
                    percent(static_cast<float>(stats.passSuccess[side]) / static_cast<float>(stats.pass[side]));
        }
    }

    std::vector<std::string> texts;
    // Appends the text for side 0 and then side 1. Row n of a side is therefore at index 2 * n +
    // side, such as 3 for the shots of side 1, and the order of the calls below fixes what readers
    // find where.
    const auto add = [&](auto&& text) {
        for (int32_t side = 0; side < 2; ++side)
            texts.push_back(text(side));
    };
    add([&](int32_t side) { return fmt::format("{}%", possession[side]); });
    add([&](int32_t side) { return fmt::format("{}({})", stats.shots[side], stats.shotsForGoal[side]); });
    add([&](int32_t side) { return fmt::format("{}({})", stats.fouls[side], stats.offsides[side]); });
    add([&](int32_t side) { return std::to_string(stats.corners[side]); });
    add([&](int32_t side) { return std::to_string(stats.freekicks[side]); });
    add([&](int32_t side) { return fmt::format("{}%", passes[side]); });
    return texts;
}

uint32_t MatchDataManager::GetMatchActualTimeMs() const
{
    const Launch* launch = Launch::Instance();
    return launch ? static_cast<uint32_t>(launch->Clocks().simTime) : 0;
}

std::string MatchDataManager::GetFormatMatchTimeMs() const
{
    const Launch* launch = Launch::Instance();
    // The comparison relies on the order of the enum: the values that count as an early end have
    // to come after MatchEnd.
    const bool endedEarly = MatchSetting::Instance().MatchEndType > MatchEndType::MatchEnd;
    if (endedEarly || !launch) return "90:00";
    uint64_t clock = launch->Clocks().shownClock;
    if (launch->IsOver()) clock = std::max(clock, GameDefines::kSecondHalfTime); // even if the rest was only simulated
    return Util::FormatMatchTime(clock);
}

std::string MatchDataManager::GetUserTeamName() const
{
    return matchData ? matchData->GetTeamData(mySideID)->Name : "NoName";
}

std::string MatchDataManager::GetTeamLogoUrl(int32_t icon) const
{
    const Config::UserPicDefine* row = ConfigMgr::Instance().Table()->GetUserPicByID(icon);
    if (!row) engine::Log::Warning("UserPic has no row {} for a team's crest", icon);
    // An unknown icon still gives a usable address, with the picture "club_2113".
    return "ui://CrestAtlasAl/" + (row ? row->Pic : "club_2113");
}

std::map<std::string, std::string>
MatchDataManager::GetBattleHeadAtlas(const std::map<std::string, std::string>& atlases) const
{
    std::map<std::string, std::string> needed;
    for (int32_t side = 0; MatchData() && side < 2; ++side) {
        for (const auto& player : matchData->GetTeamData(side)->GetPlayers()) {
            const auto atlas = atlases.find(player->HeadIconAtlas);
            // Players who share an atlas add it only once, and atlases that the caller didn't list
            // are skipped.
            if (atlas != atlases.end()) needed.insert(*atlas);
        }
    }
    return needed;
}

} // namespace drevan
