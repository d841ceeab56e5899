/*
 * Defines two Lua functions in the running application, one that shows footballers on the screen
 * and one that gives them back, and calls them in turn for two squads. The table that Show returns
 * travels through C++ to GiveBack, so both work on the same model. Lua asserts check the state of
 * the models, while the C++ side compares the number of objects below GuiCamera and the log.
 */
#include "app/scripts/LuaManager.h"
#include "app/TestApplication.h"
#include "engine/Log.h"
#include "Folders.h"
#include "script/State.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {

/// Shows footballers and puts them back, as menus do. UpdateShirt takes a role, a shirt and a crest; -1 keeps the
/// crest. LoadPlayerShow(1) shows a player with an opponent, LoadPlayerShow(2) a player alone.
const char* const kShow = R"(
    local models = LuaHelper.GetPlayerModelManager()

    function Show(which)
        local team = TeamData.New(require("logic.Squads")[which]())
        local model = models:GetPlayerModel(which == "Home" and 1 or 2, 1)
        models:ShowPlayerModel(model, team)
        local panel = SceneObject.FindInScene("GuiCamera")
        model.image.gameObject:SetParent(panel, false)
        model.rollGO.localRotation = Quaternion.FromEuler(Vector3.New(0, 90, 0))
        assert(model.humanoidInfo.body.gameObject.name == "body" and model.renderCamera.gameObject.active)
        models:UpdateShirt(model, 1, 4, -1)
        models:ShowLevelUpEffect(model)
        for kind = 0, 4 do models:ShowPlayerCardEffect(model, kind) end
        assert(model.lvUpEffect and model.cardEffects[5])
        models:LoadPlayerShow(which == "Home" and 1 or 2)
        local card = models:GetOpenCardShowInfo()
        card.image.gameObject:SetParent(panel, false)
        models:ShowOpenCardPlayerModel(card, team.PlayerData[3], team)
        assert(card.root.active and card.oppPlayer.active == (which == "Home"))
        return model
    end
    function GiveBack(model)
        models:RecylePlayerModel(model)
        models:ResetOpenCardPlayerModel()
        assert(not model.image and not model.renderCamera.gameObject.active)
    end
)";

// Counts the object itself too, so one without children gives 1 and one with two childless
// children gives 3.
size_t CountBelow(const engine::SceneObject& object)
{
    size_t count = 1;
    for (const auto& child : object.Children())
        count += CountBelow(*child);
    return count;
}

} // namespace

TEST(Portraits, ScriptsShowFootballersAndGiveThemBack)
{
    // The Lua built-in type serves as SetDefaultGraphics because it accepts a value and changes
    // nothing.
    TestApplication application("Game = {SetDefaultGraphics = type} function Main() end");
    // Show requires this as logic.Squads, so it has to be in place before the first call.
    TestApplication::SaveScript("lua_logic", "Squads",
                                *engine::ReadFile(DREVAN_SOURCE_DIR "/content/scripts/logic/Squads.lua"));
    ASSERT_TRUE(application.Start());
    script::State& state = *application.root->LuaManager()->GetState();
    const engine::LogCapture log;
    ASSERT_TRUE(state.Run(kShow, "portraits"));
    const engine::SceneObject& screen = *application.engine.scene.Find("GuiCamera");
    // Both rounds are compared with this one count, so objects left behind by the first would also
    // fail the second.
    const size_t before = CountBelow(screen);
    for (const char* which : {"Home", "Away"}) {
        const auto model = state.Call<script::Value>("Show", which);
        ASSERT_TRUE(model) << log.Lines().back().text;
        application.engine.Frame(0.1);
        EXPECT_GT(CountBelow(screen), before);
        EXPECT_TRUE(state.Call("GiveBack", *model));
        application.engine.Frame(0.1);
        EXPECT_EQ(CountBelow(screen), before);
    }
    EXPECT_TRUE(log.Lines().empty()) << log.Lines().back().text;
}
