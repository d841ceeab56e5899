-- The user's settings.

local getText = LTLocalization.GetText

local Menu = Panels.New("Settings")

function Menu:Start()
    self:SetHeader("Settings_Title", {"Settings_Game", "Settings_Controls", "Settings_Picture", "Settings_Sound"})
    local setting = MatchSetting.Instance
    -- Adds a row for the field `name` of MatchSetting, which `setter` changes: a switch, or a choice if there are
    -- options. An option is a value and a text key.
    local function add(page, key, name, setter, options)
        local function change(value) setting[setter](setting, value) end
        local rows = page .. "/Rows"
        if not options then return self:AddSwitch(rows, key, setting[name], change) end
        for _, option in ipairs(options) do option[2] = getText(option[2]) end
        self:AddChoice(rows, key, options, setting[name], change)
    end

    add("Game", "Settings_Radar", "RadarMode", "SetRadarMode")
    add("Game", "Settings_Figures", "DamageNumShowMode", "SetDamageNumShow")
    add("Game", "Settings_TacticLines", "TacticLineShowMode", "SetTacticLineShow")
    add("Game", "Settings_Techniques", "TechUIShowType", "SetTechUIShowType",
        {{0, "Settings_Always"}, {1, "Settings_ComputerPlays"}, {2, "Settings_Never"}})
    add("Game", "Settings_Cursor", "CursorMode", "SetCursorMode")
    add("Game", "Settings_SkipReplays", "ReplaySkipSetting", "SetReplaySkip")
    self:AddLanguages("Game/Rows")

    add("Controls", "Settings_Idle", "AutoMode", "SetAutoMode")
    add("Controls", "Settings_AutoAlone", "AutoModeFlag", "SetAutoModeFlag")
    add("Controls", "Settings_AutoOnline", "AutoModeFlagPVP", "SetAutoModeFlagPVP")
    add("Controls", "Settings_Controller", "CheckGameController", "SetCheckGameController")
    add("Controls", "Settings_Joystick", "JoystickType", "SetJoystickType",
        {{0, "Settings_Follows"}, {1, "Settings_Stays"}})
    add("Controls", "Settings_JoystickWay", "JoystickRadiusType", "SetJoystickRadiusType",
        {{2, "Settings_Short"}, {1, "Settings_Medium"}, {0, "Settings_Long"}})

    add("Picture", "Settings_Camera", "CameraMoveType", "SetCameraMoveType",
        {{1, "Settings_Classic"}, {2, "Settings_Behind"}, {3, "Settings_Dynamic"}, {4, "Settings_Follow"},
         {13, "Settings_Television"}})
    add("Picture", "Settings_Quality", "QualitySettings", "SetQualitySettings",
        {{2, "Settings_Fast"}, {1, "Settings_Good"}, {0, "Settings_Best"}})
    if setting.IsMatchTagNormal then -- a match keeps the frame rate with which it began
        self:AddChoice("Picture/Rows", "Settings_FrameRate", {{30, "30"}, {60, "60"}},
            Settings.GetInt(Quorvel.AppConst.Settings_FrameRate), function(rate) setting:SetFrameRate(rate) end)
    end

    self:AddSwitch("Sound/Rows", "Settings_Music", setting.BgMusicMode, Menu.SwitchMusic)
    add("Sound", "Settings_Sounds", "MusicMode", "SetMusic")

    for _, page in ipairs {"Game", "Controls", "Picture", "Sound"} do
        self:Get(page, "Widget").size = Vector2.New(880, 52 + 68 * self:Get(page .. "/Rows").childCount)
    end
end

function Menu.SwitchMusic(on)
    MatchSetting.Instance:SetBgMusic(on)
    if not on then return end
    LuaHelper.GetMainManager():SetAudio(true) -- sound is off if the program was started without music
    if Panels.Find("Main") then Game.StartMusic() end -- matches have no music
end

-- Adds a choice of languages. If several share a column of texts, only the first one is listed.
function Menu:AddLanguages(page)
    local languages, columns, chosen = {}, {}, nil
    local own = Settings.GetString(MatchSetting.SystemLanguageKey, Quorvel.AppConst.systemLanguage)
    for _, row in ipairs(LuaHelper.GetConfigManager():GetTable().StartLocalization) do
        if not columns[row.List] then
            languages[#languages + 1] = {row.LanguageCode, row.LocalizationName}
            columns[row.List] = row.LanguageCode
        end
        if row.LanguageCode == own then chosen = columns[row.List] end
    end
    self:AddChoice(page, "Settings_Language", languages, chosen,
        function(language) Settings.SetString(MatchSetting.SystemLanguageKey, language) end)
end

return Menu
