#pragma once

#include "script/Value.h"

#include <string>
#include <string_view>

namespace drevan {

/// The phone's activity, which gives the program access to the phone. Its answers arrive in a later frame.
class PhoneActivity {
public:
    virtual ~PhoneActivity() = default;

    /// Calls one of the activity's methods that return nothing, such as "ChangeIcon".
    virtual void Call(std::string_view method, const script::Value& argument = {}) = 0;
    /// Restarts the program.
    virtual void Restart() = 0;

    // App packages
    virtual bool HasInstallPermission() = 0;
    /// Returns true if the package is signed by the makers of this program.
    virtual bool IsSignedLikeThis(const std::string& package) = 0;
    virtual void InstallApk(const std::string& package) = 0;
};

} // namespace drevan
