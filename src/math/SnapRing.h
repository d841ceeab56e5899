#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace drevan {

/// The snapshots that an object can be taken back to, from oldest to newest. Records are reused, and they never move:
/// a reference to one stays good while the ring grows.
template <class T>
class SnapRing {
public:
    SnapRing() { items.push_back(std::make_unique<T>()); }
    /// A copy of an object has no snapshots yet.
    SnapRing(const SnapRing&) : SnapRing() {}
    SnapRing& operator=(const SnapRing&) = delete;

    /// The record for the newest snapshot. It still holds what was last written to it.
    T& Push()
    {
        T& slot = *items[tail];
        // The slot behind the newest snapshot is always free, so a ring about to become full gets one more.
        if (tail + 1 == Length() && head == 0) {
            items.push_back(std::make_unique<T>());
        } else if (tail + 1 == head) {
            items.insert(items.begin() + head, std::make_unique<T>());
            ++head;
        }
        tail = Wrap(tail + 1);
        return slot;
    }

    /// The oldest snapshot when `front`, else the newest. There must be one.
    T& Peek(bool front) { return *items[front ? head : Wrap(tail + Length() - 1)]; }

    /// The i-th snapshot, counted from the oldest.
    T& GetAt(int32_t i) { return *items[Wrap(head + i)]; }

    /// Forgets the oldest snapshot when `front`, else the newest. There must be one.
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
    /// For an index that is at most one round too far.
    int32_t Wrap(int32_t index) const { return index < Length() ? index : index - Length(); }

    std::vector<std::unique_ptr<T>> items;
    int32_t head = 0; // the oldest snapshot
    int32_t tail = 0; // the slot that Push hands out next
};

} // namespace drevan
