#pragma once

#include <memory>

namespace drevan::engine {

/// The base class of everything to which a Handle can point.
class Tracked {
public:
    Tracked() = default;
    Tracked(const Tracked&) {} // doesn't copy `life`, so that a handle ends with its own target
    Tracked& operator=(const Tracked&) { return *this; }

protected:
    ~Tracked() = default;

private:
    template <class>
    friend class Handle;
    mutable std::shared_ptr<const char> life; ///< created with the first handle; expires with this object
};

/// A pointer to a scene object or component that becomes null when its target is destroyed.
template <class T>
class Handle {
public:
    Handle() = default;
    Handle(T* target) : target(target)
    {
        if (!target) return;
        const Tracked& tracked = *target;
        if (!tracked.life) tracked.life = std::make_shared<const char>();
        life = tracked.life;
    }

    /// The target, or null once it has been destroyed.
    T* Get() const { return life.expired() ? nullptr : target; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }

private:
    T* target = nullptr;
    std::weak_ptr<const char> life;
};

} // namespace drevan::engine
