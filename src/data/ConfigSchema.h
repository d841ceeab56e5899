#pragma once

#include "data/ConfigTable.h"

#include <span>

namespace drevan::Config {

/// The kinds of field, with the codes that the file format gives them.
enum class ConfigFieldType : int32_t {
    None,
    Int32,
    Int64,
    UInt32,
    UInt64,
    Float,
    String,
    Bool,
    Enum,
    Struct,
};

/// One field of a row, for code that treats all tables alike.
struct Field {
    const char* name;
    ConfigFieldType type; // of one element when it is a list
    bool isList;
    bool isKey; // rows are found by it
    size_t offset;

    /// What stands before the field's value in a file; `position` is that of the field in its row.
    constexpr int32_t Tag(size_t position) const { return (static_cast<int32_t>(type) << 16) + int32_t(position); }

    /// Calls `visit` with the field in a row: an int32_t&, float&, bool&, std::string& or a vector of int32_t or of
    /// std::string; const when the row (a void*) is const.
    template <class Row, class Visitor>
    void Visit(Row* row, Visitor&& visit) const
    {
        switch (type) {
        case ConfigFieldType::Float: visit(In<float>(row)); break;
        case ConfigFieldType::Bool: visit(In<bool>(row)); break;
        case ConfigFieldType::String:
            isList ? visit(In<std::vector<std::string>>(row)) : visit(In<std::string>(row));
            break;
        default: isList ? visit(In<std::vector<int32_t>>(row)) : visit(In<int32_t>(row)); break;
        }
    }

    /// The field of a row, which is a T.
    template <class T>
    T& In(void* row) const
    {
        return *reinterpret_cast<T*>(static_cast<char*>(row) + offset);
    }
    template <class T>
    const T& In(const void* row) const
    {
        return *reinterpret_cast<const T*>(static_cast<const char*>(row) + offset);
    }
};

struct TableSchema {
    const char* name;
    std::span<const Field> fields;
    /// Adds a row with its defaults to the end of the table.
    void* (*addRow)(Table&);
    void (*reserveRows)(Table&, size_t count);
    /// The row at a position; null past the end.
    const void* (*rowAt)(const Table&, size_t);
};

/// All tables, in the order of the file format.
std::span<const TableSchema> Schema();

/// The tag of a row in a configuration file is this plus the position of its table in the schema.
constexpr int32_t kFirstRecordTag = 0x000A0000;

} // namespace drevan::Config
