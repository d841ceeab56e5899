#pragma once

#include "data/PlayerRole.h"
#include "math/SVector3.h"

#include <optional>
#include <string>
#include <vector>

namespace drevan {

/// A slot of a formation: the player's position, and the bonuses that he gets there. A list is absent until an Init
/// function or a script creates it.
struct FormationEntry {
    PlayerRole role = {};
    SVector3 databasePosition; ///< original position in the formation
    SVector3 position;         ///< current position from -1 to 1: x towards the attacked goal, y across the pitch
    int32_t roleId = 0;
    PlayerRoleDefine roleDefine = PlayerRoleDefine::None;
    int32_t skillID = 0;                           ///< 0 if the slot gives no skill
    std::optional<std::vector<int32_t>> addPropID; ///< rows of PropertyList up to 200, of PropertyListCombat from 201
    std::optional<std::vector<int32_t>> addPropValue;
    std::optional<std::vector<std::string>> addFxName;
    std::optional<std::vector<int32_t>> addTechIDs;

    /// Copies `source`, but keeps its own properties and techniques where `source` has no list of them.
    void Clone(const FormationEntry& source);

    void InitProp();
    void InitFxName();
    void InitTechID();

    friend bool operator==(const FormationEntry&, const FormationEntry&) = default;
};

} // namespace drevan
