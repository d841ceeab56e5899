/*
 * Downloads a newer program's package, checks its signature and hands it to the phone for
 * installation. DownLoadApk starts the routine OnDownLoadApk, which ends in
 * CheckApkInstallPermission. If the permission is missing, a dialog leads to SetInstallPermission,
 * which tries again. The steps share apkPath, which is set only once the package's file is there.
 */
#include "app/update/AppPackage.h"

#include "app/account/PhoneActivity.h"
#include "app/boot/BootCanvas.h"
#include "app/boot/LoadResource.h"
#include "app/boot/LoadTipsView.h"
#include "app/MainManager.h"
#include "app/update/DataFolder.h"
#include "app/update/VersionManager.h"
#include "app/worker/DownloadItem.h"
#include "data/AppConst.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "services/Util.h"

#include <fmt/format.h>

#include <filesystem>

namespace drevan {

namespace fs = std::filesystem;

static PhoneActivity& Phone() { return *MainManager::Instance()->phone; }

void AppPackage::DownLoadApk()
{
    BootCanvas::CreateIfMissing();
    // Confirming the dialog runs this method again, so the network is checked anew each time.
    if (Util::IsWifi())
        manager.StartRoutine(OnDownLoadApk());
    else
        LoadTipsView::TryShow("Tips6", [this] { DownLoadApk(); });
}

engine::Routine AppPackage::OnDownLoadApk()
{
    VersionManager& versions = *manager.VersionManager();
    co_await engine::NextFrame(); // a new boot screen hides itself in its first frame
    LoadResource::TryCall(&LoadResource::Show, true);
    LoadResource::TryCall(&LoadResource::StartInitRes);
    LoadResource::TryCall(&LoadResource::StartDownAPK);
    const std::string name = fmt::format(AppConst::APKNameFormat, versions.RemoteVersion());
    const std::string folder = engine::Engine::Current().persistentFolder, path = folder + "/" + name;
    // Forgets an earlier package, so that a failed download leaves the path empty and the routine
    // ends before the signature check.
    apkPath.clear();
    try {
        // A file with this version's name is used without another download. IsSigned deletes it if
        // its signature is wrong, so the next attempt downloads it again.
        if (!fs::exists(path)) {
            co_await HttpDownloadItem(versions.GetHotUpdateAPKUrl() + name, folder).Download({});
            engine::Log::Report("下载APK完成");
        }
        apkPath = path;
    } catch (const std::exception& error) {
        engine::Log::Error("下载APK包失败: {}", error.what());
    }
    LoadResource::TryCall(&LoadResource::Hide); // the game continues if the user doesn't install the package
    if (apkPath.empty() || !IsSigned()) co_return;
    versions.UpdateVersion();
    DataFolder::MarkIncomplete(); // the new program comes with its own data
    CheckApkInstallPermission();
}

/// Returns true if the package is signed like this program; otherwise deletes the package.
bool AppPackage::IsSigned()
{
    if (Phone().IsSignedLikeThis(apkPath)) return true;
    engine::Log::Error("{} isn't signed by the makers of this program", apkPath);
    Clear();
    return false;
}

bool AppPackage::CheckApkInstallPermission()
{
    if (!Phone().HasInstallPermission()) {
        BootCanvas::CreateIfMissing();
        LoadTipsView::TryShow("Tips7", [this] { SetInstallPermission(); });
        return false;
    }
    // Checked again right before installing, since the file may have been on the disk for a while
    // as the user was granting the permission.
    if (!IsSigned()) return false;
    Phone().InstallApk(apkPath);
    return true;
}

void AppPackage::SetInstallPermission()
{
    if (!CheckApkInstallPermission()) Phone().Call("startInstallPermissionSettingActivity");
}

void AppPackage::Clear()
{
    std::error_code error;
    // The error code keeps a failed deletion from throwing; the path is forgotten in either case.
    if (!apkPath.empty()) fs::remove(apkPath, error);
    apkPath.clear();
}

} // namespace drevan
