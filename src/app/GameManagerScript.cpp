/*
 * Makes the steps of GameManager available to scripts, which can start the chain at any of the
 * registered steps and watch Initialize to learn when it is done. The functions for the
 * application package are forwarded to the appPackage member, so scripts see them as functions of
 * the manager itself.
 */
#include "app/GameManager.h"
#include "script/Class.h"

namespace drevan {

void RegisterGameManager(script::State& state)
{
    using Manager = GameManager;
    // In this function, Manager is the alias for GameManager, so the base class has to be written
    // as drevan::Manager. The two flags are registered by address and are thus the same variables
    // that C++ sets.
    script::Class<Manager>(state, "Quorvel.GameManager")
        .Base<drevan::Manager>()
        .StaticField("Initialize", &Manager::Initialize)
        .StaticField("FontInitialize", &Manager::FontInitialize)
        .Property("extractFinish", [](const Manager&) { return std::string(); }) // always empty; scripts may read it
        .Function("Init", &Manager::Init)
        .Function("CheckVersionCallBack", &Manager::CheckVersionCallBack)
        .Function("CheckExtractResource", &Manager::CheckExtractResource)
        .Function("CheckUpdate", &Manager::CheckUpdate)
        .Function("GetUpdateResInfo", &Manager::GetUpdateResInfo)
        .Function("UpdateResource", &Manager::UpdateResource)
        .Function("InitFont", &Manager::InitFont)
        .Function("LoadFontCallBack", &Manager::LoadFontCallBack)
        .Function("Clear", &Manager::Clear)
        .Function("LoadStoryAsset", &Manager::LoadStoryAsset)
        .Function("UnloadStoryAsset", &Manager::UnloadStoryAsset)
        .Function("DownLoadApk", [](Manager& manager) { manager.appPackage.DownLoadApk(); })
        .Function("CheckApkInstallPermission",
                  [](Manager& manager) { return manager.appPackage.CheckApkInstallPermission(); })
        .Function("SetInstallPermission", [](Manager& manager) { manager.appPackage.SetInstallPermission(); });
}

} // namespace drevan
