/*
 * Runs the notice panel against small local HTTP servers and checks what it lists, how it copes
 * with answers that are wrong, cut, endless or absent, and how it looks in three languages. Open
 * sets the address, creates the panel and runs frames until there are notices or a line in the
 * log. Close clicks the panel away and empties the log, which must be empty before the next Open
 * because a leftover line would end its wait at once.
 */
#include "ui/panels/NoticePanelView.h"

#include "app/TestServer.h"
#include "engine/Log.h"
#include "stage/Label.h"
#include "stage/PictureCompare.h"
#include "stage/screen/List.h"
#include "stage/screen/Pages.h"
#include "ui/PanelStage.h"

#include <gtest/gtest.h>

#include <thread>

using namespace drevan;

namespace {

/// Two complete notices, with one between them that has no content, and the beginning of another.
constexpr const char* kText =
    "x{<name>A</name><content>B</content>}{<name>C</name>}{<name>D</name><title>T</title><content>E</content>}{<name>F";

class NoticePanelViewTest : public testing::Test, public PanelStage {
protected:
    // The address is static and would otherwise reach the tests that follow.
    ~NoticePanelViewTest() override { AppConst::NoticeUrl.clear(); }

    /// Opens the panel, and waits until it has its text or an error has been logged.
    void Open(const std::string& url = {})
    {
        AppConst::NoticeUrl = url;
        manager->Creat<NoticePanelView>(UiPanelKind::Notice);
        // Frames advance only the game's time, but the answer comes over a real connection, so
        // each round also sleeps. The limit of 5000 rounds keeps a lost answer from hanging the
        // test.
        for (int i = 0; i < 5000 && Count() == 0 && log.Lines().empty(); ++i) {
            Frames(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        Frames(2);
    }
    void Close()
    {
        Click("NoticePanel/Main/n1/n13");
        EXPECT_FALSE(NoticePanelView::Instance());
        Frames(1);
        log.Clear();
    }
    int Count() const { return Find("NoticePanel/Main/n1/n15/content")->GetComponent<stage::List>()->count; }
    template <class T>
    T& Get(const char* path) const
    {
        return *Find(std::string("NoticePanel/Main/n1/") + path)->GetComponent<T>();
    }

    // Constructed after the PanelStage base, so the capture begins when the stage is already set
    // up.
    engine::LogCapture log;
};

} // namespace

TEST_F(NoticePanelViewTest, ShowsOnlyCompleteNotices)
{
    const TestServer server([](const std::string&, std::iostream& client) {
        client << "HTTP/1.1 200 OK\r\nContent-Length: " << std::strlen(kText) << "\r\n\r\n" << kText;
    });
    Open(server.Address("/notices"));
    EXPECT_EQ(Count(), 2);
    EXPECT_EQ(Get<stage::Pages>("n6").Selected(), 1); // the page for notices without a title
    EXPECT_EQ(Get<stage::Label>("n6/content/n6").text, "B");
    // Entry 1 is D, because the notice without content takes no entry in the list.
    engine.Get<stage::Pointer>().Click(*Get<stage::List>("n15/content").ObjectOf(1));
    EXPECT_EQ(Get<stage::Label>("n6/content/n8").text, "T");
    Close();
}

TEST_F(NoticePanelViewTest, SurvivesBadServers)
{
    const std::string whole = "{<name>A</name><content>B</content>}";
    // Cuts the notice at each length from 0 to the whole. The comparison is 1 only at the full
    // length, so nothing may be returned before the closing brace is there.
    for (size_t cut = 0; cut <= whole.size(); ++cut)
        EXPECT_EQ(NoticePanelView::Parse(whole.substr(0, cut)).size(), cut == whole.size());

    const std::function<void(std::iostream&)> answers[] = {
        [](std::iostream& client) { client << "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n"; },
        [](std::iostream& client) { client << "HTTP/1.1 200 OK\r\nContent-Length: 500\r\n\r\n"
                                           << kText; }, // cut
        [](std::iostream& client) { // never ends
            // Without a Content-Length the body lasts until the connection closes, so the client
            // has to give up by itself.
            client << "HTTP/1.1 200 OK\r\n\r\n";
            // The stream turns false once a write fails, which ends the loop after the client has
            // hung up.
            while (client << std::string(10000, 'x'))
                client.flush();
        },
    };
    for (const auto& answer : answers) {
        const TestServer server([&](const std::string&, std::iostream& client) { answer(client); });
        Open(server.Address("/notices"));
        EXPECT_TRUE(log.Contains("读取公告文本失败")); // "reading the notices failed"
        EXPECT_EQ(Count(), 0);
        Close();
    }
    Open("http://127.0.0.1:1/"); // nothing listens there
    EXPECT_TRUE(log.Contains("读取公告文本失败"));
    Close();

    const TestServer silent([](const std::string&, std::iostream& client) { TestServer::Stall(client); });
    // Done without Open, which would wait for an outcome. The panel is to be closed while its
    // request is still pending.
    AppConst::NoticeUrl = silent.Address("/notices");
    manager->Creat<NoticePanelView>(UiPanelKind::Notice);
    Frames(10);
    // Only the closing is timed: it must not wait for the server.
    const auto start = std::chrono::steady_clock::now();
    Close();
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));
}

TEST_F(NoticePanelViewTest, MatchesStoredPicture)
{
    engine::Picture sheet(1280, 720);
    // The counter gives the place in the sheet and, plus one, the language index, so English gets
    // 2 as in PanelStage.
    for (int i = 0; const char* language : {"zh-CN", "en", "ko"}) {
        AppConst::systemLanguage = language;
        AppConst::systemLanguageIndex = i + 1;
        // The texts must be loaded again before Open, so that the panel is built with those of the
        // new language.
        LTLocalization::Init();
        Open();
        Wait(0.5);
        AddTo(sheet, i++);
        Close();
    }
    AppConst::systemLanguage = "en";
    EXPECT_TRUE(stage::LooksLike(sheet, "notices"));
}
