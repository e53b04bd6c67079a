/*
 * Tries two ways to get a context that needs no window: first Mesa's surfaceless platform, where
 * the extension is there, then the default display. A tiny pixel buffer serves as the surface to
 * make it current.
 */
#include "platform/display/OffscreenContext.h"

#include <epoxy/egl.h>

namespace {

bool makeContext(EGLDisplay display)
{
    if (display == EGL_NO_DISPLAY || !eglInitialize(display, nullptr, nullptr)
        || !eglBindAPI(EGL_OPENGL_ES_API))
        return false;
    const EGLint wanted[] { EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT,
        EGL_NONE };
    EGLConfig config;
    EGLint count = 0;
    // The call can succeed without finding a configuration, so the count is checked as well.
    if (!eglChooseConfig(display, wanted, &config, 1, &count) || !count)
        return false;
    const EGLint version[] { EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE };
    const EGLContext context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
    const EGLint size[] { EGL_WIDTH, 16, EGL_HEIGHT, 16, EGL_NONE };
    const EGLSurface surface = eglCreatePbufferSurface(display, config, size);
    // On success nothing is destroyed, as the context stays current after the return.
    return context != EGL_NO_CONTEXT && eglMakeCurrent(display, surface, surface, context);
}

}

bool makeOffscreenContext()
{
    if (epoxy_has_egl_extension(EGL_NO_DISPLAY, "EGL_MESA_platform_surfaceless")
        && makeContext(eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr)))
        return true;
    return makeContext(eglGetDisplay(EGL_DEFAULT_DISPLAY));
}
