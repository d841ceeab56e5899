#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace drevan::engine {

/// The resources that come with the program itself, such as boot texts, sounds and fonts.
class Resources {
public:
    /// Every file below the folder becomes a resource, named by its path there without the extension.
    void AddFolder(const std::string& folder);
    void Add(std::string_view name, std::string bytes);

    /// The bytes of a resource such as "Audio/UI/button_select"; upper and lower case are the same.
    std::optional<std::string> Find(std::string_view name) const;

private:
    struct Resource {
        std::string bytes;
        std::string file; ///< read at each use; empty when the bytes are here
    };
    std::map<std::string, Resource> resources; ///< by lower-case name
};

} // namespace drevan::engine
