-- The kinds of match that can be played. Options (./play --match NAME), menus and scripts all use this table, so a new
-- kind only needs a row here:
--   name         as in the options
--   title        a text key
--   define       its row of MatchDefine
--   types        the questions to which MatchModule answers true, such as "IsChampionShip"
--   side         the user's side, if the match is made for one (records, stories); then no rival can play
--   own, other   functions that make the user's squad and the other one, if the match has special ones
--   prepare      function(setting): what else it sets in MatchSetting, after the row of MatchDefine

local Stories = require "logic/Stories"

local kinds = {
    {name = "friendly", title = "Match_Friendly", define = 1, types = {"IsFriendMatch"}},
    {name = "league", title = "Match_League", define = 2, types = {}},
    {name = "cup", title = "Match_Cup", define = 3, types = {"IsChampionShip"}},
    {name = "story", title = "Match_Story", define = 9, side = 0,
        types = {"IsRolePlay", "IfHaveMatchTask", "IsShowFinishOnRolePlayEnd"},
        prepare = function(setting) setting:InitMatchBG(Stories[1]) end},
    -- The 5 means that the score counts all stamina that the computer's players lose through abilities.
    {name = "score", title = "Match_Score", define = 10, types = {"IsLeagueScoreMatch"},
        prepare = function(setting) setting:InitLSMModeData {5, 0, 0, LTLocalization.GetText("Match_ScoreOf")} end},
    {name = "first", title = "Match_First", define = 6, types = {}, side = 0},
    {name = "training", title = "Match_Training", define = 7, types = {"IsTraining"}, side = 0},
    {name = "hints", title = "Match_Hints", define = 8, types = {}},
    {name = "small", title = "Match_SmallSidedCup", define = 5, types = {"IsFriendMatch"}},
}

for _, kind in ipairs(kinds) do kinds[kind.name] = kind end
return kinds
