#pragma once

#include <vector>

namespace drevan {

/// A list of pointers to items. Add also sets the item's field `owner`. The list doesn't manage the items' lifetime.
template <class T>
class RegisteredList {
public:
    void Add(T& item, decltype(T::owner) owner)
    {
        item.owner = owner;
        items.push_back(&item);
    }
    /// Removes every occurrence of the item.
    void Remove(const T& item) { std::erase(items, &item); }
    void Clear() { items.clear(); }

    const std::vector<T*>& Items() const { return items; }

private:
    std::vector<T*> items;
};

} // namespace drevan
