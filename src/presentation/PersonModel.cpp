#include "presentation/PersonModel.h"

#include "engine/Engine.h"
#include "engine/Log.h"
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

/// The same picture at a larger size, smoothly.
Picture Enlarged(const Picture& small, int factor)
{
    Picture large(small.Width() * factor, small.Height() * factor);
    const auto split = [factor](int at, int size) {
        const float place = std::clamp((float(at) + 0.5f) / float(factor) - 0.5f, 0.0f, float(size - 1));
        return std::pair(std::min(int(place), size - 2), place - std::min(std::floor(place), float(size - 2)));
    };
    for (int y = 0; y < large.Height(); ++y) {
        const auto [row, down] = split(y, small.Height());
        for (int x = 0; x < large.Width(); ++x) {
            const auto [column, right] = split(x, small.Width());
            const uint8_t *upper = small.Pixel(column, row), *lower = small.Pixel(column, row + 1);
            for (int part = 0; part < 4; ++part)
                large.Pixel(x, y)[part] =
                    uint8_t(std::lerp(std::lerp(float(upper[part]), float(upper[part + 4]), right),
                                      std::lerp(float(lower[part]), float(lower[part + 4]), right), down) +
                            0.5f);
        }
    }
    return large;
}

/// Paints a row of letters whose base line has its middle there.
void PaintText(Picture& picture, stage::Lettering& lettering, const std::string& text, int size, int middle, int base,
               engine::Colour colour)
{
    const stage::TextRow row = lettering.Set(text, "Black", size);
    const float start = float(middle) - row.width / 2;
    const float ink[] = {colour.red * 255, colour.green * 255, colour.blue * 255};
    for (const stage::TextRow::Letter& letter : row.letters) {
        const Picture& page = letter.page->texture->Pixels();
        const int u = int(std::lround(letter.u * float(page.Width()))),
                  v = int(std::lround(letter.v * float(page.Height())));
        const int left = int(std::lround(start + letter.x));
        const int top = int(std::lround(float(base) - letter.y - letter.height));
        for (int y = 0; y < int(letter.height); ++y)
            for (int x = 0; x < int(letter.width); ++x) {
                if (left + x < 0 || left + x >= picture.Width() || top + y < 0 || top + y >= picture.Height()) continue;
                const float cover = float(page.Pixel(u + x, v + y)[3]) / 255;
                uint8_t* pixel = picture.Pixel(left + x, top + y);
                for (int part = 0; part < 3; ++part)
                    pixel[part] = uint8_t(std::lerp(float(pixel[part]), ink[part], cover));
            }
    }
}

/// The shirt with the player's name and number; where they go is said in Kit.svg.
engine::Asset<Texture> Lettered(const engine::Asset<Texture>& shirt, const PersonLook& look,
                                stage::Lettering& lettering)
{
    if (!shirt || look.number.empty()) return shirt;
    constexpr int kEnlarged = 2;
    Picture picture = Enlarged(shirt->Pixels(), kEnlarged);
    const auto at = [&](int place) { return place * picture.Width() / 2048; };
    PaintText(picture, lettering, look.number, at(390), at(1133), at(1080), look.letters);
    PaintText(picture, lettering, look.name, at(100), at(1133), at(700), look.letters);
    PaintText(picture, lettering, look.number, at(110), at(300), at(760), look.letters);
    return engine::Asset<Texture>::Make(std::move(picture));
}

class Dresser {
public:
    Dresser(SceneObject& model, const PersonLook& look) : model(model), look(look), engine(model.GetScene().GetEngine())
    {
    }

    void Dress()
    {
        const auto shirt = Lettered(Load("Shirt/Low_n/" + look.shirt), look, engine.Get<stage::Lettering>());
        auto head = Load("Head/Low/" + std::to_string(look.head));
        if (!head) head = Load("Head/Low/" + std::to_string(kDefaultHead));
        Cover("Position/body_LOD", look.skin, {});
        Cover("Position/head/head_LOD", look.skin, head);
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
