/*
 * Plays the intro films in a small application whose scripts only count how often they are told of
 * the end, which has to happen once, after the last film.
 */
#include "app/TestApplication.h"
#include "engine/Log.h"
#include "Folders.h"
#include "script/Value.h"
#include "stage/Prefab.h"

#include <gtest/gtest.h>

using namespace drevan;

TEST(IntroVideo, TellsTheScriptsAfterTheLastFilm)
{
    TestApplication application(R"(
        finished = 0
        Game = {SetDefaultGraphics = type, PlayVideoFinish = function() finished = finished + 1 end,
            Finished = function() return finished end}
        function Main() end
    )");
    // Links the packaged films into the data folder before the application starts and looks for
    // them.
    std::filesystem::create_directory_symlink(DREVAN_BUILD_DIR "/PackagedAssets/Video", Util::DataPath() + "Video");
    ASSERT_TRUE(application.Start());
    application.engine.resources.Load<stage::Prefab>("IntroVideo")->Instantiate();
    // Plays frames for this long, then returns the count from the scripts.
    const auto run = [&](double seconds) {
        for (double time = 0; time < seconds; time += 0.1)
            application.engine.Frame(0.1);
        return Util::CallMethod("Game", "Finished").at(0).As<int>();
    };
    EXPECT_EQ(run(4), 0); // the first film
    EXPECT_EQ(run(4), 1);
    EXPECT_FALSE(application.engine.scene.Find("IntroVideo(Clone)"));
}
