/*
 * Reads a tree of scene objects from XML and copies it into scenes. AddObject and Fill call each
 * other down the tree: the former creates an object or copies the prefab that its element names,
 * the latter applies attributes, components and children to it. The result stays below a holder in
 * a template, and Instantiate copies it from there. The destructor removes the holder.
 */
#include "stage/Prefab.h"

#include "engine/Engine.h"
#include "stage/ComponentNames.h"

#include <algorithm>
#include <span>

namespace drevan::stage {

using engine::SceneObject;

namespace {

/// The attributes of an <Object>.
struct ObjectFields {
    // Starting from the object's current values lets a copied prefab keep what its element doesn't
    // mention.
    explicit ObjectFields(const SceneObject& object)
        : name(object.name), tag(object.tag), layer(object.layer), at(object.transform.LocalPosition()),
          turned(object.transform.LocalRotation()), scale(object.transform.LocalScale()), active(object.IsActiveSelf())
    {
    }
    void Apply(SceneObject& object) const
    {
        object.name = name;
        object.tag = tag;
        object.layer = layer;
        object.transform.SetLocalPosition(at);
        object.transform.SetLocalRotation(turned);
        object.transform.SetLocalScale(scale);
        object.SetActive(active);
    }
    static void Describe(auto& fields)
    {
        fields.Field("name", &ObjectFields::name)
            .Field("tag", &ObjectFields::tag)
            .Field("layer", &ObjectFields::layer)
            .Field("at", &ObjectFields::at)
            .Field("turned", &ObjectFields::turned)
            .Field("scale", &ObjectFields::scale)
            .Field("active", &ObjectFields::active);
    }

    std::string name;
    std::string tag;
    int layer;
    engine::Vector3 at;
    engine::Quaternion turned;
    engine::Vector3 scale;
    bool active;
};

SceneObject& AddObject(SceneObject& parent, XmlFile& file, pugi::xml_node element);

/// Applies an XML element, with its components and children, to an object. A copy of a prefab already has some of
/// these; they are changed instead of added.
void Fill(SceneObject& object, XmlFile& file, pugi::xml_node element, bool isCopy)
{
    ObjectFields fields(object);
    std::set<std::string_view> known = file.ReadKnownFields(element, fields);
    // AddObject handles this attribute, so ObjectFields doesn't know it and it would be reported
    // as unknown.
    known.insert("prefab");
    fields.Apply(object);

    const auto& components = engine::Engine::Current().Get<ComponentNames>();
    // Counted before the loop, so that elements match just the children that came with the prefab.
    // Two new objects of the same name are both added.
    const size_t copied = object.Children().size();
    for (const pugi::xml_node part : element.children()) {
        if (components.Read(object, file, part, isCopy)) {
            known.insert(part.name());
        } else if (part.name() == std::string_view("Object")) {
            known.insert("Object");
            const std::string_view name = part.attribute("name").value();
            // The span is made anew for each element, because adding a child may move the array.
            const auto children = std::span(object.Children()).first(copied);
            const auto child = std::ranges::find_if(children, [&](const auto& copy) { return copy->name == name; });
            // A child of a copy is a copy as well, hence true. If several copied children share
            // the name, the first is changed.
            child == children.end() ? void(AddObject(object, file, part)) : Fill(**child, file, part, true);
        }
    }
    file.ReportUnknown(element, known);
}

SceneObject& AddObject(SceneObject& parent, XmlFile& file, pugi::xml_node element)
{
    const std::string_view name = element.attribute("prefab").value();
    const engine::Asset<Prefab> prefab = name.empty() ? engine::Asset<Prefab>() : file.Load<Prefab>(name);
    // A missing prefab is reported but doesn't stop the reading: an empty object takes its place
    // and still gets the components and children of the element.
    if (!prefab && !name.empty()) file.Report(element, "the prefab {} is missing", name);
    SceneObject& object = prefab ? prefab->Instantiate(&parent) : parent.GetScene().Create("", &parent);
    // A default that has to be set before Fill, where a name in the element replaces it.
    if (prefab) object.name = prefab->Original().name;
    Fill(object, file, element, bool(prefab));
    return object;
}

} // namespace

std::unique_ptr<Prefab> Prefab::Read(const engine::AssetFile& source)
{
    XmlFile file(source);
    if (!file.Root()) return nullptr;
    // AddObject needs a parent even for the topmost object. The holder is that parent.
    SceneObject& holder = engine::Engine::Current().scene.CreateTemplate(source.name);
    file.top = &AddObject(holder, file, file.Root());
    // These steps have to wait until the whole tree exists and `top` is set.
    for (const auto& resolve : file.atEnd)
        resolve();
    return std::make_unique<Prefab>(*file.top);
}

Prefab::~Prefab()
{
    // The handle is empty if the object is already gone. A prefab destroys the parent of its
    // original, so don't construct one from an object whose parent has to survive.
    if (original) original->Parent()->Destroy();
}

SceneObject& Prefab::Instantiate(SceneObject* parent) const
{
    return original->GetScene().Instantiate(*original, parent);
}

SceneObject& AddPrefab(SceneObject& parent, std::string_view name)
{
    const auto prefab = parent.GetScene().GetEngine().resources.Load<Prefab>(name);
    // The empty object carries the name of the missing prefab.
    return prefab ? prefab->Instantiate(&parent) : parent.GetScene().Create(std::string(name), &parent);
}

} // namespace drevan::stage
