#pragma once

#include "math/NamedValues.h"
#include "math/SFix.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace drevan {

/// Named values with a default at each lookup. A plain value: rollback records hold copies of it.
class ParamTable {
public:
    SFix GetFix(std::string_view key, SFix fallback = 0) const
    {
        const SFix* value = fixValues.Find(key);
        return value ? *value : fallback;
    }
    void SetFix(std::string_view key, SFix value) { fixValues.Set(key, value); }
    /// In the order in which they were added.
    const NamedValues<SFix>& FixValues() const { return fixValues; }

    /// Reads the text of that name as a decimal number; a text that is none counts as missing and is logged.
    int32_t GetInt(std::string_view key, int32_t fallback) const;
    void ClearStrings() { stringValues.Clear(); }

    /// Settings kept as text. The game itself has none.
    NamedValues<std::string> stringValues;

private:
    NamedValues<SFix> fixValues;
};

/// How a side plays: the share of each TeamTacticParam from 0 to 1, under its name.
struct TeamTactics {
    ParamTable Params;
};

} // namespace drevan
