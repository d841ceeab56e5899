#pragma once

#include <charconv>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace drevan::engine {

/// Lower-cases the letters a to z and leaves the rest alone.
inline std::string ToLower(std::string_view text)
{
    std::string lower(text);
    for (char& c : lower)
        if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    return lower;
}

/// Returns the text without the white space at its ends.
constexpr std::string_view Trimmed(std::string_view text)
{
    constexpr std::string_view kSpace = " \t\r\n\v\f";
    const size_t first = text.find_first_not_of(kSpace);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(kSpace) - first + 1);
}

/// Reads a decimal number with an optional sign; white space around it is allowed. If the text is anything else or the
/// number doesn't fit, returns false and leaves the value unchanged.
template <class Number>
bool ParseNumber(std::string_view text, Number& value)
{
    text = Trimmed(text);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    Number read{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
    if (error != std::errc{} || end != text.data() + text.size()) return false;
    value = read;
    return true;
}

/// Splits a text at a separator, from left to right. Empty fields count.
class TextFields {
public:
    explicit constexpr TextFields(std::string_view text, char separator = ',') : rest(text), separator(separator) {}

    constexpr bool Next(std::string_view& field)
    {
        if (done) return false;
        const size_t end = rest.find(separator);
        field = rest.substr(0, end);
        done = end == std::string_view::npos;
        if (!done) rest.remove_prefix(end + 1);
        return true;
    }

private:
    std::string_view rest;
    char separator;
    bool done = false;
};

/// Parses a list of integers such as "3|0|12" and appends them to `numbers`. An empty text is an empty list. An invalid
/// number counts as 0 and makes the result false.
inline bool ParseNumbers(std::string_view text, std::vector<int32_t>& numbers)
{
    bool good = true;
    TextFields pieces(text, '|');
    for (std::string_view piece; !text.empty() && pieces.Next(piece);)
        good &= ParseNumber(piece, numbers.emplace_back());
    return good;
}

} // namespace drevan::engine
