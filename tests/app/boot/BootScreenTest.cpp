/*
 * Drives the boot screen by hand, calling the methods that a start-up would call and reading the
 * texts, counters and windows that follow. Open() builds a fresh engine and screen, Run() lets
 * time pass, and Click() presses a part as a user would. Progress is reported in order, from
 * checking the files over copying or downloading them to preparing them, and the screen turns each
 * report into a stage of the bar. The last test compares pictures of all these states.
 */
#include "app/boot/LoadResource.h"

#include "app/boot/BootCanvas.h"
#include "app/boot/LoadTipsView.h"
#include "data/AppConst.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "Folders.h"
#include "services/LoadingTexts.h"
#include "stage/Graphics.h"
#include "stage/Label.h"
#include "stage/PictureCompare.h"
#include "stage/screen/List.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/Slider.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

using namespace drevan;

namespace {

/// The boot screen without a start-up behind it.
class BootScreenTest : public testing::Test {
protected:
    void Open(const std::string& language = "en")
    {
        // Destroys the previous engine first, so a test may call Open() repeatedly. Any pointer or
        // reference to a part of the old screen is invalid from here on.
        engine.emplace();
        engine->resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
        // Set before the screen is created, so that it starts in this language.
        engine->settings.SetString("Scripts/Quorvel_TAVRIN_SystemLanguage", language);
        BootCanvas::Create(engine->scene);
        Run(0.1);
        boot = LoadResource::Instance();
        ASSERT_TRUE(boot);
    }
    void Run(double seconds)
    {
        // Run(0.1) plays two frames. In longer runs, rounding in the sum may add one, so tests
        // keep some distance from exact times.
        for (double time = 0; time < seconds; time += 0.05)
            engine->Frame(0.05);
    }
    engine::SceneObject& Part(const std::string& path)
    {
        // Paths begin below the first child of the screen. The part has to exist: the check names
        // a wrong path, but the result is dereferenced all the same.
        engine::SceneObject* part = boot->Object().Children()[0]->Find(path);
        EXPECT_TRUE(part) << path;
        return *part;
    }
    void Click(const std::string& path)
    {
        TakePicture(); // lays out the screen
        engine->Get<stage::Pointer>().Click(Part(path));
        Run(0.1);
    }
    engine::Picture TakePicture() { return engine->Get<stage::Graphics>().TakePicture(width, kHeight).value(); }
    std::string Status() { return Part("LoadResource/DialogRoot/DownLoadText").GetComponent<stage::Label>()->text; }
    std::string Counter() { return Part("LoadResource/DialogRoot/Symbol").GetComponent<stage::Label>()->text; }
    float Bar() { return Part("LoadResource/DialogRoot/Slider").GetComponent<stage::Slider>()->value; }

