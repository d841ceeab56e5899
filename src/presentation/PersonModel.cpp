#include "presentation/PersonModel.h"

#include "engine/Engine.h"
#include "presentation/EffectPosHold.h"
#include "presentation/HeadLookController.h"
#include "presentation/SHumanoidInfo.h"
#include "stage/Lettering.h"
#include "stage/MeshRenderer.h"
#include "stage/Prefab.h"

#include <algorithm>
#include <cmath>

namespace drevan {

using engine::Picture;
using engine::SceneObject;
using stage::Texture;

namespace {

constexpr int kDefaultHead = 100001;

/// Letters that stand out from any pattern.
struct Print {
    std::string text;
    int size, widest; ///< of the letters and of all of it, in the pixels of Kit.svg
    int middle, base; ///< of its base line
};

void Paint(Picture& picture, const stage::TextRow& row, float left, float base, const float (&ink)[3])
{
    for (const stage::TextRow::Letter& letter : row.letters) {
        const Picture& page = letter.page->texture->Pixels();
        const auto pixelOf = [](float place) { return static_cast<int>(std::lround(place)); };
        const int u = pixelOf(letter.u * float(page.Width())), v = pixelOf(letter.v * float(page.Height()));
        const int x0 = pixelOf(left + letter.x), y0 = pixelOf(base - letter.y - letter.height);
        for (int y = std::max(0, -y0); y < std::min(int(letter.height), picture.Height() - y0); ++y)
            for (int x = std::max(0, -x0); x < std::min(int(letter.width), picture.Width() - x0); ++x) {
                const float cover = float(page.Pixel(u + x, v + y)[3]) / 255;
                uint8_t* pixel = picture.Pixel(x0 + x, y0 + y);
                for (int part = 0; part < 3; ++part)
                    pixel[part] = uint8_t(std::lerp(float(pixel[part]), ink[part], cover));
            }
    }
}

void Paint(Picture& picture, const Print& print, engine::Colour colour, stage::Lettering& lettering)
{
    constexpr int kKitSize = 2048;
    const float scale = float(picture.Width()) / kKitSize;
    stage::TextRow row = lettering.Set(print.text, {"Black", int(float(print.size) * scale)});
    const float widest = float(print.widest) * scale;
    if (row.width > widest)
        row = lettering.Set(print.text, {"Black", int(float(print.size) * scale * widest / row.width)});
    const float left = float(print.middle) * scale - row.width / 2, base = float(print.base) * scale;

    const bool isLight = colour.red + colour.green + colour.blue > 1.5f;
    const float edge = isLight ? 25 : 245;
    const float ink[] = {colour.red * 255, colour.green * 255, colour.blue * 255};
    const float thick = std::max(1.0f, float(print.size) * scale * 0.04f);
    for (const auto& [x, y] : {std::pair(-1, -1), {0, -1}, {1, -1}, {-1, 0}, {1, 0}, {-1, 1}, {0, 1}, {1, 1}})
        Paint(picture, row, left + thick * float(x), base + thick * float(y), {edge, edge, edge});
    Paint(picture, row, left, base, ink);
}

/// The shirt with the player's name and number; Kit.svg says where the chest and the back are.
engine::Asset<Texture> Printed(const engine::Asset<Texture>& shirt, const PersonLook& look, stage::Lettering& lettering)
{
    if (!shirt || look.number.empty()) return shirt;
    Picture picture = shirt->Pixels();
    const std::string surname = look.name.substr(look.name.rfind(' ') + 1);
    for (const Print& print : {Print{look.number, 390, 420, 1133, 1080}, Print{surname, 100, 430, 1133, 690},
                               Print{look.number, 130, 160, 300, 760}})
        Paint(picture, print, look.letters, lettering);
    return engine::Asset<Texture>::Make(std::move(picture));
}

/// The head in the colour of the skin; what is half transparent in Head.svg, such as eyes, keeps its own.
engine::Asset<Texture> Tinted(const engine::Asset<Texture>& head, engine::Colour skin)
{
    if (!head) return head;
    Picture picture = head->Pixels();
    const float tint[] = {skin.red, skin.green, skin.blue};
    for (int y = 0; y < picture.Height(); ++y)
        for (int x = 0; x < picture.Width(); ++x) {
            uint8_t* pixel = picture.Pixel(x, y);
            const float own = std::min(1.0f, float(255 - pixel[3]) / 127);
            for (int part = 0; part < 3; ++part)
                pixel[part] = uint8_t(float(pixel[part]) * std::lerp(tint[part], 1.0f, own));
            pixel[3] = 255;
        }
    return engine::Asset<Texture>::Make(std::move(picture));
}

class Dresser {
public:
    Dresser(SceneObject& model, const PersonLook& look) : model(model), look(look), engine(model.GetScene().GetEngine())
    {
    }

