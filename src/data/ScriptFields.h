#pragma once

#include "math/GameLog.h"
#include "script/Value.h"

#include <span>
#include <string>

namespace drevan {

/// Copies values from a script's table into the fields of an object, as in `read("Name", Name)`. A field that is
/// missing from the table keeps its value.
class ScriptFields {
public:
    /// `name` identifies the object in log messages.
    ScriptFields(const script::Table& table, std::string name) : table(table), name(std::move(name)) {}

    template <class T>
    void operator()(std::string_view key, T& field) const
    {
        field = table.Get<T>(key, std::move(field));
    }
    /// Reads a list into an array of fixed size. Surplus entries are ignored and logged.
    template <class T, size_t kExtent>
    void operator()(std::string_view key, std::span<T, kExtent> array) const
    {
        const auto list = table.Get<script::Table>(key);
        const int length = list.Length(), capacity = static_cast<int>(array.size());
        for (int i = 0; i < length && i < capacity; ++i)
            array[i] = list.Get<T>(i + 1);
        if (length > capacity)
            GameLog::Error("{} has {} entries in {}, but only the first {} are used", name, length, key, capacity);
    }

private:
    const script::Table& table;
    const std::string name;
};

} // namespace drevan
