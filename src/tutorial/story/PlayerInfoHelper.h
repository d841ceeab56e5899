#pragma once

#include "services/Base.h"
#include "stage/Label.h"
#include "stage/screen/Image.h"

#include <functional>
#include <string>

namespace drevan {

/// The card that introduces a character of a story, with values from the scripts' configuration. Its button "Close"
/// works only after two seconds.
class PlayerInfoHelper : public Base {
public:
    using Text = engine::Handle<stage::Label>;
    using Picture = engine::Handle<stage::Image>;

    // The parts of the card, each of which may be missing
    Picture Role; ///< the character's portrait
    Text Name, Skill;
    Picture SkillIcon, SkillBg;
    Text Des, Power;
    Text Position; ///< position on the pitch
    Text Profession;
    Picture Country;                                  ///< flag of the country
    engine::Handle<engine::SceneObject> CanGet, Mask; ///< used by the card's own clips

    /// Fills the card for a character, with pictures from the story's folder. Returns true if the card has room for a
    /// portrait but there is none; the caller then has to show the character in another way.
    bool Init(int id, const std::string& folder);
    void SetCallback(std::function<void()> callback) { closeCallback = std::move(callback); }
    void Close();

    static void Describe(auto& fields)
    {
        fields.Field("Role", &PlayerInfoHelper::Role)
            .Field("Name", &PlayerInfoHelper::Name)
            .Field("Skill", &PlayerInfoHelper::Skill)
            .Field("SkillIcon", &PlayerInfoHelper::SkillIcon)
            .Field("SkillBg", &PlayerInfoHelper::SkillBg)
            .Field("Des", &PlayerInfoHelper::Des)
            .Field("Power", &PlayerInfoHelper::Power)
            .Field("Position", &PlayerInfoHelper::Position)
            .Field("Profession", &PlayerInfoHelper::Profession)
            .Field("Country", &PlayerInfoHelper::Country)
            .Field("CanGet", &PlayerInfoHelper::CanGet)
            .Field("Mask", &PlayerInfoHelper::Mask);
    }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    engine::Asset<stage::Sprite> LoadPicture(const std::string& path) const;
    bool ShowPortrait(const std::string& path) const;
    void ShowPlayer(int id) const;

    std::function<void()> closeCallback;
    float shownSeconds = 0;
};

} // namespace drevan
