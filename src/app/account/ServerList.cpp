/*
 * Keeps game servers by id, filled from a script's table or a role's record, and derives a short
 * and a full name from the name given. The first entry for an id stays. Looking up an unknown id
 * gives a shared placeholder instead of null.
 */
#include "app/account/ServerList.h"

#include "engine/Text.h"
#include "script/Value.h"

#include <string_view>

namespace drevan {

namespace {

// These wide brackets take several bytes in UTF-8, so they are searched for and replaced as
// strings, not as characters.
constexpr std::string_view kOpen = "（", kClose = "）"; ///< enclose the short name within the full name

std::string ShortName(std::string_view name)
{
    const size_t open = name.find(kOpen);
    if (open == name.npos) return "S0";
    name.remove_prefix(open + kOpen.size());
    // "Dawn（S12）" gives "S12". Without a closing bracket, the whole rest is taken, which the equal
    // sizes reveal, and the result is "S0", as it is for empty brackets.
    const std::string_view inner = name.substr(0, name.find(kClose));
    return inner.empty() || inner.size() == name.size() ? "S0" : std::string(inner);
}

std::string WithPlainBrackets(std::string name)
{
    for (const auto& [wide, plain] : {std::pair(kOpen, "("), std::pair(kClose, ")")})
        for (size_t at; (at = name.find(wide)) != name.npos;)
            name.replace(at, wide.size(), plain);
    return name;
}

} // namespace

void ServerList::Add(const script::Table& server)
{
    Add(server.Get<int>("id"), server.Get<script::Value>("name").As<std::string>(), server.Get<int>("state"),
        server.Get<int>("partitionID"));
}

void ServerList::Add(const ServerRoleInfo& role)
{
    // A role whose server id isn't a number adds nothing. The record is entered with state and
    // area 0.
    if (int id = 0; engine::ParseNumber(role.serverID, id)) Add(id, role.serverName, 0, 0);
}

void ServerList::Add(int id, const std::string& name, int state, int area)
{
    // A server first added from a role thus keeps its zeros even if a table with the same id comes
    // later.
    if (servers.contains(id)) return;
    servers[id] = std::make_shared<ServerInfo>(ServerInfo{id, ShortName(name), WithPlainBrackets(name), state, area});
}

std::shared_ptr<ServerInfo> ServerList::Get(int id) const
{
    static const auto unknown =
        std::make_shared<ServerInfo>(ServerInfo{.ID = -1, .SN = "S1", .FullName = "OPENING(S1)"});
    const auto found = servers.find(id);
    return found != servers.end() ? found->second : unknown;
}

} // namespace drevan
