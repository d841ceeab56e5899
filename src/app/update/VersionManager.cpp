#include "app/update/VersionManager.h"

#include "data/AppConst.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "ui/Util.h"

#include <array>

namespace drevan {

VersionManager* Base::VersionManager() const { return facade().GetManager<drevan::VersionManager>("VersionManager"); }

namespace {

constexpr const char* kFile = "Version.txt";

/// The first line of a folder's version file; nothing when there is none.
std::optional<std::string> VersionIn(const std::string& folder)
{
    const std::optional<std::string> text = engine::ReadFile(folder + kFile);
    if (!text) return {};
    return std::string(engine::Trimmed(std::string_view(*text).substr(0, text->find('\n'))));
}

/// False when the version hasn't two parts. One that is no number counts 0.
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
    if (const auto packaged = VersionIn(Util::AppContentPath())) {
        if (GetDiffVersionType(*packaged, applicationVersion) == VersionDiffType::Same) applicationVersion = *packaged;
        engine::Log::Info("ReadLocalVersion SAVersion = {}  ApplicationVersion = {}  app version = {}", *packaged,
                          applicationVersion, AppConst::AppVersion);
    }
    fileVersion = VersionIn(Util::DataPath()).value_or("0.0");
    const bool isNewer = GetDiffVersionType(fileVersion, applicationVersion) == VersionDiffType::Same;
    AppConst::Version = isNewer ? fileVersion : applicationVersion;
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

const std::string& VersionManager::Version() const { return AppConst::Version; }

const std::string& VersionManager::GetFileVersion()
{
    if (fileVersion == "0.0") fileVersion = VersionIn(Util::DataPath()).value_or("0.0");
    return fileVersion;
}

} // namespace drevan
