/*
 * Collects events between two frames and keeps two views of the keys: `held` lasts until the
 * release, `pressed` until EndFrame. Touches go through their phases in the same rhythm: an ended
 * one stays in the list until EndFrame removes it. EndFrame therefore has to run after the frame
 * has read the input and before new events come in.
 */
#include "engine/Input.h"

namespace drevan::engine {

float Input::Axis(std::string_view name) const
{
    const auto axis = axes.find(name);
    return axis == axes.end() ? 0 : axis->second;
}

void Input::Press(std::string_view name)
{
    // Repeated presses of a held key, as from key repeat, don't count as pressed again.
    if (!held.emplace(name).second) return;
    pressed.emplace(name);
    if (name.starts_with("Pad "))
        held.emplace("Pad in use"); // until another device is used or the controller is unplugged
    else
        Release("Pad in use");
}

void Input::Release(std::string_view name)
{
    if (const auto at = held.find(name); at != held.end()) held.erase(at);
}

void Input::SetAxis(std::string_view name, float value) { axes.insert_or_assign(std::string(name), value); }

void Input::ReleaseAll(std::string_view prefix)
{
    std::erase_if(held, [&](const std::string& name) { return name.starts_with(prefix); });
    std::erase_if(axes, [&](const auto& axis) { return axis.first.starts_with(prefix); });
}

void Input::BeginTouch(int id, Vector2 place) { touches.push_back({id, Touch::Phase::Began, place, place}); }

void Input::MoveTouch(int id, Vector2 place)
{
    for (Touch& touch : touches) {
        if (touch.id != id || touch.phase == Touch::Phase::Ended || touch.position == place) continue;
        touch.position = place;
        // A touch that began in this frame stays Began even if it moves.
        if (touch.phase == Touch::Phase::Stays) touch.phase = Touch::Phase::Moved;
    }
}

void Input::EndTouch(int id)
{
    for (Touch& touch : touches)
        if (touch.id == id) touch.phase = Touch::Phase::Ended;
}

void Input::EndFrame()
{
    pressed.clear();
    typed.clear();
    wheel = 0;
    std::erase_if(touches, [](const Touch& touch) { return touch.phase == Touch::Phase::Ended; });
    for (Touch& touch : touches)
        touch.phase = Touch::Phase::Stays;
}

} // namespace drevan::engine
