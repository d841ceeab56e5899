#pragma once

#include "engine/Timers.h"
#include "hud/MatchRegion.h"
#include "stage/Label.h"
#include "stage/screen/Button.h"
#include "stage/screen/Image.h"
#include "stage/screen/List.h"
#include "stage/screen/Widget.h"

namespace drevan {

namespace script {
class Table;
}

/// The chat of an online match, in which the two users send each other fixed phrases and emoji.
class EmojiChat : public MatchRegion {
public:
    explicit EmojiChat(MatchPanelView& view);
    void OnFrame() override;

private:
    enum Type { Phrase = 1, Emoji = 2 };
    struct Bubble {
        stage::Widget& bubble;
        stage::Image &side, &icon;
        stage::Label& title;
    };

    void OnMatch(Match& match) override;
    void FillLists();
    void SetOpen(bool on);
    void Send(int32_t type, int32_t id);
    void Receive(const script::Table& item);
    void Show(Bubble& bubble, int32_t type, int32_t id);
    void ShowShieldText(bool on);
    Bubble GetBubble(const std::string& path)
    {
        return {Get<stage::Widget>(path), Get<stage::Image>(path + "/side"), Get<stage::Image>(path + "/icon"),
                Get<stage::Label>(path + "/title")};
    }

    const int32_t textCount, emojiCount;
    stage::Button& chat = Get<stage::Button>("Chat");
    stage::Image& coolDown = Get<stage::Image>("Chat/n30");
    engine::SceneObject& guide = GetObject("Chat/ani"); ///< points to the chat until it has been opened once
    engine::Timer showGuide;

    Bubble left = GetBubble("emoticon_Left"), right = GetBubble("emoticon_Right");
    double bubbleSeconds = 0; ///< seconds until both bubbles disappear

    engine::SceneObject& page = GetObject("n58");
    stage::List &phrases = Get<stage::List>("n58/list1/content"), &emoji = Get<stage::List>("n58/list2/content");
    stage::Button& shield = Get<stage::Button>("n58/n67"); ///< blocks the rival's messages
    stage::Label& shieldText = Get<stage::Label>("n58/n68");
};

} // namespace drevan
