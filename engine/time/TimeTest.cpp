/*
 * Checks how delayed calls and coroutine routines of components behave over the frames of a test
 * game. The fixture makes two objects with a Worker each; a test starts delays or routines inside
 * game.Do, lets frames pass with Step or Run, and then reads what the workers noted in calls and
 * done. Which worker starts a routine and which one defines it matters, since both decide how long
 * it lives.
 */
#include <gmock/gmock.h>

#include "engine/objects/Create.h"
#include "engine/testing/TestGame.h"
#include "engine/time/Routine.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// Counts its calls, and runs whatever routine a test gives it.
class Worker : public Component {
public:
    static void Describe(ClassOf<Worker>&) {}

    int calls = 0;
    std::vector<std::string> done;
    std::function<void()> onCall;

    void Call() {
        ++calls;
        if (onCall)
            onCall();
    }

    Routine Wait(std::string name, float seconds) {
        done.push_back(name + " began");
        co_await Seconds(seconds);
        done.push_back(name + " ended");
    }
    Routine WaitFor(Ref<Worker> other, std::string name, float seconds) {
        co_await other->Wait(name, seconds);
        done.push_back("and so did I");
    }
    Routine Fail(bool atOnce) {
        if (!atOnce)
            co_await NextFrame();
        throw std::runtime_error("out of order");
    }
    Routine Catch(bool atOnce) {
        try {
            co_await Fail(atOnce);
        } catch (const std::exception& error) {
            done.push_back(error.what());
        }
    }
    Routine Spin() {
        while (true) {
            ++calls;
            co_await DoNothing();
        }
    }
    Routine DoNothing() { co_return; }
    // The coroutine keeps its own copy of the pointer, so the use count of the thing tells whether
    // the routine's frame still exists.
    Routine Hold(std::shared_ptr<int> thing) {
        co_await Seconds(1000);
        *thing = 1;
    }
    // Stopping doesn't cut the running code short: it goes on to the next co_await and isn't
    // resumed after it.
    Routine StopItself() {
        StopRoutines();
        done.push_back("still here");
        co_await NextFrame();
        done.push_back("too late");
    }
};

class Time : public testing::Test {
protected:
    Time() {
        game.Do([this] {
            worker = CreateEmpty("Worker")->Add<Worker>();
            other = CreateEmpty("Other")->Add<Worker>();
        });
    }

    TestGame game;
    Ref<Worker> worker, other;
};

TEST_F(Time, DelaysReachHiddenObjectsAndEndWithThem) {
    game.Do([&] {
        worker->Delay(0.5f, &Worker::Call);
        worker->Delay(0.5f, &Worker::Call);
        other->Delay(0.5f, &Worker::Call);
        worker->object.SetActive(false);
    });
    // The second delay of the same method doesn't replace the first, and at 0.4 seconds neither is
    // due.
    game.Run(0.4f);
    game.Do([&] {
        EXPECT_EQ(worker->calls, 0);
        other->object.Destroy();
    });
    game.Run(0.2f);
    EXPECT_EQ(worker->calls, 2);
}

TEST_F(Time, RepeatedCallsCatchUpAndCanEndThemselves) {
    game.Do([&] {
        worker->Repeat(0.1f, 0.004f, &Worker::Call);
        worker->onCall = [&] {
            if (worker->calls == 40)
                worker->CancelDelays(&Worker::Call);
        };
    });
    game.Run(0.2f);
    // The first call is due at 0.1 and the others every 0.004 seconds, so 0.2 seconds hold 1 + 0.1
    // / 0.004 = 26.
    EXPECT_EQ(worker->calls, 26);
    game.Run(0.2f);
    EXPECT_EQ(worker->calls, 40);
}

TEST_F(Time, ACallWithoutADelayComesInTheNextFrame) {
    game.Do([&] {
        // Were the new delay served in the same frame, each call would bring on the next and the
        // frame would never end.
        worker->onCall = [&] { worker->Delay(0, &Worker::Call); };
        worker->Delay(0, &Worker::Call);
        EXPECT_EQ(worker->calls, 0);
    });
    game.Step();
    game.Step();
    EXPECT_EQ(worker->calls, 2);
}

TEST_F(Time, APauseStopsGameTimeOnly) {
    float waited = 0;
    game.Do([&] {
        worker->Delay(0.1f, &Worker::Call);
        // The reference is a parameter and not a capture: the routine keeps its parameters, but
        // the lambda itself is gone at the end of this statement.
        worker->Start([](float& waited) -> Routine {
            co_await RealSeconds(0.5f);
            waited = 0.5f;
        }(waited));
        game.Get().clock.scale = 0;
    });
    game.Run(0.6f);
    EXPECT_EQ(worker->calls, 0);
    EXPECT_EQ(waited, 0.5f);
    game.Get().clock.scale = 1;
    game.Run(0.2f);
    EXPECT_EQ(worker->calls, 1);
}

