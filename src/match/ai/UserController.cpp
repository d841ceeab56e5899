#include "match/ai/UserController.h"

namespace drevan {

UserController::UserController(Match& match, int32_t device) : PlayerController(match) { SetDevice(device); }

} // namespace drevan
