#pragma once

#include "data/PlayerRole.h"
#include "math/SVector3.h"

#include <optional>
#include <string>
#include <vector>

namespace drevan {

/// A slot of a formation: where its player stands and what the slot gives him. The lists are absent until they are
/// made.
struct FormationEntry {
    PlayerRole role = {};
    SVector3 databasePosition; ///< as the formation was drawn
    SVector3 position;         ///< as it is now; x toward the goal that is attacked and y across it, from -1 to 1
    int32_t roleId = 0;
    PlayerRoleDefine roleDefine = PlayerRoleDefine::None;
    int32_t skillID = 0;                           ///< 0 when the slot gives none
    std::optional<std::vector<int32_t>> addPropID; ///< ids of PropertyList up to 200, of PropertyListCombat from 201
    std::optional<std::vector<int32_t>> addPropValue;
    std::optional<std::vector<std::string>> addFxName;
    std::optional<std::vector<int32_t>> addTechIDs;

    /// Becomes a copy, but keeps its own properties and techniques where the source has no list of them.
    void Clone(const FormationEntry& source);

    void InitProp();
    void InitFxName();
    void InitTechID();

    friend bool operator==(const FormationEntry&, const FormationEntry&) = default;
};

} // namespace drevan
