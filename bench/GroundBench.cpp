/*
 * Times three jobs of the engine, namely frames with many components, copies of a tree of objects
 * and frames with many pending waits, each against bare C++ data. An engine benchmark fills an
 * EmptyGame inside Do and then measures Step from outside, but CreateTenObjects runs its whole
 * timing loop within Do, since creating is itself the work there. The plain partners take their
 * sizes from the same constants or build the same tree.
 */
#include <benchmark/benchmark.h>

#include "bench/EmptyGame.h"
#include "engine/objects/Create.h"
#include "engine/time/Routine.h"

// What the engine's heart costs in a frame, each next to a plain loop that does the same work.

namespace {

constexpr int ObjectCount = 20'000;
constexpr int HookCount = 2'000;
constexpr int DelayCount = 10'000;
constexpr int RoutineCount = 1'000;
constexpr float FrameTime = 1 / 90.0f;

class Plain : public Component {
public:
    static void Describe(ClassOf<Plain>& it) { it.Field("health", &Plain::health); }
    float health = 100;
};

class Mover : public Component {
public:
    static void Describe(ClassOf<Mover>& it) { it.Field("way", &Mover::way); }
    float way = 0;

    void Call() { ++way; }
    Routine Wait() {
        while (true) {
            // At FrameTime a step this takes about 90,000 frames, so in nearly all of them the
            // routine only waits.
            co_await Seconds(1000);
            ++way;
        }
    }

private:
    void OnFrame() override { way += 0.1f; }
};

void FrameWithManyObjects(benchmark::State& state) {
    EmptyGame stage;
    stage.game.Do([] {
        for (int i = 0; i < ObjectCount; ++i) {
            const Ref<SceneObject> object = CreateEmpty("Unit");
            object->Add<Plain>();
            object->Add<Plain>();
            // Either branch adds a third component, so the objects differ only in kind: 2,000 have
            // a Mover with its OnFrame, the other 18,000 have three Plains.
            if (i < HookCount)
                object->Add<Mover>();
            else
                object->Add<Plain>();
        }
    });
    for (auto _ : state)
        stage.game.Step(FrameTime);
}
BENCHMARK(FrameWithManyObjects)->Unit(benchmark::kMicrosecond);

struct PlainMover {
    virtual ~PlainMover() = default;
    virtual void OnFrame() { way += 0.1f; }
    float way = 0;
};

void FrameWithManyObjectsPlain(benchmark::State& state) {
    std::vector<std::unique_ptr<PlainMover>> movers;
    for (int i = 0; i < HookCount; ++i)
        movers.push_back(std::make_unique<PlainMover>());
    for (auto _ : state) {
        for (const auto& mover : movers)
            mover->OnFrame();
        // Makes the writes to `way` count as seen, or the compiler could drop or merge the loops.
        benchmark::ClobberMemory();
    }
}
BENCHMARK(FrameWithManyObjectsPlain)->Unit(benchmark::kMicrosecond);

/// Ten objects with a component each, three levels deep.
std::unique_ptr<SceneObject> MakeTemplate() {
    std::unique_ptr<SceneObject> top = SceneObject::Loose("Tank");
    top->Add<Mover>();
    // Three parts with two details each: 1 + 3 + 3 * 2 = 10 objects.
    for (int i = 0; i < 3; ++i) {
        SceneObject& part = top->AddLoose(SceneObject::Loose("Part"));
        part.Add<Plain>();
        for (int k = 0; k < 2; ++k)
            part.AddLoose(SceneObject::Loose("Detail")).Add<Plain>();
    }
    return top;
}

void CreateTenObjects(benchmark::State& state) {
    EmptyGame stage;
    stage.game.Do([&] {
        const std::unique_ptr<SceneObject> original = MakeTemplate();
        std::vector<Ref<SceneObject>> made;
        for (auto _ : state) {
            made.push_back(Create(*original));
            if (made.size() < 1000)
                continue;
            // After a thousand copies, ten thousand objects, the clock stops while they are
            // removed, so that memory stays bounded and only creating is timed. The step of zero
            // seconds runs a frame without letting game time pass.
            state.PauseTiming();
            for (const Ref<SceneObject>& object : made)
                object->Destroy();
            made.clear();
            stage.game.Step(0);
            state.ResumeTiming();
        }
    });
}
BENCHMARK(CreateTenObjects)->Unit(benchmark::kMicrosecond);

struct PlainObject {
    std::string name;
    Matrix place;
    std::unique_ptr<PlainMover> part;
    std::vector<std::unique_ptr<PlainObject>> children;
};

// Copies the whole tree by recursion. Each object must have a part, since it is dereferenced;
// `make` below sees to that.
std::unique_ptr<PlainObject> CopyPlain(const PlainObject& original) {
    auto copy = std::make_unique<PlainObject>();
    copy->name = original.name;
    copy->place = original.place;
    copy->part = std::make_unique<PlainMover>(*original.part);
    for (const auto& child : original.children)
        copy->children.push_back(CopyPlain(*child));
    return copy;
}

void CreateTenObjectsPlain(benchmark::State& state) {
    const auto make = [](const char* name) {
        auto object = std::make_unique<PlainObject>();
        object->name = name;
        object->part = std::make_unique<PlainMover>();
        return object;
    };
    const std::unique_ptr<PlainObject> original = make("Tank");
    for (int i = 0; i < 3; ++i) {
        original->children.push_back(make("Part"));
        for (int k = 0; k < 2; ++k)
            original->children.back()->children.push_back(make("Detail"));
    }
    std::vector<std::unique_ptr<PlainObject>> made;
    for (auto _ : state) {
        made.push_back(CopyPlain(*original));
        if (made.size() < 1000)
            continue;
        state.PauseTiming();
        made.clear();
        state.ResumeTiming();
    }
}
BENCHMARK(CreateTenObjectsPlain)->Unit(benchmark::kMicrosecond);

void FrameWithManyWaits(benchmark::State& state) {
    EmptyGame stage;
    stage.game.Do([] {
        const Ref<Mover> mover = CreateEmpty("Unit")->Add<Mover>();
        // The delays end after 1,000,000 to 1,009,999 seconds, each at another time, far beyond
        // what the benchmark plays. What is measured is therefore keeping them, not calling them.
        for (int i = 0; i < DelayCount; ++i)
            mover->Delay(1e6f + static_cast<float>(i), &Mover::Call);
        for (int i = 0; i < RoutineCount; ++i)
            mover->Start(mover->Wait());
    });
    for (auto _ : state)
        stage.game.Step(FrameTime);
}
BENCHMARK(FrameWithManyWaits)->Unit(benchmark::kMicrosecond);

void FrameWithManyWaitsPlain(benchmark::State& state) {
    // One time for each of the thousand routines and one more for the delays, of which a queue in
    // order of time needs only the front looked at. None comes due before 1e9 seconds, so `due`
    // stays 0 and DoNotOptimize is what keeps the comparisons.
    std::vector<double> times(RoutineCount + 1, 1e9);
    double now = 0;
    int due = 0;
    for (auto _ : state) {
        now += FrameTime;
        for (const double time : times)
            due += time <= now;
        benchmark::DoNotOptimize(due);
    }
}
BENCHMARK(FrameWithManyWaitsPlain)->Unit(benchmark::kMicrosecond);

}  // namespace
