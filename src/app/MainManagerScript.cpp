#include "app/MainManager.h"
#include "script/Class.h"

namespace drevan {

void RegisterMainManager(script::State& state)
{
    using Root = MainManager;
    script::Class<Root>(state, "Quorvel.MainManager")
        .Base<Manager>()
        .StaticProperty("Instance", &Root::Instance)
        .Function("OnApplicationPause", &Root::OnApplicationPause)
        .Function("SetAudio", &Root::SetAudio)
        .Function("LoadSceneBattle", &Root::LoadSceneBattle)
        .Function("EnterSceneBattle", &Root::EnterSceneBattle)
        .Function("BackToSceneMain", &Root::BackToSceneMain)
        .Function("DispatchTeamData", &Root::DispatchTeamData)
        .Function("SetWaitLoginMsg", &Root::SetWaitLoginMsg)
        .Function("IsMatchStart", &Root::IsMatchStart)
        .Function("SetAutoMode", &Root::SetAutoMode)
        .Function("SetDelayMode", &Root::SetDelayMode)
        .ReadOnlyField("destination", &Root::destination)
        .ReadOnlyField("matchSeed", &Root::matchSeed)
        .ReadOnlyField("mySide", &Root::mySide)
        .ReadOnlyField("isWatched", &Root::isWatched)
        .ReadOnlyField("hasRival", &Root::hasRival)
        .Field("IP", &Root::IP)
        .Field("port", &Root::port)
        .Field("ServerID", &Root::ServerID)
        .Field("ServerName", &Root::ServerName)
        .Field("dialogSkip", &Root::dialogSkip)
        .Field("tutorialDebug", &Root::tutorialDebug)
        .Field("skipGuide", &Root::skipGuide)
        .Field("recorderDefine", &Root::recorderDefine)
        .Field("practiceDifficulty", &Root::practiceDifficulty)
        .Field("debugSideID", &Root::debugSideID)
        .Field("firstTimeOpen", &Root::firstTimeOpen)
        .ReadOnlyField("projectName", &Root::projectName)
        .ReadOnlyField("logstore", &Root::logstore)
        .ReadOnlyField("serviceAddr", &Root::serviceAddr)
        .ReadOnlyField("LoadEnd", &Root::LoadEnd)
        .ReadOnlyField("LoginSuc", &Root::LoginSuc)
        .ReadOnlyField("ConnectGameServerSuc", &Root::ConnectGameServerSuc)
        .ReadOnlyField("SyncClientTime", &Root::SyncClientTime)
        .ReadOnlyField("SyncServerTime", &Root::SyncServerTime)
        .ReadOnlyField("ServerTimeZone", &Root::ServerTimeZone)
        .ReadOnlyField("PingTime", &Root::PingTime)
        .ReadOnlyField("IsSKIP_BATTLE", &Root::IsSKIP_BATTLE)
        .ReadOnlyField("IsApplicationQuit", &Root::IsApplicationQuit)
        .ReadOnlyField("SDKInited", &Root::SDKInited)
        .Property("DontDestoryRoot",
                  [](const Root& root) { return root.DontDestoryRoot ? &root.DontDestoryRoot->transform : nullptr; });
}

} // namespace drevan
