#pragma once

namespace drevan::script::detail {

/// The script that runs before all others. It provides events and routines, and disables or guards functions that could
/// crash the program. Its arguments are three functions: one logs an error, one adds a traceback to an error, and one
/// fails if the native stack is almost full. It returns the functions that State and Class use.
extern const char kPrelude[];

} // namespace drevan::script::detail
