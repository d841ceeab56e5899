#pragma once

#include <memory>
#include <vector>

namespace drevan {

/// Base class of the records in a RecyclePool.
class IsDirtyClass {
public:
    virtual ~IsDirtyClass() = default;

    /// Returns the record to its pool. Subclasses also clear their own fields.
    virtual void Reset() { IsDirty = true; }

    /// True if the record is free for reuse.
    bool IsDirty = true;
};

/// Hands out records and creates a new one only if none is free. To return a record, call its Reset exactly once.
template <class T>
class RecyclePool {
public:
    /// Returns the oldest free record, cleared, or a new one.
    T& Get()
    {
        for (const auto& item : items) {
            if (!item->IsDirty) continue;
            item->Reset();
            item->IsDirty = false;
            return *item;
        }
        T& item = *items.emplace_back(std::make_unique<T>());
        item.IsDirty = false;
        return item;
    }

    /// Removes all records from the pool. Those in use stay valid until they have been returned.
    void Clear()
    {
        std::erase_if(abandoned, [](const auto& item) { return item->IsDirty; });
        for (auto& item : items) {
            if (!item->IsDirty) abandoned.push_back(std::move(item));
        }
        items.clear();
    }

private:
    std::vector<std::unique_ptr<T>> items;
    std::vector<std::unique_ptr<T>> abandoned;
};

} // namespace drevan
