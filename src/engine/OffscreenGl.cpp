#include "engine/OffscreenGl.h"

#include "engine/Log.h"

#include <cstring>
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>

namespace drevan::engine {

std::unique_ptr<OffscreenGl> OffscreenGl::Create(int width, int height)
{
    std::unique_ptr<OffscreenGl> gl(new OffscreenGl(width, height));
    if (gl->Open()) return gl;
    Log::Error("No OpenGL ES 3 context without a window (EGL error {:#x})", eglGetError());
    return nullptr;
}

OffscreenGl::OffscreenGl(int width, int height) : width(width), height(height) {}

bool OffscreenGl::Open()
{
    const auto getPlatformDisplay =
        reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
    if (!getPlatformDisplay) return false;
    display = getPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (!display || !eglInitialize(display, nullptr, nullptr) || !eglBindAPI(EGL_OPENGL_ES_API)) return false;

    const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_NONE};
    EGLConfig config;
    EGLint count = 0;
    if (!eglChooseConfig(display, wanted, &config, 1, &count) || count == 0) return false;
    const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 3, EGL_NONE};
    context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
    if (!context || !eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context)) return false;

    return MakeFrame(resolved, 0) && MakeFrame(drawn, 4);
}

void OffscreenGl::MakeCurrent() { eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context); }

bool OffscreenGl::MakeFrame(unsigned& frame, int samples)
{
    GLuint buffers[2];
    glGenRenderbuffers(2, buffers);
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    const struct {
        GLenum format;
        GLenum attachment;
    } parts[] = {{GL_RGBA8, GL_COLOR_ATTACHMENT0}, {GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT}};
    for (int i = 0; i < 2; ++i) {
        glBindRenderbuffer(GL_RENDERBUFFER, buffers[i]);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, parts[i].format, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, parts[i].attachment, GL_RENDERBUFFER, buffers[i]);
    }
    return glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
}

Picture OffscreenGl::Read()
{
    glBindFramebuffer(GL_READ_FRAMEBUFFER, drawn);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, resolved);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, resolved);
    Picture upsideDown(width, height);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.Pixel(0, 0));
    glBindFramebuffer(GL_FRAMEBUFFER, drawn);

    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        std::memcpy(picture.Pixel(0, y), upsideDown.Pixel(0, height - 1 - y), size_t(width) * 4);
    return picture;
}

OffscreenGl::~OffscreenGl()
{
    if (!display) return;
    eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    if (context) eglDestroyContext(display, context);
    // The connection stays for the next one: the driver leaks what it holds when it is closed.
}

} // namespace drevan::engine
