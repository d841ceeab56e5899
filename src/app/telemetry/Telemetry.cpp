/*
 * Turns events and errors into web addresses and requests them one after the other. The reporting
 * methods pass their values to Send, which appends them to a common head and queues the finished
 * address. OnFrame takes the oldest address once the user has agreed and no other request is
 * running. Reports made earlier wait in the queue until then.
 */
#include "app/telemetry/Telemetry.h"

#include "app/account/GameSDKManager.h"
#include "app/MainManager.h"
#include "data/AppConst.h"
#include "data/MatchSetting.h"
#include "engine/Engine.h"
#include "services/WebRequest.h"

#include <fmt/format.h>

namespace drevan {

namespace {

constexpr const char* kTrack = "/logstores/vuskclient/track?APIVersion=0.6.0&";
constexpr size_t kMaxLines = 100;
constexpr size_t kLongestText = 2000; ///< bytes of an error; web addresses have a limited length

} // namespace

void Telemetry::OnGameStart() { Send({{"event", "gamestart"}, {"device_id", DeviceID()}}); }

void Telemetry::SendGuideLog(const std::string& guideID, const std::string& step)
{
    if (!sendLog) return;
    Send({{"event", "guide"},
          {"device_id", DeviceID()},
          {"user_id", AppConst::UserId},
          {"guide_id", guideID},
          {"guide_step", step}});
}

void Telemetry::SendMatchLog(const std::string& panelName)
{
    if (!sendLog) return;
    const std::string match = std::to_string(MatchSetting::Instance().MatchDefineID);
    Send({{"event", "match"},
          {"device_id", DeviceID()},
          {"user_id", AppConst::UserId},
          {"match_DefineID", match},
          {"match_id", match},
          {"panel_name", panelName}});
}

void Telemetry::HandleLog(const std::string& logString, const std::string& stackTrace, const std::string& type)
{
    // The limit applies to the bytes before escaping, separately to the message and the trace, so
    // the address can become longer than both together.
    Send({{"Level", type},
          {"Message", logString.substr(0, kLongestText)},
          {"Stack_Trace", stackTrace.substr(0, kLongestText)}});
}

void Telemetry::SetUser(const std::string& name, int level)
{
    logUserName = name;
    logUserLevel = level;
    // Makes the next Send build the head anew. Addresses already in the queue keep the former
    // user.
    head.clear();
}

/// Returns the stored id. Creates none: without the user's consent there is no id, and nothing is sent.
std::string Telemetry::DeviceID() const { return GetEngine().settings.GetString(AppConst::Settings_DeviceID); }

std::string Telemetry::Query(Values values)
{
    std::string query;
    // Each value ends with an ampersand, so that parts can be joined directly: the event "guide"
    // gives "event=guide&", and Send can add "version=" at the end.
    for (const auto& [name, value] : values)
        query += fmt::format("{}={}&", name, Escaped(value));
    return query;
}

std::string Telemetry::Head() const
{
    auto* device = GameSDKManager();
    return AppConst::LogServer + kTrack +
           Query({{"user_name", logUserName},
                  {"user_level", std::to_string(logUserLevel)},
                  {"server_name", MainManager::Instance()->ServerName},
                  {"channel_Name", device ? device->GetChannelName() : " "},
                  {"phone_Info", device ? device->deviceModel : " "}});
}

void Telemetry::Send(Values event)
{
    // When 100 addresses are waiting, new reports are dropped and the older ones stay. The one
    // being requested has left the queue and doesn't count.
    if (AppConst::LogServer.empty() || lines.size() >= kMaxLines) return;
    if (head.empty()) head = Head();
    const std::string version = AppConst::GetVersion(); // empty in the first frames
    lines.push_back(head + Query(event) + "version=" + Escaped(version.empty() ? AppConst::AppVersion : version));
}

bool Telemetry::MayReport()
{
    return MainManager::Instance()->StartsInMenu() &&
           engine::Engine::Current().settings.Has(AppConst::SettingKey("AgreeAgreement"));
}

void Telemetry::OnFrame()
{
    if (lines.empty() || isSending || !MayReport()) return;
    // Set before the routine starts, because SendLine clears it at its end.
    isSending = true;
    StartRoutine(SendLine(std::move(lines.front())));
    lines.pop_front();
}

engine::Routine Telemetry::SendLine(std::string line)
{
    co_await SendData(std::move(line));
    isSending = false;
}

engine::Routine Telemetry::SendData(std::string url)
{
    constexpr size_t kLongestAnswer = 1 << 16;
    WebText answer; // ignored
    co_await FetchText(std::move(url), kLongestAnswer, answer);
}

} // namespace drevan
