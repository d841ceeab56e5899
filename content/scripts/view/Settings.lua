-- The user's settings.

local getText = LTLocalization.GetText

local Stored = Settings -- on this device
local Settings = Panels.New("Settings")

function Settings:Start()
    self:SetHeader("Settings_Title", {"Settings_Game", "Settings_Controls", "Settings_Picture", "Settings_Sound"})
    local setting = MatchSetting.Instance
    -- A row for the setting of that name, which that function changes. The options are values with their text keys.
    local function add(page, key, name, setter, options)
        local function change(value) setting[setter](setting, value) end
        if not options then return self:AddSwitch(page, key, setting[name], change) end
        for _, option in ipairs(options) do option[2] = getText(option[2]) end
        self:AddChoice(page, key, options, setting[name], change)
    end

    add("Pages/Game", "Settings_Radar", "RadarMode", "SetRadarMode")
    add("Pages/Game", "Settings_Figures", "DamageNumShowMode", "SetDamageNumShow")
    add("Pages/Game", "Settings_TacticLines", "TacticLineShowMode", "SetTacticLineShow")
    add("Pages/Game", "Settings_Techniques", "TechUIShowType", "SetTechUIShowType",
        {{0, "Settings_Always"}, {1, "Settings_ComputerPlays"}, {2, "Settings_Never"}})
    add("Pages/Game", "Settings_SkipReplays", "ReplaySkipSetting", "SetReplaySkip")
    self:AddLanguages("Pages/Game")

    add("Pages/Controls", "Settings_Idle", "AutoMode", "SetAutoMode")
    add("Pages/Controls", "Settings_AutoAlone", "AutoModeFlag", "SetAutoModeFlag")
    add("Pages/Controls", "Settings_AutoOnline", "AutoModeFlagPVP", "SetAutoModeFlagPVP")
    add("Pages/Controls", "Settings_Cursor", "CursorMode", "SetCursorMode")
    add("Pages/Controls", "Settings_Controller", "CheckGameController", "SetCheckGameController")
    add("Pages/Controls", "Settings_Joystick", "JoystickType", "SetJoystickType",
        {{0, "Settings_Follows"}, {1, "Settings_Stays"}})
    add("Pages/Controls", "Settings_JoystickWay", "JoystickRadiusType", "SetJoystickRadiusType",
        {{2, "Settings_Short"}, {1, "Settings_Medium"}, {0, "Settings_Long"}})

    add("Pages/Picture", "Settings_Camera", "CameraMoveType", "SetCameraMoveType",
        {{1, "Settings_Classic"}, {2, "Settings_TouchLine"}, {3, "Settings_Dynamic"}, {4, "Settings_Follow"},
         {13, "Settings_Television"}})
    add("Pages/Picture", "Settings_Quality", "QualitySettings", "SetQualitySettings",
        {{2, "Settings_Fast"}, {1, "Settings_Good"}, {0, "Settings_Best"}})
    self:AddChoice("Pages/Picture", "Settings_FrameRate", {{30, "30"}, {60, "60"}},
        Stored.GetInt(Quorvel.AppConst.Settings_FrameRate), function(rate) setting:SetFrameRate(rate) end)

    self:AddSwitch("Pages/Sound", "Settings_Music", setting.BgMusicMode, Settings.SwitchMusic)
    add("Pages/Sound", "Settings_Sounds", "MusicMode", "SetMusic")
end

function Settings.SwitchMusic(on)
    MatchSetting.Instance:SetBgMusic(on)
    if not on then return end
    LuaHelper.GetMainManager():SetAudio(true) -- it is off when the program has begun without music
    Game.StartMusic()
end

function Settings:AddLanguages(page)
    self:AddChoice(page, "Settings_Language", {{"en", "English"}, {"zh-CN", "简体中文"}, {"ko", "한국어"}},
        Stored.GetString(MatchSetting.SystemLanguageKey, Quorvel.AppConst.systemLanguage),
        function(language) Stored.SetString(MatchSetting.SystemLanguageKey, language) end)
end

return Settings
