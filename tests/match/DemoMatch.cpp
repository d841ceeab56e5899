/*
 * Builds real matches from the demonstration scripts and lets tests run and rearrange them.
 * MakeMatch first sees to the ability files and the script module, then sets up the constants and
 * two new squads, and creates the match from them. All matches share one set of animations, while
 * each has its own MatchData, which this object keeps.
 */
#include "match/DemoMatch.h"

#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "engine/Facade.h"
#include "engine/Files.h"
#include "engine/TestPackages.h"
#include "Folders.h"

#include <filesystem>

namespace drevan {

const MatchContent& DemoContent()
{
    // Read at the first call and kept until the program ends.
    static const auto content = MatchContent::Read(DREVAN_BUILD_DIR "/PackagedAssets/animations.morva3d");
    return *content;
}

// MakeMatch already stores into `datas`, so that member has to be declared before `match`.
DemoMatch::DemoMatch() : match(MakeMatch()) {}

DemoMatch::~DemoMatch() = default;

engine::PackageWriter& DemoMatch::AbilityFiles()
{
    const char* const key = "ResourceManager";
    auto* packages = engine.facade->GetManager<TestPackages>(key);
    // The package is filled once. Later calls return the same one, so a file that a test changes
    // stays changed for the next match.
    if (!packages) {
        packages = &engine.facade->AddManager<TestPackages>(key);
        for (const auto& file : std::filesystem::directory_iterator(DREVAN_SOURCE_DIR "/content/abilities"))
            packages->contents["configxml.morva3d"].Add(file.path().filename().string(),
                                                        *engine::ReadFile(file.path().string()));
    }
    return packages->contents["configxml.morva3d"];
}

std::unique_ptr<Match> DemoMatch::MakeMatch(const std::function<void(MatchConstants&)>& change, int32_t define)
{
    AbilityFiles();
    state.Run("require('logic.MatchModule')", "test");
    MatchSetting& setting = MatchSetting::Instance();
    setting.SetMatchDefine(define);
    MatchConstants constants = MatchConstants::SetUp(setting);
    constants.seed = 7;
    // Runs after the defaults are set, so a test can replace even the seed.
    change(constants);
    // The match is given a reference to this data. Holding it by pointer keeps its address when
    // the vector grows.
    datas.push_back(std::make_unique<MatchData>(Squad("Home"), Squad("Away")));
    return std::make_unique<Match>(constants, *datas.back(), DemoContent());
}

std::shared_ptr<TeamData> DemoMatch::Squad(const std::string& which)
{
    return Make<TeamData>("return TeamData.New(require('logic.Squads')." + which + "())");
}

void DemoMatch::Run(Match& match, int ticks)
{
    for (int i = 0; i < ticks; ++i) {
        match.StopSlowMotion(); // or some ticks would be skipped
        match.AdvanceTimeTarget();
        match.PreTick();
        match.Tick();
    }
}

void DemoMatch::PlacePlayer(PlayerIndex index, IntVector3 position, IntVector3 velocity)
{
    // The second argument is a point to face: one step along the velocity, or along the x axis for
    // a player who stands.
    Player(index).PlaceAt(position, position + velocity.NormalizedOr(IntVector3::AxisX));
    State(Player(index).Body()).motion.velocity = velocity;
    // The speed repeats the length of the velocity, so the two have to be set together.
    State(Player(index).Body()).motion.speed = FixMath::Unscaled(velocity.Length());
}

void DemoMatch::PlaceBall(IntVector3 position, IntVector3 velocity)
{
    match->ball.SetPosition(position);
    // A ball without velocity is just put down and gets no touch.
    if (velocity != IntVector3()) match->ball.Touch(velocity, PlayerAction::None, nullptr);
}

} // namespace drevan
