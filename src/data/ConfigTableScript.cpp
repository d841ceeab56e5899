#include "data/ConfigTable.h"
#include "script/Class.h"

namespace drevan {

void RegisterConfigRows(script::State& state);

namespace {

using Config::Table;
using TablePointer = std::shared_ptr<Table>;

/// A row as the scripts hold it: it keeps its table alive.
template <class Row>
std::shared_ptr<Row> Share(const TablePointer& table, const Row& row)
{
    return {table, const_cast<Row*>(&row)};
}

/// Shows one of the lookups. Scripts may leave out the row that stands in when there is none.
template <class Key, class Row>
void AddLookup(script::Class<Table>& tables, std::string_view name, const Row* (Table::*find)(Key, const Row*) const)
{
    tables.Function(name, [find](const TablePointer& table, Key key, std::optional<std::shared_ptr<Row>> otherwise) {
        const std::shared_ptr<Row> standard = otherwise.value_or(nullptr);
        const Row* row = ((*table).*find)(key, standard.get());
        return row == standard.get() ? standard : Share(table, *row);
    });
}

/// Shows a table's rows. The list itself is a copy, so that scripts can't take rows away from those who hold them.
template <class Row>
void AddList(script::Class<Table>& tables, std::string_view name, std::vector<Row> Table::*rows)
{
    tables.Property(name, [rows](const TablePointer& table) {
        std::vector<std::shared_ptr<Row>> list;
        for (const Row& row : (*table).*rows)
            list.push_back(Share(table, row));
        return list;
    });
}

} // namespace

void RegisterConfigTable(script::State& state)
{
    RegisterConfigRows(state);
    script::Class<Table> tables(state, "Config.Table");
    tables.Constructor<>().Static("GetBuildID", &Table::GetBuildID);
#define TABLE(name, ...)                                                                                               \
    AddList(tables, #name, &Table::name);                                                                              \
    AddLookup(tables, "Get" #name "ByID", &Table::Get##name##ByID);
#include "data/ConfigSchema.inc"
    AddLookup(tables, "GetCByVariable", &Table::GetCByVariable);
    AddLookup(tables, "GetTeamTacticValueByValueName", &Table::GetTeamTacticValueByValueName);
}

} // namespace drevan
