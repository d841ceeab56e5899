#pragma once

#include <memory>

namespace drevan::engine {

/// An OpenGL ES 3 context that needs no window and no display. From its creation on it is the current context of its
/// thread, until another one is made current.
class OffscreenGl {
public:
    /// Returns null and logs an error on a machine without OpenGL ES 3.
    static std::unique_ptr<OffscreenGl> Create();
    ~OffscreenGl();
    OffscreenGl(const OffscreenGl&) = delete;
    OffscreenGl& operator=(const OffscreenGl&) = delete;

    void MakeCurrent();

private:
    OffscreenGl() = default;
    bool Open();

    void* display = nullptr;
    void* context = nullptr;
};

} // namespace drevan::engine
