#pragma once

#include "data/ParamTable.h"

namespace drevan {

enum class AssistMode { Off = 0, Tactical = 1, AI = 2 };

/// How much the game helps its players to aim, one for the process. Nothing fills the table: every reader passes the
/// default that is in force.
struct AssistSettings {
    static AssistSettings& Instance()
    {
        static AssistSettings instance; // the threads of two matches may both be the first to ask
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
