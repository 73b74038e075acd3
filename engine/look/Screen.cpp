#include "engine/look/Screen.h"

#include <X11/Xlib.h>

#include <chrono>
#include <cstdlib>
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
