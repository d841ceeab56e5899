#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace drevan::engine {

/// A pool of objects that are needed again and again. Take returns the one that was returned last or, if the
/// pool is empty, a new one.
template <class T>
class ObjectPool {
public:
    using Callback = std::function<void(T&)>;

    explicit ObjectPool(Callback onTake = {}, Callback onReturn = {})
        : onTake(std::move(onTake)), onReturn(std::move(onReturn))
    {
    }

    std::unique_ptr<T> Take()
    {
        std::unique_ptr<T> object;
        if (idle.empty()) {
            object = std::make_unique<T>();
        } else {
            object = std::move(idle.back());
            idle.pop_back();
        }
        if (onTake) onTake(*object);
        return object;
    }
    void Return(std::unique_ptr<T> object)
    {
        if (onReturn) onReturn(*object);
        idle.push_back(std::move(object));
    }

private:
    Callback onTake;
    Callback onReturn;
    std::vector<std::unique_ptr<T>> idle;
};

} // namespace drevan::engine
