#include "app/worker/ThreadManager.h"

#include "app/TestApplication.h"
#include "app/TestServer.h"
#include "app/worker/DownloadItem.h"
#include "app/worker/ZipUtility.h"
#include "engine/Engine.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/TestFolder.h"
#include "script/Value.h"

#include <gtest/gtest.h>

#include <map>

using namespace drevan;
using namespace std::chrono_literals;

namespace {

/// Collects the worker's reports.
class Reports {
public:
    NotiCallback Callback()
    {
        return [this](const NotiData& report) {
            const std::lock_guard lock(mutex);
            all.push_back(report);
            added.notify_all();
        };
    }
    /// Waits for the next report that isn't about speed.
    NotiData Next()
    {
        std::unique_lock lock(mutex);
        while (added.wait_for(lock, 10s, [this] { return !all.empty(); })) {
            const NotiData report = all.front();
            all.pop_front();
            if (report.key != NotiConst::UPDATE_DOWNLOAD_Speed) return report;
            ++speeds;
        }
        return {.key = "none"};
    }
    int speeds = 0;

private:
    std::mutex mutex;
    std::condition_variable added;
    std::deque<NotiData> all;
};

class ThreadManagerTest : public testing::Test {
protected:
    ThreadManagerTest()
    {
        engine.persistentFolder = folder.path;
        engine.Frame(0.1);
    }

    const TestFolder folder;
    const std::string target = folder.path / "new" / "file";
    Reports reports;
    engine::Engine engine;
    ThreadManager& worker = engine.facade->AddManager<ThreadManager>("ThreadManager");
};

std::string Length(size_t length)
{
    return "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(length) + "\r\n\r\n";
}

} // namespace

TEST_F(ThreadManagerTest, ADownloadIsCompleteOrMissing)
{
    const std::string file(100000, 'x');
    const std::map<std::string, std::string> answers = {
        {"/whole", Length(file.size()) + file},
        {"/empty", Length(0)},
        {"/endless", "HTTP/1.1 200 OK\r\n\r\n" + file},
        {"/cut", Length(file.size() + 1) + file},
        {"/stalls", Length(file.size()) + file.substr(1)},
        {"/error", "HTTP/1.1 404 Not Found\r\nContent-Length: 5\r\n\r\nsorry"},
    };
    TestServer server([&](const std::string& request, std::iostream& client) {
        const std::string path = request.substr(4, request.find(' ', 4) - 4);
        client << answers.at(path);
        if (path == "/stalls") TestServer::Stall(client);
    });

    for (const char* path : {"/whole", "/empty", "/endless"}) {
        worker.AddEvent({.key = NotiConst::UPDATE_DOWNLOAD, .url = server.Address(path), .path = target, .index = 7},
                        reports.Callback());
        const NotiData report = reports.Next();
        EXPECT_EQ(report.key, NotiConst::UPDATE_DOWNLOAD) << path;
        EXPECT_EQ(report.path, target);
        EXPECT_EQ(report.index, 7);
        EXPECT_EQ(engine::ReadFile(target), std::string(path) == "/empty" ? "" : file);
    }
    EXPECT_GE(reports.speeds, 2);

    engine::WriteFile(target, "old");
    for (const char* path : {"/cut", "/stalls", "/error"}) {
        engine::LogCapture log;
        worker.idleTimeout = std::string(path) == "/stalls" ? 100ms : 30s;
        worker.AddEvent({.key = NotiConst::UPDATE_DOWNLOAD, .url = server.Address(path), .path = target, .index = 8},
                        reports.Callback());
        const NotiData report = reports.Next();
        EXPECT_EQ(report.key, NotiConst::JOB_FAILED) << path;
        EXPECT_EQ(report.index, 8);
        EXPECT_EQ(log.Count(engine::LogLevel::Error), 1u) << path;
        EXPECT_TRUE(log.Contains(server.Address(path)));
        worker.DisposeDownLoadClient();
        EXPECT_EQ(engine::ReadFile(target), "old");
        EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path / "new"), {}), 1);
    }
}

