#pragma once

#include "match/skills/SkillEvent.h"

#include <functional>
#include <span>
#include <string_view>

namespace drevan {

/// Reads the XML files that define what each ability does.
class SkillEventXmlReader {
public:
    /// Returns how long an event lasts for the ability's player, in ms, from the three numbers in the file.
    using KeepTime = std::function<int32_t(std::span<const int32_t, 3>)>;

    static std::string GetFileName(int32_t id, SkillKind kind);

    /// Returns the events of an ability from the package of XML files, or none if it has no file there. `keepTime`
    /// stays empty if the ability belongs to no player.
    static std::vector<SkillEvent> LoadEvents(int32_t id, SkillKind kind, const KeepTime& keepTime = {});

    /// Returns the events from the text of a file, in order. Logs an error and returns none if the file is
    /// malformed.
    static std::vector<SkillEvent> ReadEvents(std::string_view text, std::string_view fileName,
                                              const KeepTime& keepTime = {});
};

} // namespace drevan
