#pragma once

#include "engine/SecretBox.h"

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <variant>

namespace drevan::engine {

/// The stored settings: integers and texts under string keys, kept in one file. Several programs may share the file.
/// Main thread only.
class Settings {
public:
    /// Reads the file if it exists. Without a path nothing is ever written.
    explicit Settings(std::string file = {});
    /// Saves.
    ~Settings();
    Settings(const Settings&) = delete;
    Settings& operator=(const Settings&) = delete;

    /// Returns the fallback if the key is missing or holds a text.
    int GetInt(std::string_view key, int fallback = 0) const;
    /// Returns the fallback if the key is missing or holds a number.
    std::string GetString(std::string_view key, std::string_view fallback = "") const;
    void SetInt(std::string_view key, int value);
    void SetString(std::string_view key, std::string_view value);
    bool Has(std::string_view key) const;
    void Delete(std::string_view key);

    /// Encrypts the text of this key in the file from now on.
    void KeepSecret(std::string_view key);

    /// Writes all changes to the file. If that fails, the old file stays, an error is logged, and the result is false.
    bool Save();

private:
    using Value = std::variant<int, std::string>;
    using Values = std::map<std::string, Value, std::less<>>;

    void Set(std::string_view key, Value value);
    bool Read(const std::string& from, Values& all);
    /// Returns the file's content for these values.
    std::string Pack(const Values& all) const;

    std::string file;
    std::string backup; ///< a second copy of the file, in case it gets damaged
    SecretBox box;
    Values values;
    std::set<std::string, std::less<>> secrets; ///< the keys of texts that are encrypted in the file
    std::set<std::string, std::less<>> changed; ///< the keys whose values the file doesn't hold yet
};

} // namespace drevan::engine
