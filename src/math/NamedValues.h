#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace drevan {

/// A small table of values by name, in the order in which the names were added. Copying it to a table with the same
/// names allocates nothing.
template <class T>
class NamedValues {
public:
    struct Entry {
        std::string name;
        T value;
    };

    /// Returns null if there is no value of that name.
    const T* Find(std::string_view name) const
    {
        for (const Entry& entry : entries) {
            if (entry.name == name) return &entry.value;
        }
        return nullptr;
    }
    void Set(std::string_view name, T value)
    {
        for (Entry& entry : entries) {
            if (entry.name != name) continue;
            entry.value = std::move(value);
            return;
        }
        entries.push_back({std::string(name), std::move(value)});
    }
    void Clear() { entries.clear(); }

    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

private:
    std::vector<Entry> entries;
};

} // namespace drevan
