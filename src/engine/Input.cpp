#include "engine/Input.h"

namespace drevan::engine {

float Input::Axis(std::string_view name) const
{
    const auto axis = axes.find(name);
    return axis == axes.end() ? 0 : axis->second;
}

void Input::Press(std::string_view name)
{
    if (held.emplace(name).second) pressed.emplace(name);
}

void Input::Release(std::string_view name)
{
    if (const auto at = held.find(name); at != held.end()) held.erase(at);
}

void Input::SetAxis(std::string_view name, float value) { axes.insert_or_assign(std::string(name), value); }

void Input::ReleaseAll(std::string_view start)
{
    std::erase_if(held, [&](const std::string& name) { return name.starts_with(start); });
    std::erase_if(axes, [&](const auto& axis) { return axis.first.starts_with(start); });
}

} // namespace drevan::engine
