#pragma once

#include "data/ConfigTable.h"

#include <span>

namespace drevan::Config {

/// The types of fields, with their codes in the file format.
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

/// Describes one field of a row, for generic code.
struct Field {
    const char* name;
    ConfigFieldType type; // type of the elements if the field is a list
    bool isList;
    bool isKey; // rows can be looked up by this field
    size_t offset;

    /// Returns the tag that precedes the field's value in a file. `position` is the position of the field in its row.
    constexpr int32_t Tag(size_t position) const { return (static_cast<int32_t>(type) << 16) + int32_t(position); }

    /// Calls `visit` with a reference to the field in a row: an int32_t, float, bool, std::string, or a vector of
    /// int32_t or std::string. `row` is a void*; if it is const, so is the reference.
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

    /// Returns the field in a row. T must be the field's type.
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
    /// Appends a row with default values and returns it.
    void* (*addRow)(Table&);
    void (*reserveRows)(Table&, size_t count);
    /// Returns the row at a position, or null past the end.
    const void* (*rowAt)(const Table&, size_t);
};

/// Returns all tables, in the order of the file format.
std::span<const TableSchema> Schema();

/// In a configuration file, the tag of a row is this number plus the position of its table in the schema.
constexpr int32_t kFirstRecordTag = 0x000A0000;

} // namespace drevan::Config
