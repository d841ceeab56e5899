/*
 * Loads a prefab, clip or timeline, fills a scene with it, runs the engine up to the requested
 * time and saves a picture. main registers the resources first, because ShowAs finds the asset by
 * name among them, and tries the three types until one loads. The matching Show overload then
 * builds the scene: a prefab appears itself, while a clip or timeline moves Placeholders made from
 * the object paths in its keys. The scene owns these objects, so they outlive the helpers that
 * create them and are still there when the frames run.
 */
#include "engine/AssetPackage.h"
#include "engine/Engine.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "Folders.h"
#include "stage/Camera.h"
#include "stage/Graphics.h"
#include "stage/Label.h"
#include "stage/Light.h"
#include "stage/MeshRenderer.h"
#include "stage/motion/Director.h"
#include "stage/motion/TimelineMovement.h"
#include "stage/Prefab.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Image.h"
#include "stage/screen/Widget.h"
#include "stage/XmlFile.h"

#include <algorithm>
#include <filesystem>

using namespace drevan;
using engine::SceneObject;
using engine::Vector3;

namespace {

constexpr const char* kUsage = R"(show WHAT PNG [SECONDS [WIDTH HEIGHT]]
    Draws a prefab as it looks after SECONDS. A clip or a timeline moves placeholders labelled with the names of its
    objects. WHAT is a file, an item of a UI package such as ui://Common/Window, or a built-in resource such as
    Stadium/Ball.)";

/// An axis-aligned box around all objects and their meshes.
struct Bounds {
    // Inside out at first, so that the first point added replaces both corners.
    Vector3 low{1e9f, 1e9f, 1e9f}, high{-1e9f, -1e9f, -1e9f};

    void Add(const SceneObject& object)
    {
        const engine::Matrix& place = object.transform.WorldMatrix();
        // A radius of 0 makes the object's origin count as a point, so objects without a mesh
        // widen the box too.
        Add(place.origin, 0);
        const auto* renderer = object.GetComponent<stage::MeshRenderer>();
        if (renderer && renderer->mesh && renderer->mesh->Bones().empty()) // bones are objects themselves
            Add(place * renderer->mesh->Bounds().centre, renderer->mesh->Bounds().radius);
        for (const auto& child : object.Children())
            Add(*child);
    }
    void Add(Vector3 p, float radius)
    {
        // A sphere widens the box as the cube around it would: radius 2 at x = 5 stretches x to at
        // least 3 to 7.
        low = {std::min(low.x, p.x - radius), std::min(low.y, p.y - radius), std::min(low.z, p.z - radius)};
        high = {std::max(high.x, p.x + radius), std::max(high.y, p.y + radius), std::max(high.z, p.z + radius)};
    }
};

SceneObject& AddScreen(engine::Engine& engine)
{
    SceneObject& screen = engine.scene.Create("Screen");
    screen.AddComponent<stage::Canvas>();
    return screen;
}

/// Shows a widget on a screen, and everything else in front of a camera.
void Show(engine::Engine& engine, const engine::Asset<stage::Prefab>& prefab)
{
    // The original is examined before anything is instantiated, because a widget needs the canvas
    // as its parent from the start. The cast to void drops the new object's reference; the scene
    // keeps the object.
    if (prefab->Original().GetComponent<stage::Widget>()) return void(prefab->Instantiate(&AddScreen(engine)));
    Bounds bounds;
    bounds.Add(prefab->Instantiate());
    // Half the diagonal is the radius of a sphere around the box. The extra 0.1 keeps the distance
    // above zero if the box is a single point.
    const float reach = (bounds.high - bounds.low).Length() / 2 + 0.1f;
    // Looks along +z and about 14 degrees downwards.
    const Vector3 direction = Vector3{0, -1, 4}.Normalized();
    SceneObject& view = engine.scene.Create("Camera");
    view.AddComponent<stage::Camera>().fieldOfView = 30;
    // From five radii away, the sphere takes up about 23 degrees, which fits into the field of
    // view of 30 whatever the size of the prefab.
    view.transform.SetLocalPosition((bounds.low + bounds.high) * 0.5f - direction * (5 * reach));
    view.transform.SetLocalRotation(engine::Quaternion::LookRotation(direction));
    engine.scene.Create("Sun").AddComponent<stage::Light>().Object().transform.SetLocalRotation(
        engine::Quaternion::LookRotation({0.55f, -0.68f, 0.48f}));
}

/// Labelled rectangles that stand in for the objects named by a clip or timeline. They begin in a column, one below the
/// other, and then move as the clip or timeline says.
class Placeholders {
public:
    explicit Placeholders(engine::Engine& engine) : player(engine.scene.Create("Player", &AddScreen(engine)))
    {
        player.AddComponent<stage::Widget>();
    }
    // Follows a path such as "Body/Arm" from an object, creates the placeholders that are missing
    // and returns the last one. An empty path returns the object itself, and an empty name within
    // a path ends the walk there.
    SceneObject& Add(SceneObject& from, std::string_view path)
    {
        SceneObject* object = &from;
        engine::TextFields names(path, '/');
        for (std::string_view name; names.Next(name) && !name.empty();) {
            // Reusing a known object lets several keys with the same path share one placeholder.
            // The count grows only for new ones, so the column has no gaps: heights are 300, 236,
            // 172 and so on.
            SceneObject* known = object->Find(name);
            object = known ? known : &Add(*object, std::string(name), 300 - 64 * float(count++));
        }
        return *object;
    }
    void Add(SceneObject& from, const std::vector<stage::Keys>& all)
    {
        for (const stage::Keys& keys : all)
            Add(from, keys.object);
    }
    // Nested tracks are added by recursion, but their paths start at the player again, not at the
    // object of the track around them.
    void Add(const std::vector<std::unique_ptr<stage::Timeline::Track>>& tracks)
    {
        for (const auto& track : tracks) {
            SceneObject& object = Add(player, track->object);
            // Other kinds of clips name no further objects here; their track's own object has been
            // added already.
            for (const auto& part : track->clips)
                if (const auto* movement = dynamic_cast<const stage::TimelineMovement*>(part.get())) {
                    // A movement can have keys of its own and also refer to a clip. The paths of
                    // both start at the track's object.
                    Add(object, movement->keys);
                    if (movement->clip) Add(object, movement->clip->keys);
                }
            Add(track->tracks);
        }
    }

