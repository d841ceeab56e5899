/*
 * Plays tiny films through the film components and counts how often each reports its end to the
 * scripts. The fixture packs a film of half a second into bytes, which the tests write to a folder
 * or send from a local server. Make builds an object with the wanted component and sets the script
 * function Finish as its callback; Ends reads the counter which that function increases. Engine
 * time only passes in Run and WaitForEnd, so a film that has been started needs one of them to
 * reach its end.
 */
#include "app/TestServer.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"
#include "engine/TestFolder.h"
#include "script/TestScripts.h"
#include "services/Util.h"
#include "stage/Prefab.h"
#include "stage/StageScripts.h"
#include "tutorial/films/DrawCardVideo.h"
#include "tutorial/films/GuideVideo.h"
#include "tutorial/films/LoginVideo.h"
#include "tutorial/films/TvVideo.h"
#include "tutorial/TutorialNames.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace drevan {
namespace {

struct FilmsTest : testing::Test {
    FilmsTest()
    {
        AddTutorialNames(engine);
        engine.persistentFolder = folder.path;
        engine::PackageWriter film;
        film.Add("Show.prefab", "<Object name='Show'><Director timeline='Show.playable'/></Object>");
        film.Add("Show.playable", "<Timeline length='0.5'/>");
        bytes = *film.Bytes();
        // This function is shared by the whole program and refers to the fixture, so the
        // destructor must put the former one back before the folder is gone.
        Util::AppContentPath = [this] { return (folder.path / "").string(); };
        RegisterSceneObject(scripts);
        scripts.Run("ends = 0 function Finish(object) ends = ends + 1 end function Ends() return ends end", "test");
    }
    ~FilmsTest() override { Util::AppContentPath = contentPath; }

