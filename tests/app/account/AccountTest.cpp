/*
 * Tests the account side of a started application: server time and server list, stored logins, the
 * phone's description, starting the channel, the country lookup, and logging in and out. The
 * fixture starts a TestApplication whose Lua modules only append the names of called functions to
 * the global `called`. Tests then act through C++ or Lua, step the engine where an answer takes
 * time, and compare `called`, the settings or the calls recorded by a TestPhone. AppConst and
 * MatchSetting are shared by the whole process, so tests put back the AppConst values that they
 * change.
 */
#include "app/account/ChannelSdkListener.h"
#include "app/account/CountryCheck.h"
#include "app/account/GameSDKManager.h"
#include "app/account/PhoneActivity.h"
#include "app/scripts/LuaManager.h"
#include "app/TestApplication.h"
#include "app/TestServer.h"
#include "data/AppConst.h"
#include "data/MatchSetting.h"
#include "engine/Log.h"
#include "script/State.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {

/// Records which of its methods are called.
struct TestPhone : PhoneActivity {
    void Call(std::string_view method, const script::Value& argument) override
    {
        // Each entry ends with a space, as in "ChangeIcon(3) ", and so do the expected texts.
        calls += fmt::format("{}({}) ", method, argument.As<std::string>());
    }
    void Restart() override { calls += "restart "; }
    bool HasInstallPermission() override { return false; }
    bool IsSignedLikeThis(const std::string&) override { return false; }
    void InstallApk(const std::string&) override {}

    std::string calls;
};

class AccountTest : public testing::Test {
protected:
    AccountTest()
    {
        // EXPECT rather than ASSERT, because ASSERT returns from the function, which a constructor
        // doesn't allow.
        EXPECT_TRUE(application.Start());
        root = application.root;
        device = root->GameSDKManager();
    }
    void Run(const std::string& script) { EXPECT_TRUE(root->LuaManager()->GetState()->Run(script, "test")); }
    // The phone belongs to `root` afterwards, and the reference is good until `phone` is replaced
    // again. Calls made before the exchange, such as those of the start-up, aren't in its record.
    TestPhone& ReplacePhone()
    {
        auto phone = std::make_unique<TestPhone>();
        TestPhone& replaced = *phone;
        root->phone = std::move(phone);
        return replaced;
    }

    // Declared before the application, so it exists during the start-up and outlives the
    // application.
    engine::LogCapture log;
    // Looking up any name in such a module gives a function that records it:
    // Network.OnCSSyncTime() appends "OnCSSyncTime " to `called`. The module's own name isn't
    // recorded.
    TestApplication application{R"(
        called = ""
        local function module(name) _G[name] = setmetatable({}, {__index = function(_, key)
            return function() called = called .. key .. " " end end}) end
        module "Network" module "MatchModule"
        Game = {SetDefaultGraphics = type, OnDestroy = type}
        function Main() end
    )"};
    MainManager* root = nullptr;
    ChannelSdkListener& Listener()
    {
        return *application.engine.scene.Find("ChannelSdkListener")->GetComponent<ChannelSdkListener>();
    }
    GameSDKManager* device = nullptr;
};

TEST_F(AccountTest, EstimatesTheServersTime)
{
    // With the clock at 1301 ms, a request from 1000 took 301 ms. Half of that, in whole
    // milliseconds, is 150, so the server's time is 5150, which is 3849 ahead of the clock.
    application.engine.clock.SetNow(engine::Clock::WallTime(std::chrono::milliseconds(1301)));
    // SyncTimeFunc takes the server's time, the time at which the client asked for it, and the server's time zone. The
    // answer is assumed to have taken half of the 301 ms since then.
    Run(R"(
        local root = LuaHelper.GetMainManager()
        assert(root:GetServerTimeStampms() == 1301)
        root:SyncTimeFunc("5000", "1000", 8)
        assert(root.PingTime == 301 and root.ServerTimeZone == 8 and root.SyncServerTime == 5150)
        assert(root:GetServerTimeStampms() == 1301 + 3849)
        for _, wrong in ipairs {"soon", "nan", "1e300"} do
            assert(not pcall(root.SyncTimeFunc, root, wrong, "1000", 8), wrong)
        end
        root:StarHeartBeat()
    )");
    // The exact comparison below fails for a missing heartbeat as well as for an extra one in
    // these eleven seconds.
    for (int i = 0; i < 11; ++i)
        application.engine.Frame(1);
    Run("assert(called == 'OnCSSyncTime OnCSSyncTime ', called) LuaHelper.GetMainManager():StopHeartBeat()");
}

