/*
 * Shows the user's messages on the left and the rival's on the right. A click in one of the lists
 * goes to Send, which shows the bubble at once, passes the message to the network and locks the
 * chat button. A message from the network goes to Receive, which checks it before showing it.
 * OnFrame later hides the bubbles, which share one countdown, and unlocks the button.
 */
#include "hud/EmojiChat.h"

#include "data/AppConst.h"
#include "data/ConfigMgr.h"
#include "data/TeamData.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "engine/Text.h"
#include "match/Match.h"
#include "script/Value.h"
#include "services/LTLocalization.h"
#include "services/Util.h"
#include "ui/ScreenParts.h"

#include <algorithm>

namespace drevan {

namespace {

std::string TextOf(int32_t phrase) { return LTLocalization::GetText(fmt::format("MatchChat_text{}", phrase)); }
std::string PictureOf(int32_t emoji) { return fmt::format("ui://Match/emoticon_{}", emoji); }

void Store(const char* name, int32_t value)
{
    engine::Settings& settings = engine::Engine::Current().settings;
    settings.SetInt(AppConst::SettingKey(name), value);
    settings.Save();
}

} // namespace

EmojiChat::EmojiChat(MatchPanelView& view)
    : MatchRegion(view, MatchRoot::Always, "ui://Match/EmojiChat"),
      textCount(ConfigMgr::Instance().Table()->Variables.ChatTextCount),
      emojiCount(ConfigMgr::Instance().Table()->Variables.ChatEmojiCount)
{
    view.belowScore.Add(left.bubble);
    view.belowMenus.Add(right.bubble);
    Get<stage::Label>("n58/Title").text = LTLocalization::GetText("Chat_Title");
    FillLists();
    chat.onClick = [this] { SetOpen(!page.IsActiveSelf()); };
    Get<stage::Button>("n58/closeChat").onClick = [this] { SetOpen(false); };

    const engine::Settings& settings = GetEngine().settings;
    shield.isOn = settings.GetInt(AppConst::SettingKey("EmojiShield")) == 1;
    ShowShieldText(shield.isOn);
    shield.onSwitch = [this](bool on) {
        Store("EmojiShield", on ? 1 : 0);
        ShowShieldText(on);
        SetOpen(false);
    };

    On<script::Table>("MatchEmoji", [this](const script::Table& item) { Receive(item); });
    // Only the existence of the setting counts. SetOpen stores it when the chat is opened, and
    // also stops a timer that is still running.
    On<PhaseShown>([this](const PhaseShown&) {
        constexpr double kAfterBoard = 5.6;
        if (GetEngine().settings.Has(AppConst::SettingKey("EmojiGuide"))) return;
        showGuide = GetEngine().timers.After(kAfterBoard, [this] { guide.SetActive(true); });
    });
    Watch();
}

void EmojiChat::OnMatch(Match& match)
{
    left.side.colour = ColourOf(match.UserTeam().GetTeamData());
    right.side.colour = ColourOf(match.OtherTeam().GetTeamData());
}

/// List items count from 0, phrases and emoji from 1.
void EmojiChat::FillLists()
{
    phrases.count = textCount;
    phrases.onShow = [](int i, engine::SceneObject& item) {
        item.FindComponent<stage::Label>("title")->text = TextOf(i + 1);
    };
    phrases.onClickItem = [this](int i) { Send(Phrase, i + 1); };
    emoji.count = emojiCount;
    emoji.onShow = [](int i, engine::SceneObject& item) {
        SetPicture(*item.FindComponent<stage::Image>("face"), PictureOf(i + 1));
    };
    emoji.onClickItem = [this](int i) { Send(Emoji, i + 1); };
}

void EmojiChat::SetOpen(bool on)
{
    // OnFrame reads isChatOpen rather than the page, so both have to change together.
    page.SetActive(on);
    view.isChatOpen = on;
    if (!on) return;
    showGuide.Stop();
    guide.SetActive(false);
    Store("EmojiGuide", 1);
}

void EmojiChat::ShowShieldText(bool on)
{
    shieldText.text = LTLocalization::GetText(on ? "MatchChatSystem2" : "MatchChatSystem1");
}

void EmojiChat::Send(int32_t type, int32_t id)
{
    Show(left, type, id);
    Util::CallMethod("Network", "CSSendEmoji", {launch->Options().mySide, type, std::to_string(id)});
    chat.isUsable = false;
    coolDown.fill = 1;
    SetOpen(false);
}

/// Ignores ids that don't exist, since they come from the rival's machine.
void EmojiChat::Receive(const script::Table& item)
{
    const auto side = item.Get<int32_t>("sideID", -1), type = item.Get<int32_t>("type");
    int32_t id = 0;
    // If mySide is 0, only messages from side 1 pass, so one that carries the user's own side is
    // dropped.
    if (shield.isOn || side != 1 - launch->Options().mySide || !engine::ParseNumber(item.Get<std::string>("emoji"), id))
        return;
    // An unknown type gets a count of 0, which rejects every id, since ids start at 1.
    const int32_t count = type == Phrase ? textCount : type == Emoji ? emojiCount : 0;
    if (id >= 1 && id <= count) Show(right, type, id);
}

void EmojiChat::Show(Bubble& bubble, int32_t type, int32_t id)
{
    constexpr double kTime = 3;
    bubble.title.Object().SetActive(type == Phrase);
    bubble.icon.Object().SetActive(type == Emoji);
    if (type == Phrase) {
        bubble.title.text = TextOf(id);
        // The text has to be set first, because the width follows from it: a text 120 wide gives a
        // bubble of 170.
        bubble.bubble.size = {bubble.title.TextSize().x + 50, 56};
    } else {
        SetPicture(bubble.icon, PictureOf(id));
        bubble.bubble.size = {120, 80};
    }
    bubble.bubble.Object().SetActive(true);
    // A message on either side restarts the time for both bubbles.
    bubbleSeconds = kTime;
}

void EmojiChat::OnFrame()
{
    constexpr float kCoolDown = 3;
    const engine::Input& input = GetEngine().input;
    const float seconds = GetEngine().clock.UnscaledFrameTime();
    const bool isSeen = Object().IsActive(); // false during a replay
    // Time passes only while the chat is visible, so a message that arrives during a replay still
    // gets its 3 seconds afterwards. The subtraction is part of the condition, so the bubbles are
    // hidden once, when the time runs out.
    if (isSeen && bubbleSeconds > 0 && (bubbleSeconds -= seconds) <= 0)
        for (const Bubble* shown : {&left, &right})
            shown->bubble.Object().SetActive(false);
    if (isSeen && view.isChatOpen && !launch->userInput.isInMenu &&
        (input.WasPressed("Escape") || input.WasPressed("Pad start")))
        SetOpen(false);
    if (coolDown.fill <= 0) return;
    // This goes on during a replay. A frame of 0.03 seconds takes off 0.01, which makes 3 seconds
    // in all.
    coolDown.fill = std::max(coolDown.fill - seconds / kCoolDown, 0.0f);
    chat.isUsable = coolDown.fill <= 0;
}

} // namespace drevan
