/*
 * Opens the game's native panels through UIManager, drives them by direct calls, facade messages
 * and clicks, and reads the result from the scene, the log or a picture. Game time passes only in
 * Frames and Wait, at 30 frames a second, so durations can be checked by counting frames. Two
 * tests go across the panels: one opens and closes them repeatedly and compares what remains, the
 * other compares their looks with stored pictures at two screen widths.
 */
#include "engine/Log.h"
#include "stage/Label.h"
#include "stage/PictureCompare.h"
#include "stage/screen/Pages.h"
#include "stage/screen/Slider.h"
#include "ui/panels/CmWaitView.h"
#include "ui/panels/HeadBarPanelView.h"
#include "ui/panels/LoadingPanelView.h"
#include "ui/panels/MessageBox.h"
#include "ui/panels/NoticePanelView.h"
#include "ui/PanelStage.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {

class PanelsTest : public testing::Test, public PanelStage {};

} // namespace

TEST_F(PanelsTest, LoadingClosesOnceItsBarIsFull)
{
    const auto open = [&] {
        auto* view = manager->Creat<LoadingPanelView>(UiPanelKind::Loading);
        view->Show();
        view->ChangeProgressValue(100);
        view->ChangeProgressValue(40); // ignored
        return view;
    };
    open();
    // Sent before a frame has run, so the request has to be kept until the bar is full.
    engine.facade->SendMessageCommand("CloseLoading");
    int frames = 0;
    // Ends when the view is gone, or after 300 frames, which are ten seconds and fail the check
    // below.
    while (LoadingPanelView::Instance() && ++frames < 300)
        Frames(1);
    // 3.9 seconds are 117 frames, and the tolerance allows one frame more or less.
    EXPECT_NEAR(frames / 30.0, 3.9, 0.05); // seconds, of which 0.75 pass before the bar moves

    auto* view = open();
    std::string tip;
    // The first round compares with an empty string and so checks that there is a tip at all. The
    // later ones check that no tip follows itself.
    for (int i = 0; i < 10; ++i) {
        view->ShowTips();
        const std::string next = Find("LoadingPanel/Main/UI/n11")->GetComponent<stage::Label>()->text;
        EXPECT_NE(next, tip);
        tip = next;
    }
}

TEST_F(PanelsTest, AMessageBoxShowsWhatItIsSent)
{
    manager->Creat<MessageBox>(UiPanelKind::MessageBox);
    const auto isShown = [&] { return Find("MessageBoxPanel")->GetComponent<stage::Canvas>()->IsShown(); };
    const engine::LogCapture log;
    // The box takes a list with a title and a text. A body of another type must give one error and
    // leave the box hidden.
    engine.facade->SendMessageCommand("MessageBox", std::string("no list"));
    EXPECT_FALSE(isShown());
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1);
    engine.facade->SendMessageCommand("MessageBox", std::vector<std::string>{"Title", "Text"});
    EXPECT_TRUE(isShown());
    Click("MessageBoxPanel/Main/n2/n3");
    EXPECT_FALSE(isShown());
}

TEST_F(PanelsTest, HasSixHeadBars)
{
    auto* view = manager->Creat<HeadBarPanelView>(UiPanelKind::HeadBar);
    const engine::LogCapture log;
    HeadBarWidget* bar = nullptr;
    // The bars are handed out from n5 down to n0, so bar ends up as n0.
    for (int i = 5; i >= 0; --i) {
        bar = view->GetHeadBar();
        ASSERT_TRUE(bar);
        EXPECT_EQ(bar->root->name, "n" + std::to_string(i));
    }
    EXPECT_EQ(log.Lines().size(), 0); // all parts are there
    EXPECT_FALSE(view->GetHeadBar());
    EXPECT_TRUE(log.Contains("HeadBar数量不够")); // "not enough head bars"
    // The other five are still in use, so the bar given back is the only one that can be handed
    // out next.
    view->RecycleHeadBar(bar);
    EXPECT_EQ(view->GetHeadBar(), bar);
}

TEST_F(PanelsTest, LeakNothing)
{
    std::vector<size_t> left;
    for (int i = 0; i < 20; ++i) {
        manager->Creat<CmWaitView>(UiPanelKind::CmWait);
        manager->Creat<HeadBarPanelView>(UiPanelKind::HeadBar);
        manager->Creat<LoadingPanelView>(UiPanelKind::Loading)->Show();
        manager->Creat<MessageBox>(UiPanelKind::MessageBox);
        manager->Creat<NoticePanelView>(UiPanelKind::Notice);
        // i % 4 gives 0 to 3 frames, so panels are also closed before they have had a single
        // frame.
        Frames(i % 4);
        // Goes up to Notice, so a kind added after it would need a new upper bound here.
        for (int kind = 0; kind <= int(UiPanelKind::Notice); ++kind)
            manager->Close(UiPanelKind(kind));
        Frames(1);
        const auto& graphics = engine.Get<stage::Graphics>();
        left.push_back(engine.scene.FindByTag("GuiCamera")->GetComponentsBelow<engine::Component>().size() +
                       graphics.Canvases().size() + atlases->GetPackages().size());
    }
    // The fifth round is the baseline, not the first, because some things may be made once and
    // then kept. A leak of one component per round would add 15 by the last round.
    EXPECT_EQ(left.back(), left[4]);
}

TEST_F(PanelsTest, MatchStoredPictures)
{
    // Both sheets hold two by two pictures. Each is 360 high, and 640 wide in the one sheet or 780
    // in the other.
    engine::Picture sheet(1280, 720), wide(1560, 720);
    const auto add = [&](int number) {
        AddTo(sheet, number);
        AddTo(wide, number);
    };
    auto* loading = manager->Creat<LoadingPanelView>(UiPanelKind::Loading);
    loading->Show();
    loading->ChangeProgressValue(60);
    Wait(3);
    // ShowTips changes the text from call to call, so a fixed one keeps the picture the same in
    // each run.
    Find("LoadingPanel/Main/UI/n11")->GetComponent<stage::Label>()->text = "At free kicks the stick turns the aim.";
    add(0);
    // Closed before the next panel opens, so that each picture shows one panel.
    manager->Close(UiPanelKind::Loading);

    manager->Creat<MessageBox>(UiPanelKind::MessageBox);
    engine.facade->SendMessageCommand("MessageBox", std::vector<std::string>{"New season", "The table begins anew."});
    Wait(0.5);
    add(1);
    manager->Close(UiPanelKind::MessageBox);

    auto* bars = manager->Creat<HeadBarPanelView>(UiPanelKind::HeadBar);
    // The bars stand at x = -300, -100, 100 and 300. i % 2 and i / 2 pair both pages of one
    // controller with both of the other.
    for (int i = 0; i < 4; ++i) {
        const HeadBarWidget& bar = *bars->GetHeadBar();
        bar.root->transform.SetLocalPosition({float(i * 200 - 300), 0, 0});
        bar.nameText->text = "10 Varga";
        bar.strengthBar->Set(70);
        bar.strengthBar2->Set(40);
        bar.barController->Select(i % 2);
        bar.arrowController->Select(i / 2);
    }
    Wait(0.1);
    add(2);
    manager->Close(UiPanelKind::HeadBar);

    manager->Creat<NoticePanelView>(UiPanelKind::Notice);
    Wait(0.5);
    add(3);
    EXPECT_TRUE(stage::LooksLike(sheet, "panels"));
    EXPECT_TRUE(stage::LooksLike(wide, "panels-wide"));
}
