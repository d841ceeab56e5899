/*
 * Runs PlayerModelManager through the life of its portraits: they are requested, dressed, shown on
 * a canvas, returned and requested again. The fixture adds the manager to the facade of the demo
 * scripts' engine and takes the players from a team that a script creates. Portraits come from a
 * pool, while the model for a new card is a single one that has to be loaded before it can be
 * fetched. Both kinds are drawn through an image, which a test must hang below a canvas before it
 * takes a picture.
 */
#include "presentation/PlayerModelManager.h"

#include "data/DemoScripts.h"
#include "data/TeamData.h"
#include "Folders.h"
#include "stage/Graphics.h"
#include "stage/PictureCompare.h"
#include "stage/screen/Canvas.h"

using namespace drevan;

namespace {

class PlayerModelManagerTest : public testing::Test, public DemoScripts {
protected:
    // Members are initialised before this body runs, so the manager and the team are created
    // without the resource folder. Their creation mustn't depend on it.
    PlayerModelManagerTest() { engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources"); }

    PlayerModelManager& manager = engine.facade->AddManager<PlayerModelManager>("PlayerModelManager");
    const std::shared_ptr<TeamData> home = Make<TeamData>("return TeamData.New(require('logic.Squads').Home())");
};

} // namespace

TEST_F(PlayerModelManagerTest, ShowsFootballersInPanels)
{
    engine.quality.antiAliasing = 4;
    engine::SceneObject& screen = engine.scene.Create("Screen");
    screen.AddComponent<stage::Canvas>();
    // The place is passed to the manager and also picks the column on the screen: 0, 1 and 2 lie
    // at x = -400, 0 and 400.
    const auto show = [&](int32_t place, int32_t controller) {
        const auto model = manager.GetPlayerModel(place, controller);
        model->image->Object().SetParent(&screen, false);
        model->image->Object().transform.SetLocalPosition({float(place) * 400 - 400, 0, 0});
        return model;
    };
    const auto striker = show(0, 0), keeper = show(1, 1), turned = show(2, 0);
    // These calls use three ways to choose a look: the team alone, a player with his team, and a
    // player with kit, crest and captaincy given directly.
    manager.ShowPlayerModel(*striker, *home);
    manager.ShowPlayerModel(*keeper, *home->GetPlayerData(0), *home);
    manager.ShowPlayerModel(*turned, *home->GetPlayerData(5), 4, 3, true); // in kit 4 with crest 3, as captain
    turned->rollGO->SetLocalRotation(engine::Quaternion::FromEuler({0, 150, 0}));
    EXPECT_NEAR(keeper->humanoidInfo->Object().transform.LocalScale().y, 1.162f, 0.001f); // 193 cm
    engine.Frame(0.5);
    EXPECT_TRUE(stage::LooksLike(*engine.Get<stage::Graphics>().TakePicture(1280, 720), "portraits"));
}

TEST_F(PlayerModelManagerTest, ReusesReturnedPortraits)
{
    const auto first = manager.GetPlayerModel(1, 0);
    // This copy is taken before the portrait goes back. It turns false once the image behind it is
    // gone.
    const auto image = first->image;
    manager.RecylePlayerModel(first);
    // Returning the same portrait twice must not put it into the pool twice, or two later requests
    // would share it.
    manager.RecylePlayerModel(first);
    engine.Frame(0.1);
    EXPECT_FALSE(image || first->renderCamera->Object().IsActive());
    // The portrait was first made for place 1, but it is handed out again for place 0.
    EXPECT_EQ(manager.GetPlayerModel(0, 0), first);
    EXPECT_EQ(first->renderCamera->Object().transform.LocalPosition().x, -6); // still on the left
    // The pool is empty again, so this request has to get another portrait.
    EXPECT_NE(manager.GetPlayerModel(0, 0), first);

    first->rollGO = {}; // as a script may do
    manager.RecylePlayerModel(first);
    // Neither a portrait that lost a part nor a blank one may break the return. The next request
    // shows that the damaged one isn't handed out again.
    manager.RecylePlayerModel(std::make_shared<PlayerModelInfo>());
    EXPECT_NE(manager.GetPlayerModel(0, 0), first);
}

TEST_F(PlayerModelManagerTest, CelebratesNewCards)
{
    engine.quality.antiAliasing = 4;
    engine::SceneObject& screen = engine.scene.Create("Screen");
    screen.AddComponent<stage::Canvas>();
    EXPECT_FALSE(manager.GetOpenCardShowInfo());
    manager.LoadPlayerShow(1);
    const auto model = manager.GetOpenCardShowInfo();
    model->image->Object().SetParent(&screen, false);
    manager.ShowOpenCardPlayerModel(*model, *home->GetPlayerData(7), *home);
    // Sixty steps of a thirtieth make two seconds, so the picture shows the animation at a fixed
    // moment.
    for (int i = 0; i < 60; ++i)
        engine.Frame(1 / 30.0);
    EXPECT_TRUE(stage::LooksLike(*engine.Get<stage::Graphics>().TakePicture(1280, 720), "card"));
    // A reset hides the model and drops its image, but the manager keeps its info until the pool
    // is cleared.
    manager.ResetOpenCardPlayerModel();
    EXPECT_FALSE(model->root->IsActive() || model->image);
    manager.ClearPool();
    EXPECT_FALSE(manager.GetOpenCardShowInfo() || manager.CanShowOpenCardAnim);
}
