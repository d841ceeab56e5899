#include "app/update/HotUpdate.h"

#include "app/account/PhoneActivity.h"
#include "app/boot/BootCanvas.h"
#include "app/boot/LoadResource.h"
#include "app/boot/LoadTipsView.h"
#include "app/GameManager.h"
#include "app/MainManager.h"
#include "app/update/UpdateServer.h"
#include "app/update/VersionManager.h"
#include "data/AppConst.h"
#include "data/ConfigBinaryWriter.h"
#include "data/ConfigMgr.h"
#include "data/DemoTables.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "Folders.h"
#include "services/Util.h"
#include "services/WebRequest.h"
#include "stage/screen/Button.h"
#include "stage/screen/Pointer.h"

#include <gtest/gtest.h>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <set>

using namespace drevan;
namespace fs = std::filesystem;

namespace {

using Files = std::map<std::string, std::string>;

Files FilesOf(const fs::path& folder)
{
    Files files;
    if (fs::exists(folder))
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
            if (entry.is_regular_file())
                files[entry.path().lexically_relative(folder)] = engine::ReadFile(entry.path()).value_or("");
    return files;
}

/// The packaged files of a small game, and the folder that the program keeps from start to start.
class UpdateTest : public testing::Test {
protected:
    UpdateTest()
    {
        Util::AppContentPath = [this] { return (packaged.path / "").string(); };
        Util::NetAvailable = Util::IsWifi = [] { return true; };
        AppConst::WebUrl.clear(); // this build may have the address of a real server
        HotUpdate::firstDelay = 0.01;
        HotUpdate::firstTimeout = 3;
        Pack(kPackaged);
    }
    ~UpdateTest() override
    {
        Util::AppContentPath = contentPath;
        Util::NetAvailable = netAvailable;
        Util::IsWifi = isWifi;
        AppConst::WebUrl = WebRequest::trusted = "";
        ConfigMgr::Instance().Clear();
    }

    void Pack(const Files& files)
    {
        std::string list;
        for (const auto& [name, bytes] : files) {
            engine::WriteFile(packaged.path / name, bytes);
            list += fmt::format("{}|{}|{}\n", name, bytes.size(), engine::Md5(bytes));
        }
        engine::WriteFile(packaged.path / "files.txt", list);
        engine::WriteFile(packaged.path / "Version.txt", AppConst::AppVersion);
        fs::create_directories(packaged.path / "Video");
        for (const char* shown : {"canvas_common.morva3d", "canvas_boot.morva3d", "Video/LoadVideo_cn.mp4"})
            if (!fs::exists(packaged.path / shown))
                fs::copy(fs::path(DREVAN_BUILD_DIR "/PackagedAssets") / shown, packaged.path / shown);
    }

    /// Starts the program and runs it until its data is ready.
    struct Start {
        explicit Start(const fs::path& folder, bool hasScreen = true, const std::string& settings = "")
            : engine(settings)
        {
            ConfigMgr::Instance().Clear();
            engine.persistentFolder = folder;
            engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
            engine.settings.SetInt("Scripts/Quorvel_TAVRIN_AgreeAgreement", 1);
            if (hasScreen) BootCanvas::Create(engine.scene);
            MainManager::CreateScene(engine.scene);
        }
        /// Runs frames until the condition holds. Returns false if it doesn't after the given number of frames, or
        /// after half a minute; on a busy machine the worker is slow.
        bool RunUntil(const std::function<bool()>& condition, int frames = INT_MAX)
        {
            const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
            for (int i = 0; i < frames && std::chrono::steady_clock::now() < end; ++i) {
                if (condition()) return true;
                engine.Frame(0.1);
                std::this_thread::sleep_for(std::chrono::microseconds(200));
            }
            return false;
        }
        bool Finish()
        {
            return RunUntil([] { return GameManager::Initialize; });
        }
        /// Returns the button of the message box, or null if the box isn't shown.
        static stage::Button* ShownButton()
        {
            const auto all = LoadTipsView::Instance()->Object().GetComponentsBelow<stage::Button>();
            return !all.empty() && all[0]->Object().IsActive() ? all[0] : nullptr;
        }
        /// Runs until the data is ready, and presses the button of the message box whenever it appears.
        bool FinishWithPresses()
        {
            return RunUntil([] {
                if (stage::Button* button = ShownButton()) button->Click();
                return GameManager::Initialize;
            });
        }
        engine::Engine engine;
    };

    fs::path Data() const { return folder.path / "scripts/quorvel"; }

