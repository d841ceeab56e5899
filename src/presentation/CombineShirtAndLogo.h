#pragma once

#include "engine/Asset.h"
#include "engine/Routine.h"
#include "presentation/PersonModel.h"
#include "services/Base.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace drevan {

/// Paints crests and numbers on the kits of a match before it starts. The painted kits are kept as files, so that the
/// next match with the same kits can load them. A kit that isn't painted by then is painted when the player's model is
/// made.
class CombineShirtAndLogo : public Base {
public:
    /// Puts an instance with all kits into the scene, until Drop is called. Does nothing if the settings turn painting
    /// off.
    static engine::Routine Prepare(engine::Scene& scene, int32_t mySide);
    static void Drop(engine::Scene& scene);
    /// Returns the kit with that file name (see Util::GetCombineShirtName), or an empty asset if there is none.
    static engine::Asset<stage::Texture> Find(const engine::Scene& scene, const std::string& name);

    /// Paints the kits that have no file yet, one per frame.
    void Do(int32_t mySide);
    bool Finished() const { return finished; }
    /// Reads the painted kits, and deletes files that can't be read.
    void ReadShirts();
    void Clear();

    std::vector<std::string> ShirtPath, ShirtName; ///< path and name of each player's file, in the same order

private:
    struct Shirt {
        TeamKit kit;
        std::string number, path;
    };
    engine::Routine CombineTeams(int32_t mySide);
    /// Notes the kits of a side in ShirtPath and ShirtName, and returns those that have no file yet.
    std::vector<Shirt> ListMissing(const TeamData& team, const std::string& folder);
    void CombinePlayerShirt(const Shirt& shirt) const;

    std::map<std::string, engine::Asset<stage::Texture>> shirtTexture;
    bool finished = false;
};

} // namespace drevan
