#pragma once

#include <memory>
#include <utility>

namespace drevan::engine {

/// A shared pointer to an asset such as a mesh or a sound. The asset lives as long as anybody holds it, but whoever
/// loaded it can unload it earlier, which empties all pointers to it.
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

    /// Unloads the asset, which empties all pointers to it.
    void Unload()
    {
        if (shared) shared->reset();
    }

    /// True if the asset has been unloaded.
    bool IsUnloaded() const { return shared && !*shared; }
    /// True if others hold the asset, too.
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
