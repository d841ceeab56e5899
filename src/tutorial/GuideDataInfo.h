#pragma once

#include "engine/Vector2.h"

#include <optional>
#include <string>

namespace drevan {

/// A step of a guide as it is passed to the scripts, which give the values their meaning; see
/// content/scripts/view/Guide.lua. A step sets only the values of its own kind.
struct GuideDataInfo {
    int GuideType = 0; ///< 1 asks for a click, 3 starts a story, 4 shows a character who talks
    // A click
    int BtnIndex = 0;
    bool TransparentMask = false;
    bool Block = false;
    bool NoClick = false;
    int NeedFinger = 0;
    engine::Vector2 Skew{};
    std::optional<std::string> Desc{};
    // A story
    int StoryId = 0;
    // Set only by scripts
    std::optional<std::string> DragId{}, EndId{};
    // Talk
    std::optional<std::string> Role{}, RoleName{}, TalkText{}, Image{};
    int Direction = 0;
    bool HideOnEnd = false;
    bool VoiceIcon = false;
};

} // namespace drevan
