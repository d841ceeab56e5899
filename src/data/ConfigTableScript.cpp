#include "data/ConfigTable.h"
#include "script/Class.h"

namespace drevan {

namespace {

using Config::Table;

/// A row lives with its table, so whoever holds the one keeps the other.
template <class Row>
std::shared_ptr<Row> Share(const std::shared_ptr<Table>& table, const Row* row)
{
    return row ? std::shared_ptr<Row>(table, const_cast<Row*>(row)) : nullptr;
}

/// Shows a table's list and its lookup by id.
template <class Row>
void AddTable(script::Class<Table>& tables, const char* name, std::vector<Row> Table::*rows,
              const Row* (Table::*find)(Table::IdOf<Row>, const Row*) const)
{
    tables.Field(name, rows);
    tables.Function("Get" + std::string(name) + "ByID", [find](const std::shared_ptr<Table>& table, Table::IdOf<Row> id,
                                                               std::optional<std::shared_ptr<Row>> otherwise) {
        return Share(table, ((*table).*find)(id, otherwise ? otherwise->get() : nullptr));
    });
}

void RegisterRows(script::State& state)
{
#define TABLE(name, ...)
#define SCRIPT_TABLE(name, ...)                                                                                        \
    {                                                                                                                  \
        using Row = Config::name##Define;                                                                              \
        script::Class<Row>(state, "Config." #name "Define").Constructor<>() __VA_ARGS__;                               \
    }
#define INT(name) .Field(#name, &Row::name)
#define INT_FROM(name, value) INT(name)
#define FLOAT(name) INT(name)
#define BOOL(name) INT(name)
#define TEXT(name) INT(name)
#define INTS(name) INT(name)
#define TEXTS(name) INT(name)
#include "data/ConfigSchema.inc"
}

} // namespace

void RegisterConfigTable(script::State& state)
{
    RegisterRows(state);
    script::Class<Table> tables(state, "Config.Table");
    tables.Constructor<>().Static("GetBuildID", &Table::GetBuildID);
#define TABLE(name, ...)
#define SCRIPT_TABLE(name, ...) AddTable(tables, #name, &Table::name, &Table::Get##name##ByID);
#include "data/ConfigSchema.inc"
    tables.Function("GetCByVariable", [](const std::shared_ptr<Table>& table, const std::string& variable) {
        return Share(table, table->GetCByVariable(variable));
    });
}

} // namespace drevan