TEST_F(Time, RoutinesRunToTheirFirstWaitAtOnce) {
    game.Do([&] {
        const RoutineHandle handle = worker->Start(worker->Wait("one", 0.1f));
        worker->Start(worker->Wait("two", 0));
        EXPECT_THAT(worker->done, ElementsAre("one began", "two began"));
        EXPECT_FALSE(handle.IsDone());
    });
    game.Step();
    EXPECT_EQ(worker->done.back(), "two ended");
    game.Run(0.1f);
    EXPECT_EQ(worker->done.back(), "one ended");
}

TEST_F(Time, ARoutineEndsWithWhoStartedItAndWithWhoDefinesIt) {
    game.Do([&] {
        worker->Start(other->Wait("foreign", 0.1f));
        other->Start(worker->Wait("own", 0.1f));
        other->Start(other->Wait("hidden", 0.1f));
        other->SetEnabled(false);  // ends nothing
        worker->Start(worker->WaitFor(other, "inner", 10));
    });
    game.Run(0.2f);
    EXPECT_THAT(worker->done, ElementsAre("own began", "own ended"));
    EXPECT_THAT(other->done, ElementsAre("foreign began", "hidden began", "inner began", "foreign ended", "hidden ended"));

    const auto thing = std::make_shared<int>();
    game.Do([&] {
        other->Start(worker->Hold(thing));
        worker->Start(other->Hold(thing));
        // One is held here and one by each routine. Destroying the other worker must end both, the
        // one it started and the one it defines.
        EXPECT_EQ(thing.use_count(), 3);
        other->object.Destroy();
    });
    game.Step();
    game.Step();
    EXPECT_EQ(thing.use_count(), 1);
    // The inner wait of 10 seconds was cut off with its worker, and yet the routine waiting for it
    // went on.
    EXPECT_EQ(worker->done.back(), "and so did I");

    game.Do([&] {
        const RoutineHandle handle = worker->Start(worker->Hold(thing));
        // Unlike SetEnabled above, hiding the object ends its routines at once, and new ones don't
        // begin.
        worker->object.SetActive(false);
        EXPECT_TRUE(handle.IsDone());
        EXPECT_EQ(thing.use_count(), 1);
        worker->Start(worker->Wait("never", 0));
        EXPECT_NE(worker->done.back(), "never began");
    });
}

TEST_F(Time, ErrorsReachWhoWaitsOrTheLog) {
    game.Do([&] {
        for (const bool atOnce : {true, false}) {
            worker->Start(worker->Catch(atOnce));
            worker->Start(worker->Fail(atOnce));
        }
    });
    game.Step();
    game.Step();
    // Catch gets its errors from the routine it awaits, so only the two errors of Fail that nobody
    // awaits reach the log.
    EXPECT_THAT(worker->done, ElementsAre("out of order", "out of order"));
    EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("out of order"), HasSubstr("/Worker:Worker")));
}

TEST_F(Time, NoRoutineCanHoldTheFrame) {
    game.Do([&] {
        worker->Start(worker->Spin());
        other->Start(other->StopItself());
    });
    game.Step();
    game.Step();
    // One round runs at the start and one in each step: even awaiting a routine that is done at
    // once gives up the frame.
    EXPECT_EQ(worker->calls, 3);
    EXPECT_THAT(other->done, ElementsAre("still here"));
}

TEST_F(Time, TheEndOfTheFrameComesAfterTheOtherWaits) {
    std::vector<std::string> order;
    const auto tell = [](std::vector<std::string>& order, auto wait, std::string what) -> Routine {
        for (int i = 0; i < 2; ++i) {
            co_await wait;
            order.push_back(what);
        }
    };
    game.Do([&] {
        worker->Start(tell(order, EndOfFrame(), "end"));
        worker->Start(tell(order, NextFrame(), "next"));
        int asked = 0;
        // The condition is first asked in the first step and holds at every second asking, so its
        // only entry here comes in the second step.
        worker->Start(tell(order, Until([asked]() mutable { return ++asked % 2 == 0; }), "until"));
    });
    game.Step();
    game.Step();
    game.Step();
    EXPECT_THAT(order, ElementsAre("next", "end", "next", "until", "end"));
}

}  // namespace
