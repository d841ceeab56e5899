#include "animation/HumanoidRig.h"
#include "bodies/GltfFile.h"
#include "engine/Files.h"
#include "engine/Log.h"

using namespace drevan;
using namespace drevan::bodies;

namespace {

/// Returns how much triangles are worth at a place: most in faces, ears, hands, boots and collars.
float Weight(const Body& body, Vec p, const Triangle& triangle)
{
    const Region region = body.solids[triangle.solid].region;
    const bool isSkin = region == Region::Skin;
    if (isSkin && p.y > 1.55f) return p.z > 0.05f || std::abs(p.x) > 0.08f ? 20 : 14;
    if (isSkin && std::abs(p.x) > 0.3f && p.y < 0.98f) return 5;
    if (region == Region::Boots || region == Region::Gloves) return 2.5f;
    return region == Region::Shirt && p.y > 1.5f && std::abs(p.x) < 0.1f ? 8 : 1;
}

bool Write(const Body& body, const HumanoidRig& rig, std::initializer_list<Part> shown, const std::string& path)
{
    const std::vector<Surface> levels =
        Simplify(MakeSurface(body), {2200, 800, 250},
                 [&](Vec p, const Triangle& triangle) { return Weight(body, p, triangle); });
    std::vector<ModelLevels> parts;
    for (const Part part : shown) {
        ModelLevels& made = parts.emplace_back(ModelLevels{part, {}});
        for (size_t i = 0; i < levels.size(); ++i)
            made.levels.push_back(MakeModel(body, levels[i], part, int(i)));
    }
    return WriteGltf(path, body, rig, parts);
}

bool Make(const std::string& text, const HumanoidRig& rig, float girth, bool isKeeper, const std::string& path)
{
    const std::optional<Body> body = Body::Read(text, rig, girth, isKeeper);
    return body && Write(*body, rig, {Part::Skin, Part::Kit, Part::Head}, path);
}

/// Makes the heads with other hair, which fit all bodies.
bool MakeHeads(const std::string& text, const HumanoidRig& rig, const std::string& folder)
{
    std::optional<Body> body = Body::Read(text, rig, 1, false);
    bool isGood = bool(body);
    for (const auto& [name, hair] : isGood ? body->hairs : std::map<std::string, Body::Hair>()) {
        if (name == "short") continue;
        body->hair = hair;
        isGood &= Write(*body, rig, {Part::Head}, folder + name + ".glb");
    }
    return isGood;
}

} // namespace

/// Computes the bodies of players from shapes. They are kept with the sources, so that better ones can take their
/// place.
int main(int count, char** arguments)
{
    if (count != 4) {
        engine::Log::Error("usage: bodies <body.txt> <rig.txt> <folder>");
        return 2;
    }
    const auto text = engine::ReadFile(arguments[1]), rigText = engine::ReadFile(arguments[2]);
    const auto rig = HumanoidRig::Parse(rigText.value_or(""));
    if (!text || !rig) {
        engine::Log::Error("{} or {} can't be read", arguments[1], arguments[2]);
        return 1;
    }
    const struct { // thin, average and strong players; the game finds the models by these names
        const char* suffix;
        float girth;
    } builds[] = {{"_T", 0.94f}, {"", 1}, {"_S", 1.07f}};
    bool isGood = MakeHeads(*text, *rig, std::string(arguments[3]) + "/Hair/");
    for (const auto& [suffix, girth] : builds) {
        const std::string folder = std::string(arguments[3]) + "/strong_Low_";
        isGood &= Make(*text, *rig, girth, false, folder + "New_HQ" + suffix + ".glb");
        isGood &= Make(*text, *rig, girth, true, folder + "Glove_HQ" + suffix + ".glb");
    }
    return isGood ? 0 : 1;
}
