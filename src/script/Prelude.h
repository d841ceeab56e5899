#pragma once

namespace drevan::script::detail {

/// What every script finds ready: events, routines, and guards around what would exhaust the native stack.
/// Called with (log an error, fail when the native stack is full); returns the functions that State and Class use.
extern const char kPrelude[];

} // namespace drevan::script::detail
