#pragma once

#include <concepts>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>

#include "engine/objects/Component.h"

// What a routine can wait for with `co_await`. Every wait lasts until the next frame at least.

/// Game time, which stands still in a pause.
struct Seconds {
    explicit Seconds(float count) : count(count) {}
    float count;
};
/// Time as the player feels it, also in a pause.
struct RealSeconds {
    explicit RealSeconds(float count) : count(count) {}
    float count;
};
struct NextFrame {};
/// The time after drawing.
struct EndOfFrame {};
/// Asked once a frame until it says true.
struct Until {
    explicit Until(std::function<bool()> condition) : condition(std::move(condition)) {}
    std::function<bool()> condition;
};

/// Work that takes many frames, written as one function: it runs up to a `co_await`, and on from there when
/// what it waits for has come. Take arguments by value: the caller is long gone when the routine goes on.
///
///     Routine Turret::Cool() {
///         co_await Seconds(3);
///         isHot = false;
///     }
///
/// `Start(Cool())` runs it. It can also wait for loads, requests and all else that has an `IsDone()`, and for
/// other routines, whose errors then reach the one that waits.
class [[nodiscard]] Routine {
public:
    class promise_type;

    Routine(Routine&& other) noexcept : frame(std::exchange(other.frame, nullptr)) {}
    ~Routine();

private:
    friend class Routines;

    using Frame = std::coroutine_handle<promise_type>;
    explicit Routine(Frame frame) : frame(frame) {}

    Frame frame;
};

/// What a started routine waits for at the moment.
struct RoutineWait {
    enum class Kind { Frame, EndOfFrame, Time, RealTime, Condition };

    Kind kind = Kind::Frame;
    float seconds = 0;
    std::function<bool()> condition;
};

/// The state inside a routine, as the language asks for it.
class Routine::promise_type {
public:
    promise_type() = default;
    /// A routine that is a method also ends with the component whose method it is.
    template <class Definer, class... A>
        requires std::derived_from<Definer, Component>
    explicit promise_type(Definer& definer, const A&...) : definer(definer), hasDefiner(true) {}

    Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    auto await_transform(Seconds wait) { return Pause({RoutineWait::Kind::Time, wait.count, {}}); }
    auto await_transform(RealSeconds wait) { return Pause({RoutineWait::Kind::RealTime, wait.count, {}}); }
    auto await_transform(NextFrame) { return Pause({}); }
    auto await_transform(EndOfFrame) { return Pause({RoutineWait::Kind::EndOfFrame, 0, {}}); }
    auto await_transform(Until wait) {
        return Pause({RoutineWait::Kind::Condition, 0, std::move(wait.condition)});
    }
    template <class T>
        requires requires(const T& thing) { { thing.IsDone() } -> std::convertible_to<bool>; }
    auto await_transform(T thing) {
        return Pause({RoutineWait::Kind::Condition, 0, [thing = std::move(thing)] { return thing.IsDone(); }});
    }
    auto await_transform(Routine inner) {
        nested = std::exchange(inner.frame, nullptr);
        return Waiter{*this};
    }

private:
    friend class Routines;

    struct Waiter {
        promise_type& promise;

        bool await_ready() const { return false; }
        void await_suspend(Frame) const {}
        void await_resume() const {
            if (promise.nestedError)
                std::rethrow_exception(std::exchange(promise.nestedError, nullptr));
        }
    };

    Waiter Pause(RoutineWait next) {
        wait = std::move(next);
        return {*this};
    }

    Ref<Component> definer;
    bool hasDefiner = false;
    std::exception_ptr error;
    RoutineWait wait;
    /// One that this routine has just begun to wait for.
    Frame nested;
    std::exception_ptr nestedError;
    /// The one that waits for this.
    Frame outer;
};

/// A started routine. The handle may be dropped; the routine goes on.
class RoutineHandle {
public:
    RoutineHandle() = default;

    /// Also true when it was stopped, or never started.
    bool IsDone() const;
    /// One that stops itself goes on to its next wait.
    void Stop();

private:
    friend class Routines;

    std::weak_ptr<struct RoutineRun> run;
};
