#pragma once

#include "engine/Routine.h"
#include "services/Base.h"

#include <deque>
#include <string>

namespace drevan {

/// Reports events and errors to a log service, with one web request for each. Sends nothing before the user has agreed,
/// or if the service has no address.
class Telemetry : public Base {
public:
    // Reports
    void OnGameStart();
    void SendGuideLog(const std::string& guideID, const std::string& step);
    void SendMatchLog(const std::string& panelName);
    /// Reports a line of the log. Its type is "Error", "Assert", "Warning", "Log" or "Exception".
    void HandleLog(const std::string& logString, const std::string& stackTrace, const std::string& type);

    void SetSendLog(bool send) { sendLog = send; }
    /// Sets the user whom later reports name. Without arguments, they name nobody.
    void SetUser(const std::string& name = "NoName", int level = 0);
    /// Requests the address and ignores the answer.
    static engine::Routine SendData(std::string url);

protected:
    void OnFrame() override;

private:
    /// An event's values by name, not yet escaped.
    using Values = std::initializer_list<std::pair<const char*, std::string>>;
    void Send(Values event);
    static std::string Query(Values values);
    std::string Head() const;
    std::string DeviceID() const;
    static bool MayReport();
    engine::Routine SendLine(std::string line);

    std::deque<std::string> lines; ///< the addresses that wait to be requested, one after the other
    std::string head;              ///< the part that all lines begin with; built again when it is empty
    std::string logUserName = "NoName";
    int logUserLevel = 0;
    bool sendLog = true; ///< whether to report guides and matches
    bool isSending = false;
};

} // namespace drevan
