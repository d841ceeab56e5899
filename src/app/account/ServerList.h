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
    // Only for scripts, which have passed them to ServerList::Add
    int state = 0;
    int battleAreaID = 0; ///< "partitionID" in the table of the script
};

/// The user's role on a server, as described by scripts.
struct ServerRoleInfo {
    std::string serverID, serverName, roleName;
    int roleLevel = 0;
};

/// The game servers by their ids. Adding a server again changes nothing.
class ServerList {
public:
    /// Adds a server that a script describes by a table with "id", "name", "state" and "partitionID".
    void Add(const script::Table& server);
    void Add(const ServerRoleInfo& role);
    /// Returns the server with the given id, or one with the name "OPENING(S1)" if there is none.
    std::shared_ptr<ServerInfo> Get(int id) const;

private:
    void Add(int id, const std::string& name, int state, int area);

    std::map<int, std::shared_ptr<ServerInfo>> servers;
};

} // namespace drevan