    const Files::value_type kConfiguration{"config/configdata.bin", Config::WriteConfigFile(*DemoTables())};
    const Files kPackaged = {{"PackagedAssets", "no package"},
                             {"c", "c"},
                             kConfiguration,
                             {"lua/lua64/a.morva3d", "a"},
                             {"lua/lua64/b.morva3d", "b"}};
    const TestFolder packaged, folder;
    const std::function<std::string()> contentPath = Util::AppContentPath;
    const std::function<bool()> netAvailable = Util::NetAvailable, isWifi = Util::IsWifi;
};

/// Each file in turn is missing, which interrupts the start after all files before it have been copied.
TEST_F(UpdateTest, ResumesAnInterruptedCopy)
{
    engine::LogCapture log;
    ASSERT_TRUE(Start(folder.path).Finish());
    const Files whole = FilesOf(Data());
    EXPECT_EQ(whole.at("lua/lua64/b.morva3d"), "b");
    EXPECT_EQ(whole.at("ExtractFinish.txt"), "Finish");
    for (auto missing = kPackaged.begin(); missing != kPackaged.end(); ++missing) {
        SCOPED_TRACE(missing->first);
        fs::remove_all(folder.path / "scripts");
        Pack(kPackaged);
        fs::remove(packaged.path / missing->first);
        ASSERT_TRUE(Start(folder.path).RunUntil(Start::ShownButton));
        Pack(kPackaged);
        for (auto copied = kPackaged.begin(); copied != missing; ++copied)
            fs::remove(packaged.path / copied->first);
        ASSERT_TRUE(Start(folder.path).Finish());
        EXPECT_EQ(FilesOf(Data()), whole);
    }
}

TEST_F(UpdateTest, ADamagedPackagedFileStopsTheCopy)
{
    engine::LogCapture log;
    engine::WriteFile(packaged.path / "c", "d");
    Start start(folder.path);
    ASSERT_TRUE(start.RunUntil(Start::ShownButton));
    EXPECT_FALSE(fs::exists(Data()));
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1u);
    engine::WriteFile(packaged.path / "c", "c");
    EXPECT_TRUE(start.FinishWithPresses());
}

TEST_F(UpdateTest, ADamagedDataFolderIsRestored)
{
    engine::LogCapture log;
    ASSERT_TRUE(Start(folder.path).Finish());
    const Files whole = FilesOf(Data());
    fs::create_directories(Data().string() + ".old"); // left by a replacement that was interrupted
    ASSERT_TRUE(Start(folder.path).Finish());
    EXPECT_FALSE(fs::exists(Data().string() + ".old"));
    for (const char* file : {"c", "files.txt", "lua/lua64/a.morva3d", "Version.txt"})
        for (const char* bytes : {"", "?"}) {
            engine::WriteFile(Data() / file, bytes);
            ASSERT_TRUE(Start(folder.path).Finish());
            EXPECT_EQ(FilesOf(Data()), whole) << file;
        }
}

/// This happens without asking the user, even if the file is as the folder's list describes it. If the packaged file is
/// unreadable, too, the start fails.
TEST_F(UpdateTest, AnUnreadableConfigurationIsCopiedAgain)
{
    engine::LogCapture log;
    Files bad = kPackaged;
    bad[kConfiguration.first] = "spoilt";
    for (const bool hasScreen : {true, false}) {
        Pack(bad);
        {
            Start start(folder.path, hasScreen);
            std::optional<bool> started;
            MainManager::Instance()->onStarted = [&](bool isGood) { started = isGood; };
            if (hasScreen) {
                ASSERT_TRUE(start.RunUntil(Start::ShownButton));
                Start::ShownButton()->Click();
            }
            EXPECT_TRUE(start.RunUntil([&] { return started.has_value(); }));
            EXPECT_FALSE(started.value_or(true) || MainManager::Instance()->restarts);
            EXPECT_TRUE(log.Contains("The start-up failed: " + kConfiguration.first + " can't be read"));
        }
        Pack(kPackaged);
        Start start(folder.path, hasScreen);
        EXPECT_TRUE(start.RunUntil([] { return ConfigMgr::Instance().Initdone(); }));
    }
    UpdateServer server;
    AppConst::WebUrl = server.server.Address("/");
    server.Offer("1.1", bad); // installed once, and given up for the packaged files
    EXPECT_TRUE(Start(folder.path).RunUntil([] { return ConfigMgr::Instance().Initdone(); }));
    EXPECT_EQ(server.Requests("1/1.1/files.txt"), 1);
}

