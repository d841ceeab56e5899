#pragma once

#include <string>
#include <utility>

namespace drevan {

/// A T with a name.
template <class T>
class NamedInstance {
public:
    explicit NamedInstance(std::string name) : name(std::move(name)) {}

    const std::string& Name() const { return name; }
    T& Instance() { return instance; }

private:
    std::string name;
    T instance{};
};

} // namespace drevan
