/*
 * Runs a Lua script against the demonstration tables to check lookups, field access, lists and
 * object lifetime across the language border. Lists count from 1 in Lua, so BuffPropVal[2] is the
 * second value.
 */
#include "data/ConfigTable.h"
#include "data/DemoTables.h"
#include "script/State.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace drevan {
void RegisterConfigTable(script::State& state);
}

TEST(ConfigTableScript, ShowsTheTables)
{
    script::State state;
    RegisterConfigTable(state);
    state.Globals().Set("tables", DemoTables());

    // The value 9 is read back through a second lookup, which shows that a row in Lua refers to
    // the table's own row and isn't a copy.
    EXPECT_TRUE(state.Run(R"(
        local buff = tables:GetPlayerBuffByID(101)
        assert(buff.BuffName == "Buff_SharpShooter" and #buff.BuffPropID == 2 and buff.BuffPropVal[2] == 10)
        buff.BuffStack = 9
        assert(tables:GetPlayerBuffByID(101).BuffStack == 9)

        local other = Config.PlayerBuffDefine.New()
        other.BuffPropID = {4, 5}
        assert(other.BuffPropID[2] == 5 and Config.QualifyMatchStageDefine.New().EndTime == -1)
        assert(tables:GetPlayerBuffByID(17) == nil and tables:GetPlayerBuffByID(17, other) == other)

        assert(tables:GetCByVariable("SkipMatch").Value == "600")
        assert(tables:GetStartLocalizationByID("2").LanguageCode == "en")
        assert(#tables.PlayfieldArea == 52 and tables.PlayfieldArea[52].StartY == 94)
        assert(#Config.Table.GetBuildID() == 32)

        row, tables = buff, nil
    )",
                          "test"));
    // The script has set tables to nil, so only the global row can still keep the table alive
    // through this collection.
    state.CollectGarbage();
    EXPECT_TRUE(state.Run("assert(row.BuffStack == 9)", "test")) << "a row keeps its table";
}
