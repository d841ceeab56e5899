#pragma once

#include "engine/Picture.h"

#include <memory>

namespace drevan::engine {

/// An OpenGL ES 3 context that needs no window and no display, drawing into a picture of fixed size.
/// From its creation on it is the current context of its thread, until another one is made current.
class OffscreenGl {
public:
    /// Null, with a line in the log, on a machine without OpenGL ES 3.
    static std::unique_ptr<OffscreenGl> Create(int width, int height);
    ~OffscreenGl();
    OffscreenGl(const OffscreenGl&) = delete;
    OffscreenGl& operator=(const OffscreenGl&) = delete;

    void MakeCurrent();
    /// What has been drawn since the context was made or the frame was cleared.
    Picture Read();

private:
    OffscreenGl(int width, int height);
    bool Open();
    bool MakeFrame(unsigned& frame, int samples);

    int width;
    int height;
    void* display = nullptr;
    void* context = nullptr;
    unsigned drawn = 0;    // the frame that is drawn to, with several samples a pixel
    unsigned resolved = 0; // the same with one, from which pixels can be read
};

} // namespace drevan::engine
