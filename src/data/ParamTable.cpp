#include "data/ParamTable.h"

#include "math/GameLog.h"

#include <charconv>

namespace drevan {

int32_t ParamTable::GetInt(std::string_view key, int32_t fallback) const
{
    const std::string* text = stringValues.Find(key);
    if (!text) return fallback;
    int32_t value = 0;
    const char* end = text->data() + text->size();
    const auto [stop, error] = std::from_chars(text->data(), end, value);
    if (error == std::errc{} && stop == end) return value;
    GameLog::Error("parameter {} is no whole number: {}", key, *text);
    return fallback;
}

} // namespace drevan
