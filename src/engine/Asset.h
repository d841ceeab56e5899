#pragma once

#include <memory>
#include <utility>

namespace drevan::engine {

/// Something to show or play, such as a mesh or a sound, that many may hold. It lives as long as one of them does; but
/// whoever loaded it from a package can end it earlier, and then all of them hold nothing.
template <class T>
class Asset {
public:
    Asset() = default;
    Asset(std::unique_ptr<T> asset) : shared(asset ? std::make_shared<std::unique_ptr<T>>(std::move(asset)) : nullptr)
    {
    }
    template <class... Args>
    static Asset Make(Args&&... args)
    {
        return std::make_unique<T>(std::forward<Args>(args)...);
    }

    void End()
    {
        if (shared) shared->reset();
    }

    /// There was one, but whoever loaded it has ended it.
    bool HasEnded() const { return shared && !*shared; }
    /// Others hold it too.
    bool IsShared() const { return shared.use_count() > 1; }

    T* Get() const { return shared ? shared->get() : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    friend bool operator==(const Asset& a, const Asset& b) { return a.Get() == b.Get(); }

private:
    std::shared_ptr<std::unique_ptr<T>> shared;
};

} // namespace drevan::engine
