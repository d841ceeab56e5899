#pragma once

#include "engine/SecretBox.h"

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <variant>

namespace drevan::engine {

/// The settings that outlast the program: whole numbers and texts under string keys, kept in one file. Several programs
/// may share it. Main thread only.
class Settings {
public:
    /// Reads the file when there is one. Without a path nothing is ever written.
    explicit Settings(std::string file = {});
    /// Saves.
    ~Settings();
    Settings(const Settings&) = delete;
    Settings& operator=(const Settings&) = delete;

    /// The fallback when the key is absent or holds a text.
    int GetInt(std::string_view key, int fallback = 0) const;
    /// The fallback when the key is absent or holds a number.
    std::string GetString(std::string_view key, std::string_view fallback = "") const;
    void SetInt(std::string_view key, int value);
    void SetString(std::string_view key, std::string_view value);
    bool Has(std::string_view key) const;
    void Delete(std::string_view key);

    /// From now on the file holds the text of this key in encrypted form only.
    void KeepSecret(std::string_view key);

    /// Writes to the file what has changed here. False, with an error line, when that fails; the old file then stays.
    bool Save();

private:
    using Value = std::variant<int, std::string>;
    using Values = std::map<std::string, Value, std::less<>>;

    void Set(std::string_view key, Value value);
    bool Read(const std::string& from, Values& all);
    /// What the file shall hold.
    std::string Pack(const Values& all) const;

    std::string file;
    std::string twin; ///< the same again, for when the file is damaged
    SecretBox box;
    Values values;
    std::set<std::string, std::less<>> secrets; ///< the keys of texts that are encrypted in the file
    std::set<std::string, std::less<>> changed; ///< the keys whose values the file doesn't hold yet
};

} // namespace drevan::engine
