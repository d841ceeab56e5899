/*
 * Chooses a picture when a component starts, by the number of the language or by a name that a
 * script returns. Without a match the Image keeps its sprite.
 */
#include "ui/widgets/LocalizedPictures.h"

#include "data/AppConst.h"
#include "engine/SceneObject.h"
#include "script/Value.h"
#include "services/Util.h"
#include "stage/screen/Image.h"
#include "stage/XmlFile.h"

namespace drevan {

void ImageWithLocalizaton::OnStart()
{
    auto* image = Object().GetComponent<stage::Image>();
    const int language = AppConst::systemLanguageIndex;
    // Languages are numbered from 1, so language 1 takes sprites[0].
    if (image && language >= 1 && language <= int(sprites.size())) image->sprite = sprites[size_t(language - 1)];
}

void SecretaryImage::OnStart()
{
    auto* image = Object().GetComponent<stage::Image>();
    const std::vector<script::Value> answer = Util::CallMethod("Game", "GetSecretaryImageName");
    const std::string name = answer.empty() ? "" : answer[0].As<std::string>();
    // An address without a '/' is compared as a whole, since npos + 1 wraps around to 0.
    for (const std::string& address : images)
        if (image && address.substr(address.rfind('/') + 1) == name)
            image->sprite = stage::LoadAsset<stage::Sprite>(nullptr, address);
}

} // namespace drevan
