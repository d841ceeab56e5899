/*
 * Turns the schema list into constant descriptions, so that generic code can create, fill and walk
 * rows without knowing their types. Each table gets an array of fields with byte offsets, and
 * three functions that pass its rows as void pointers. The entries follow the order of the list,
 * which also produces the `Position` values in Table, so either can index the other.
 */
#include "data/ConfigSchema.h"

#include <cstddef>
#include <type_traits>

namespace drevan::Config {

namespace {

// The first field of every row is its ID.
#define FIELD(name, type, isList) {#name, ConfigFieldType::type, isList, offsetof(Row, name) == 0, offsetof(Row, name)},
// Sets `isKey` itself, because FIELD would mark the field as a key only at offset 0.
#define KEY(name) {#name, ConfigFieldType::String, false, true, offsetof(Row, name)},
#define INT(name) FIELD(name, Int32, false)
#define INT_FROM(name, value) FIELD(name, Int32, false)
#define FLOAT(name) FIELD(name, Float, false)
#define BOOL(name) FIELD(name, Bool, false)
#define TEXT(name) FIELD(name, String, false)
#define INTS(name) FIELD(name, Int32, true)
#define TEXTS(name) FIELD(name, String, true)
#define TABLE(table, ...)                                                                                              \
    struct table##Fields {                                                                                             \
        using Row = table##Define;                                                                                     \
        static_assert(std::is_standard_layout_v<Row>);                                                                 \
        static constexpr Field kFields[] = {__VA_ARGS__};                                                              \
    };
#include "data/ConfigSchema.inc"
#undef FIELD

template <auto kRows>
void* AddRow(Table& table)
{
    // The address is valid only until the list outgrows its capacity.
    return &(table.*kRows).emplace_back();
}

template <auto kRows>
void ReserveRows(Table& table, size_t count)
{
    (table.*kRows).reserve(count);
}

template <auto kRows>
const void* RowAt(const Table& table, size_t position)
{
    const auto& rows = table.*kRows;
    // The null lets callers loop over positions until no row is left, without asking for the
    // count.
    return position < rows.size() ? &rows[position] : nullptr;
}

constexpr TableSchema kTables[] = {
#define TABLE(name, ...)                                                                                               \
    {#name, name##Fields::kFields, AddRow<&Table::name>, ReserveRows<&Table::name>, RowAt<&Table::name>},
#include "data/ConfigSchema.inc"
};

} // namespace

std::span<const TableSchema> Schema() { return kTables; }

} // namespace drevan::Config
