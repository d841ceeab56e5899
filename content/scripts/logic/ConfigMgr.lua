-- The configuration of stories: the people in them, and players who belong to no squad. C++ asks for rows and values by
-- id and table.

local getText = LTLocalization.GetText

local fair, olive, dark = Colour.New(0.95, 0.80, 0.69), Colour.New(0.82, 0.63, 0.46), Colour.New(0.36, 0.24, 0.17)

local tables = {
    -- People who can be introduced. Texts are keys; ShowName names the portrait "Img_..." in the story's package, if
    -- there is one.
    RPNPC = {
        {ShowPrefab = "Dialogue/Newcomer", ShowName = "Lindt", NPCName = "Tore Lindt", SkillName = "Lindt_Skill",
            SkillPic = "wall", SkillPicBG = "back", NPCDesc1 = "Lindt_Story", PlayerID = 4001, Position = "Lindt_Work",
            NationalID = 2},
        {ShowPrefab = "Dialogue/Newcomer", ShowName = "Marlow", NPCName = "Ives Marlow", SkillName = "Marlow_Skill",
            SkillPic = "lungs", SkillPicBG = "back", NPCDesc1 = "Marlow_Story", PlayerID = 5001, Position = "Marlow_Work",
            NationalID = 3},
        {ShowPrefab = "Dialogue/Newcomer", ShowName = "Okafor", NPCName = "Sami Okafor", SkillName = "Okafor_Skill",
            SkillPic = "pace", SkillPicBG = "back", NPCDesc1 = "Okafor_Story", PlayerID = 5002, Position = "Okafor_Work",
            NationalID = 1},
    },
    -- Players whom users have made, and those that come with the game, with everything that PlayerData needs to show
    -- them
    PlayerDiy = {
        [4001] = {BaseStat = 71, Role = {2}, LastName = "Tore Lindt", Number = "3", Height = SFix.FromInt(188), BodyType = 2,
            SkinColor = olive, Headnum = 7, Currole = 2},
    },
    PlayerBasic = {
        [5001] = {BaseStat = 74, Role = {8, 9}, LastName = "Ives Marlow", Number = "9", Height = SFix.FromInt(177), BodyType = 1,
            SkinColor = fair, Headnum = 9, Currole = 8},
        [5002] = {BaseStat = 77, Role = {12}, LastName = "Sami Okafor", Number = "11", Height = SFix.FromInt(181), BodyType = 1,
            SkinColor = dark, Headnum = 10, Currole = 12},
    },
    Nation = {{Pic = "flag_norvick"}, {Pic = "flag_ostrel"}, {Pic = "flag_tamba"}},
}

local isText = {SkillName = true, NPCDesc1 = true, Position = true}

ConfigMgr = {}

-- Returns nil if there is no such row.
function ConfigMgr.GetLineForCS(id, name)
    local line = tables[name] and tables[name][id]
    if not line then return end
    local row = {}
    for column, value in pairs(line) do row[column] = isText[column] and getText(value) or value end
    return row
end

function ConfigMgr.GetValueForCS(id, column, name)
    local line = ConfigMgr.GetLineForCS(id, name)
    return line and line[column]
end
