/*
 * Makes the plain data types ServerInfo and ServerRoleInfo available to scripts, which can create
 * them and reach their members by name.
 */
#include "app/account/ServerList.h"
#include "script/Class.h"

namespace drevan {

void RegisterServerList(script::State& state)
{
    // "id" and "name" are read-only views of the members that "ID" and "FullName" can write, so a
    // change through "ID" shows in "id" as well.
    script::Class<ServerInfo>(state, "ServerInfo")
        .Constructor<>()
        .Function("AddInfo", [](ServerInfo&) {}) // expected by scripts; there is nothing to add
        .ReadOnlyField("id", &ServerInfo::ID)
        .ReadOnlyField("name", &ServerInfo::FullName)
        .Field("ID", &ServerInfo::ID)
        .Field("SN", &ServerInfo::SN)
        .Field("FullName", &ServerInfo::FullName)
        .Field("state", &ServerInfo::state)
        .Field("battleAreaID", &ServerInfo::battleAreaID);
    script::Class<ServerRoleInfo>(state, "ServerRoleInfo")
        .Constructor<>()
        .Field("serverID", &ServerRoleInfo::serverID)
        .Field("serverName", &ServerRoleInfo::serverName)
        .Field("roleName", &ServerRoleInfo::roleName)
        .Field("roleLevel", &ServerRoleInfo::roleLevel);
}

} // namespace drevan
