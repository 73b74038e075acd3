/*
 * Lets one unit of each kind run over a tilted box and prints how fast its feet slide, how deep
 * they sink and how high they float. FeetOf finds the points of a model that should touch the
 * ground. GaitRoom builds the slope, and its Walk spawns a unit, sends it to two goals in turn
 * with Go, and follows the feet with Watch after each. The result is the printed table and not the
 * time of the benchmark.
 */
#include <benchmark/benchmark.h>

#include <algorithm>

#include "engine/animation/Skeleton.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scenery/Drawn.h"
#include "game/units/UnitGait.h"
#include "game/units/testing/Arena.h"

// How well the feet of each kind keep to the ground: it runs, turns aside, and runs on.

namespace {

/// Where a leg ends, as the model was made: it stands on its floor there, or has an ankle so far above it.
struct Foot {
    int bone;
    Vector3 end;
};

std::vector<Foot> FeetOf(const Rig& rig) {
    std::vector<Foot> feet;
    for (int bone = 0; bone < std::ssize(rig.bones); ++bone) {
        const Bone& leg = rig.bones[static_cast<std::size_t>(bone)];
        // A bone named as a foot ends at its joint. A lower leg is drawn out along the shin until
        // it reaches height 0: a joint at (0, 1, 0) with the shin along (0.6, 0.8, 0) is moved by
        // 1 / 0.8 = 1.25 and ends at (-0.75, 0, 0). The shin must not lie level, since its y
        // divides.
        const Vector3 joint = leg.made.origin, shin = leg.made.up;
        if (leg.name.starts_with("Foot") || leg.name.starts_with("foot"))
            feet.push_back({bone, joint});
        else if (leg.name.find(" lower.") != std::string::npos)
            feet.push_back({bone, joint - shin * (joint.y / shin.y)});
    }
    return feet;
}

// Takes a copy, because nth_element reorders it. Of an even number it gives the upper middle, so
// 1, 2, 3, 4 yield 3, and an empty list yields 0.
float Median(std::vector<float> values) {
    if (values.empty())
        return 0;
    const auto middle = values.begin() + std::ssize(values) / 2;
    std::ranges::nth_element(values, middle);
    return *middle;
}

class GaitRoom : ArenaRoom {
public:
    explicit GaitRoom(float steepness) {
        game.Do([&] {
            lean = Quaternion::Euler(steepness, 0, 0);
            // The box is 2 thick and its centre lies 1 below Middle along the tilted upright, so
            // its upper face passes through Middle at any steepness. The heights in Watch rest on
            // that.
            const Ref<SceneObject> slope =
                CreateEmpty("Slope", {.position = Middle + lean * Vector3{0, -1, 0}, .rotation = lean});
            slope->layer = 12;
            slope->Add<BoxCollider>()->SetSize({50, 2, 50});
            // The template is changed before it is created. Its walk area is moved over the slope,
            // and its own box is made tiny, so the slope is what carries the feet.
            const Ref<SceneObject> ground = Template("Proving ground");
            for (const Ref<WalkArea>& area : ground->GetAll<WalkArea>()) {
                area->centre = Middle;
                area->size = {48, 40, 48};
            }
            ground->Get<BoxCollider>()->SetSize({0.1f, 0.1f, 0.1f});
            Create(*ground);
        });
    }

    struct Outcome {
        /// In metres a second, half of the time: how fast even that foot moves that stands firmest.
        float sliding = 0;
        /// In metres: how far the lowest foot was below the ground, and above it.
        float deepest = 0, highest = 0;
    };

