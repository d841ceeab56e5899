#pragma once

#include "script/Value.h"

#include <string>
#include <string_view>

namespace drevan {

/// The side of the program that the phone's system runs. What it answers comes in a later frame.
class PhoneActivity {
public:
    virtual ~PhoneActivity() = default;

    /// Calls a method of the activity that gives nothing back, such as "ChangeIcon".
    virtual void Call(std::string_view method, const script::Value& argument = {}) = 0;
    /// Ends the program and begins it again.
    virtual void Restart() = 0;

    // App packages
    virtual bool HasInstallPermission() = 0;
    /// Whether the package comes from those who made this program.
    virtual bool IsSignedLikeThis(const std::string& package) = 0;
    virtual void InstallApk(const std::string& package) = 0;
};

} // namespace drevan
