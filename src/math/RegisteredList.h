#pragma once

#include <vector>

namespace drevan {

/// A list of items that are told whose they are: T has a field `owner`. The items belong to others.
template <class T>
class RegisteredList {
public:
    void Add(T& item, decltype(T::owner) owner)
    {
        item.owner = owner;
        items.push_back(&item);
    }
    /// As often as it is there.
    void Remove(const T& item) { std::erase(items, &item); }
    void Clear() { items.clear(); }

    const std::vector<T*>& Items() const { return items; }

private:
    std::vector<T*> items;
};

} // namespace drevan