/// A version that can't start is given up for the packaged files, and the next version is installed again.
TEST_F(UpdateTest, AVersionThatCannotStartIsInstalledOnce)
{
    engine::LogCapture log;
    const std::string settings = folder.path / "settings"; // keeps the faulty version in mind
    UpdateServer server;
    AppConst::WebUrl = server.server.Address("/");
    for (const std::string version : {"1.1", "1.2"}) {
        SCOPED_TRACE(version);
        server.Offer(version, {kConfiguration, {"new", version}}); // without scripts
        // The user closes the window when the message appears.
        ASSERT_TRUE(Start(folder.path, true, settings).RunUntil(Start::ShownButton));
        EXPECT_EQ(engine::ReadFile(Data() / "new"), version);
        ASSERT_TRUE(Start(folder.path, true, settings).Finish());
        EXPECT_EQ(engine::ReadFile(Data() / "Version.txt"), AppConst::AppVersion);
        EXPECT_EQ(server.Requests("1/" + version + "/files.txt"), 1);
    }
}

/// The server lacks each new file in turn, which interrupts the update after all files before it have been downloaded.
TEST_F(UpdateTest, DownloadsOnlyNewFilesOnce)
{
    HotUpdate::firstTimeout = 1000; // in game time, which passes quickly here
    engine::LogCapture log;
    ASSERT_TRUE(Start(folder.path).Finish());
    engine::WriteFile(Data() / "own", "of the scripts");
    const Files old = FilesOf(Data());
    const Files next = {{"PackagedAssets", "no package"}, kConfiguration,   {"lua/lua64/a.morva3d", "a"},
                        {"lua/lua64/b.morva3d", "B"},     {"new/d e", "d"}, {"new/f", "f"}};
    Files whole = next;
    whole["own"] = old.at("own");
    for (const std::string missing : {"lua/lua64/b.morva3d", "new/d e", "new/f"}) {
        SCOPED_TRACE(missing);
        fs::remove_all(folder.path / "scripts");
        for (const auto& [name, bytes] : old)
            engine::WriteFile(Data() / name, bytes);
        UpdateServer server;
        AppConst::WebUrl = server.server.Address("/");
        server.Offer("1.1", next);
        int refused = 0;
        server.ReplaceAnswer("1.1/" + missing, [&](const std::string&, std::iostream& client) {
            ++refused;
            client << "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n";
        });
        ASSERT_TRUE(Start(folder.path).RunUntil(Start::ShownButton));
        EXPECT_EQ(FilesOf(Data()), old);
        server.ReplaceAnswer("", {});
        ASSERT_TRUE(Start(folder.path).Finish());
        for (const auto& [name, bytes] : next) {
            const int expected = !old.contains(name) || old.at(name) != bytes;
            EXPECT_EQ(server.Requests("1/1.1/" + name), expected + (name == missing ? refused : 0)) << name;
        }

        // As if the program had ended just before the new folder took the place of the old one. On a busy machine the
        // start-up may already have failed for lack of scripts, and have marked the folder as incomplete.
        engine::WriteFile(Data() / "ExtractFinish.txt", "Finish");
        fs::rename(Data(), Data().string() + ".next");
        const int lists = server.Requests("1/1.1/files.txt");
        ASSERT_TRUE(Start(folder.path).Finish());
        EXPECT_EQ(server.Requests("1/1.1/files.txt"), lists);
        Files files = FilesOf(Data());
        EXPECT_EQ(files.at("Version.txt"), "1.1");
        for (const char* note : {"Version.txt", "files.txt", "ExtractFinish.txt"})
            files.erase(note);
        EXPECT_EQ(files, whole);
    }
}

