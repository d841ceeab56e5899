#include "app/boot/ScreenAdaptation.h"

#include "data/AppConst.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/Camera.h"

#include <gtest/gtest.h>

using namespace drevan;

TEST(ScreenAdaptation, FitsTheDesignToEachScreen)
{
    struct Case {
        const char* message; ///< from the phone: long side, short side and width of the notch, in pixels
        // The part of the screen beside the notch: its size in the layout, its aspect ratio as a multiple of 16:9, and
        // its share of the width. `scale` is the number of layout units per pixel.
        int width, height;
        float aspect, usable, scale;
    };
    engine::Engine engine;
    auto& screen = engine.scene.Create("Screen").AddComponent<ScreenAdaptation>();
    for (const Case& c :
         {Case{"1920|1080|0", 1280, 720, 1, 1, 0.6667f}, Case{"2048|1536|0", 1280, 960, 0.75f, 1, 0.625f},
          Case{"2340|1080|80", 1454, 720, 1.1354f, 0.9316f, 0.6667f},
          Case{"2340|1080", 1454, 720, 1.1354f, 0.9316f, 0.6667f}, // this and the next change nothing
          Case{"0|0|80", 1454, 720, 1.1354f, 0.9316f, 0.6667f}})
    {
        SCOPED_TRACE(c.message);
        screen.ReceiveScreenParam(c.message);
        EXPECT_EQ(AppConst::screenWidth, c.width);
        EXPECT_EQ(AppConst::screenHeight, c.height);
        EXPECT_NEAR(AppConst::screenScale, c.aspect, 0.001f);
        EXPECT_NEAR(AppConst::NotchScreenScaleX, c.usable, 0.001f);
        EXPECT_NEAR(AppConst::FullScreenScale, c.scale, 0.001f);
    }
    EXPECT_EQ(AppConst::screenFullWidth, 1560);
    auto& camera = engine.scene.Create("Camera").AddComponent<stage::Camera>();
    screen.SetCameraRectToNotchMode(camera);
    EXPECT_NEAR(camera.viewport.from.x * 2340, 80, 0.01f);
    EXPECT_NEAR(camera.viewport.to.x * 2340, 2260, 0.01f);
    AppConst::SetScreenParam(false, 0, 0, 0, 0, 0);
}
