#pragma once

#include "engine/Routine.h"
#include "services/Base.h"

#include <deque>
#include <string>

namespace drevan {

/// Reports events and errors to a log service, a web request for each line. Without an address for it, and before the
/// user has agreed, nothing leaves the machine.
class Telemetry : public Base {
public:
    // Lines
    void OnGameStart();
    void SendGuideLog(const std::string& guideID, const std::string& step);
    void SendMatchLog(const std::string& panelName);
    /// An error that the log has got. Its type is "Error", "Assert", "Warning", "Log" or "Exception".
    void HandleLog(const std::string& logString, const std::string& stackTrace, const std::string& type);

    void SetSendLog(bool send) { sendLog = send; }
    /// The player, from then on.
    void SetUser(const std::string& name, int level);
    /// Asks for the address, whatever becomes of that.
    static engine::Routine SendData(std::string url);

protected:
    void OnFrame() override;

private:
    /// Escapes the values itself.
    using Values = std::initializer_list<std::pair<const char*, std::string>>;
    void Send(Values event);
    static std::string Query(Values values);
    std::string Head() const;
    std::string DeviceID() const;
    static bool MayReport();
    engine::Routine SendLine(std::string line);

    std::deque<std::string> lines; ///< until the ones before have gone, and the user has agreed
    std::string head;              ///< of all lines, made with the first one after a change of the player
    std::string logUserName = "NoName";
    int logUserLevel = 0;
    bool sendLog = true; ///< guides and matches
    bool isSending = false;
};

} // namespace drevan
