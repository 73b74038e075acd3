#pragma once

#include <atomic>
#include <chrono>
#include <functional>
#include <future>
#include <memory>
#include <utility>

#include "engine/time/SideThreads.h"

/// Work that is done beside the game while it goes on, such as reading a file:
///
///     SideTask<Image> picture([path] { return ReadPicture(path); });
///     ...
///     if (picture.IsDone())
///         Show(picture.Take());
///
/// The work must not touch the game. It is over when this is destroyed, or was never begun.
template <class T>
class SideTask {
public:
    explicit SideTask(std::function<T()> todo)
        : work(std::make_shared<Work>(std::packaged_task<T()>(std::move(todo)))),
          result(work->task.get_future()) {
        SideThreads::instance->Add([work = work] { work->Do(); });
    }
    SideTask(SideTask&& other) noexcept { *this = std::move(other); }
    SideTask& operator=(SideTask&& other) noexcept {
        std::swap(work, other.work);
        std::swap(result, other.result);
        return *this;
    }
    ~SideTask() {
        if (result.valid() && work->isTaken.exchange(true))
            result.wait();
    }

    bool IsDone() const { return IsDoneBy({}); }
    /// Waits until then at most.
    bool IsDoneBy(std::chrono::steady_clock::time_point end) const {
        return result.wait_until(end) == std::future_status::ready;
    }
    /// Only once. Does the work itself if nobody has begun it, and otherwise waits for it. Throws what the
    /// work threw.
    T Take() {
        work->Do();
        return result.get();
    }

private:
    struct Work {
        explicit Work(std::packaged_task<T()> task) : task(std::move(task)) {}

        void Do() {
            if (!isTaken.exchange(true))
                task();
        }

        std::packaged_task<T()> task;
        std::atomic<bool> isTaken = false;
    };

    std::shared_ptr<Work> work;
    std::future<T> result;
};
