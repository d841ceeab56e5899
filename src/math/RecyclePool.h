#pragma once

#include <memory>
#include <vector>

namespace drevan {

/// Base of the records that a RecyclePool hands out.
class IsDirtyClass {
public:
    virtual ~IsDirtyClass() = default;

    /// Gives the record back to its pool. Subclasses also clear their own fields.
    virtual void Reset() { IsDirty = true; }

    /// The record is free for reuse.
    bool IsDirty = true;
};

/// Hands out records of one kind and makes a new one only when none is free. A holder gives a record back by calling
/// its Reset, once.
template <class T>
class RecyclePool {
public:
    /// The free record that was made first, cleared; else a new one.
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

    /// Forgets all records. Those in use stay good until their holders have given them back.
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
