/*
 * Turns keys into a Mover, a function that sets one field to its value at a given time. MakeMover
 * finds the object, and FindMover chooses the setter by the name in `of`: first the transform and
 * the active state, then the material, then the fields of components. An empty Mover tells the
 * caller that nothing fits.
 */
#include "stage/motion/Keys.h"

#include "stage/ComponentNames.h"
#include "stage/MeshRenderer.h"

#include <algorithm>

namespace drevan::stage {

using engine::SceneObject;

namespace {

Mover FindMover(SceneObject& object, const Keys& keys, engine::AssetPackage* package)
{
    // Movers are kept while a clip plays and may outlive the object, so they hold a handle and
    // test it at each call.
    const engine::Handle<SceneObject> handle(&object);
    const auto moverFor = [&]<class V>(void (engine::Transform::*set)(V)) {
        return MakeMover<V>(keys, package, [handle, set](const V& value) {
            if (handle) (handle->transform.*set)(value);
        });
    };
    if (keys.of == "at") return moverFor(&engine::Transform::SetLocalPosition);
    if (keys.of == "turned") return moverFor(&engine::Transform::SetLocalRotation);
    if (keys.of == "scale") return moverFor(&engine::Transform::SetLocalScale);
    if (keys.of == "active")
        return MakeMover<bool>(keys, package, [handle](bool on) {
            if (handle) handle->SetActive(on);
        });

    constexpr std::string_view kMaterial = "material.";
    if (keys.of.starts_with(kMaterial)) {
        const engine::Handle<MeshRenderer> renderer(object.GetComponent<MeshRenderer>());
        if (!renderer || renderer->materials.empty()) return {};
        const std::string value = keys.of.substr(kMaterial.size());
        if (value == "colour")
            return MakeMover<engine::Colour>(keys, package, [renderer](engine::Colour colour) {
                if (renderer) renderer->Own().colour = colour;
            });
        // Any other name is taken for a number of the material and isn't checked here.
        return MakeMover<float>(keys, package, [renderer, value](float number) {
            if (renderer) renderer->Own().Set(value, {number});
        });
    }

    const auto& names = engine::Engine::Current().Get<ComponentNames>();
    // If several components have such a field, the first one that yields a mover wins.
    for (engine::Component* component : object.GetComponents<engine::Component>())
        if (Mover mover = names.FindMover(*component, keys, package)) return mover;
    return {};
}

} // namespace

bool Keys::AreInOrder() const { return !at.empty() && std::ranges::is_sorted(at); }

// Returns the key at or before the time and the eased share of the way to the next. The times must
// be sorted. For keys at 0, 1 and 3, time 2 gives key 1 and, with Linear, 0.5. Before the first
// key and from the last one on, the share is 0. With equal times the later key counts, so the
// divisor is never 0.
std::pair<size_t, float> KeyAt(const std::vector<float>& times, Ease ease, float time)
{
    const size_t next = size_t(std::ranges::upper_bound(times, time) - times.begin());
    if (next == 0 || next == times.size()) return {next == 0 ? 0 : next - 1, 0.0f};
    return {next - 1, Eased(ease, (time - times[next - 1]) / (times[next] - times[next - 1]))};
}

Mover MakeMover(const SceneObject& owner, const Keys& keys, engine::AssetPackage* package)
{
    // Keys may also change `owner` itself, although it's const here.
    SceneObject* object = keys.object.empty() ? const_cast<SceneObject*>(&owner) : owner.Find(keys.object);
    return object ? FindMover(*object, keys, package) : Mover();
}

} // namespace drevan::stage
