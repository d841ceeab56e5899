#pragma once

#include "engine/Routine.h"
#include "services/Base.h"

#include <string>

namespace drevan {

/// Fetches the package of a newer program and has the phone install it.
class AppPackage {
public:
    explicit AppPackage(Base& manager) : manager(manager) {}

    /// Asks first where the connection costs money.
    void DownLoadApk();
    /// Installs what was downloaded, or asks for the permission. False when it didn't install.
    bool CheckApkInstallPermission();
    /// The same; without the permission it leads to the phone's settings.
    void SetInstallPermission();
    /// Removes what was downloaded: it is installed.
    void Clear();

private:
    engine::Routine OnDownLoadApk();
    bool IsSigned();

    Base& manager;
    std::string apkPath; ///< empty until it is there
};

} // namespace drevan
