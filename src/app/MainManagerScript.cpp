/*
 * Makes the application's root usable from scripts: one registration function publishes its
 * fields, its methods and a long row of small adapters under a single class. A script fetches the
 * root from the static property Instance and calls it. Most adapters hand the call straight on to
 * the object that does the work, such as the level manager, the server list, the clock or the
 * telemetry. Start options and the results of the start-up can be read but not written, while the
 * chosen server and the developers' switches are open to both.
 */
#include "app/account/CountryCheck.h"
#include "app/MainManager.h"
#include "app/scenes/LevelManager.h"
#include "app/SystemLanguage.h"
#include "app/telemetry/Telemetry.h"
#include "data/GameDefines.h"
#include "script/Class.h"
#include "services/AtlasManager.h"
#include "services/LoadingTexts.h"

namespace drevan {

namespace {

/// Returns the name of a log type, given its number in scripts.
const char* LogTypeOf(size_t number)
{
    // The position in this array is the number that scripts pass to HandleLog, so 0 is "Error" and
    // 3 is "Log". Reordering the names would relabel the scripts' messages.
    constexpr const char* kTypes[] = {"Error", "Assert", "Warning", "Log", "Exception"};
    // A number past the end counts as an error: 5 gives "Error" just as 0 does.
    return kTypes[number < std::size(kTypes) ? number : 0];
}

} // namespace

// Registration only stores the adapters; their bodies run later, when a script calls them. By then
// `telemetry` must be set and `serverTime` must hold a value, because the adapters for reports and
// for the clock dereference them without a check. AddServerInfo and ConvertSystemLanguageToIndex
// are registered twice on purpose, with different parameter types: a table or a role for the
// first, a code or an enum value for the second.
void RegisterMainManager(script::State& state)
{
    using Root = MainManager;
    // The included list expands to one Value call per language, in the middle of this chain of
    // calls. The macro takes the script's name and the C++ enumerator from the same word, so the
    // two can't drift apart, and it ignores the code. Unknown is added by hand after the list.
    script::Enum(state, "SystemLanguage")
#define LANGUAGE(name, code) .Value(#name, SystemLanguage::name)
#include "app/SystemLanguage.inc"
#undef LANGUAGE
        .Value("Unknown", SystemLanguage::Unknown);
    // Scripts find the class by this string. It is independent of the C++ namespace, so renaming
    // that namespace must not change it.
    script::Class<Root> root(state, "Quorvel.MainManager");
    // The quoted names are the scripts' interface and have to stay as they are, even if a C++
    // member is renamed. LoginSuc and ConnectGameServerSuc are read-only as fields because scripts
    // change them through functions: LoginSuccess, OnDisconnected and the two connection reports
    // below. DontDestoryRoot is handed out as its transform, or as null while there is no such
    // object.
    root.Base<Manager>()
        .StaticProperty("Instance", &Root::Instance)
        .Function("OnApplicationPause", &Root::OnApplicationPause)
        .Function("SetAudio", &Root::SetAudio)
        .Function("HideResLoadView", &Root::HideResLoadView)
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
        .ReadOnlyField("IsSKIP_BATTLE", &Root::IsSKIP_BATTLE)
        .ReadOnlyField("IsApplicationQuit", &Root::IsApplicationQuit)
        .ReadOnlyField("SDKInited", &Root::SDKInited)
        .Property("DontDestoryRoot",
                  [](const Root& root) { return root.DontDestoryRoot ? &root.DontDestoryRoot->transform : nullptr; });

    // Navigation between the login, the menus and matches
    root.Function("BackToSceneMain", [](Root& root) { root.LevelManager()->ToMenu(); })
        .Function("LoadSceneBattle",
                  [](Root& root, int32_t side, int32_t difficulty, bool /*otherSideAuto: see SetAutoMode*/,
                     uint32_t seed) { root.LevelManager()->ToMatch(side, difficulty, seed); })
        .Function("ReLogin", [](Root& root) { root.LevelManager()->ToLogin(); })
        .Function("EnterSceneBattle", [](Root& root) { root.LevelManager()->BeginMatch(); })
        .Function("LeaveMatch", [](Root& root) { root.LevelManager()->LeaveMatch(); })
        .Function("IsMatchStart", [](Root& root) { return root.LevelManager()->InMatch(); })
        .Function("ConnectGameServerSuccess",
                  [](Root& root, bool suc) {
                      // Set before OnLogin runs, so that code called from there already sees the
                      // new state. A failure clears the flag and does nothing more.
                      root.ConnectGameServerSuc = suc;
                      if (suc) root.LevelManager()->OnLogin();
                  })
        .Function("ReconnectGameServerSuccess",
                  [](Root& root, bool suc) {
                      // Shares the flag with the first connection but goes on to OnReconnect, so
                      // that regaining a lost connection isn't handled as a new login.
                      root.ConnectGameServerSuc = suc;
                      if (suc) root.LevelManager()->OnReconnect();
                  })
        .Function("DispatchTeamData",
                  [](Root& root, const script::Table& team, bool isNew) { root.LevelManager()->OnTeam(team, isNew); })
        .Function("SetWaitLoginMsg", [](Root& root, bool waits) { root.LevelManager()->SetWaitLoginMsg(waits); });

    // The running match
    root.Function("SetAutoMode",
                  [](Root&, int32_t side, bool autoMode) {
                      // Launch::Instance() can be null, for which the call is dropped silently;
                      // scripts needn't check for a running match first.
                      if (Launch* launch = Launch::Instance()) launch->SetRemoteAutoMode(side, autoMode);
                  })
        .Function("SetDelayMode", [](Root&, int32_t /*side*/, int32_t level, uint64_t /*actualMs*/, int32_t wait) {
            // The side and the measured delay are accepted to fit the scripts' argument list but
            // not used. A call with side 1, level 2, 350 ms and wait 40 arrives as SetDelayMode(2,
            // 40).
            if (Launch* launch = Launch::Instance()) launch->SetDelayMode(level, wait);
        });

    // The account
    root.Function("LoginSuccess", &Root::LoginSuccess)
        .Function("OnDisconnected", &Root::OnDisconnected)
        .Function("SetSDKInited", &Root::SetSDKInited)
        .Function("CheckIP", [](Root& root) { root.StartRoutine(CheckCountry()); })
        .Function("AddServerInfo", [](Root& root, const script::Table& server) { root.servers.Add(server); })
        .Function("AddServerInfo", [](Root& root, const ServerRoleInfo& role) { root.servers.Add(role); })
        .Function("GetServerInfo", [](Root& root, int id) { return root.servers.Get(id); })
        .Function("CheckHotFix", [](Root& root) { root.LevelManager()->CheckVersion(); })
        .Function("FixRes", &Root::FixRes);

    // The server's clock
    root.Function("GetClientTimeStampms", [](const Root& root) { return root.serverTime->ClientNow(); })
        .Function("GetServerTimeStampms", [](const Root& root) { return root.serverTime->Now(); })
        .Function("SyncTimeFunc", [](Root& root, const std::string& server, const std::string& client,
                                     int zone) { root.serverTime->Sync(server, client, zone); })
        .Function("StarHeartBeat", [](Root& root) { root.serverTime->StartHeartBeat(); })
        .Function("StopHeartBeat", [](Root& root) { root.serverTime->StopHeartBeat(); })
        .Property("SyncClientTime", [](const Root& root) { return root.serverTime->SyncClientTime; })
        .Property("SyncServerTime", [](const Root& root) { return root.serverTime->SyncServerTime; })
        .Property("ServerTimeZone", [](const Root& root) { return root.serverTime->ServerTimeZone; })
        .Property("PingTime", [](const Root& root) { return root.serverTime->PingTime; });

    // Reports
    root.Function("OnGameStart", [](Root& root) { root.telemetry->OnGameStart(); })
        .Function("SendGuideLog", [](Root& root, const std::string& guide,
                                     const std::string& step) { root.telemetry->SendGuideLog(guide, step); })
        .Function("SendMatchLog", [](Root& root, const std::string& panel) { root.telemetry->SendMatchLog(panel); })
        .Function("HandleLog", [](Root& root, const std::string& text, const std::string& trace,
                                  size_t type) { root.telemetry->HandleLog(text, trace, LogTypeOf(type)); })
        .Function("SendData", [](Root&, std::string url) { return Telemetry::SendData(std::move(url)); })
        .Function("SetSendLog", [](Root& root, bool send) { root.telemetry->SetSendLog(send); })
        .Function(
            "SetLogUserInfo",
            [](Root& root, const ServerRoleInfo& role) { root.telemetry->SetUser(role.roleName, role.roleLevel); })
        .Function("UpdateLogUserInfo", [](Root& root, const script::Table& user) {
            // Does the same as SetLogUserInfo, but takes a plain table with the keys "userName"
            // and "userLevel" instead of a role. Both end in SetUser, so the later call decides
            // whom the reports name.
            root.telemetry->SetUser(user.Get<std::string>("userName"), user.Get<int>("userLevel"));
        });

    // Functions of other classes, which scripts expect here
    root.Function("ConvertSystemLanguageToCode", [](Root&, SystemLanguage language) { return CodeOf(language); })
        .Function("ConvertSystemLanguageToIndex",
                  [](Root&, const std::string& code) { return LoadingTexts::ColumnOf(code); })
        .Function("ConvertSystemLanguageToIndex",
                  [](Root&, SystemLanguage language) {
                      // Unlike CodeOf, this chooses Korean (column 3) for an unknown language.
                      return language == SystemLanguage::Unknown ? 3 : LoadingTexts::ColumnOf(CodeOf(language));
                  })
        .Function("InitAtals",
                  [](Root& root, const script::Table& sets, const AtlasManager::Atlases& packages) {
                      // The manager is looked up at the time of the call, not during registration,
                      // so it needn't exist yet when the class is registered.
                      root.AtlasManager()->InitAtals(sets, packages);
                  })
        .Function("EnterGloryUnLoadAtals",
                  [](Root& root) { root.AtlasManager()->UnLoadAtlas(AtlasManager::SceneAtlas::EnterGloryDel); })
        .Function("GetStatFromString",
                  [](Root&, const std::string& name) { return GameDefines::GetStatFromString(name); })
        .Function("GetGreenStatFromString",
                  [](Root&, const std::string& name) { return GameDefines::GetGreenStatFromString(name); })
        .Function("GetBannerConfig", [](Root&) { return std::string(); });
}

} // namespace drevan
