/*
 * Fills a card from the scripts' configuration and guards the way it is closed. Init writes the
 * character's row into the parts of the card, follows the row to a player for two further texts,
 * and then starts the card's animation. OnFrame adds up the time since then, and the button set up
 * in OnCreate leads to Close, which hands control to the callback. The callback has to be set
 * before that click, because Close does nothing without one.
 */
#include "tutorial/story/PlayerInfoHelper.h"

#include "data/ConfigMgr.h"
#include "engine/Engine.h"
#include "engine/Text.h"
#include "script/Value.h"
#include "services/LTLocalization.h"
#include "services/ResourceManager.h"
#include "services/Util.h"
#include "stage/motion/Animation.h"
#include "stage/screen/Button.h"
#include "stage/screen/Widget.h"

#include <algorithm>

namespace drevan {

namespace {

using Row = script::Table;

/// Calls a function of the scripts' configuration and returns its first result.
script::Value AskConfig(const std::string& function, const std::vector<script::Value>& arguments)
{
    // A call without results gives an empty value, so callers convert one value and needn't look
    // at the list.
    const std::vector<script::Value> results = Util::CallMethod("ConfigMgr", function, arguments);
    return results.empty() ? script::Value() : results[0];
}

void Write(const PlayerInfoHelper::Text& label, const std::string& text)
{
    if (label) label->text = text;
}

void Paint(const PlayerInfoHelper::Picture& image, const engine::Asset<stage::Sprite>& sprite)
{
    if (!image) return;
    image->sprite = sprite;
    image->SetEnabled(bool(sprite)); // without one it would be a white box
}

} // namespace

void PlayerInfoHelper::OnCreate()
{
    // If the object or its button is missing, the card can still be closed by calling Close
    // directly.
    const engine::SceneObject* close = Object().FindBelow("Close");
    if (auto* button = close ? close->GetComponent<stage::Button>() : nullptr) button->onClick = [this] { Close(); };
}

bool PlayerInfoHelper::Init(int id, const std::string& folder)
{
    const auto row = AskConfig("GetLineForCS", {id, "RPNPC"}).As<Row>();
    // Without Role the portrait isn't even looked up and the result is false, since a card without
    // room for it lacks nothing. The folder "Story1" and the ShowName "Coach" give
    // "Story1/Img_Coach".
    const bool lacksPortrait = Role && !ShowPortrait(folder + "/Img_" + row.Get<std::string>("ShowName"));
    Write(Name, row.Get<std::string>("NPCName"));
    Write(Skill, row.Get<std::string>("SkillName"));
    // Paint checks the part again, but testing it here avoids loading a picture that nothing would
    // show.
    if (SkillIcon) Paint(SkillIcon, LoadPicture("Appearance5/" + row.Get<std::string>("SkillPic")));
    if (SkillBg) Paint(SkillBg, LoadPicture("Appearance5/" + row.Get<std::string>("SkillPicBG")));
    Write(Des, row.Get<std::string>("NPCDesc1"));
    int player = 0; // some rows hold it as text
    // Text that isn't a number and the number 0 both mean that there is no player; Power and
    // Position then keep what they had.
    if (engine::ParseNumber(row.Get<std::string>("PlayerID"), player) && player != 0) ShowPlayer(player);
    Write(Profession, row.Get<std::string>("Position"));
    if (Country) {
        // The value is passed on as the row holds it, so its type doesn't matter here.
        const script::Value nation = row.Get<script::Value>("NationalID");
        const auto flag = AskConfig("GetValueForCS", {nation, "Pic", "Nation"}).As<std::string>();
        Paint(Country, GetEngine().resources.Load<stage::Sprite>("PlayerModel/Logo/" + flag));
    }
    if (auto* animation = Object().GetComponent<stage::Animation>()) animation->Play();
    return lacksPortrait;
}

engine::Asset<stage::Sprite> PlayerInfoHelper::LoadPicture(const std::string& path) const
{
    const AnyAsset found = ResManager() ? ResManager()->LoadCanvasAsset(path) : AnyAsset();
    // A missing manager and an asset of another kind both end as an empty sprite, so callers have
    // only one case to check.
    const auto* sprite = std::get_if<engine::Asset<stage::Sprite>>(&found);
    return sprite ? *sprite : engine::Asset<stage::Sprite>();
}

/// Shows the portrait in its own proportions. Returns false if there is none.
bool PlayerInfoHelper::ShowPortrait(const std::string& path) const
{
    const engine::Asset<stage::Sprite> portrait = LoadPicture(path);
    Role->Object().SetActive(bool(portrait));
    if (!portrait) return false;
    Role->sprite = portrait;
    // The smaller ratio makes the portrait fit in both directions: 400 x 800 in a widget of 200 x
    // 200 gives min(0.5, 0.25) = 0.25, and so 100 x 200.
    if (auto* widget = Role->Object().GetComponent<stage::Widget>())
        widget->size = portrait->size * std::min(widget->size.x / portrait->size.x, widget->size.y / portrait->size.y);
    return true;
}

void PlayerInfoHelper::ShowPlayer(int id) const
{
    constexpr int kLastOwn = 4999; ///< up to here players are made by users; the others come with the game
    // The id alone decides which table is asked: 4999 is looked up in "PlayerDiy", 5000 in
    // "PlayerBasic".
    const auto player = AskConfig("GetLineForCS", {id, id <= kLastOwn ? "PlayerDiy" : "PlayerBasic"}).As<Row>();
    if (!player) return;
    Write(Power, player.Get<std::string>("BaseStat"));
    const auto roles = player.Get<std::vector<int>>("Role");
    const auto table = ConfigMgr::Instance().Table();
    // Only the first of the player's roles is shown. Without a role or a table the label stays as
    // it is.
    const auto* role = table && !roles.empty() ? table->GetPlayerRoleByID(roles[0]) : nullptr;
    if (role) Write(Position, LTLocalization::GetText(role->Role) + "  ");
}

void PlayerInfoHelper::OnFrame()
{
    constexpr float kEnough = 5; // Close only asks whether two seconds have passed
    if (shownSeconds < kEnough) shownSeconds += GetEngine().clock.FrameTime();
}

void PlayerInfoHelper::Close()
{
    constexpr float kMinSeconds = 2; ///< a click before that was probably meant for something else
    // The callback is taken out of the member before it runs. A second click therefore can't run
    // it again, and it may set a new callback while it is still running.
    if (shownSeconds > kMinSeconds && closeCallback) std::exchange(closeCallback, {})();
}

} // namespace drevan
