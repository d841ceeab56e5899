#pragma once

#include "engine/Component.h"

#include <functional>
#include <string>
#include <vector>

namespace drevan::stage {

/// Says on which pages its object is there. What has none is always there.
class OnPages : public engine::Component {
public:
    std::string of; ///< the name of the Pages; empty for the nearest that it lies in
    std::vector<int> pages;

    static void Describe(auto& fields) { fields.Field("of", &OnPages::of).Field("pages", &OnPages::pages); }
};

/// Lets a part of a screen have several looks, one at a time.
class Pages : public engine::Component {
public:
    std::string name;
    std::function<void(int page)> onChange;

    int Selected() const { return selected; }
    void Select(int page);

    static void Describe(auto& fields)
    {
        fields.Field("name", &Pages::name).Property("selected", &Pages::Selected, &Pages::SetFirst);
    }

protected:
    void OnCreate() override { Show(Object(), true); }

private:
    void SetFirst(int page) { selected = page; }
    void Show(const engine::SceneObject& object, bool isNearest);

    int selected = 0;
};

} // namespace drevan::stage