    void Dress()
    {
        const auto shirt = Printed(Load("Shirt/Low_n/" + look.shirt), look, engine.Get<stage::Lettering>());
        auto head = Load("Head/Low/" + std::to_string(look.head));
        if (!head) head = Load("Head/Low/" + std::to_string(kDefaultHead));
        Cover("Position/body_LOD", look.skin, {});
        Cover("Position/head/head_LOD", {}, Tinted(head, look.skin));
        Cover("Position/shirt_LOD", {}, shirt);
    }

private:
    engine::Asset<Texture> Load(const std::string& name) const
    {
        return engine.resources.Load<Texture>("PlayerModel/" + name);
    }
    /// All levels of a part share one material.
    void Cover(const std::string& part, engine::Colour colour, const engine::Asset<Texture>& texture)
    {
        engine::Asset<stage::Material> material;
        for (const char* level : {"0", "1", "2"}) {
            const SceneObject* object = model.Find(part + level);
            auto* renderer = object ? object->GetComponent<stage::MeshRenderer>() : nullptr;
            if (!renderer || renderer->materials.empty()) continue;
            if (!material) {
                material = engine::Asset<stage::Material>::Make(*renderer->materials[0]);
                material->colour = colour;
                if (texture) material->texture = texture;
            }
            renderer->materials[0] = material;
        }
    }

    SceneObject& model;
    const PersonLook& look;
    engine::Engine& engine;
};

/// Where effects go that follow him over the ground.
void AddEffectRoots(SceneObject& model, SHumanoidInfo& info)
{
    engine::Scene& scene = model.GetScene();
    SceneObject& ground = scene.Create("extRoot", &model);
    ground.AddComponent<EffectPosHold>(0.05f);
    const engine::Vector3 size = model.transform.LocalScale();
    const auto add = [&](const char* name) -> SceneObject& {
        SceneObject& root = scene.Create(name, &ground);
        root.transform.SetLocalScale({1 / size.x, 1 / size.y, 1 / size.z}); // effects keep their size
        return root;
    };
    info.AddEffectRoot(add("effectRoot"));
    info.AddTalentRoot(add("talentRoot"));
    if (SceneObject* spine = model.FindBelow("spine")) info.AddWingsRoot(scene.Create("wingsRoot", spine));
}

} // namespace

SHumanoidInfo& CreatePersonModel(SceneObject& parent, const std::string& name, const PersonLook& look)
{
    engine::Engine& engine = parent.GetScene().GetEngine();
    const auto prefab =
        engine.resources.Load<stage::Prefab>(look.isKeeper ? "PlayerModel/Keeper" : "PlayerModel/Player");
    SceneObject& model = prefab ? prefab->Instantiate(&parent) : parent.GetScene().Create("", &parent);
    model.name = name;
    model.transform.SetLocalScale(look.scale);
    Dresser(model, look).Dress();

    auto& headLook = model.AddComponent<HeadLookController>();
    headLook.segments = {{.firstTransform = "body/middle/spine/neck", .lastTransform = "body/middle/spine/neck"}};
    SHumanoidInfo& info = model.AddComponent<SHumanoidInfo>();
    AddEffectRoots(model, info);
    return info;
}

} // namespace drevan
