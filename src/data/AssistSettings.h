#pragma once

#include "data/ParamTable.h"

namespace drevan {

enum class AssistMode { Off = 0, Tactical = 1, AI = 2 };

/// Settings for the aiming assistance, shared by the whole process. Nothing fills the table, so the defaults that
/// readers pass always apply.
struct AssistSettings {
    static AssistSettings& Instance()
    {
        static AssistSettings instance; // safe if two match threads make the first call at once
        return instance;
    }

    /// Switches off the developers' keyboard shortcuts and extra checks.
    static constexpr bool IsReleaseBuild = true;
    /// Switches on the developers' log lines.
    static constexpr bool DebugTrace = false;

    ParamTable Params;
    AssistMode Mode = AssistMode::Off;
};

} // namespace drevan
