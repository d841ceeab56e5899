#pragma once

#include "engine/AssetPackage.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "stage/FieldText.h"
#include "stage/screen/UiPackages.h"

#include <functional>
#include <iterator>
#include <pugixml.hpp>
#include <set>

namespace drevan::stage {

/// Loads an asset by the name that a file uses for it: an item of a UI package ("ui://Common/window"), an asset in the
/// package of the file, or else a built-in resource.
template <class T>
engine::Asset<T> LoadAsset(engine::AssetPackage* package, std::string_view name)
{
    if (name.starts_with(UiPackages::kAddress)) return engine::Engine::Current().Get<UiPackages>().Load<T>(name);
    engine::Asset<T> asset;
    if (package) asset = package->Load<T>(name);
    return asset ? asset : engine::Engine::Current().resources.Load<T>(name);
}

/// An XML file while it is being read. Mistakes are logged with the name of the file and the line; everything else in
/// the file is still used.
class XmlFile {
public:
    explicit XmlFile(const engine::AssetFile& file);

    /// Returns the root element, or an empty one, after logging an error, if the file isn't valid XML.
    pugi::xml_node Root() const { return document.document_element(); }

    template <class... Args>
    void Report(pugi::xml_node at, fmt::format_string<Args...> format, Args&&... args) const
    {
        engine::Log::Error("{}, line {}: {}", file.name, LineOf(at), fmt::format(format, std::forward<Args>(args)...));
    }

    template <class T>
    engine::Asset<T> Load(std::string_view name) const
    {
        return LoadAsset<T>(file.package, name);
    }
    /// Returns the package that contains the file; null for built-in resources.
    engine::AssetPackage* Package() const { return file.package; }

    /// Sets the fields that a class describes (engine/ComponentType.h) from an element with attributes of the same
    /// names. Lists of structs are read from its child elements. Unknown names are reported.
    template <class T>
    void ReadFields(pugi::xml_node element, T& thing)
    {
        ReportUnknown(element, ReadKnownFields(element, thing));
    }
    /// Like ReadFields, but leaves unknown names to the caller, since the element also describes other things. Returns
    /// the names of the fields.
    template <class T>
    std::set<std::string_view> ReadKnownFields(pugi::xml_node element, T& thing);

    /// Reports all attributes and children of an element whose names aren't in `known`.
    void ReportUnknown(pugi::xml_node element, const std::set<std::string_view>& known) const;

    engine::SceneObject* top = nullptr;       ///< root object of the prefab that is being read
    std::vector<std::function<void()>> atEnd; ///< called once all objects exist, to resolve references between them

private:
    class ValueReader;
    template <class T>
    class FieldReader;

    int LineOf(pugi::xml_node node) const;

    const engine::AssetFile& file;
    pugi::xml_document document;
};

/// Reads the values of an element. This part of FieldReader doesn't depend on the class with the fields, so it's only
/// compiled once.
class XmlFile::ValueReader {
public:
    ValueReader(XmlFile& file, pugi::xml_node element) : file(file), element(element) {}

    std::set<std::string_view> names; ///< names of all fields that the class has described

protected:
    template <class Value>
    bool Read(const char* name, Value& value)
    {
        const pugi::xml_attribute attribute = Find(name);
        if (!attribute) return false;
        Value read{};
        if (!ReadValue(attribute.value(), read)) {
            file.Report(element, "\"{}\" isn't a valid value for {}", attribute.value(), name);
            return false;
        }
        if constexpr (std::same_as<Value, std::string>)
            if (IsTranslated(name)) read = engine::Engine::Current().Get<UiPackages>().Translate(read);
        value = std::move(read);
        return true;
    }
    /// Reads a list of structs that describe fields of their own.
    template <class Value>
    requires requires(FieldReader<Value>& fields) { Value::Describe(fields); }
    bool Read(const char* name, std::vector<Value>& values)
    {
        names.insert(name);
        const auto children = element.children(name);
        if (children.empty()) return false;
        values.resize(size_t(std::distance(children.begin(), children.end())));
        auto value = values.begin();
        for (const pugi::xml_node child : children)
            file.ReadFields(child, *value++);
        return true;
    }
    /// Reads a reference to an object or component, given as the path of the object below the root; "." is the root
    /// itself.
    template <class Target>
    bool Read(const char* name, engine::Handle<Target>& handle)
    {
        const pugi::xml_attribute attribute = Find(name);
        if (!attribute) return false;
        file.atEnd.push_back([&file = file, element = element, name, path = std::string(attribute.value()), &handle] {
            engine::SceneObject* object = path == "." ? file.top : file.top->Find(path);
            if constexpr (std::same_as<Target, engine::SceneObject>)
                handle = object;
            else
                handle = object ? object->GetComponent<Target>() : nullptr;
            if (!handle) file.Report(element, "the {} \"{}\" is missing", name, path);
        });
        return true;
    }
    template <class Value>
    bool Read(const char* name, engine::Asset<Value>& asset)
    {
        const pugi::xml_attribute attribute = Find(name);
        return attribute && Load(name, attribute.value(), asset);
    }
    template <class Value>
    bool Read(const char* name, std::vector<engine::Asset<Value>>& assets)
    {
        const pugi::xml_attribute attribute = Find(name);
        if (!attribute) return false;
        assets.clear();
        FieldWords words(attribute.value());
        while (!words.IsEmpty())
            Load(name, words.Take(), assets.emplace_back());
        return true;
    }

private:
    /// True for the fields whose texts are translated.
    static bool IsTranslated(std::string_view name) { return name == "text" || name == "title" || name == "hint"; }

    pugi::xml_attribute Find(const char* name)
    {
        names.insert(name);
        return element.attribute(name);
    }
    template <class Value>
    bool Load(const char* name, std::string_view asset, engine::Asset<Value>& loaded) const
    {
        loaded = file.Load<Value>(asset);
        if (!loaded) file.Report(element, "the {} \"{}\" is missing", name, asset);
        return bool(loaded);
    }

    XmlFile& file;
    const pugi::xml_node element;
};

template <class T>
class XmlFile::FieldReader : public ValueReader {
public:
    FieldReader(XmlFile& file, pugi::xml_node element, T& thing) : ValueReader(file, element), thing(thing) {}

    template <class Owner, class Value>
    FieldReader& Field(const char* name, Value Owner::*field)
    {
        Read(name, thing.*field);
        return *this;
    }
    template <class Value, class Owner, class Set>
    FieldReader& Property(const char* name, Value (Owner::*get)() const, Set set)
    {
        auto value = (thing.*get)();
        if (Read(name, value)) (thing.*set)(value);
        return *this;
    }

private:
    T& thing;
};

template <class T>
std::set<std::string_view> XmlFile::ReadKnownFields(pugi::xml_node element, T& thing)
{
    FieldReader<T> fields(*this, element, thing);
    if constexpr (requires { T::Describe(fields); }) T::Describe(fields);
    return std::move(fields.names);
}

} // namespace drevan::stage
