#include "app/worker/DownloadItem.h"

#include "app/TestServer.h"
#include "engine/Engine.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/TestFolder.h"
#include "stage/sound/AudioSource.h"

#include <gtest/gtest.h>

using namespace drevan;
using namespace std::chrono_literals;

namespace {

const std::string kFile = "0123456789abcdefghij";

std::string Partial(size_t from)
{
    return "HTTP/1.1 206 Partial Content\r\nContent-Length: " + std::to_string(kFile.size() - from) +
           "\r\nContent-Range: bytes " + std::to_string(from) + "-19/20\r\n\r\n" + kFile.substr(from);
}
std::string Whole(const std::string& body = kFile) { return "HTTP/1.1 200 OK\r\nContent-Length: 20\r\n\r\n" + body; }

struct Case {
    const char* name;
    std::string temp;   ///< the ".temp" file from an earlier attempt
    std::string answer; ///< the answer to the first request
    bool succeeds = true;
    std::string left = kFile; ///< the ".temp" file after the download
    bool stalls = false;
    std::string origin{}; ///< the ".origin" file from an earlier attempt: length and ETag of the whole file
};

} // namespace

TEST(HttpDownloadItem, HandlesEveryKindOfAnswer)
{
    const std::string unsatisfiable = "HTTP/1.1 416 Range Not Satisfiable\r\nContent-Length: 0\r\n";
    const Case cases[] = {
        {"new download", "", Whole()},
        {"resumed", kFile.substr(0, 5), Partial(5)},
        {"the server ignores the range", kFile.substr(0, 5), Whole()},
        {"already complete", kFile, unsatisfiable + "Content-Range: bytes */20\r\n\r\n"},
        {"partial file too long", kFile + "!", unsatisfiable + "Content-Range: bytes */20\r\n\r\n"},
        {"range refused although none was requested", "", unsatisfiable + "\r\n", false, ""},
        {"the file has changed", "ab", Partial(2), true, kFile, false, "20 \"its tag\""},
        {"the file has become shorter", "ab", Partial(2), true, kFile, false, "30 "},
        {"the server sends the wrong range", "01", Partial(3)},
        {"unknown length", "", "HTTP/1.1 200 OK\r\n\r\n" + kFile},
        {"connection lost", "", Whole("0123"), false, "0123"},
        {"connection lost after resuming", "01", Partial(2).substr(0, Partial(2).size() - 1), false,
         kFile.substr(0, 19)},
        {"stalls", "", Whole("0123"), false, "0123", true},
        {"error page", "01", "HTTP/1.1 503 Busy\r\nContent-Length: 4\r\n\r\nbusy", false, "01"},
        {"not an HTTP answer", "01", "SSH-2.0-server\r\n", false, "01"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const TestFolder folder;
        const auto temp = folder.path / "AssetZip.temp";
        const auto final = folder.path / "AssetZip.zip";
        if (!c.temp.empty()) engine::WriteFile(temp, c.temp);
        if (!c.origin.empty()) engine::WriteFile(temp.string() + ".origin", c.origin);
        int requests = 0;
        TestServer server([&](const std::string&, std::iostream& client) {
            client << (requests++ ? Whole() : c.answer);
            if (c.stalls) TestServer::Stall(client);
        });

        HttpDownloadItem item(server.Address("/AssetZip.zip?v=1"), folder.path);
        if (c.stalls) item.idleTimeout = 500ms;
        bool finished = false;
        const std::string problem = item.StartDownload({}, [&] { finished = true; });
        EXPECT_EQ(problem.empty(), c.succeeds) << problem;
        EXPECT_EQ(engine::ReadFile(temp), c.left);
        EXPECT_EQ(item.GetProcess() == 1, c.succeeds);

        item.FinishDownLoad();
        EXPECT_EQ(finished, c.succeeds);
        EXPECT_EQ(engine::ReadFile(final), c.succeeds ? std::optional(kFile) : std::nullopt);
    }
}

TEST(HttpDownloadItem, AsksForTheRestOfTheSameFile)
{
    const TestFolder folder;
    std::vector<std::string> requests;
    TestServer server([&](const std::string& request, std::iostream& client) {
        requests.push_back(request);
        const std::string answer = requests.size() == 1 ? Whole("0123") : Partial(4);
        client << std::string(answer).insert(answer.find('\n') + 1, "ETag: \"a\"\r\n");
    });
    HttpDownloadItem item(server.Address("/a.zip"), folder.path);
    EXPECT_NE(item.StartDownload({}, {}), "");
    EXPECT_EQ(item.StartDownload({}, {}), "");
    EXPECT_NE(requests.at(1).find("Range: bytes=4-\r\n"), std::string::npos);
    EXPECT_NE(requests.at(1).find("If-Range: \"a\"\r\n"), std::string::npos);
    item.FinishDownLoad();
    EXPECT_THROW(item.FinishDownLoad(), std::runtime_error);
    EXPECT_EQ(engine::ReadFile(folder.path / "a.zip"), kFile);
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path), {}), 1);
}

TEST(HttpDownloadItem, DeletesThePartialFileOnAFullDisk)
{
    const TestFolder folder;
    TestServer server([](const std::string&, std::iostream& client) { client << Whole(); });
    HttpDownloadItem item(server.Address("/a.zip"), folder.path);
    std::filesystem::create_symlink("/dev/full", folder.path / "a.temp");
    EXPECT_NE(item.StartDownload({}, {}), "");
    EXPECT_TRUE(std::filesystem::is_empty(folder.path));
}

TEST(HttpDownloadItem, DownloadsInTheBackground)
{
    const TestFolder folder;
    TestServer server([](const std::string&, std::iostream& client) { client << Whole(); });
    HttpDownloadItem item(server.Address("/a.zip"), folder.path);
    engine::Engine engine;
    auto& owner = engine.scene.Create("Owner").AddComponent<stage::AudioSource>();
    bool finished = false;
    owner.StartRoutine(item.Download([&] { finished = true; }));
    for (int i = 0; i < 10000 && !finished; ++i) {
        engine.Frame(0.01);
        std::this_thread::sleep_for(1ms);
    }
    EXPECT_TRUE(finished);
    EXPECT_EQ(engine::ReadFile(folder.path / "a.zip"), kFile);
}

TEST(HttpDownloadItem, NeverReplacesAFile)
{
    const TestFolder folder;
    TestServer server([](const std::string&, std::iostream& client) { client << Whole(); });
    HttpDownloadItem item(server.Address("/a.zip"), folder.path);
    EXPECT_EQ(item.StartDownload({}, {}), "");
    engine::WriteFile(folder.path / "a.zip", "old");
    EXPECT_THROW(item.FinishDownLoad(), std::runtime_error);
    EXPECT_FALSE(item.IsFinished());
    EXPECT_EQ(engine::ReadFile(folder.path / "a.zip"), "old");
    EXPECT_EQ(engine::ReadFile(folder.path / "a.temp"), kFile);
}