    template <class Film>
    Film& Make(const std::string& fields = "")
    {
        // Whatever isn't one of the first three types is taken for LoginVideo, so another film
        // type needs a branch of its own.
        const std::string name = std::is_same_v<Film, GuideVideo>      ? "GuideVideo"
                                 : std::is_same_v<Film, DrawCardVideo> ? "DrawCardVideo"
                                 : std::is_same_v<Film, AdVideo>       ? "AdVideo"
                                                                       : "LoginVideo";
        // The player is on the same object as the component, hence the path "."; the background is
        // a child that begins inactive.
        const std::string xml = "<Object name='Film'><FilmPlayer/><" + name + " mediaPlayer='.' videoBG='Behind' " +
                                fields + "/><Object name='Behind' active='false'/></Object>";
        auto& made = *stage::Prefab::Read({"Film", xml})->Instantiate().GetComponent<Film>();
        made.finishCallback = scripts.FindFunction("Finish");
        return made;
    }
    // A failed call gives -1, which no test expects as a count.
    int Ends() const { return scripts.Call<int>("Ends").value_or(-1); }
    void Run(double seconds)
    {
        // Adding up 0.1 isn't exact and can cost one frame more: ten steps give slightly less than
        // 1, so Run(1) makes eleven frames.
        for (double time = 0; time < seconds; time += 0.1)
            engine.Frame(0.1);
    }
    void WaitForEnd(int number)
    {
        // A download needs real time and not only frames, so each round also sleeps for a
        // millisecond. After 2000 rounds the wait is given up, and the check below fails. It also
        // fails if a film has ended more than once.
        for (int i = 0; i < 2000 && Ends() < number; ++i) {
            Run(0.1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_EQ(Ends(), number);
    }
    std::string VideoFolder() const { return Util::DataPath() + "Video/"; }

    // Members are initialised before the body of the constructor runs, so this still holds the
    // function that the body then replaces.
    const std::function<std::string()> contentPath = Util::AppContentPath;
    // Declared before the engine and thus destroyed after it, so the folder exists as long as
    // anything in the engine might use it.
    const TestFolder folder;
    engine::Engine engine;
    // Refers to a state that a manager of the engine holds; the engine must therefore be declared
    // first.
    script::State& scripts = engine.facade->AddManager<TestScripts>("LuaManager").state;
    std::string bytes; ///< a film of half a second; films are asset packages, whatever their file extension
};

TEST_F(FilmsTest, DownloadsOnlyCompleteFilms)
{
    // The server's handler reads these while the test changes them, so they are atomic.
    std::atomic<size_t> sent = 0;
    std::atomic<bool> sendsLength = true;
    std::atomic<int> requests = 0;
    const TestServer server([&](const std::string&, std::iostream& client) {
        ++requests;
        client << "HTTP/1.1 200 OK\r\nConnection: close\r\n";
        // The length is that of the whole film even if fewer bytes follow, which is how the client
        // can notice that some are missing.
        if (sendsLength) client << "Content-Length: " << bytes.size() << "\r\n";
        client << "\r\n" << bytes.substr(0, sent);
    });
    auto& guide = Make<GuideVideo>();
    const auto play = [&] { guide.PlayForURL("Guide.mp4", server.Address("/Guide.mp4?key=1"), false, false); };

    const engine::LogCapture log;
    int ends = 0;
    // Without a length, missing bytes go unnoticed until the film is opened.
    for (const bool hasLength : {true, false}) {
        sendsLength = hasLength;
        // Cuts the film after 0, 7, 14 and so on bytes. Each attempt must end with exactly one
        // call of Finish, or the scripts would wait forever. With a known length, no file may stay
        // behind, as the next call would take it for the film.
        for (sent = 0; sent < bytes.size(); sent += 7) {
            play();
            WaitForEnd(++ends);
            EXPECT_FALSE(guide.mediaPlayer->IsPlaying());
            EXPECT_FALSE(hasLength && std::filesystem::exists(VideoFolder() + "Guide.mp4"));
        }
    }
    // The query of an address may hold a key, so it must not get into the log, not even when a
    // download fails.
    EXPECT_FALSE(log.Contains("key=1"));
    sent = bytes.size();
    play();
    WaitForEnd(++ends);
    // The complete film is now stored: playing it again starts at once, before any frame, and
    // sends no further request.
    const int before = requests;
    play();
    EXPECT_TRUE(guide.mediaPlayer->IsPlaying());
    WaitForEnd(++ends);
    EXPECT_EQ(requests, before);

    play();
    guide.Stop(); // without a callback
    Run(1);
    EXPECT_EQ(Ends(), ends);
    EXPECT_FALSE(guide.Object().IsActive());
}

TEST_F(FilmsTest, NamesCantLeaveTheFolder)
{
    // A real film lies here, so a name that led to it would have something to play.
    engine::WriteFile(folder.path / "scripts/film.mp4", bytes);
    auto& guide = Make<GuideVideo>();
    const engine::LogCapture log;
    int ends = 0;
    for (const char* name : {"../../film.mp4", "", "/tmp/film.mp4", "a/../../../film.mp4"}) {
        guide.PlayForURL(name, "http://127.0.0.1:1/", false, false);
        // Show(Clone) is the object that an opened film would put below the player. A refused name
        // must still call Finish, so each of the four names raises the count by one.
        EXPECT_FALSE(guide.videoBG && guide.mediaPlayer->Object().Find("Show(Clone)")) << name;
        WaitForEnd(++ends);
    }
}

TEST_F(FilmsTest, EachFilmComponentEndsProperly)
{
    engine::WriteFile(folder.path / "Video/Draw.mp4", bytes);
    engine::WriteFile(VideoFolder() + "Ad.mp4", bytes);

    auto& cards = Make<DrawCardVideo>();
    // The component is destroyed when its film ends. The handle then becomes false, while the
    // reference to the cards must not be used any more.
    const engine::Handle<DrawCardVideo> alive = &cards;
    cards.Play("Draw.mp4", true);
    Run(0.3);
    EXPECT_TRUE(alive && cards.videoBG->IsActive());
    Run(0.5);
    EXPECT_EQ(Ends(), 1);
    EXPECT_FALSE(alive);

    // This component is given its film in the markup and starts by itself. After 0.3 s the film of
    // 0.5 s is still running, so the count stays at 1.
    Make<AdVideo>("videoName='Ad.mp4'");
    Run(0.3);
    EXPECT_EQ(Ends(), 1);
    Run(0.5);
    EXPECT_EQ(Ends(), 2);

    const auto story =
        stage::Prefab::Read({"Story", R"(<Object name="Story"><BindingItems subtitleText="Before"/><FilmPlayer/>
        <Object name="During"><Label/></Object><Object name="Before"><Label text="Look!"/></Object><Object name="GoOn"/>
        <TvVideo mediaPlayer="." standardUISubtitlePanel="." subtitleText="During" preSubtitleText="Before"
                 continueButton="GoOn" animation="."/>
        <Clip name="Video_Pip" length="1"/></Object>)"});
    auto& television = *story->Instantiate().GetComponent<TvVideo>();
    television.finishCallback = scripts.FindFunction("Finish");
    // While the film runs, the panel writes to During, which takes over the text "Look!" from
    // Before, and the continue button is hidden. The end brings back the button and plays
    // Video_Pip, but only ResetSubtitleText makes the panel write to Before again.
    television.Play("Ad.mp4");
    television.continueButton->SetActive(true); // as when the next line begins
    Run(0.2);
    EXPECT_EQ(television.standardUISubtitlePanel->subtitleText->Object().name, "During");
    EXPECT_EQ(television.subtitleText->text, "Look!");
    EXPECT_FALSE(television.continueButton->IsActive());
    Run(0.6);
    EXPECT_EQ(Ends(), 3);
    EXPECT_TRUE(television.continueButton->IsActive() && television.animation->IsPlaying("Video_Pip"));
    television.ResetSubtitleText();
    EXPECT_EQ(television.standardUISubtitlePanel->subtitleText->Object().name, "Before");

    auto& login = Make<LoginVideo>();
    // Two films of 0.5 s take a second together, so the list can't be finished after the first
    // check. NextItem then ends it early.
    login.mediaPlayer->films = {VideoFolder() + "Ad.mp4", VideoFolder() + "Ad.mp4"};
    login.Play(false);
    Run(0.8);
    EXPECT_FALSE(login.playFinished);
    login.NextItem();
    Run(0.2);
    EXPECT_TRUE(login.playFinished);
    EXPECT_EQ(LoginVideo::Instance(), &login);
    // Instance returns this component until it is closed; after the next frame it must be null and
    // not point to something destroyed.
    login.Close();
    Run(0.1);
    EXPECT_EQ(LoginVideo::Instance(), nullptr);
}

} // namespace
} // namespace drevan
