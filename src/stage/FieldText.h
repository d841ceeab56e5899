#pragma once

#include "engine/Colour.h"
#include "engine/Quaternion.h"
#include "engine/Text.h"
#include "engine/Vector2.h"

#include <array>
#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace drevan::stage {

/// Splits the text of a field into words at spaces and commas.
class FieldWords {
public:
    explicit FieldWords(std::string_view text) : rest(text) { Skip(); }

    bool IsEmpty() const { return rest.empty(); }
    std::string_view Take()
    {
        const size_t end = std::min(rest.find_first_of(kGaps), rest.size());
        const std::string_view word = rest.substr(0, end);
        rest.remove_prefix(end);
        Skip();
        return word;
    }

private:
    static constexpr std::string_view kGaps = " ,\t\r\n";
    void Skip() { rest.remove_prefix(std::min(rest.find_first_not_of(kGaps), rest.size())); }
    std::string_view rest;
};

/// An enumeration that can be read from files. It needs a function such as `constexpr auto NamesOf(Align)` that returns
/// the names of its values, starting with the value 0.
template <class T>
concept NamedEnum = std::is_enum_v<T> && requires
{
    NamesOf(T{});
};

// Each TakeValue reads one value from the next words and returns false if they don't hold one.

template <class T>
requires(std::integral<T> || std::floating_point<T>) bool TakeValue(FieldWords& words, T& value)
{
    const std::string_view word = words.Take();
    if constexpr (std::same_as<T, bool>) {
        value = word == "true";
        return value || word == "false";
    } else {
        return engine::ParseNumber(word, value);
    }
}
template <NamedEnum T>
bool TakeValue(FieldWords& words, T& value)
{
    const std::string_view word = words.Take();
    int number = 0;
    for (const std::string_view name : NamesOf(T{})) {
        if (name == word) {
            value = T(number);
            return true;
        }
        ++number;
    }
    return false;
}
inline bool TakeValue(FieldWords& words, std::string& value)
{
    value = words.Take();
    return true;
}
inline bool TakeValue(FieldWords& words, engine::Vector2& value)
{
    return TakeValue(words, value.x) && TakeValue(words, value.y);
}
/// The z coordinate may be left out at the end of a field.
inline bool TakeValue(FieldWords& words, engine::Vector3& value)
{
    return TakeValue(words, value.x) && TakeValue(words, value.y) && (words.IsEmpty() || TakeValue(words, value.z));
}
/// Reads angles about the x, y and z axes in degrees.
inline bool TakeValue(FieldWords& words, engine::Quaternion& value)
{
    engine::Vector3 degrees;
    if (!TakeValue(words, degrees)) return false;
    value = engine::Quaternion::FromEuler(degrees);
    return true;
}
/// Reads "#ffd23f" or, with an alpha value, "#ffd23f80".
bool TakeValue(FieldWords& words, engine::Colour& value);

template <class T>
bool TakeValue(FieldWords& words, std::optional<T>& value)
{
    return TakeValue(words, value.emplace());
}
template <class T>
bool TakeValue(FieldWords& words, std::vector<T>& values)
{
    values.clear();
    while (!words.IsEmpty())
        if (!TakeValue(words, values.emplace_back())) return false;
    return true;
}

/// Reads a value from a whole field. A string takes all of the text, with its spaces.
template <class T>
bool ReadValue(std::string_view text, T& value)
{
    if constexpr (std::same_as<T, std::string>) {
        value = text;
        return true;
    } else {
        FieldWords words(text);
        return TakeValue(words, value) && words.IsEmpty();
    }
}

} // namespace drevan::stage