/// The short name, SN, stands in brackets in the server's name; without brackets it's "S0". An unknown id gives a
/// server with the name "OPENING(S1)".
TEST_F(AccountTest, KnowsTheServersByTheirShortNames)
{
    // The raw string needs the delimiter `lua`, because names such as "Rovers(S12)" contain the
    // characters that would end a plain one. The second server with id 3 must not replace the
    // first, full-width brackets become plain ones, and the id "none" must raise no error.
    Run(R"lua(
        local root = LuaHelper.GetMainManager()
        root:AddServerInfo {id = 3, name = "Rovers（S12）", state = 2, partitionID = 4}
        root:AddServerInfo {id = 3, name = "Another"}
        root:AddServerInfo {id = 4, name = "Rovers"}
        local role = ServerRoleInfo.New()
        role.serverID, role.serverName = "5", "City（S7）"
        root:AddServerInfo(role)
        role.serverID = "none"
        root:AddServerInfo(role)
        local function is(id, short, name)
            local server = root:GetServerInfo(id)
            assert(server.SN == short and server.name == name, server.SN .. server.name)
        end
        is(3, "S12", "Rovers(S12)") is(4, "S0", "Rovers") is(5, "S7", "City(S7)")
        is(99, "S1", "OPENING(S1)") is(99, "S1", "OPENING(S1)")
    )lua");
}

TEST_F(AccountTest, StoresOnlySuccessfulLogins)
{
    // The failed login comes first, while the setting can't yet exist from a successful one.
    root->LoginSuccess(false, "marta", "wrong");
    EXPECT_FALSE(application.engine.settings.Has(AppConst::Settings_UserName));
    root->LoginSuccess(true, "marta", "secret");
    EXPECT_EQ(application.engine.settings.GetString(AppConst::Settings_UserPassWord), "secret");
    EXPECT_TRUE(root->LoginSuc);
}

TEST_F(AccountTest, ReadsThePhonesDescription)
{
    application.engine.settings.SetString(AppConst::Settings_DeviceID, "known");
    // The description holds the model, the maker and the device id, separated by "|". An empty id,
    // as here, leaves the stored one alone, while "new" below replaces it.
    device->SendPhoneModel("X1|maker|");
    EXPECT_EQ(device->deviceModel, "X1");
    EXPECT_EQ(MatchSetting::Instance().links.deviceModel, "X1");
    EXPECT_EQ(device->deviceType, "MAKER");
    // Only a maker equal to LowModelMaker gets the low model; an empty setting matches nobody.
    for (const auto& [weak, isHigh] : {std::pair("", true), {"OTHER", true}, {"MAKER", false}}) {
        AppConst::LowModelMaker = weak;
        EXPECT_EQ(device->UseHighModel(), isHigh) << weak;
    }
    AppConst::LowModelMaker.clear();
    EXPECT_EQ(device->GetDeviceID(), "known");
    device->SendPhoneModel("X2|maker|new");
    EXPECT_EQ(application.engine.settings.GetString(AppConst::Settings_DeviceID), "new");
    // With neither a stored nor a sent id, the device makes up its own, with the 36 characters of
    // a UUID and its hyphens.
    application.engine.settings.Delete(AppConst::Settings_DeviceID);
    device->deviceType.clear();
    device->SendPhoneModel("");
    EXPECT_EQ(device->deviceType, "NONE");
    EXPECT_EQ(device->GetDeviceID().size(), 36u);
}

TEST_F(AccountTest, AsksThePhoneForTheChannelOnlyWhenNeeded)
{
    TestPhone& phone = ReplacePhone();
    device->SDKReInit(false);
    EXPECT_EQ(phone.calls, "");
    // The first request above stays inside the application; this second one reaches the phone.
    device->SDKReInit(false);
    device->ChangeIcon("icon_2_3"); // the phone knows the icons 1 to 5 by their numbers
    device->ChangeIcon("icon_2_9");
    EXPECT_EQ(phone.calls, "SDKReInit() ChangeIcon(3) ChangeIcon(icon_2_9) ");
    phone.calls.clear();
    device->Login(); // before the channel has started
    EXPECT_EQ(phone.calls, "SDKReInit() ");
    EXPECT_FALSE(device->isSDKLogin);
}

