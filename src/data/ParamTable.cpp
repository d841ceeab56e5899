/*
 * Converts text values to integers at each lookup rather than when they are stored, so a malformed
 * one is logged every time.
 */
#include "data/ParamTable.h"

#include "engine/Text.h"
#include "math/GameLog.h"

namespace drevan {

int32_t ParamTable::GetInt(std::string_view key, int32_t fallback) const
{
    const std::string* text = stringValues.Find(key);
    if (!text) return fallback;
    int32_t value = fallback;
    if (!engine::ParseNumber(*text, value)) GameLog::Error("Parameter {} isn't an integer: {}", key, *text);
    return value;
}

} // namespace drevan
