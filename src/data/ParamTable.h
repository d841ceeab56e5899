#pragma once

#include "math/NamedValues.h"
#include "math/SFix.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace drevan {

/// A table of named values. Each lookup passes a default. It can be copied, so rollback snapshots may contain one.
class ParamTable {
public:
    SFix GetFix(std::string_view key, SFix fallback = 0) const
    {
        const SFix* value = fixValues.Find(key);
        return value ? *value : fallback;
    }
    void SetFix(std::string_view key, SFix value) { fixValues.Set(key, value); }
    /// Returns the values in the order in which they were added.
    const NamedValues<SFix>& FixValues() const { return fixValues; }

    /// Reads a text value as a decimal integer. Returns `fallback` if it is missing or, with a log entry, if it isn't a
    /// number.
    int32_t GetInt(std::string_view key, int32_t fallback) const;
    void ClearStrings() { stringValues.Clear(); }

    /// Values stored as text. The game itself sets none.
    NamedValues<std::string> stringValues;

private:
    NamedValues<SFix> fixValues;
};

/// A team's tactic: the value of each TeamTacticParam, from 0 to 1, under its name.
struct TeamTactics {
    ParamTable Params;
};

} // namespace drevan
