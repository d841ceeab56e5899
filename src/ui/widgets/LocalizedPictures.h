#pragma once

#include "engine/Asset.h"
#include "engine/Component.h"
#include "stage/screen/Sprite.h"

#include <string>
#include <vector>

namespace drevan {

/// Sets the Image of the same object to the picture for the language in use.
class ImageWithLocalizaton : public engine::Component {
public:
    std::vector<engine::Asset<stage::Sprite>> sprites; ///< in the order of the languages

    static void Describe(auto& fields) { fields.Field("sprites", &ImageWithLocalizaton::sprites); }

protected:
    void OnStart() override;
};

/// Sets the Image of the same object to the picture of the secretary that the scripts have chosen.
class SecretaryImage : public engine::Component {
public:
    std::vector<std::string> images; ///< addresses that end with the secretary's name, such as "ui://Menu/Anna"

    static void Describe(auto& fields) { fields.Field("images", &SecretaryImage::images); }

protected:
    void OnStart() override;
};

} // namespace drevan
