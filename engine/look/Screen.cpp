#include "engine/look/Screen.h"

#include <GL/glx.h>
#include <X11/Xlib.h>

#include <chrono>
#include <cstdlib>
#include <string_view>
#include <thread>

std::shared_ptr<void> OpenScreen() {
    if (!std::getenv("DISPLAY"))
        return nullptr;
    // A simulated screen starts anew when its last program leaves, and can't be reached meanwhile.
    for (int attempt = 0; attempt < 20; attempt++) {
        if (Display* display = XOpenDisplay(nullptr))
            return {display, [](void* open) { XCloseDisplay(static_cast<Display*>(open)); }};
        std::this_thread::sleep_for(std::chrono::milliseconds(25));
    }
    return nullptr;
}

bool HasGraphicsCard() {
    const std::shared_ptr<void> screen = OpenScreen();
    if (!screen)
        return false;
    Display* display = static_cast<Display*>(screen.get());
    const char* extensions = glXQueryExtensionsString(display, DefaultScreen(display));
    if (!extensions || std::string_view(extensions).find("GLX_MESA_query_renderer") == std::string_view::npos)
        return true;  // the drivers that can't be asked all come with a card
    const auto ask = reinterpret_cast<PFNGLXQUERYRENDERERINTEGERMESAPROC>(
        glXGetProcAddress(reinterpret_cast<const GLubyte*>("glXQueryRendererIntegerMESA")));
    unsigned isAccelerated = 1;
    ask(display, DefaultScreen(display), 0, GLX_RENDERER_ACCELERATED_MESA, &isAccelerated);
    return isAccelerated != 0;
}
