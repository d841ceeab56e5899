#include "math/AnimationValueParser.h"

#include "math/GameLog.h"

namespace drevan {

SVector3 AnimationValueParser::VectorFromString(std::string_view text)
{
    if (text.empty()) GameLog::Debug("empty vector text");
    SVector3 v;
    for (SFix* component : {&v.x, &v.y, &v.z}) {
        const size_t end = text.find(',');
        *component = SFix::Parse(text.substr(0, end));
        if (end == std::string_view::npos) break;
        text.remove_prefix(end + 1);
    }
    return v;
}

} // namespace drevan
