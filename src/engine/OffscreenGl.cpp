/*
 * Opens a surfaceless EGL display and creates a context on it that is current without a surface;
 * drawing therefore needs a framebuffer object.
 */
#include "engine/OffscreenGl.h"

#include "engine/Log.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>

namespace drevan::engine {

std::unique_ptr<OffscreenGl> OffscreenGl::Create()
{
    std::unique_ptr<OffscreenGl> gl(new OffscreenGl);
    if (gl->Open()) return gl;
    // The error is read before the destructor makes further EGL calls, which would replace it.
    Log::Error("Can't create an OpenGL ES 3 context without a window (EGL error {:#x})", eglGetError());
    return nullptr;
}

bool OffscreenGl::Open()
{
    // eglGetPlatformDisplayEXT belongs to an extension, so it is looked up at run time.
    const auto getPlatformDisplay =
        reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
    if (!getPlatformDisplay) return false;
    display = getPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    // The API has to be bound before the context is created, since eglCreateContext makes one for
    // the bound API.
    if (!display || !eglInitialize(display, nullptr, nullptr) || !eglBindAPI(EGL_OPENGL_ES_API)) return false;

    const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_NONE};
    EGLConfig config;
    EGLint count = 0;
    if (!eglChooseConfig(display, wanted, &config, 1, &count) || count == 0) return false;
    const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 3, EGL_NONE};
    context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
    return context && eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context);
}

void OffscreenGl::MakeCurrent() { eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context); }

OffscreenGl::~OffscreenGl()
{
    if (!display) return;
    // EGL puts off destroying a context as long as it is current, so it is released first.
    eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    if (context) eglDestroyContext(display, context);
    // The display stays open for the next context, because the driver leaks memory when it is closed.
}

} // namespace drevan::engine
