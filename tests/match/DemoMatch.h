#pragma once

#include "data/DemoScripts.h"
#include "data/MatchData.h"
#include "engine/TestPackages.h"
#include "match/Match.h"
#include "match/MatchContent.h"

#include <filesystem>
#include <optional>

namespace drevan {

/// What all matches of a test program are played with.
inline const MatchContent& DemoContent()
{
    static const auto content = MatchContent::Read(DREVAN_BUILD_DIR "/game/scripts/quorvel/animations.morva3d");
    return *content;
}

/// A real match of the two demonstration squads, in which anybody can be put anywhere.
class DemoMatch : public DemoScripts {
public:
    DemoMatch() : match(MakeMatch()) {}

    /// The ability files, from which each match reads what its players can do.
    engine::PackageWriter& AbilityFiles()
    {
        const char* const key = "ResourceManager";
        auto* packages = engine.facade->GetManager<TestPackages>(key);
        if (!packages) {
            packages = &engine.facade->AddManager<TestPackages>(key);
            for (const auto& file : std::filesystem::directory_iterator(DREVAN_SOURCE_DIR "/content/abilities"))
                packages->contents["configxml.morva3d"].Add(file.path().filename().string(),
                                                            *engine::ReadFile(file.path().string()));
        }
        return packages->contents["configxml.morva3d"];
    }

    /// Another one, with squads of its own.
    std::unique_ptr<Match> MakeMatch(
        const std::function<void(MatchConstants&)>& change = [](MatchConstants&) {}, int32_t define = 1)
    {
        AbilityFiles();
        state.Run("require('logic.MatchModule')", "test");
        MatchSetting& setting = MatchSetting::Instance();
        setting.SetMatchDefine(define);
        MatchConstants constants = MatchConstants::FromSettings(setting);
        constants.seed = 7;
        constants.skipsReplay = true; // nobody is there to watch
        change(constants);
        datas.push_back(std::make_unique<MatchData>(Squad("Home"), Squad("Away")));
        const MatchContent& content = DemoContent();
        return std::make_unique<Match>(constants, Match::Parts{*datas.back(), content.animations, content.rig});
    }
    std::shared_ptr<TeamData> Squad(const std::string& which)
    {
        return Make<TeamData>("return TeamData.New(require('logic.Squads')." + which + "())");
    }

    static void Run(Match& match, int ticks)
    {
        for (int i = 0; i < ticks; ++i) {
            match.StopSlowMotion(); // nobody watches
            match.AdvanceTimeTarget();
            match.PreTick();
            match.Tick();
        }
    }
    void Run(int ticks) { Run(*match, ticks); }

    MatchPlayer& Player(PlayerIndex index) { return *match->PlayerByIndex(index); }
    template <class Object>
    static auto& State(Object& object)
    {
        return StateAccess::Of(object);
    }
    /// Puts a player there; he goes on with that velocity as long as nothing else moves him.
    void Pose(PlayerIndex index, IntVector3 position, IntVector3 velocity = {})
    {
        Player(index).PlaceAt(position, position + velocity.NormalizedOr(IntVector3::AxisX));
        State(Player(index).Body()).motion.velocity = velocity;
        State(Player(index).Body()).motion.speed = FixMath::Unscaled(velocity.Length());
    }
    void PoseBall(IntVector3 position, IntVector3 velocity = {})
    {
        match->ball.SetPosition(position);
        if (velocity != IntVector3()) match->ball.Touch(velocity, PlayerAction::None, nullptr);
    }

private:
    std::vector<std::unique_ptr<MatchData>> datas;

public:
    std::unique_ptr<Match> match;
};

} // namespace drevan
