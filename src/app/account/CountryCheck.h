#pragma once

#include "engine/Routine.h"

namespace drevan {

/// Finds out whether the user is in Korea, where other texts are shown. Asks two web services: one for the address by
/// which this machine is seen, one for its country. Without them nobody asks.
engine::Routine CheckCountry();

} // namespace drevan
