/*
 * Edits a line of UTF-8 text at a caret. A click starts the writing, OnFrame applies the typed
 * characters, Turn moves the caret, and Show brings the label and the caret up to date. The caret
 * is stored as the number of bytes behind it, which typing in front of it doesn't change.
 */
#include "stage/screen/TextField.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/Label.h"
#include "stage/screen/Image.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/Widget.h"

#include <algorithm>
#include <utility>

namespace drevan::stage {

namespace {

/// True for all bytes of a UTF-8 character except the first.
bool Continues(char byte) { return (uint8_t(byte) & 0xc0) == 0x80; }

int CountCharacters(const std::string& text)
{
    return int(text.size() - size_t(std::ranges::count_if(text, Continues)));
}

// Removes a whole character: first its continuation bytes from the back, then its first byte.
void RemoveLast(std::string& text)
{
    while (text.size() > 1 && Continues(text.back()))
        text.pop_back();
    if (!text.empty()) text.pop_back();
}

} // namespace

void TextField::OnFrame()
{
    // Ignores what was typed in the first frame after a click has started the writing.
    if (!isWriting || std::exchange(hasJustBegun, false)) return;
    // The part behind the caret is set aside, so that typing and deleting work at the end of
    // `text`; it is put back below.
    const std::string before = text, end = text.substr(CaretPlace());
    text.resize(CaretPlace());
    bool isDone = false;
    for (const char c : GetEngine().input.typed) {
        if (c == '\b')
            RemoveLast(text);
        else if (c == '\n')
            isDone = true;
        else
            text += c;
    }
    // Text that is too long loses characters in front of the caret, never those behind it. A limit
    // of 0 means none.
    while (most > 0 && !text.empty() && CountCharacters(text + end) > most)
        RemoveLast(text);
    text += end;
    if (text != before) CallIfSet(onChange);
    if (!isDone) return;
    GetEngine().Get<Pointer>().Select(nullptr);
    CallIfSet(onDone);
}

bool TextField::Turn(int steps)
{
    if (!isWriting) return false;
    size_t caret = CaretPlace();
    // Goes on until the caret is at the start of a character or at an end of the text. In "aé",
    // which has 3 bytes, a step back from 3 passes 2 and stops at 1. Only the sign of `steps`
    // counts.
    do
        caret = steps > 0 ? std::min(caret + 1, text.size()) : std::max<size_t>(caret, 1) - 1;
    while (caret < text.size() && Continues(text[caret]));
    behindCaret = text.size() - caret;
    return true;
}

std::string TextField::AsSeen(std::string part) const
{
    if (!isSecret) return part;
    std::string dots;
    for (int i = CountCharacters(part); i > 0; --i)
        dots += "•";
    return dots;
}

void TextField::Show()
{
    if (auto* image = Object().GetComponent<Image>(); image && sprite)
        image->sprite = isWriting && active ? active : sprite;
    auto* label = Object().FindComponent<Label>("text");
    if (!label) return;
    const bool isHint = text.empty() && !isWriting;
    label->colour.alpha = isHint ? 0.6f : 1;
    const std::string shown = isHint ? hint : AsSeen(text);
    // The label first gets just the text in front of the caret, to measure where the caret
    // belongs, and then the full text.
    label->text = behindCaret > 0 ? AsSeen(text.substr(0, CaretPlace())) : shown;
    const float untilCaret = label->TextSize().x;
    label->text = shown;
    // Keep the text in front of the caret visible.
    const auto* widget = label->Object().GetComponent<Widget>();
    const float length = label->TextSize().x, room = widget ? widget->Area().Size().x : length;
    const bool isMoved = untilCaret > room && !isHint;
    label->across = isMoved ? Align::End : Align::Start;
    if (engine::SceneObject* caret = label->Object().Find("caret")) {
        caret->SetActive(isWriting);
        // Text aligned to its end starts at `room - length`. With a room of 100, a length of 130
        // and 120 in front of the caret, the caret is at 90.
        caret->transform.SetLocalPosition({isMoved ? std::max(room - length + untilCaret, 0.0f) : untilCaret, 0, 0});
    }
}

void TextField::OnClick(TouchEvent& event)
{
    if (event.handler) return;
    event.handler = &Object();
    GetEngine().Get<Pointer>().Select(&Object());
    // Must come before `isWriting` is set. A click during writing leaves it false, so no typed
    // characters are lost.
    hasJustBegun = !isWriting;
    isWriting = true;
}

} // namespace drevan::stage
