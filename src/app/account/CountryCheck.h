#pragma once

#include "engine/Routine.h"

namespace drevan {

/// Finds out whether the user is in Korea, where the game shows other texts, and sets AppConst::isKR. Asks one web
/// service for this machine's public IP address and another for its country. Does nothing if either service isn't
/// configured.
engine::Routine CheckCountry();

} // namespace drevan
