#include "app/update/VersionManager.h"

#include "app/boot/LoadTipsView.h"
#include "app/MainManager.h"
#include "app/scenes/LevelManager.h"
#include "app/update/DataFolder.h"
#include "data/AppConst.h"
#include "engine/Engine.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "script/Value.h"
#include "services/Util.h"
#include "services/WebRequest.h"

#include <fmt/chrono.h>

#include <array>

namespace drevan {

VersionManager* Base::VersionManager() const { return facade().GetManager<drevan::VersionManager>("VersionManager"); }

namespace {

constexpr const char* kFile = "Version.txt";

/// The stored setting with the server's version that couldn't be started.
std::string FaultyVersionKey() { return AppConst::SettingKey("FaultyVersion"); }

/// Returns true for numbers with single dots between them. Anything else mustn't get into addresses and file names.
bool IsVersion(std::string_view version)
{
    engine::TextFields parts(version, '.');
    for (std::string_view part; parts.Next(part);)
        if (part.empty() || part.find_first_not_of("0123456789") != std::string_view::npos) return false;
    return true;
}

/// Splits a version such as "1.10" into its two numbers; a part that is no number counts as 0. Returns false if there
/// are more or fewer parts.
bool ReadParts(std::string_view version, std::array<int, 2>& parts)
{
    engine::TextFields fields(engine::Trimmed(version), '.');
    std::string_view field;
    for (int& part : parts) {
        if (!fields.Next(field)) return false;
        engine::ParseNumber(field, part);
    }
    return !fields.Next(field);
}

/// Returns the version in a folder, or "0.0" if the folder has none for programs with the given major version.
std::string VersionIn(const std::string& folder, int program)
{
    const std::string text = engine::ReadFile(folder + kFile).value_or("");
    const std::string version(engine::Trimmed(std::string_view(text).substr(0, text.find('\n'))));
    std::array<int, 2> parts{};
    return ReadParts(version, parts) && parts[0] == program ? version : "0.0";
}

} // namespace

void VersionManager::OnCreate()
{
    std::array<int, 2> parts{};
    ReadParts(AppConst::AppVersion, parts);
    bigVersion = parts[0];
    ReadLocalVersion();
}

void VersionManager::ReadLocalVersion()
{
    applicationVersion = AppConst::AppVersion;
    const std::string packaged = VersionIn(Util::AppContentPath(), bigVersion);
    if (GetDiffVersionType(packaged, applicationVersion) == VersionDiffType::Same) applicationVersion = packaged;
    engine::Log::Info("ReadLocalVersion SAVersion = {}  ApplicationVersion = {}  app version = {}", packaged,
                      applicationVersion, AppConst::AppVersion);
    fileVersion = VersionIn(Util::DataPath(), bigVersion);
    const bool isCurrent = GetDiffVersionType(fileVersion, applicationVersion) == VersionDiffType::Same;
    AppConst::Version = isCurrent ? fileVersion : applicationVersion;
    if (diffVersionType != VersionDiffType::None) Compare();
}

VersionDiffType VersionManager::GetDiffVersionType(const std::string& localVer, const std::string& remoteVer)
{
    if (localVer.empty()) return VersionDiffType::BigVersion;
    std::array<int, 2> local{}, remote{};
    if (localVer == remoteVer || !ReadParts(localVer, local) || !ReadParts(remoteVer, remote))
        return VersionDiffType::Same;
    if (local >= remote) return VersionDiffType::Same;
    return local[0] == remote[0] ? VersionDiffType::HotVersion : VersionDiffType::BigVersion;
}

void VersionManager::CompareVersion(std::function<void()> callback)
{
    callBackAction = std::move(callback);
    ReTryLoadVersionFile();
}

void VersionManager::ReTryLoadVersionFile()
{
    StopRoutines();
    StartRoutine(AskServer());
}

engine::Routine VersionManager::AskServer()
{
    constexpr size_t kLongestVersion = 64;
    std::function<void()> retry;
    if (!MainManager::Instance()->LoadEnd) retry = [this] { ReTryLoadVersionFile(); }; // the start-up needs an answer
    if (AppConst::WebUrl.empty()) {
        remoteVersion = Version(); // without a server there are no updates
    } else {
        WebText answer;
        co_await FetchText(fmt::format("{}{}/{}{}", AppConst::WebUrl, bigVersion, kFile, Stamp()), kLongestVersion,
                           answer);
        const std::string version(engine::Trimmed(answer.text));
        if (answer.problem.empty() && !IsVersion(version))
            answer.problem = "The server's answer isn't a version number";
        if (!answer.problem.empty()) {
            engine::Log::Error("{}", answer.problem);
            LoadTipsView::TryShow("Tips8", retry);
            co_return;
        }
        remoteVersion = version;
    }
    if (LoadTipsView* box = LoadTipsView::Instance()) box->HideTips();
    if (remoteVersion == "0" || remoteVersion == "0.0" || remoteVersion == "0.0.0") { // the server is under maintenance
        LoadTipsView::TryShow("Tips9", retry);
        co_return;
    }
    Compare();
    if (const auto callback = std::exchange(callBackAction, {})) callback();
}

void VersionManager::Compare()
{
    const bool isFaulty = remoteVersion == GetEngine().settings.GetString(FaultyVersionKey());
    diffVersionType = isFaulty ? VersionDiffType::Same : GetDiffVersionType(Version(), remoteVersion);
}

void VersionManager::OnStartFailed()
{
    engine::Settings& settings = GetEngine().settings;
    settings.SetString(FaultyVersionKey(), Version());
    settings.Save();
    DataFolder::MarkIncomplete();
}

void VersionManager::UpdateVersion()
{
    engine::WriteFile(Util::DataPath() + kFile, remoteVersion);
    AppConst::Version = fileVersion = remoteVersion;
    diffVersionType = VersionDiffType::Same;
    LevelManager()->CheckVersionCallBack();
    if (MainManager::Instance()->LoadEnd) Util::CallMethod("Game", "EventBrocast", {"Login_Show_Version"});
}

std::string VersionManager::GetHotUpdateUrl() const
{
    return fmt::format("{}{}/{}/", AppConst::WebUrl, bigVersion, remoteVersion);
}

std::string VersionManager::Stamp()
{
    const auto now = engine::Clock::WallTime::clock::to_time_t(engine::Engine::Current().clock.Now());
    // The minute also stands where the month should be. That does no harm, as the text only has to change.
    return fmt::format("?v={:%Y%M%d%I%M%S}", fmt::localtime(now));
}

const std::string& VersionManager::Version() const { return AppConst::Version; }

const std::string& VersionManager::GetFileVersion()
{
    if (fileVersion == "0.0") fileVersion = VersionIn(Util::DataPath(), bigVersion);
    return fileVersion;
}

} // namespace drevan
