#pragma once

#include "engine/Routine.h"
#include "services/Base.h"

#include <string>

namespace drevan {

/// Downloads the package of a newer program and has the phone install it.
class AppPackage {
public:
    explicit AppPackage(Base& manager) : manager(manager) {}

    /// Downloads the package and installs it. Without Wi-Fi, tells the user instead, and tries again when they confirm.
    void DownLoadApk();
    /// Installs the downloaded package, or asks the user for the permission to do so. Returns false if nothing was
    /// installed.
    bool CheckApkInstallPermission();
    /// Tries to install the downloaded package, and opens the phone's settings for the permission if that fails.
    void SetInstallPermission();
    /// Deletes the downloaded package.
    void Clear();

private:
    engine::Routine OnDownLoadApk();
    bool IsSigned();

    Base& manager;
    std::string apkPath; ///< the downloaded package; empty if there is none
};

} // namespace drevan
