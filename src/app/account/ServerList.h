#pragma once

#include <map>
#include <memory>
#include <string>

namespace drevan {

namespace script {
class Table;
}

/// A game server that the user may choose.
struct ServerInfo {
    int ID = 0;
    std::string SN; ///< its short name, such as "S12"
    std::string FullName;
    int state = 0;
    int battleAreaID = 0;
};

/// What the scripts know of the user's role on a server.
struct ServerRoleInfo {
    std::string serverID, serverName, roleName;
    int roleLevel = 0;
};

/// The game servers by their ids. Those that are known stay as they are.
class ServerList {
public:
    /// From a table of the scripts, with "id", "name", "state" and "partitionID".
    void Add(const script::Table& server);
    void Add(const ServerRoleInfo& role);
    /// One that nobody knows is "OPENING(S1)".
    std::shared_ptr<ServerInfo> Get(int id) const;

private:
    void Add(int id, const std::string& name, int state, int area);

    std::map<int, std::shared_ptr<ServerInfo>> servers;
};

} // namespace drevan
