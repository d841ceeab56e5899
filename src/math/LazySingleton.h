#pragma once

#include <memory>

namespace drevan {

/// The one T of the process, made on first use. It takes no lock.
template <class T>
class LazySingleton {
public:
    static T& Instance()
    {
        if (!instance) instance = std::make_unique<T>();
        return *instance;
    }
    /// The next use makes a new one.
    static void Reset() { instance.reset(); }

private:
    static inline std::unique_ptr<T> instance;
};

} // namespace drevan