    std::optional<engine::Engine> engine;
    LoadResource* boot = nullptr;
    static constexpr int kHeight = 270;
    // With the height of 270, this is a screen of 16:9. LooksAsItShould widens it for phones with
    // a notch.
    int width = 480; ///< width of the pictures
};

// Refusing and reading the terms both lead back to the first window, and neither counts as
// consent.
TEST_F(BootScreenTest, AsksForConsentOnce)
{
    Open();
    boot->CheckPrivateShow();
    Run(0.1);
    Click("Agreement/Win_1/Image/Button2"); // refuses
    EXPECT_TRUE(Part("Agreement/Win_2").IsActive());
    Click("Agreement/Win_2/Image/Button2");
    Click("Agreement/Win_1/Image/Button3"); // reads the terms
    EXPECT_TRUE(Part("Agreement/Win_3").IsActive());
    // Closes the terms as a back button would; the result 1 says that there was a window to close.
    EXPECT_EQ(boot->TryCloseWindow(), 1);
    EXPECT_FALSE(Part("Agreement/Win_3").IsActive());
    EXPECT_FALSE(boot->acceptAgreement);
    Click("Agreement/Win_1/Image/Button1");
    EXPECT_TRUE(boot->acceptAgreement);

    // Only the flag is reset, so the second check has to find the stored consent and may not wait
    // for a click.
    boot->acceptAgreement = false;
    boot->CheckPrivateShow();
    EXPECT_TRUE(boot->acceptAgreement);
}

// Tries three sources of the terms: a fallback for a language without documents, a document in the
// user's language, and an address that doesn't answer.
TEST_F(BootScreenTest, EverybodyCanReadTheTerms)
{
    Open("de"); // a language without documents
    boot->CheckPrivateShow();
    Click("Agreement/Win_1/Image/Button3");
    EXPECT_TRUE(Part("Agreement/Win_3").IsActive());

    boot->TryCloseWindow();
    // The markup has to be gone from the row that is shown.
    engine->resources.Add("Privacy.de", "[b]Few[/b] words");
    Click("Agreement/Win_1/Image/Button4"); // opens the privacy policy
    const auto* rows = Part("Agreement/Win_3/Image/Scroll View/content").GetComponent<stage::List>();
    EXPECT_EQ(rows->ObjectOf(0)->GetComponent<stage::Label>()->text, "Few words");

    engine::LogCapture log;
    // Nothing is expected to listen on this port, so the download fails quickly. The address is
    // set before Open(), which starts over with a new screen.
    AppConst::UserAgreementUrl[0] = "http://127.0.0.1:1/";
    Open();
    boot->CheckPrivateShow();
    Click("Agreement/Win_1/Image/Button3");
    // The failure comes in real time, not in game time, so each round also sleeps for a
    // millisecond. The loop ends at the first line in the log, or after 1000 rounds.
    for (int i = 0; i < 1000 && log.Lines().empty(); ++i) {
        Run(0.05);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    // The address is shared by all tests and would send later ones to the network.
    AppConst::UserAgreementUrl[0].clear();
    EXPECT_TRUE(LoadTipsView::Instance()->Object().Children()[0]->IsActive()); // tells the user
}

TEST_F(BootScreenTest, TheBarGoesThroughAllStages)
{
    Open();
    boot->StartInitRes();
    boot->OnUpdateResourcesInfo(50);
    Run(0.2);
    EXPECT_EQ(Counter(), "1/4");
    boot->OnUpdateResourcesInfo(100);
    boot->OnUpdateResourcesInfo(20); // ignored
    // The values are in KB: 512 / 1024 = 0.50 MB, 2048 / 1024 = 2.00 MB, and 1500 / 1024 = 1.46
    // MB/s.
    boot->UpdateResource(512, 2048, 1500);
    Run(0.2);
    EXPECT_EQ(Status(), "Latest version, Downloading: 0.50MB/2.00MB， Speed: 1.46MB/s");
    EXPECT_EQ(Counter(), "2/4");
    // A download that has reached its full size moves the counter on at once, without a frame in
    // between.
    boot->UpdateResource(2048, 2048, 1500);
    EXPECT_EQ(Counter(), "3/4");
    boot->InitResProgress(100);
    // The bar moves gradually, so the end is only reached some time after the last report.
    Run(4);
    EXPECT_TRUE(boot->InitResFinished);
    EXPECT_EQ(Counter(), "4/4");
    EXPECT_EQ(Bar(), 1);
}

TEST_F(BootScreenTest, ShowsTipsWhileCopying)
{
    Open();
    boot->StartExtractResource();
    const auto tip = [&] { return Part("LoadResource/DialogRoot/TipsText").GetComponent<stage::Label>()->text; };
    // A new tip appears every 13 percent.
    for (const auto& [percent, text] : {std::pair(12.0f, "Assembly"), {13.0f, "Training Start"}, {26.0f, "1v2 Defend"}})
    {
        // 12 is still within the first step, 13 begins the second one, and 26 = 2 * 13 the third.
        boot->ExtractResource(percent);
        EXPECT_EQ(tip(), text);
    }
    boot->ExtractResource(100);
    EXPECT_TRUE(boot->ExtractResourceFinish);
}

TEST_F(BootScreenTest, ShowsTheProgressOfAnAppPackage)
{
    Open();
    boot->StartDownAPK();
    EXPECT_EQ(Status(), "Latest version, Downloading: 0MB/0MB Speed: 0KB/s");
    // A speed below 1024 stays in KB/s, unlike the 1500 in the test of the stages.
    boot->DownLoadAPK(512, 2048, 900);
    // No time has passed since the last report, so the speed of 900 stays while the size and the
    // bar move on: 1024 / 2048 = 0.5.
    boot->DownLoadAPK(1024, 2048, 1500); // too early for a new speed
    EXPECT_EQ(Status(), "Latest version, Downloading, 1.00MB/2.00MB, Speed: 900.00KB/s");
    EXPECT_EQ(Bar(), 0.5f);
}

TEST_F(BootScreenTest, TheBoxActsHalfASecondAfterThePress)
{
    Open();
    LoadTipsView& box = *LoadTipsView::Instance();
    int actions = 0;
    const auto press = [&] {
        // The button needs its place on the screen before the pointer can hit it.
        TakePicture();
        engine->Get<stage::Pointer>().Click(*box.Object().Children()[0]->Find("Win/BtnGroup/Btn_1"));
    };
    box.ShowTips("Again?", [&] { ++actions; });
    press();
    // Still before the half second; the next run takes the total to at least 0.6.
    Run(0.4);
    EXPECT_EQ(actions, 0);
    Run(0.2);
    EXPECT_EQ(actions, 1);
    box.ShowTips("Again?", [&] { ++actions; });
    press();
    box.HideTips(); // forgets the action
    Run(1);
    EXPECT_EQ(actions, 1);

    box.ShowTips("Again?", [&] { ++actions; });
    press();
    // Unlike HideTips(), a new box doesn't cancel the action of the button already pressed. The
    // count of 2 shows that the first action ran and the new one, which would set -1, didn't.
    box.ShowTips("Something else?", [&] { actions = -1; }); // stays unanswered
    Run(1);
    EXPECT_EQ(actions, 2);
}

/// Covers everything that users can see before the login, in three languages, with and without a notch.
TEST_F(BootScreenTest, LooksAsItShould)
{
    // Has to match the number of calls to shoot() per language, two of them in the loop over the
    // problems, since it sets the height of the sheet.
    constexpr int kScreens = 12;
    for (const auto& [name, usable] : {std::pair("boot", 1.0f), {"boot-wide", 0.93f}}) {
        width = usable < 1 ? 585 : 480;
        // Set before Open(), so that each screen is built for this shape.
        AppConst::SetScreenParam(usable < 1, 1280, 720, 1, usable, 1);
        // One column for each language and one row for each state, compared as a single picture at
        // the end.
        engine::Picture sheet(3 * width, kScreens * kHeight);
        for (int column = 0; const char* language : {"en", "zh-CN", "ko"}) {
            Open(language);
            int row = 0;
            // Lets the screen settle, then puts its picture into the next row. Clicks without a
            // shoot() after them only lead to the next state.
            const auto shoot = [&](double seconds = 0.3) {
                Run(seconds);
                sheet.Paste(TakePicture(), column * width, row++ * kHeight);
            };
            shoot(1.5); // the company's logo
            shoot(3);   // the engine's logo
            boot->CheckPrivateShow();
            shoot();
            Click("Agreement/Win_1/Image/Button2");
            shoot();
            Click("Agreement/Win_2/Image/Button2");
            Click("Agreement/Win_1/Image/Button4");
            shoot();
            boot->TryCloseWindow();
            Click("Agreement/Win_1/Image/Button1");
            boot->ShowLanguageWindow();
            shoot();
            Click("TipsLanguage/Win/Btn_1");

            boot->StartInitRes();
            boot->StartExtractResource();
            boot->ExtractResource(58);
            shoot(2); // the film
            boot->ExtractResource(100);
            engine->settings.SetInt("Scripts/Quorvel_TAVRIN_PlayVideo", 1);
            boot->StartInitRes();
            boot->OnUpdateResourcesInfo(50);
            shoot(2);
            boot->OnUpdateResourcesInfo(100);
            boot->UpdateResource(512, 2048, 1500);
            shoot(2);
            boot->UpdateResource(2048, 2048, 1500);
            boot->InitResProgress(70);
            Part("LoadResource/DialogRoot/DownLoadText").SetActive(false); // its text depends on the tests before
            shoot(3);
            for (const char* problem : {"Tips8", "Tips2"}) { // the second one is the longest
                LoadTipsView::Instance()->ShowTips(LoadingTexts::Get(problem), [] {});
                shoot();
            }
            ++column;
        }
        EXPECT_TRUE(stage::LooksLike(sheet, name));
    }
    // These values are shared too, so they are put back for the tests that follow.
    AppConst::SetScreenParam(false, 0, 0, 0, 0, 0);
}

} // namespace
