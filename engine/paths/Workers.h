#pragma once

#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

/// Threads that do a list of like pieces of work together with the thread that asks. Which of them does a
/// piece is left to chance, so a piece may only write to what is its own.
class Workers {
public:
    /// The number of the worker tells apart what several must not use at once.
    using Work = std::function<void(int piece, int worker)>;

    Workers();
    ~Workers();
    Workers(const Workers&) = delete;

    /// With the asking thread, which is number 0.
    int Count() const { return static_cast<int>(threads.size()) + 1; }
    /// Returns when all pieces are done; throws what one of them threw.
    void Share(int pieces, const Work& work);

private:
    struct Job;

    void Run(int worker);

    std::mutex mutex;
    std::condition_variable hasJob;
    std::shared_ptr<Job> job;
    bool isEnding = false;
    std::vector<std::thread> threads;
};
