/*
 * Turns text into a vector by reading its fields in the order x, y, z; empty text is logged but
 * still yields a vector.
 */
#include "math/AnimationValueParser.h"

#include "engine/Text.h"
#include "math/GameLog.h"

namespace drevan {

SVector3 AnimationValueParser::VectorFromString(std::string_view text)
{
    if (text.empty()) GameLog::Debug("empty vector text");
    SVector3 v;
    engine::TextFields fields(text);
    for (SFix* component : {&v.x, &v.y, &v.z}) {
        std::string_view field;
        if (fields.Next(field)) *component = SFix::Parse(field);
    }
    return v;
}

} // namespace drevan
