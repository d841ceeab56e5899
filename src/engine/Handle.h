#pragma once

#include <memory>

namespace drevan::engine {

/// Base of everything that a Handle can follow.
class Tracked {
public:
    Tracked() = default;
    Tracked(const Tracked&) {} // a copy lives a life of its own
    Tracked& operator=(const Tracked&) { return *this; }

protected:
    ~Tracked() = default;

private:
    template <class>
    friend class Handle;
    mutable std::shared_ptr<const char> life;
};

/// Points to a scene object or component and knows whether that still lives.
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

    /// Null once the target is gone.
    T* Get() const { return life.expired() ? nullptr : target; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }

private:
    T* target = nullptr;
    std::weak_ptr<const char> life;
};

} // namespace drevan::engine
