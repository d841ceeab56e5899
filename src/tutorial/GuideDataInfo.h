#pragma once

#include "engine/Vector2.h"

#include <optional>
#include <string>

namespace drevan {

/// A step of a guide, as the scripts get it. What each value means is up to them; steps only fill in what belongs to
/// their kind.
struct GuideDataInfo {
    int GuideType = 0; ///< 1 waits for a click, 3 tells a story, 4 talks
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
    // Set by scripts alone
    std::optional<std::string> DragId{}, EndId{};
    // Talk
    std::optional<std::string> Role{}, RoleName{}, TalkText{}, Image{};
    int Direction = 0;
    bool HideOnEnd = false;
    bool VoiceIcon = false;
};

} // namespace drevan
