#pragma once

#include <atomic>
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/PerGame.h"

/// The threads of a game that do its side tasks, in the order in which they came. They leave a core to the
/// game's own thread and one to the graphics driver.
class SideThreads {
public:
    SideThreads() = default;
    ~SideThreads();
    SideThreads(const SideThreads&) = delete;

    void Add(std::function<void()> work);
    /// Nothing is being done, and nothing waits.
    bool AreIdle() const { return undone == 0; }

    static PerGame<SideThreads> instance;

private:
    void Run();

    std::mutex mutex;
    std::condition_variable hasWork;
    std::deque<std::function<void()>> waiting;
    std::atomic<int> undone = 0;
    bool isEnding = false;
    std::vector<std::thread> threads;
};
