-- Where the scripts begin: the application runs this file, then calls Main.

require "logic/Game"
require "logic/Network"

function Main()
    print("Positions:")
    for _, role in ipairs(LuaHelper.GetConfigManager():GetTable().PlayerRole) do
        print(string.format("  %-4s %s", role.RoleAbbr, LTLocalization.GetText(role.Role)))
    end
end
