/*
 * Sends the program's reports to a small server in the same process and checks which log messages
 * and events arrive, and with what text. The server stores each request in a list, and the tests
 * draw frames until enough have come, then take them out. The list is guarded by a mutex, as
 * requests may be answered on another thread. Nothing is sent until a test calls Agree.
 */
#include "app/telemetry/Telemetry.h"
#include "app/TestApplication.h"
#include "app/TestServer.h"
#include "data/AppConst.h"
#include "engine/Log.h"

#include <gtest/gtest.h>

#include <mutex>
#include <stdexcept>

using namespace drevan;
using engine::Log;

namespace {

class TelemetryTest : public testing::Test {
protected:
    TelemetryTest()
    {
        AppConst::LogServer = server.Address("");
        EXPECT_TRUE(application.Start());
        application.root->destination = "menu";
        // The spaces and the ampersand would break the address of a report if they weren't
        // escaped.
        application.root->ServerName = "Rovers & Co";
    }
    ~TelemetryTest() override { AppConst::LogServer.clear(); }

    void Agree() { application.engine.settings.SetInt(AppConst::SettingKey("AgreeAgreement"), 1); }
    /// Waits for the given number of reports, and returns all since the last call.
    std::vector<std::string> Reports(size_t count)
    {
        application.RunUntil([&] {
            const std::lock_guard lock(mutex);
            return reports.size() >= count;
        });
        int frames = 0;
        application.RunUntil([&] { return ++frames > 30; }); // time for reports that shouldn't come
        const std::lock_guard lock(mutex);
        // Leaves the list empty, so the next call counts from 0 again.
        return std::exchange(reports, {});
    }

    // The server's answers use the mutex and the list, so both are declared before it and
    // destroyed after it.
    std::mutex mutex;
    std::vector<std::string> reports;
    TestServer server{[this](const std::string& request, std::iostream& client) {
        client << "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n";
        const std::lock_guard lock(mutex);
        // Keeps the method and the address, which hold the whole report, and cuts off the protocol
        // and the headers.
        reports.push_back(request.substr(0, request.find(" HTTP")));
    }};
    engine::LogCapture log;
    TestApplication application{"Game = {SetDefaultGraphics = type, OnDestroy = type} function Main() end"};
};

TEST_F(TelemetryTest, SkipsAnErrorThatRepeatsThePreviousOne)
{
    Agree();
    // Only the error just before counts as a repetition, so the second A is reported again.
    for (const char* text : {"A", "B", "A"})
        Log::Error("{}", text);
    EXPECT_EQ(Reports(3).size(), 3u);
    AppConst::Version.clear(); // as in the first frames
    Log::Error("C");
    Log::Error("C");
    Log::Warning("W");
    Log::Info("I");
    Log::Report("R");
    Log::Exception("D", std::make_exception_ptr(std::runtime_error("x")));
    // C, R and D arrive. The second C is a repetition, and warnings and information aren't
    // reported.
    const std::vector<std::string> all = Reports(3);
    ASSERT_EQ(all.size(), 3u);
    // With an empty Version, the report names the version of the app instead.
    const std::string version = AppConst::AppVersion;
    EXPECT_TRUE(all[0].ends_with("&Level=Error&Message=C&Stack_Trace=&version=" + version)) << all[0];
    EXPECT_NE(all[1].find("&Level=Error&Message=R&"), std::string::npos) << all[1];
    // These are A, B, A, C, C and D: a repeated error is missing from the reports, but not from
    // the log.
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 6u); // without R, which is only for the log service
    EXPECT_NE(all[2].find("&Level=Exception&Message=D%3A%20x&"), std::string::npos) << all[2];
}

TEST_F(TelemetryTest, ReportsNothingBeforeTheUserHasAgreed)
{
    Telemetry& telemetry = *application.root->telemetry;
    telemetry.OnGameStart();
    EXPECT_TRUE(Reports(0).empty());
    Agree();
    // The start of the game wasn't lost: its report waited for the agreement.
    std::vector<std::string> all = Reports(1);
    ASSERT_EQ(all.size(), 1u);
    EXPECT_TRUE(all[0].starts_with("GET /logstores/vuskclient/track?APIVersion=0.6.0&user_name=NoName&user_level=0&"
                                   "server_name=Rovers%20%26%20Co&channel_Name=Drevan&phone_Info="))
        << all[0];
    EXPECT_NE(all[0].find("&event=gamestart&device_id="), std::string::npos);

    telemetry.SetUser("marta", 7);
    // What happens while sending is off is dropped, not sent later, so only the match's report
    // arrives below.
    telemetry.SetSendLog(false);
    telemetry.SendGuideLog("1", "2");
    telemetry.SetSendLog(true);
    telemetry.SendMatchLog("a/b");
    all = Reports(1);
    ASSERT_EQ(all.size(), 1u);
    EXPECT_NE(all[0].find("user_name=marta&user_level=7&"), std::string::npos);
    EXPECT_NE(all[0].find("&panel_name=a%2Fb&"), std::string::npos);
}

/// An error about it would have to be reported as well, and fail again.
TEST_F(TelemetryTest, AFailedReportLogsNoError)
{
    Agree();
    // Nothing is expected to listen at this port, so the connection fails.
    AppConst::LogServer = "http://127.0.0.1:1";
    Log::Error("A");
    EXPECT_TRUE(Reports(0).empty());
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1u);
}

} // namespace
