/*
 * Hands out the numbered pieces of a job to threads that sleep between jobs, while the asking
 * thread works along as worker 0. Each draws its next piece from one atomic counter, and the asker
 * returns once the count of done pieces reaches the total. A job is held by shared pointer, so a
 * thread that wakes late finds it alive but with no pieces left.
 */
#include "engine/paths/Workers.h"

#include <sched.h>

#include <algorithm>
#include <atomic>

namespace {

/// More of them gain little, and several games may run in one process.
constexpr int MostWorkers = 8;

/// That this process may use, which can be fewer than there are.
int CountCores() {
    cpu_set_t cores;
    return sched_getaffinity(0, sizeof cores, &cores) == 0 ? CPU_COUNT(&cores) : 1;
}

}  // namespace

struct Workers::Job {
    const Work& work;
    const int pieces;
    std::atomic<int> next = 0, done = 0;
    std::mutex mutex;
    std::exception_ptr error;

    void Help(int worker) {
        for (int piece = next++; piece < pieces; piece = next++) {
            try {
                work(piece, worker);
            } catch (...) {
                const std::lock_guard lock(mutex);
                error = std::current_exception();
            }
            // A failed piece counts too, or the asker would wait for ever. Its error is stored
            // before the count, so the asker sees it.
            if (++done == pieces)
                done.notify_one();
        }
    }
};

Workers::Workers() {
    for (int worker = 1, cores = CountCores(); worker < std::min(cores, MostWorkers); ++worker)
        threads.emplace_back(&Workers::Run, this, worker);
}

Workers::~Workers() {
    {
        const std::lock_guard lock(mutex);
        isEnding = true;
    }
    hasJob.notify_all();
    for (std::thread& thread : threads)
        thread.join();
}

void Workers::Share(int pieces, const Work& work) {
    const auto shared = std::make_shared<Job>(work, pieces);
    if (pieces > 1) {
        {
            const std::lock_guard lock(mutex);
            job = shared;
        }
        hasJob.notify_all();
    }
    shared->Help(0);
    for (int done = shared->done; done < pieces; done = shared->done)
        shared->done.wait(done);
    if (shared->error)
        std::rethrow_exception(shared->error);
}

void Workers::Run(int worker) {
    std::shared_ptr<Job> known;
    while (true) {
        {
            std::unique_lock lock(mutex);
            // As known keeps its job alive, a new one cannot get the same address and be missed.
            hasJob.wait(lock, [&] { return isEnding || job != known; });
            if (isEnding)
                return;
            known = job;
        }
        known->Help(worker);
    }
}
