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

/// Paints crests and numbers on the kits of a match before it starts. They are kept as files, so that the next match
/// with the same kits has them at once. Whoever has none here gets his painted when his model is made.
class CombineShirtAndLogo : public Base {
public:
    /// Makes one that has them all, for the time in which models are made. There is none when matches do without.
    static engine::Routine Prepare(engine::Scene& scene, int32_t mySide);
    static void Drop(engine::Scene& scene);
    /// The kit of that file name, see Util::GetCombineShirtName. Empty when there is none.
    static engine::Asset<stage::Texture> Find(const engine::Scene& scene, const std::string& name);

    /// Paints what isn't there yet, one kit a frame.
    void Do(int32_t mySide);
    bool Finished() const { return finished; }
    /// Reads what was painted; what can't be read is deleted.
    void ReadShirts();
    void Clear();

    std::vector<std::string> ShirtPath, ShirtName; ///< of each player's file, in the same order

private:
    struct Shirt {
        TeamKit kit;
        std::string number, path;
    };
    engine::Routine CombineTeams(int32_t mySide);
    /// Lists the kits of a side, and gives those that have no file.
    std::vector<Shirt> ListMissing(const TeamData& team, const std::string& folder);
    void CombinePlayerShirt(const Shirt& shirt) const;

    std::map<std::string, engine::Asset<stage::Texture>> shirtTexture;
    bool finished = false;
};

} // namespace drevan
