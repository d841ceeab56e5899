#pragma once

#include "ui/View.h"

namespace drevan {

/// The base of views that specify their UI package themselves. The game's own panels don't: theirs are in PanelData.
/// Nothing here uses this class.
class UIBase : public View {
public:
    UIBase(std::string package, std::string mainPath, std::string assetName, std::vector<std::string> atlases)
        : pkgName(std::move(package)), mainPath(std::move(mainPath)), assetName(std::move(assetName)),
          altals(std::move(atlases))
    {
    }
    void BaseOpen() {}

    engine::Handle<stage::Canvas> uIPanel;
    bool inited = false;
    std::string pkgName, mainPath, assetName;
    std::vector<std::string> altals;
};

} // namespace drevan
