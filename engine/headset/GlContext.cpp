/*
 * Opens its own connection to the X server and makes an OpenGL 4.1 core context there, with a tiny
 * off-screen surface so that it can be used without a window. The constructor goes from display to
 * format to context to surface, as each step needs those before it. Enter then binds context and
 * surface to the calling thread.
 */
#include "engine/headset/GlContext.h"

#include <GL/glx.h>

#include <stdexcept>

GlContext::GlContext() : display(XOpenDisplay(nullptr), XCloseDisplay) {
    if (!display)
        throw std::runtime_error("There is no screen, which headsets need too.");
    // Pairs of name and value, ended by 0. The sizes are minimums.
    constexpr int wanted[] = {GLX_RENDER_TYPE,
                              GLX_RGBA_BIT,
                              GLX_DRAWABLE_TYPE,
                              GLX_WINDOW_BIT | GLX_PBUFFER_BIT,
                              GLX_DOUBLEBUFFER,
                              True,
                              GLX_RED_SIZE,
                              8,
                              GLX_GREEN_SIZE,
                              8,
                              GLX_BLUE_SIZE,
                              8,
                              GLX_DEPTH_SIZE,
                              24,
                              0};
    int count = 0;
    GLXFBConfig* const found = glXChooseFBConfig(display.get(), DefaultScreen(display.get()), wanted, &count);
    // GLX puts the best match first. XFree releases only the list; the chosen entry remains
    // usable.
    if (count > 0)
        format = found[0];
    XFree(found);
    if (!format)
        throw std::runtime_error("The screen's driver offers no OpenGL, which headsets need.");

    // The renderer asks for the same version.
    constexpr int version[] = {
        GLX_CONTEXT_MAJOR_VERSION_ARB,    4, GLX_CONTEXT_MINOR_VERSION_ARB, 1, GLX_CONTEXT_PROFILE_MASK_ARB,
        GLX_CONTEXT_CORE_PROFILE_BIT_ARB, 0};
    // This function belongs to an extension of GLX, so it is looked up by name while the program
    // runs.
    const auto create = reinterpret_cast<PFNGLXCREATECONTEXTATTRIBSARBPROC>(
        glXGetProcAddress(reinterpret_cast<const GLubyte*>("glXCreateContextAttribsARB")));
    context = create ? create(display.get(), format, nullptr, True, version) : nullptr;
    if (!context)
        throw std::runtime_error("The screen's driver is too old for headsets: it needs OpenGL 4.1.");
    // One pixel will do: the eyes' pictures go into the textures of an EyeScreen.
    constexpr int size[] = {GLX_PBUFFER_WIDTH, 1, GLX_PBUFFER_HEIGHT, 1, 0};
    drawable = glXCreatePbuffer(display.get(), format, size);
}

GlContext::~GlContext() {
    if (!context)
        return;
    // A context that is still current would outlive glXDestroyContext, so it is released first.
    // The display closes last, when its member is destroyed.
    glXMakeContextCurrent(display.get(), 0, 0, nullptr);
    glXDestroyPbuffer(display.get(), drawable);
    glXDestroyContext(display.get(), context);
}

void GlContext::Enter() const {
    glXMakeContextCurrent(display.get(), drawable, drawable, context);
}