    SceneObject& player;

private:
    // `height` is the place in the common column, not relative to the parent.
    static SceneObject& Add(SceneObject& parent, std::string name, float height)
    {
        SceneObject& placeholder = parent.GetScene().Create(name, &parent);
        // Without the subtraction, a nested placeholder would be shifted by its parent's height as
        // well. Below a parent at 300, one meant for 236 gets -64.
        placeholder.transform.SetLocalPosition({0, height - parent.transform.Position().y, 0});
        placeholder.AddComponent<stage::Widget>(engine::Vector2{200, 56});
        placeholder.AddComponent<stage::Image>(engine::Asset<stage::Sprite>(), engine::Colour{0.2f, 0.38f, 0.41f});
        // The name is moved from here, so this has to stay after Create, which needs it too.
        placeholder.AddComponent<stage::Label>(std::move(name), 24);
        return placeholder;
    }

    int count = 0;
};

// The animation sits on the player because the paths of the clip's keys were resolved from there.
void Show(engine::Engine& engine, const engine::Asset<stage::Clip>& clip)
{
    Placeholders placeholders(engine);
    placeholders.Add(placeholders.player, clip->keys);
    auto& animation = placeholders.player.AddComponent<stage::Animation>();
    // Play is given no more than a name, so the clip has to be in the list before.
    animation.clips = {clip};
    animation.Play(clip->name);
}

void Show(engine::Engine& engine, const engine::Asset<stage::Timeline>& timeline)
{
    Placeholders placeholders(engine);
    placeholders.Add(timeline->tracks);
    auto& director = placeholders.player.AddComponent<stage::Director>();
    director.timeline = timeline;
    director.Play();
}

/// Shows the asset if it is of type T. `root` is the outermost element of a file; it is empty for items of UI packages,
/// whose names have an extension.
template <class T>
bool ShowAs(engine::Engine& engine, const std::string& name, std::string_view root, std::string_view element)
{
    // A file of another type is turned down before loading. With an empty root the type is
    // unknown, and loading itself decides.
    if (!root.empty() && root != element) return false;
    const auto asset = stage::LoadAsset<T>(nullptr, name);
    if (asset) Show(engine, asset);
    return bool(asset);
}

} // namespace

int main(int count, char** arguments)
{
    double seconds = 0;
    int width = 1280, height = 720;
    // The number of arguments is checked before each access. A width without a height, which makes
    // a count of 5, is refused.
    const bool isValid = (count == 3 || count == 4 || count == 6) &&
                         (count < 4 || engine::ParseNumber(arguments[3], seconds)) &&
                         (count < 6 || (engine::ParseNumber(arguments[4], width) &&
                                        engine::ParseNumber(arguments[5], height) && width > 0 && height > 0));
    if (!isValid) {
        engine::Log::Error("{}", kUsage);
        return 2;
    }
    engine::Engine engine;
    engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
    // UiPackages is handed references to packages. The pointers keep each package at its address
    // while the vector grows, and the vector lasts until main ends.
    std::vector<std::unique_ptr<engine::AssetPackage>> packages;
    for (const auto& file : std::filesystem::directory_iterator(DREVAN_BUILD_DIR "/PackagedAssets")) {
        if (file.path().extension() != engine::AssetPackage::kExtension) continue;
        packages.push_back(engine::AssetPackage::Open(file.path().string()));
        for (const std::string& name : packages.back()->Names())
            if (name.ends_with("_ui.bytes")) engine.Get<stage::UiPackages>().Add(*packages.back(), name);
    }
    const std::string name = arguments[1];
    // A readable file is registered under the very name it was given by, so that Find and
    // LoadAsset treat it like a built-in resource.
    if (std::optional<std::string> file = engine::ReadFile(name)) engine.resources.Add(name, std::move(*file));
    const std::optional<std::string> bytes = engine.resources.Find(name);
    // The root's name is copied into a string because the XmlFile is gone at the end of this
    // statement.
    const std::string root = bytes ? stage::XmlFile({name, *bytes}).Root().name() : "";
    if (!ShowAs<stage::Prefab>(engine, name, root, "Object") && !ShowAs<stage::Clip>(engine, name, root, "Clip") &&
        !ShowAs<stage::Timeline>(engine, name, root, "Timeline"))
    {
        engine::Log::Error("{} can't be shown: it is no prefab, clip or timeline", name);
        return 1;
    }
    constexpr double kFrame = 1.0 / 60;
    // Runs one frame beyond the requested time. Even 0 seconds gives two frames, at 0 and at 1/60.
    for (double time = 0; time <= seconds + kFrame; time += kFrame)
        engine.Frame(kFrame);
    const auto picture = engine.Get<stage::Graphics>().TakePicture(width, height);
    return picture && picture->SavePng(arguments[2]) ? 0 : 1;
}
