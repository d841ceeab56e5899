#pragma once

#include "engine/Component.h"

#include <functional>
#include <string>
#include <vector>

namespace drevan::stage {

/// Shows its object only on certain pages. Objects without this component are shown on all pages.
class OnPages : public engine::Component {
public:
    std::string of; ///< name of the Pages component; empty for the nearest one above the object
    std::vector<int> pages;

    static void Describe(auto& fields) { fields.Field("of", &OnPages::of).Field("pages", &OnPages::pages); }
};

/// Switches a part of a screen between several pages. OnPages tells which objects belong to which page.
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
