#pragma once

namespace drevan::script::detail {

/// What every script finds ready: events, routines, and guards around what could end the program.
/// Called with (log an error, give an error its traceback, fail when the native stack is full); returns the functions
/// that State and Class use.
extern const char kPrelude[];

} // namespace drevan::script::detail
