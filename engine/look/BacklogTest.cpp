#include <dlfcn.h>
#include <filament/Engine.h>
#include <filament/IndexBuffer.h>
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "engine/look/Heavens.h"
#include "engine/look/Layer.h"
#include "engine/look/Owned.h"
#include "engine/look/Renderer.h"
#include "engine/look/Screen.h"

// The last, as it turns common words into macros.
#include <X11/Xlib.h>

#define TAKE_COMMANDS "_ZNK8filament7backend18CommandBufferQueue15waitForCommandsEv"

// The library's drawing thread fetches its commands by this, which the linker prefers to the original. So it
// can be made to stand still, as it does when a driver is busy.
extern "C" void* TakeCommands(void* commands, const void* queue) __asm__(TAKE_COMMANDS);

static std::atomic<bool> standsStill = false;

void* TakeCommands(void* commands, const void* queue) {
    static const auto original = reinterpret_cast<decltype(&TakeCommands)>(dlsym(RTLD_NEXT, TAKE_COMMANDS));
    standsStill.wait(true);
    return original(commands, queue);
}

namespace {

/// Makes and destroys things in each frame, as panels do that change.
class Restless : public Layer {
public:
    explicit Restless(filament::Engine& engine) : engine(engine) {}

    void Prepare(const Sight&) override {
        for (int i = 0; i < 50; i++)
            Own(engine, filament::IndexBuffer::Builder().indexCount(3).build(engine));
    }

private:
    filament::Engine& engine;
};

TEST(Backlog, WaitsForACardThatStandsStill) {
    const std::shared_ptr<void> screen = OpenScreen();
    if (!screen)
        GTEST_SKIP() << "There are no graphics on this machine; run this below xvfb-run.";
    Display* const display = static_cast<Display*>(screen.get());
    const Window window = XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, 8, 8, 0, 0, 0);
    XMapWindow(display, window);
    XSync(display, false);

    Renderer renderer(reinterpret_cast<void*>(window));
    renderer.SetHeavens({});
    Restless restless(renderer.Library());
    Layer* const layers[] = {&restless};
    const Sight sight = Sight::Through({}, {}, 8, 8);
    const auto draw = [&] { return renderer.Draw({&sight, 1}, layers); };
    for (int frame = 0; frame < 3; frame++)
        draw();

    standsStill = true;
    std::atomic<int> frames = 0;
    std::thread driver([&] {
        using namespace std::chrono_literals;
        for (int before = -1; before != frames;) {
            before = frames;
            std::this_thread::sleep_for(500ms);
        }
        standsStill = false;
        standsStill.notify_all();
    });
    // Enough for all the handles that the library has; it crashes when they run out.
    constexpr int Many = 2000;
    while (standsStill && frames < Many) {
        draw();
        ++frames;
    }
    EXPECT_LT(frames, Many) << "the game has to wait before the handles run out";
    driver.join();

    bool isDrawn = false;
    for (int frame = 0; frame < 100 && !isDrawn; frame++) {
        isDrawn = draw();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_TRUE(isDrawn) << "and goes on drawing";
}

}  // namespace