TEST_F(ThreadManagerTest, ACancelledDownloadReportsNothing)
{
    TestServer server([&](const std::string&, std::iostream& client) {
        client << Length(10) << "01234";
        TestServer::Stall(client);
    });
    engine::LogCapture log;
    worker.AddEvent({.key = NotiConst::UPDATE_DOWNLOAD, .url = server.Address("/"), .path = target},
                    reports.Callback());
    worker.AddEvent({.key = NotiConst::UPDATE_EXTRACT}, reports.Callback()); // other jobs run during a download
    EXPECT_EQ(reports.Next().path, "");
    worker.DisposeDownLoadClient();
    worker.AddEvent({.key = "unknown"}, reports.Callback());
    worker.AddEvent({.key = NotiConst::READ_CONFIG_BIN, .url = "missing"}, reports.Callback());
    const NotiData report = reports.Next();
    EXPECT_EQ(report.key, NotiConst::READ_CONFIG_BIN);
    EXPECT_FALSE(report.table);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1u); // about the configuration
    EXPECT_FALSE(std::filesystem::exists(target));
}

TEST(ThreadManager, ScriptsGetNoReportsOfACancelledDownload)
{
    TestServer server([](const std::string&, std::iostream& client) { client << Length(4) << "text"; });
    engine::LogCapture log;
    TestApplication application(R"(
        reported = ""
        Game = {SetDefaultGraphics = type, Reported = function() return reported end}
        function Main() end
        function Game.Download(url, path)
            local job = ThreadJob.New()
            job.key, job.url, job.path = NotiConst.UPDATE_DOWNLOAD, url, path
            local worker = SceneObject.FindInScene("GameManager"):GetComponent("ThreadManager")
            worker:AddEvent(job, function(report) reported = reported .. report.key end)
        end
    )");
    ASSERT_TRUE(application.Start());
    const std::string target = application.folder.path / "new";
    Util::CallMethod("Game", "Download", {server.Address("/a"), target});
    while (!engine::ReadFile(target))
        std::this_thread::yield();
    std::this_thread::sleep_for(10ms); // until the report is there, which scripts would get in the next frame
    application.root->ThreadManager()->DisposeDownLoadClient();
    application.engine.Frame(0.01);
    EXPECT_EQ(Util::CallMethod("Game", "Reported"), std::vector<script::Value>{""});
}

TEST_F(ThreadManagerTest, TheNewestCallbackGetsAllReports)
{
    TestServer server([&](const std::string&, std::iostream& client) {
        worker.AddEvent({.key = "unknown"}, reports.Callback());
        client << Length(2048);
    });
    Reports first;
    worker.AddEvent({.key = NotiConst::UPDATE_FileSize, .url = server.Address("/a"), .path = "p"}, first.Callback());
    const NotiData report = reports.Next();
    EXPECT_EQ(report.key, NotiConst::UPDATE_FileSize);
    EXPECT_EQ(report.path, "p");
    EXPECT_EQ(report.amountKB, 2);
    EXPECT_EQ(report.secondSizeKB, 0);
}

TEST_F(ThreadManagerTest, SumsTheSizesOfFiles)
{
    // The path is the size in KB. "/moved" leads to "/3".
    TestServer web([&](const std::string& request, std::iostream& client) {
        const std::string status = request.starts_with("GET /moved")
                                       ? "302 Found\r\nLocation: /3"
                                       : "200 OK\r\nContent-Length: " + std::to_string(1024 * request[5] - 1024 * '0');
        client << "HTTP/1.1 " << status << "\r\nFiller: " << std::string(3000, 'x') << "\r\n\r\n";
    });
    TestServer ftp(
        [](const std::string& command, std::iostream& client) {
            const std::map<std::string, std::string> replies = {
                {"USER", "331 "}, {"PASS", "230 "}, {"PWD\r", "257 \"/\""}, {"TYPE", "200 "}, {"SIZE", "213 4096"}};
            const auto reply = replies.find(command.substr(0, 4));
            client << (reply == replies.end() ? "502 " : reply->second) << "\r\n" << std::flush;
        },
        "220 ready\r\n");
    const auto ask = [&](const std::string& url) {
        worker.AddEvent({.key = NotiConst::UPDATE_FileSize, .url = url}, reports.Callback());
        return reports.Next();
    };
    const NotiData report = ask(web.Address("/1") + "|HTTP://" + web.Host() + "/2|/no/address|" +
                                web.Address("/moved") + "|ftp://" + ftp.Host() + "/4");
    EXPECT_EQ(report.amountKB, 10);
    EXPECT_EQ(report.secondSizeKB, 2);

    engine::LogCapture log;
    EXPECT_EQ(ask(web.Address("/1") + "|http://127.0.0.1:1/").key, NotiConst::JOB_FAILED);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1u);
}
