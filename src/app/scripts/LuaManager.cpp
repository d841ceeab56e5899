/*
 * Owns the state in which the scripts run, starts them and passes them the engine's steps.
 * OnCreate prepares the state, InitStart opens the packages and runs Main, and only a successful
 * start sets loop, which lets the three step methods reach the scripts. The scripts may bring
 * about Close while they run, so InitStart and the step methods hold their own reference to the
 * state.
 */
#include "app/scripts/LuaManager.h"

#include "app/scripts/ScriptClasses.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "script/State.h"

#include <utility>

namespace drevan {

LuaManager* Base::LuaManager() const { return facade().GetManager<drevan::LuaManager>("LuaManager"); }

namespace {
constexpr const char* kPackages[] = {"lua",
                                     "lua_math",
                                     "lua_system",
                                     "lua_system_reflection",
                                     "lua_morvaengine",
                                     "lua_common",
                                     "lua_logic",
                                     "lua_module",
                                     "lua_config",
                                     "lua_view",
                                     "lua_popwindow",
                                     "lua_controller",
                                     "lua_misc",
                                     "lua_protobuf",
                                     "lua_3rd_cjson",
                                     "lua_3rd_luabitop",
                                     "lua_3rd_pbc",
                                     "lua_3rd_pblua",
                                     "lua_3rd_sproto"};
}

void LuaManager::OnCreate()
{
    lua = std::make_shared<script::State>();
    // The loader keeps a plain pointer to this manager, so the state mustn't look for scripts once
    // the manager is gone.
    lua->SetLoader([this](const std::string& name) { return loader.ReadFile(name); });
    lua->RunRoutinesOn(*this);
    RegisterScriptClasses(*lua);
}

bool LuaManager::InitStart()
{
    const auto state = lua;
    if (!state) return false;
    for (const std::string package : kPackages)
        loader.AddBundle(engine::AssetPackage::FileName(std::string(LuaLoader::kFolder) + package));
    // Main is called only if its file ran. If Close is called meanwhile, lua is empty afterwards,
    // but the local reference keeps the state alive until this returns.
    const bool ran = state->RunFile("Main.lua") && state->Call("Main");
    if (!lua) engine::Log::Error("The scripts closed themselves during their start");
    return loop = ran && lua;
}

void LuaManager::DoFile(const std::string& filename)
{
    if (lua) lua->RunFile(filename);
}

void LuaManager::LuaGC()
{
    if (lua) lua->CollectGarbage();
}

void LuaManager::Close()
{
    loop = false;
    lua.reset();
}

void LuaManager::OnFixedStep()
{
    // A set loop implies a state, since Close clears both.
    if (const auto state = lua; loop) state->FixedStep(engine::Clock::kFixedStep);
}

void LuaManager::OnFrame()
{
    // Collecting comes first, so that resources released by dead script objects can be unloaded in
    // the next line. Both happen even while loop is false.
    if (std::exchange(isCollectionDue, false)) LuaGC();
    if (std::exchange(isUnloadingDue, false)) GetEngine().resources.ClearUnused();
    if (const auto state = lua; loop) state->Frame(GetEngine().clock.FrameTime());
}

void LuaManager::OnLateFrame()
{
    if (const auto state = lua; loop) state->LateFrame();
}

} // namespace drevan
