#pragma once

#include "match/skills/SkillEvent.h"

#include <functional>
#include <span>
#include <string_view>

namespace drevan {

/// Reads the XML files that say what each ability does.
class SkillEventXmlReader {
public:
    /// How long an event goes on for the player of the ability, from the three numbers that the file gives.
    using KeepTime = std::function<int32_t(std::span<const int32_t, 3>)>;

    static std::string GetFileName(int32_t id, SkillKind kind);

    /// The events of an ability from the package of XML files; none when it has no file there. Without a player
    /// there is no `keepTime`.
    static std::vector<SkillEvent> LoadEvents(int32_t id, SkillKind kind, const KeepTime& keepTime = {});

    /// The events in the text of a file, in its order. None, with an error line, unless all of it is right.
    static std::vector<SkillEvent> ReadEvents(std::string_view text, std::string_view fileName,
                                              const KeepTime& keepTime = {});
};

} // namespace drevan
