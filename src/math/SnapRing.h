#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace drevan {

/// The snapshots to which an object can be rolled back, from oldest to newest. The records are reused and never move in
/// memory, so a reference to one stays valid while the ring grows.
template <class T>
class SnapRing {
public:
    SnapRing() { items.push_back(std::make_unique<T>()); }
    /// Creates an empty ring: the copy of an object has no snapshots yet.
    SnapRing(const SnapRing&) : SnapRing() {}
    SnapRing& operator=(const SnapRing&) = delete;

    /// Adds a snapshot and returns its record, which still contains the data of an earlier one.
    T& Push()
    {
        T& slot = *items[tail];
        // The slot after the newest snapshot is always free, so a ring that is about to become full grows by one.
        if (tail + 1 == Length() && head == 0) {
            items.push_back(std::make_unique<T>());
        } else if (tail + 1 == head) {
            items.insert(items.begin() + head, std::make_unique<T>());
            ++head;
        }
        tail = Wrap(tail + 1);
        return slot;
    }

    /// Returns the oldest snapshot if `front` is true, otherwise the newest. There must be one.
    T& Peek(bool front) { return *items[front ? head : Wrap(tail + Length() - 1)]; }

    /// Returns the i-th snapshot, counted from the oldest.
    T& GetAt(int32_t i) { return *items[Wrap(head + i)]; }

    /// Removes the oldest snapshot if `front` is true, otherwise the newest. There must be one.
    void Drop(bool front)
    {
        if (front)
            head = Wrap(head + 1);
        else
            tail = Wrap(tail + Length() - 1);
    }

    void Clear() { head = tail = 0; }
    int32_t Count() const { return Wrap(tail + Length() - head); }

private:
    int32_t Length() const { return static_cast<int32_t>(items.size()); }
    /// Wraps an index that is less than one round past the end.
    int32_t Wrap(int32_t index) const { return index < Length() ? index : index - Length(); }

    std::vector<std::unique_ptr<T>> items;
    int32_t head = 0; // the oldest snapshot
    int32_t tail = 0; // the slot that Push returns next
};

} // namespace drevan
