#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/classes/ClassTable.h"
#include "engine/time/Clock.h"

/// Calls of methods that are to come later. They reach inactive objects too and end only with
/// their owner, or when they are cancelled.
class Delays {
public:
    explicit Delays(const Clock& clock) : clock(clock) {}

    /// Once after `first` seconds of game time, at the earliest in the next frame; then every `every` seconds
    /// if that is not negative.
    void Add(Referable& owner, float first, float every, const MethodKey& key, std::function<void()> call);
    void Cancel(const Referable& owner, const MethodKey& key);

    /// Makes the calls whose time has come, earliest first.
    void RunDue();

private:
    struct Call {
        double time;
        /// Orders calls of one time.
        std::uint64_t number;
        /// The first frame in which it may come.
        int frame;
        float every;
        Ref<Referable> owner;
        MethodKey key;
        std::function<void()> run;
        bool isCancelled = false;
    };

    static bool IsLater(const std::unique_ptr<Call>& a, const std::unique_ptr<Call>& b);
    void Push(std::unique_ptr<Call> call);
    std::unique_ptr<Call> Pop();

    const Clock& clock;
    std::vector<std::unique_ptr<Call>> heap;
    /// Due, but not before the next frame.
    std::vector<std::unique_ptr<Call>> forNextFrame;
    Call* running = nullptr;
    std::uint64_t count = 0;
};
