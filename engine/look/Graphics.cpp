#include "engine/look/Graphics.h"

#include <GL/glx.h>
#include <dlfcn.h>
#include <fcntl.h>
#include <filament/Engine.h>
#include <unistd.h>

#include <cstddef>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

#include "engine/look/Screen.h"

#define QUEUE_CONSTRUCTOR "_ZN8filament7backend18CommandBufferQueueC1Emm"
#define HANDLES_CONSTRUCTOR "_ZN8filament12OpenGLDriver15HandleAllocatorC1ERKN5utils8HeapAreaE"
#define JOBS_CONSTRUCTOR "_ZN5utils9JobSystemC1Emm"

// The library has room for 1 MB of drawing commands a frame. It writes past the end, and crashes, when some
// thousand things are in sight, and offers no way to change that. So the constructor of its command queue is
// defined here once more, which the linker prefers, and asks the original for more room.
extern "C" void MakeQueue(void* queue, std::size_t room, std::size_t whole) __asm__(QUEUE_CONSTRUCTOR);

void MakeQueue(void* queue, std::size_t room, std::size_t whole) {
    // It writes through the whole queue in turn, so that a larger one only takes memory and time.
    constexpr std::size_t more = 16;
    const auto original = reinterpret_cast<decltype(&MakeQueue)>(dlsym(RTLD_NEXT, QUEUE_CONSTRUCTOR));
    original(queue, room * more, whole * more / 2);
}

// It has 2 MB for its handles, and crashes when they run out. What is destroyed keeps its handles until the
// card gets to it, which can take long while one level goes and the next one comes. Made here as above, there
// is more room. The library frees it.
struct HandleRoom {
    char* begin;
    char* end;
};
extern "C" void MakeHandles(void* handles, HandleRoom& room) __asm__(HANDLES_CONSTRUCTOR);

void MakeHandles(void* handles, HandleRoom& room) {
    constexpr std::size_t more = 4;
    const std::size_t size = std::size_t(room.end - room.begin) * more;
    if (void* const larger = std::realloc(room.begin, size)) {
        room.begin = static_cast<char*>(larger);
        room.end = room.begin + size;
    }
    const auto original = reinterpret_cast<decltype(&MakeHandles)>(dlsym(RTLD_NEXT, HANDLES_CONSTRUCTOR));
    original(handles, room);
}

// For its jobs the library starts a thread on every processor. A frame has so little for them that to wake
// them takes a third of the drawing thread's time, and more than they save it. Made here as above, there is
// one.
extern "C" void MakeJobs(void* jobs, std::size_t threads, std::size_t guests) __asm__(JOBS_CONSTRUCTOR);

void MakeJobs(void* jobs, std::size_t, std::size_t guests) {
    const auto original = reinterpret_cast<decltype(&MakeJobs)>(dlsym(RTLD_NEXT, JOBS_CONSTRUCTOR));
    original(jobs, 1, guests);
}

namespace {

/// The library greets with three lines that mean nothing to players. Its errors go elsewhere.
class Hush {
public:
    Hush() {
        std::fflush(stdout);
        const int nowhere = open("/dev/null", O_WRONLY);
        dup2(nowhere, STDOUT_FILENO);
        close(nowhere);
    }
    ~Hush() {
        std::fflush(stdout);
        dup2(output, STDOUT_FILENO);
        close(output);
    }
    Hush(const Hush&) = delete;

private:
    int output = dup(STDOUT_FILENO);
};

/// Without a graphics card, one thread of the driver works out where triangles lie, and others paint them,
/// but only what was flushed to them. The library flushes finished pictures, so that one half of the
/// processor always waits for the other. These draw for the library instead, and flush in between.
PFNGLDRAWRANGEELEMENTSPROC drawElements;
void (*flush)();
constexpr GLsizei CornersBetween = 60'000;

void DrawAndFlush(GLenum mode, GLuint first, GLuint last, GLsizei count, GLenum type, const void* corners) {
    thread_local GLsizei waiting = 0;
    drawElements(mode, first, last, count, type, corners);
    waiting += count;
    if (waiting >= CornersBetween) {
        waiting = 0;
        flush();
    }
}

template <class Function>
Function FromDriver(const char* name) {
    return reinterpret_cast<Function>(glXGetProcAddress(reinterpret_cast<const GLubyte*>(name)));
}

void PaintMeanwhile() {
    // The library calls the driver through pointers that are open to all.
    void* const call = dlsym(RTLD_DEFAULT, "epoxy_glDrawRangeElements");
    drawElements = FromDriver<PFNGLDRAWRANGEELEMENTSPROC>("glDrawRangeElements");
    flush = FromDriver<void (*)()>("glFlush");
    if (call && drawElements && flush)
        *static_cast<PFNGLDRAWRANGEELEMENTSPROC*>(call) = &DrawAndFlush;
}

}  // namespace

filament::Engine& StartGraphics(void* sharedContext) {
    const Hush hush;
    if (!HasGraphicsCard())
        PaintMeanwhile();
    filament::Engine* engine =
        filament::Engine::create(filament::Engine::Backend::OPENGL, nullptr, sharedContext);
    if (!engine)
        throw std::runtime_error(
            "The graphics can't be started. Check that the screen's driver offers OpenGL 4.1.");
    return *engine;
}
