#pragma once

#include <memory>

namespace drevan {

/// The only instance of T in the process, created on first use. Not thread-safe.
template <class T>
class LazySingleton {
public:
    static T& Instance()
    {
        if (!instance) instance = std::make_unique<T>();
        return *instance;
    }
    /// Destroys the instance. The next use creates a new one.
    static void Reset() { instance.reset(); }

private:
    static inline std::unique_ptr<T> instance;
};

} // namespace drevan
