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

/// The text of a field, word by word. Spaces and commas part them.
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

/// An enumeration that files may use has a function `constexpr auto NamesOf(Align)`, which lists its names from 0 on.
template <class T>
concept NamedEnum = std::is_enum_v<T> && requires
{
    NamesOf(T{});
};

// Read one value from the next words; false when they are none.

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
/// At the end of a field z may be left out.
inline bool TakeValue(FieldWords& words, engine::Vector3& value)
{
    return TakeValue(words, value.x) && TakeValue(words, value.y) && (words.IsEmpty() || TakeValue(words, value.z));
}
/// As angles about x, y and z in degrees.
inline bool TakeValue(FieldWords& words, engine::Quaternion& value)
{
    engine::Vector3 degrees;
    if (!TakeValue(words, degrees)) return false;
    value = engine::Quaternion::FromEuler(degrees);
    return true;
}
/// "#ffd23f", or with its alpha "#ffd23f80".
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

/// Reads a whole field. A text may hold spaces.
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
