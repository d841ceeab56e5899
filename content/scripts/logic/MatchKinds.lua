-- The kinds of match that can be played. Options (./play --match NAME), menus and scripts all go by this table, so a new
-- kind is a row here:
--   name         as the options have it
--   title        a text key
--   define       its row of MatchDefine
--   types        what MatchModule then says yes to, such as "IsChampionShip"
--   home, away   functions that make the squads of side 0 and 1, if it has some of its own
--   prepare      function(setting): what else it sets in MatchSetting, once its row of MatchDefine holds

local kinds = {
    {name = "friendly", title = "Match_Friendly", define = 1, types = {"IsFriendMatch"}},
}

for _, kind in ipairs(kinds) do kinds[kind.name] = kind end
return kinds
