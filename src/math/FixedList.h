/*
 * Keeps items in an array inside the object and counts how many are in use. Only the slots below
 * the count belong to the list, so iteration, comparison and copying stop there. Removing items
 * lowers the count without destroying them, so a slot keeps some value until it is overwritten.
 */
#pragma once

#include <algorithm>
#include <array>
#include <cassert>
#include <cstddef>
#include <utility>

namespace drevan {

/// A list of up to `capacity` items, stored in place, so that it never allocates. Copies only the items in use.
template <class T, size_t capacity>
class FixedList {
public:
    using value_type = T;

    constexpr FixedList() = default;
    constexpr FixedList(std::initializer_list<T> values)
    {
        for (const T& value : values)
            push_back(value);
    }
    constexpr FixedList(const FixedList& other) { *this = other; }
    constexpr FixedList& operator=(const FixedList& other)
    {
        // Slots from other.count on keep their old values, which the new count hides.
        std::copy(other.begin(), other.end(), items.begin());
        count = other.count;
        return *this;
    }

    constexpr size_t size() const { return count; }
    static constexpr size_t Capacity() { return capacity; }
    constexpr bool empty() const { return count == 0; }
    constexpr bool IsFull() const { return count == capacity; }

    constexpr T* begin() { return items.data(); }
    constexpr T* end() { return items.data() + count; }
    constexpr const T* begin() const { return items.data(); }
    constexpr const T* end() const { return items.data() + count; }
    constexpr T& operator[](size_t i)
    {
        assert(i < count);
        return items[i];
    }
    constexpr const T& operator[](size_t i) const
    {
        assert(i < count);
        return items[i];
    }
    constexpr T& front() { return (*this)[0]; }
    constexpr const T& front() const { return (*this)[0]; }
    // The list mustn't be empty, since count - 1 would wrap around to the largest size_t.
    constexpr T& back() { return (*this)[count - 1]; }
    constexpr const T& back() const { return (*this)[count - 1]; }

    /// The list mustn't be full. If it may be, check IsFull first.
    constexpr void push_back(T value)
    {
        assert(!IsFull());
        // In builds without assertions, a value that doesn't fit is dropped and the list stays as
        // it is.
        if (!IsFull()) items[count++] = std::move(value);
    }
    // The list mustn't be empty, or the count wraps around.
    constexpr void pop_back() { --count; }
    constexpr void clear() { count = 0; }
    constexpr void resize(size_t size, const T& value = {})
    {
        // With a capacity of 8 and 3 items, resize(10) sets the size to 8 and fills slots 3 to 7.
        // Shrinking leaves the slots untouched.
        size = std::min(size, capacity);
        if (size > count) std::fill(items.begin() + count, items.begin() + size, value);
        count = size;
    }
    constexpr void erase(T* item)
    {
        // Keeps the order: erasing the 6 from 5, 6, 7 leaves 5, 7. The pointer must refer to an
        // item in use, and afterwards it refers to the item that followed.
        std::move(item + 1, end(), item);
        --count;
    }
    template <class Condition>
    friend constexpr size_t erase_if(FixedList& list, Condition condition)
    {
        const size_t before = list.count;
        // remove_if moves the items to keep to the front, in order, and returns their end, which
        // gives the new count.
        list.count = std::remove_if(list.begin(), list.end(), condition) - list.begin();
        return before - list.count;
    }
    constexpr bool Contains(const T& value) const { return std::find(begin(), end(), value) != end(); }

    friend constexpr bool operator==(const FixedList& a, const FixedList& b)
    {
        return std::equal(a.begin(), a.end(), b.begin(), b.end());
    }

private:
    std::array<T, capacity> items = {};
    size_t count = 0;
};

} // namespace drevan
