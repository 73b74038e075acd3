#include "engine/time/SideThreads.h"

#include <algorithm>

PerGame<SideThreads> SideThreads::instance;

namespace {

std::size_t MostThreads() {
    return std::clamp(std::thread::hardware_concurrency(), 3u, 8u) - 2;
}

}  // namespace

SideThreads::~SideThreads() {
    {
        const std::lock_guard lock(mutex);
        isEnding = true;
    }
    hasWork.notify_all();
    for (std::thread& thread : threads)
        thread.join();
}

void SideThreads::Add(std::function<void()> work) {
    if (threads.size() < MostThreads())
        threads.emplace_back(&SideThreads::Run, this);
    ++undone;
    {
        const std::lock_guard lock(mutex);
        waiting.push_back(std::move(work));
    }
    hasWork.notify_one();
}

void SideThreads::Run() {
    while (true) {
        std::function<void()> work;
        {
            std::unique_lock lock(mutex);
            hasWork.wait(lock, [this] { return isEnding || !waiting.empty(); });
            if (isEnding)
                return;
            work = std::move(waiting.front());
            waiting.pop_front();
        }
        work();
        --undone;
    }
}
