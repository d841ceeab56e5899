-- The login panel, with the user's name and the server.

local Account = require "logic/Account"
local Screen = require "logic/Screen"

local Login = {}

local panel

local function showServers()
    local names = {}
    for i, server in ipairs(Account.Servers()) do
        names[i] = LuaHelper.GetMainManager():GetServerInfo(server.id).name
    end
    panel:Get("Window/Server", "Selector").options = names
end

-- Called after each attempt to connect or log in. `problem` is a text key.
local function showResult(isGood, problem)
    if not panel then return end
    panel:Get("Window/Problem", "Label").text = isGood and "" or LTLocalization.GetText(problem)
    showServers()
end

-- Keys also get here while the server hasn't answered yet, and while the menu is loading.
local function enter()
    if LuaHelper.GetPanelManager():IsBlock() or Account.IsInGame() then return end
    local name, password = panel:Get("Window/Name", "TextField").text, panel:Get("Window/Password", "TextField").text
    local server = Account.Servers()[panel:Get("Window/Server", "Selector").selected + 1]
    if name == "" or password == "" then return showResult(false, "Login_Incomplete") end
    if not server then
        showResult(false, "Login_NoServer")
        return Account.Connect(showResult)
    end
    panel:Get("Window/Problem", "Label").text = ""
    Account.Login(name, password, server)
end

function Login.Open()
    if panel then return end
    panel = Screen.Open("ui://Start/Login", 300)
    for part, key in pairs {
        Motto = "Main_Motto", ["Window/Title"] = "Login_Title", ["Window/NameTitle"] = "Login_Name",
        ["Window/PasswordTitle"] = "Login_Password", ["Window/ServerTitle"] = "Login_Server",
    } do
        panel:SetText(part, key)
    end
    panel:Get("Window/Enter", "Button").title = LTLocalization.GetText("Login_Title")
    panel:Get("Window/Name", "TextField").text = Settings.GetString(Quorvel.AppConst.Settings_UserName)
    panel:Get("Window/Password", "TextField").text = Settings.GetString(Quorvel.AppConst.Settings_UserPassWord)
    panel:Get("Window/Enter", "Button"):OnClick(enter)
    panel:Get("Window/Password", "TextField"):OnDone(enter)
    Account.Connect(showResult)
end

function Login.IsOpen()
    return panel ~= nil
end

function Login.Close()
    if panel then panel:Close() end
    panel = nil
end

return Login