    Outcome Walk(const std::string& kind) {
        unit = Spawn(kind, Middle + lean * Vector3{-8, 0, -8});
        game.Do([&] {
            unit->goToTheBase = false;
            // The unit starts at (-8, -8) and already faces its first goal at (4, 4). From there
            // the second goal asks for a turn of 135 degrees.
            unit->transform.SetRotation(Quaternion::Euler(0, 45, 0));
            skeleton = unit->object.GetBelow<Skeleton>();
            feet = FeetOf(skeleton->Model());
        });
        // A second to land and settle, which isn't measured.
        peers.Run(1);
        Outcome outcome;
        std::vector<float> slides;
        for (const Vector3 goal : {Vector3{4, 0, 4}, Vector3{-8, 0, 4}}) {
            Go(goal);
            Watch(3.5f, outcome, slides);
        }
        outcome.sliding = Median(slides);
        // The unit is removed and given a moment to go, so that it isn't in the way of the next
        // kind.
        game.Do([&] { network->Destroy(unit->object); });
        peers.Run(0.2f);
        return outcome;
    }

private:
    void Go(Vector3 to) {
        // Goals are given on the level and tilted with the slope. A unit that takes orders is
        // moved by them; for the others the destination is set directly.
        game.Do([&] {
            unit->CurrentMovementState = UnitTuning::MovementState::Run;
            if (const Ref<ControllableActor> orders = unit->object.Get<ControllableActor>())
                orders->Move(Middle + lean * to);
            else
                unit->TalvecEventsManagerComponent->SetDestinationPosition(Middle + lean * to);
        });
    }

    void Watch(float seconds, Outcome& outcome, std::vector<float>& slides) {
        // A foot less than 0.06 above the slope counts as standing.
        constexpr float Step = 1 / 90.0f, Standing = 0.06f;
        std::vector<Vector3> before;
        for (float spent = 0; spent < seconds; spent += Step) {
            peers.Run(Step);
            game.Do([&] {
                const std::vector<Matrix> places = skeleton->MeshPlaces();
                const Vector3 up = lean * Vector3::Up;
                std::vector<Vector3> now;
                // The height that the point had in the model, such as that of an ankle, is taken
                // off along the slope's upright and grows with the unit: 0.1 at a scale of 1.5
                // takes off 0.15. What is left should lie on the ground.
                for (const Foot& foot : feet)
                    now.push_back(skeleton->transform.PointToWorld(
                                      places[static_cast<std::size_t>(foot.bone)].Point(foot.end)) -
                                  up * (foot.end.y * skeleton->transform.WorldScale().y));
                const auto height = [&](Vector3 point) { return Dot(point - Middle, up); };
                float lowest = 1e9f, slowest = 1e9f;
                for (std::size_t i = 0; i < now.size(); ++i) {
                    lowest = std::min(lowest, height(now[i]));
                    // The first step has nothing to compare with. Later, a standing foot that
                    // moved 0.002 in 1/90 of a second slides at 0.18 metres a second.
                    if (!before.empty() && height(now[i]) < Standing)
                        slowest = std::min(slowest, Distance(now[i], before[i]) / Step);
                }
                // Only the lowest foot counts. At -0.03 it sets the depth to 0.03 and leaves the
                // height alone, which never falls below 0.
                outcome.deepest = std::max(outcome.deepest, -lowest);
                outcome.highest = std::max(outcome.highest, lowest);
                // When no foot stands, as in a leap, the step adds nothing to the slides.
                if (slowest < 1e9f)
                    slides.push_back(slowest);
                before = std::move(now);
            });
        }
    }

    static constexpr Vector3 Middle{300, 0, 0};
    Quaternion lean;
    // Walk sets the unit, its skeleton and its feet anew for each kind, before Go and Watch use
    // them.
    Ref<TalvecAISystem> unit;
    Ref<Skeleton> skeleton;
    std::vector<Foot> feet;
};

void Gait(benchmark::State& state) {
    for (auto _ : state) {
        // A new room for each steepness, in which all kinds walk one after another.
        GaitRoom room(static_cast<float>(state.range(0)));
        std::printf("%-16s %8s %8s %8s\n", "", "slides", "sinks", "floats");
        for (const char* kind :
             {"CombatDroid", "TRepeater", "Mech", "BugModel2AI", "BugModel2AIL2", "SmallScorpion",
              "Arthromahre", "Gastarias", "Arack", "Reaver", "Scorpion_Big", "ArthromahreBoss"}) {
            const GaitRoom::Outcome outcome = room.Walk(kind);
            std::printf("%-16s %8.2f %8.2f %8.2f\n", kind, outcome.sliding, outcome.deepest, outcome.highest);
        }
    }
}
BENCHMARK(Gait)
    ->Name("Long/Gait")
    ->ArgName("steepness")
    ->Arg(0)
    ->Arg(12)
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

}  // namespace
