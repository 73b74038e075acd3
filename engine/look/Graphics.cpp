#include "engine/look/Graphics.h"

#include <dlfcn.h>
#include <filament/Engine.h>

#include <cstddef>
#include <stdexcept>

#define QUEUE_CONSTRUCTOR "_ZN8filament7backend18CommandBufferQueueC1Emm"

// The library has room for 1 MB of drawing commands a frame. It writes past the end, and crashes, when some
// thousand things are in sight, and offers no way to change that. So the constructor of its command queue is
// defined here once more, which the linker prefers, and asks the original for more room.
extern "C" void MakeQueue(void* queue, std::size_t room, std::size_t whole) __asm__(QUEUE_CONSTRUCTOR);

void MakeQueue(void* queue, std::size_t room, std::size_t whole) {
    constexpr std::size_t more = 32;
    const auto original = reinterpret_cast<decltype(&MakeQueue)>(dlsym(RTLD_NEXT, QUEUE_CONSTRUCTOR));
    original(queue, room * more, whole * more);
}

filament::Engine& StartGraphics(void* sharedContext) {
    filament::Engine* engine =
        filament::Engine::create(filament::Engine::Backend::OPENGL, nullptr, sharedContext);
    if (!engine)
        throw std::runtime_error(
            "The graphics can't be started. Check that the screen's driver offers OpenGL 4.1.");
    return *engine;
}
