#pragma once

#include "engine/AssetPackage.h"

#include <map>

namespace drevan {

/// Finds scripts in the script packages of the data folder. The script "a/b/c" is the file "c.lua.bytes" in the package
/// "lua_a_b"; a script without a folder is in the package "lua".
class LuaLoader {
public:
    /// Opens a package such as "lua/lua64/lua_logic.morva3d". Does nothing if it doesn't exist.
    void AddBundle(const std::string& bundleName);
    /// Returns the text of a script, or nothing if there is none. The name may end with ".lua".
    std::optional<std::string> ReadFile(const std::string& fileName) const;

    /// The folder of the script packages for this machine's word size.
    static constexpr std::string_view kFolder = sizeof(void*) == 8 ? "lua/lua64/" : "lua/lua32/";

private:
    std::map<std::string, std::unique_ptr<engine::AssetPackage>> packages; ///< by name, without folder and extension
};

} // namespace drevan
