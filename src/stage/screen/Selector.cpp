/*
 * Steps through a list of options in a circle, by click or by Turn. Show copies the selected
 * option to the label in each late frame, so code may also set `selected` directly.
 */
#include "stage/screen/Selector.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/Label.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/ScreenSounds.h"
#include "stage/screen/Widget.h"

namespace drevan::stage {

bool Selector::Turn(int steps)
{
    const int count = int(options.size());
    if (count < 2) return false;
    // The remainder of a negative number is negative in C++, hence the second one: with 3 options,
    // a step back from 0 gives -1, then 2.
    selected = ((selected + steps) % count + count) % count;
    auto& sounds = GetEngine().Get<ScreenSounds>();
    sounds.Play(sounds.click, sounds.clickVolume);
    CallIfSet(onChange, selected);
    return true;
}

void Selector::OnClick(TouchEvent& event)
{
    const auto* widget = Object().GetComponent<Widget>();
    const auto place = GetEngine().Get<Pointer>().Locate(event.position, Object());
    if (!widget || !place || event.handler) return;
    event.handler = &Object();
    GetEngine().Get<Pointer>().Select(&Object());
    const bool isByKey = event.touch < 0;
    Turn(isByKey || place->x >= widget->Area().At({0.5f, 0.5f}).x ? 1 : -1);
}

void Selector::Show()
{
    auto* label = Object().FindComponent<Label>("text");
    if (label && selected >= 0 && selected < int(options.size())) label->text = options[size_t(selected)];
}

} // namespace drevan::stage
