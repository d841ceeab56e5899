/*
 * Sets up what scripts need to work with match data: the demonstration tables in ConfigMgr and
 * PitchAreaMgr, a fresh MatchSetting, and the script types. The managers are shared by the whole
 * program, so the destructor empties them again.
 */
#include "data/DemoScripts.h"

#include "data/ConfigMgr.h"
#include "data/DemoTables.h"
#include "data/MatchSetting.h"
#include "data/PitchAreaMgr.h"
#include "engine/Facade.h"
#include "engine/Files.h"
#include "Folders.h"
#include "script/TestScripts.h"

namespace drevan {

void RegisterSFix(script::State& state);
void RegisterSVector3(script::State& state);
void RegisterVector3(script::State& state);
void RegisterColour(script::State& state);
void RegisterIsDirtyClass(script::State& state);
void RegisterPlayerData(script::State& state);
void RegisterFormationEntry(script::State& state);
void RegisterCoachTacticRoutineInfo(script::State& state);
void RegisterTeamData(script::State& state);
void RegisterMatchSetting(script::State& state);

// The engine member is declared before state and so exists already when the script manager is
// added to its facade.
DemoScripts::DemoScripts() : state(engine.facade->AddManager<TestScripts>("LuaManager").state)
{
    // Read from disk once and shared by all later instances.
    static const auto tables = DemoTables();
    ConfigMgr::Instance().ReadBinDone(tables);
    PitchAreaMgr::Init(*tables);
    MatchSetting::Reset();

    RegisterSFix(state);
    RegisterSVector3(state);
    RegisterVector3(state);
    RegisterColour(state);
    RegisterIsDirtyClass(state);
    RegisterPlayerData(state);
    RegisterFormationEntry(state);
    RegisterCoachTacticRoutineInfo(state);
    RegisterTeamData(state);
    RegisterMatchSetting(state);
    // Tries the name as given first, and then with ".lua" added.
    state.SetLoader([](const std::string& name) {
        const auto text = engine::ReadFile(DREVAN_SOURCE_DIR "/content/scripts/" + name);
        return text ? text : engine::ReadFile(DREVAN_SOURCE_DIR "/content/scripts/" + name + ".lua");
    });
}

DemoScripts::~DemoScripts()
{
    // The engine and its script state are still alive here, since members are destroyed after this
    // body.
    MatchSetting::Reset();
    PitchAreaMgr::Clear();
    ConfigMgr::Instance().Clear();
}

} // namespace drevan