TEST_F(AccountTest, RetriesAFailedChannelAfterLongerPauses)
{
    application.engine.Frame(3); // until the phone has been asked to describe its screen
    TestPhone& phone = ReplacePhone();
    // The pause doubles with each failure in a row. For 4 seconds, the phone must be left alone at
    // 3.9 and have been asked by 4.1.
    for (const int pause : {1, 2, 4}) {
        phone.calls.clear();
        Listener().OnInitFailed("busy");
        application.engine.Frame(pause - 0.1);
        EXPECT_EQ(phone.calls, "");
        application.engine.Frame(0.2);
        EXPECT_EQ(phone.calls, "SDKReInit() ");
    }
}

TEST_F(AccountTest, LooksUpTheCountryOfValidAddressesOnly)
{
    struct Case {
        const char *address, *country;
        bool isKR;
        int questions;
    };
    // The newline after the first address must not get into the next request. The third address
    // has more than digits and dots, so no country is asked for, and a failed answer is asked for
    // three times in all.
    for (const Case& c : {Case{"1.2.3.4\n", "success\nKR\n", true, 1}, Case{"1.2.3.4", "success\nFR", false, 1},
                          Case{"1.2.3.4/../x", "success\nKR", false, 0}, Case{"1.2.3.4", "fail\nbusy", false, 3}})
    {
        SCOPED_TRACE(c.address + std::string(c.country));
        // Atomic because the server's thread counts while the test's thread reads. It is declared
        // before the server, whose destructor joins that thread, so it outlives the last access.
        std::atomic<int> questions = 0;
        const TestServer server([&](const std::string& request, std::iostream& client) {
            const bool isFirst = request.starts_with("GET /address ");
            questions += request.starts_with("GET /country/line/1.2.3.4?fields=status,countryCode ");
            client << "HTTP/1.1 200 OK\r\n\r\n" << (isFirst ? c.address : c.country);
        });
        AppConst::IpLookup = server.Address("/address");
        AppConst::CountryLookup = server.Address("/country");
        AppConst::isKR = false;
        bool isOver = false;
        // The lambda needs a name: a coroutine reaches captures through the lambda object, which
        // must therefore live until the routine is over.
        const auto check = [&]() -> engine::Routine {
            co_await CheckCountry();
            isOver = true;
        };
        root->StartRoutine(check());
        application.RunUntil([&] { return isOver; });
        EXPECT_EQ(AppConst::isKR, c.isKR);
        EXPECT_EQ(questions, c.questions);
    }
    // The servers are gone, so their addresses must not remain for later tests.
    AppConst::isKR = false;
    AppConst::IpLookup = AppConst::CountryLookup = "";
}

TEST_F(AccountTest, LogsInWithTheDeviceId)
{
    device->SDKDoInit();
    application.engine.Frame(0.1);
    ASSERT_TRUE(root->SDKInited);
    device->Login();
    EXPECT_FALSE(device->isSDKLogin); // the answer comes in the next frame
    application.engine.Frame(0.1);
    EXPECT_TRUE(device->isSDKLogin);
    EXPECT_EQ(device->GetUid(), device->GetDeviceID());
    Run("assert(called == 'OnCSServerInfo ', called)");

    // Other logins are ignored until the user logs out. The server is told of the logout.
    device->OnSDKLoginCallBack({"other", "other", ""});
    EXPECT_EQ(device->GetUid(), device->GetDeviceID());
    device->OnLogOut();
    application.engine.Frame(0.1);
    Run("assert(called == 'OnCSServerInfo OnCSLogout ', called) called = ''");

    // `called` was emptied above and no frame runs here, so both calls in the check below come
    // from the switch itself. Unlike the ignored login, the switch takes effect at once.
    Listener().OnSwitchAccountSuccess({"other", "other", ""});
    EXPECT_EQ(device->GetUid(), "other");
    EXPECT_TRUE(device->GetIsSwitch());
    Run("assert(called == 'OnCSServerInfo OnCSLogout ', called)");
}

} // namespace