/// After any wrong answer the old data stays, and nothing is written elsewhere. Once the answers are right, the
/// start-up continues.
TEST_F(UpdateTest, WrongAnswersChangeNothing)
{
    struct Case {
        const char* name;
        const char* pathEnd; ///< the end of the path with the wrong answer
        std::string answer;
        const char* problem;
        const TestTls* tls = nullptr; ///< with a certificate that has to be refused
    };
    const auto whole = [](const std::string& text) {
        return fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n\r\n{}", text.size(), text);
    };
    // Follows a file's name in a list: the size and the digest of "a"
    const std::string line = "|1|0cc175b9c0f1b6a831c399e269772661\n", redirection = "HTTP/1.1 302 Found\r\nLocation: ";
    TestServer plain([&](const std::string&, std::iostream& client) { client << whole("1.2"); });
    const TestTls tls("IP:127.0.0.1"), unknown("IP:127.0.0.1"), ofAnother("DNS:example.org");
    WebRequest::trusted = packaged.path / "trusted.pem";
    engine::WriteFile(WebRequest::trusted, *engine::ReadFile(tls.File()) + *engine::ReadFile(ofAnother.File()));
    const Case cases[] = {
        {"unknown certificate", "", whole("1.1"), "certificate", &unknown},
        {"certificate for another name", "", whole("1.1"), "certificate", &ofAnother},
        {"cut version", "Version.txt", "HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\n1.", " bytes "},
        {"no version", "Version.txt", whole("<html>"), "isn't a version number"},
        {"a version that leads elsewhere", "Version.txt", whole("1.1/../../x"), "isn't a version number"},
        {"endless version", "Version.txt", whole(std::string(65, '1')), "too long"},
        {"redirection to http", "Version.txt", redirection + plain.Address("/") + "\r\n\r\n", "http"},
        {"silence", "Version.txt", "", "too slow"},
        {"cut list", "1.1/files.txt", "HTTP/1.1 200 OK\r\nContent-Length: 900\r\n\r\nc" + line, " bytes "},
        {"empty list", "1.1/files.txt", whole("\n"), "lists no files"},
        {"endless list", "1.1/files.txt", whole(std::string((4 << 20) + 1, '\n')), "too long"},
        {"foreign list", "1.1/files.txt", whole("c" + line + "<html>\n"), "line 2 is invalid"},
        {"list that leads elsewhere", "1.1/files.txt", whole("c" + line + "a/../../../x" + line), "line 2 is invalid"},
        {"list with an absolute path", "1.1/files.txt", whole("/tmp/x" + line), "line 1 is invalid"},
        {"wrong bytes", "1.1/new", whole("New"), "doesn't match its list"},
        {"endless file", "1.1/new", "HTTP/1.1 200 OK\r\n\r\n" + std::string(100, 'x'), "too long"},
    };
    {
        const engine::LogCapture quiet;
        ASSERT_TRUE(Start(folder.path).Finish());
    }
    const Files old = FilesOf(Data());
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        engine::LogCapture log;
        fs::remove_all(folder.path / "scripts");
        for (const auto& [name, bytes] : old)
            engine::WriteFile(Data() / name, bytes);

        const Files next = {kConfiguration, {"lua/lua64/a.morva3d", "a"}, {"new", "new"}};
        UpdateServer server(c.tls ? c.tls : &tls);
        AppConst::WebUrl = server.server.Address("/");
        server.Offer("1.1", next);
        server.ReplaceAnswer(c.pathEnd, [&](const std::string&, std::iostream& client) {
            client << c.answer;
            if (c.answer.empty()) TestServer::Stall(client);
        });
        WebText::timeout = std::chrono::milliseconds(c.answer.empty() ? 200 : 30000);
        Start start(folder.path);
        ASSERT_TRUE(start.RunUntil([&] { return log.Count(engine::LogLevel::Error) > 0; }));
        EXPECT_TRUE(log.Contains(c.problem)) << log.Lines().back().text;
        start.RunUntil([] { return false; }, 50);
        std::set<std::string> problems; // each attempt has to fail for the same reason
        for (const engine::LogCapture::Line& line : log.Lines())
            if (line.level == engine::LogLevel::Error) problems.insert(line.text);
        EXPECT_EQ(problems.size(), 1u) << *problems.rbegin();
        EXPECT_FALSE(log.Contains("?v=")); // the query of an address may be secret
        EXPECT_EQ(FilesOf(Data()), old);
        for (const fs::directory_entry& entry : fs::directory_iterator(folder.path))
            EXPECT_TRUE(entry.path().filename() == "scripts") << entry.path();

        std::optional<UpdateServer> honest;
        if (c.tls) {
            honest.emplace(&tls).Offer("1.1", next);
            AppConst::WebUrl = honest->server.Address("/");
        }
        server.ReplaceAnswer("", {});
        EXPECT_TRUE(start.FinishWithPresses());
        EXPECT_EQ(engine::ReadFile(Data() / "new"), "new");
    }
}

TEST_F(UpdateTest, ReloadsTheListBeforeARetry)
{
    engine::LogCapture log;
    ASSERT_TRUE(Start(folder.path).Finish());
    UpdateServer server;
    AppConst::WebUrl = server.server.Address("/");
    server.Offer("1.1", {{"a", "a"}, {"b", "b"}, kConfiguration});
    fs::remove(server.folder.path / "1/1.1/b");
    Start start(folder.path);
    ASSERT_TRUE(start.RunUntil(Start::ShownButton));
    const int lock = open((Data().string() + ".lock").c_str(), O_RDWR);
    EXPECT_EQ(flock(lock, LOCK_EX | LOCK_NB), 0); // other programs needn't wait for this one's user
    close(lock);
    server.Offer("1.2", {{"a", "a"}, kConfiguration});
    EXPECT_TRUE(start.FinishWithPresses());
    EXPECT_EQ(engine::ReadFile(Data() / "Version.txt"), "1.2");
    EXPECT_EQ(server.Requests("1/1.2/a"), 0); // already downloaded
}

