#pragma once

namespace drevan {

/// A position in the formation.
enum class PlayerRole { GK = 1, CB, LB, RB, DM, LM, RM, CM, AM, LWF, RWF, CF, ST, Count };

/// The line that a position belongs to.
enum class PlayerRoleDefine { None, GK, Back, Mid, Front };

} // namespace drevan
