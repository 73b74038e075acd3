#include "engine/look/Screen.h"

#include <GL/glx.h>
#include <X11/Xlib.h>

#include <array>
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

namespace {

/// None where there is no screen, or its driver can't be asked; those all come with a card, and are new.
std::optional<std::array<unsigned, 3>> AskDriver(int attribute) {
    const std::shared_ptr<void> screen = OpenScreen();
    if (!screen)
        return {};
    Display* display = static_cast<Display*>(screen.get());
    const char* extensions = glXQueryExtensionsString(display, DefaultScreen(display));
    if (!extensions || std::string_view(extensions).find("GLX_MESA_query_renderer") == std::string_view::npos)
        return {};
    const auto ask = reinterpret_cast<PFNGLXQUERYRENDERERINTEGERMESAPROC>(
        glXGetProcAddress(reinterpret_cast<const GLubyte*>("glXQueryRendererIntegerMESA")));
    std::array<unsigned, 3> answer{};
    return ask(display, DefaultScreen(display), 0, attribute, answer.data()) ? std::optional(answer)
                                                                             : std::nullopt;
}

}  // namespace

bool HasGraphicsCard() {
    const auto isAccelerated = AskDriver(GLX_RENDERER_ACCELERATED_MESA);
    return isAccelerated ? (*isAccelerated)[0] != 0 : OpenScreen() != nullptr;
}

std::optional<int> OpenGlVersion() {
    const auto version = AskDriver(GLX_RENDERER_OPENGL_CORE_PROFILE_VERSION_MESA);
    return version ? std::optional(int((*version)[0] * 10 + (*version)[1])) : std::nullopt;
}