TEST_F(UpdateTest, RetriesOnlyWhatTheStartUpNeeds)
{
    engine::LogCapture log;
    Start start(folder.path);
    ASSERT_TRUE(start.RunUntil(Start::ShownButton)); // the start-up fails with so little data
    Start::ShownButton()->Click();
    MainManager::Instance()->LoadEnd = true;
    AppConst::WebUrl = "http://127.0.0.1:1/";
    MainManager::Instance()->VersionManager()->CompareVersion({});
    ASSERT_TRUE(start.RunUntil(Start::ShownButton));
    Start::ShownButton()->Click();
    EXPECT_FALSE(start.RunUntil(Start::ShownButton, 200));
}

TEST_F(UpdateTest, InstallsOnlyASignedAppPackage)
{
    struct Phone : PhoneActivity {
        void Call(std::string_view method, const script::Value&) override { called = method; }
        void Restart() override {}
        bool HasInstallPermission() override { return mayInstall; }
        bool IsSignedLikeThis(const std::string& package) override { return engine::ReadFile(package) == "signed"; }
        void InstallApk(const std::string& package) override { installed = package; }
        bool mayInstall = false;
        std::string called, installed;
    };
    engine::LogCapture log;
    Start start(folder.path);
    ASSERT_TRUE(start.RunUntil(Start::ShownButton)); // the start-up fails with so little data
    Start::ShownButton()->Click();
    MainManager& root = *MainManager::Instance();
    auto newPhone = std::make_unique<Phone>();
    Phone& phone = *newPhone;
    root.phone = std::move(newPhone);
    UpdateServer server;
    AppConst::WebUrl = server.server.Address("/");
    server.Offer("2.0", {});
    bool isKnown = false;
    root.VersionManager()->CompareVersion([&] { isKnown = true; });
    ASSERT_TRUE(start.RunUntil([&] { return isKnown; }));

    const fs::path package = folder.path / "Drevan2.0.apk";
    const auto version = [&] { return engine::ReadFile(Data() / "Version.txt"); };
    server.Put("1/2.0/Drevan2.0.apk", "forged");
    root.GameManager()->appPackage.DownLoadApk();
    ASSERT_TRUE(start.RunUntil([&] { return log.Contains("isn't signed"); }));
    EXPECT_FALSE(fs::exists(package));
    EXPECT_FALSE(LoadResource::Instance()->Object().IsActive()); // the game continues without the package
    EXPECT_EQ(version(), AppConst::AppVersion);

    server.Put("1/2.0/Drevan2.0.apk", "signed");
    Util::IsWifi = [] { return false; };
    root.GameManager()->appPackage.DownLoadApk();
    ASSERT_TRUE(Start::ShownButton()); // the download might cost the user money
    Util::IsWifi = [] { return true; };
    Start::ShownButton()->Click();
    ASSERT_TRUE(start.RunUntil([&] { return fs::exists(package) && Start::ShownButton(); }));
    EXPECT_EQ(version(), "2.0");
    EXPECT_FALSE(fs::exists(Data() / "ExtractFinish.txt"));      // the new program comes with its own data
    EXPECT_FALSE(LoadResource::Instance()->Object().IsActive()); // the user may refuse to install it
    Start::ShownButton()->Click();
    ASSERT_TRUE(start.RunUntil([&] { return phone.called == "startInstallPermissionSettingActivity"; }));
    EXPECT_EQ(phone.installed, "");
    phone.mayInstall = true; // the user has granted it in the settings
    Start::ShownButton()->Click();
    EXPECT_TRUE(start.RunUntil([&] { return phone.installed == package; }));

    root.LoadEnd = true;
    Util::IsWifi = Util::NetAvailable = [] { return false; };
    for (const bool isApp : {true, false}) {
        start.engine.scene.Load("SceneMain"); // without a boot screen
        ASSERT_TRUE(start.RunUntil([] { return !LoadTipsView::Instance(); }));
        isApp ? root.GameManager()->appPackage.DownLoadApk() : root.GameManager()->Init();
        EXPECT_TRUE(Start::ShownButton());
    }
}

} // namespace
