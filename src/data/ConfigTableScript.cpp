#include "data/ConfigSchema.h"
#include "script/Class.h"

namespace drevan {

namespace {

using Config::Table;
using TablePointer = std::shared_ptr<Table>;

/// Wraps a row for scripts. The wrapped row keeps its table alive.
template <class Row>
script::AnyObject Share(const TablePointer& table, const void* row)
{
    return std::shared_ptr<Row>(table, static_cast<Row*>(const_cast<void*>(row)));
}

/// Describes how scripts access the rows of one table.
struct Rows {
    size_t position; // in the schema
    script::AnyObject (*share)(const TablePointer& table, const void* row);

    const Config::TableSchema& Schema() const { return Config::Schema()[position]; }
};

/// Registers a lookup function. Scripts may leave out its last argument, the row to return if none is found.
template <class Key>
void AddLookup(script::Class<Table>& tables, const std::string& name, const Rows& rows)
{
    tables.Function(name, [&rows](const TablePointer& table, Key key, std::optional<script::AnyObject> fallback) {
        const script::AnyObject defaultRow = fallback.value_or(script::AnyObject());
        const void* row = table->Find(rows.position, key, defaultRow.pointer.get());
        return row == defaultRow.pointer.get() ? defaultRow : rows.share(table, row);
    });
}

void AddTable(script::Class<Table>& tables, const Rows& rows)
{
    const Config::TableSchema& schema = rows.Schema();
    // The list is a copy, so that scripts can't remove rows that others still use.
    tables.Property(schema.name, [&rows](const TablePointer& table) {
        std::vector<script::AnyObject> list;
        for (size_t i = 0; const void* row = rows.Schema().rowAt(*table, i); ++i)
            list.push_back(rows.share(table, row));
        return list;
    });
    for (const Config::Field& field : schema.fields) {
        if (!field.isKey) continue;
        const std::string name = std::string("Get") + schema.name + "By" + field.name;
        if (field.type == Config::ConfigFieldType::Int32)
            AddLookup<int32_t>(tables, name, rows);
        else
            AddLookup<std::string_view>(tables, name, rows);
    }
}

/// Creates a row for a script, in a new Table that contains nothing else.
struct NewRow {
    const Rows& rows;

    script::AnyObject operator()() const
    {
        const auto table = std::make_shared<Table>();
        return rows.share(table, rows.Schema().addRow(*table));
    }
};

} // namespace

void RegisterConfigTable(script::State& state)
{
    script::Class<Table> tables(state, "Config.Table");
    tables.Constructor<>().Static("GetBuildID", &Table::GetBuildID);

#define TABLE(name, ...)                                                                                               \
    {                                                                                                                  \
        using Row = Config::name##Define;                                                                              \
        static constexpr Rows rows{Table::k##name, Share<Row>};                                                        \
        AddTable(tables, rows);                                                                                        \
        script::Class<Row>(state, "Config." #name "Define").Static("New", NewRow{rows}) __VA_ARGS__;                   \
    }
#define INT(name) .Field(#name, &Row::name)
#define INT_FROM(name, value) INT(name)
#define FLOAT(name) INT(name)
#define BOOL(name) INT(name)
#define TEXT(name) INT(name)
#define KEY(name) INT(name)
#define INTS(name) INT(name)
#define TEXTS(name) INT(name)
#include "data/ConfigSchema.inc"
}

} // namespace drevan
