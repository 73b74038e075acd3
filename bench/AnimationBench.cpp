/*
 * Measures the frame time of a herd of animated creatures under several loads: with the pose left
 * unread, with it read, with objects parented to a bone, and with look-at and foot placement
 * added. These benchmarks build a `Herd`, change it inside `game.Do` where needed, then time
 * `Step`, followed by `Show` where the pose is wanted. The last benchmark never steps its game; it
 * takes the rig that the herd's files describe and blends the keys itself.
 */
#include <benchmark/benchmark.h>

#include "bench/Battlefield.h"
#include "bench/EmptyGame.h"
#include "engine/animation/Animator.h"
#include "engine/animation/FeetOnGround.h"
#include "engine/animation/LookAt.h"
#include "engine/animation/Skeleton.h"
#include "engine/maths/Random.h"
#include "engine/objects/Create.h"

// What animated skeletons cost in a frame, next to a plain loop that samples and multiplies as many bones.

namespace {

struct Herd : EmptyGame {
    std::vector<Ref<Skeleton>> skeletons;

    Herd() {
        game.Do([&] { skeletons = AddCreatures(); });
    }

    /// What is drawn in a frame.
    void Show() {
        game.Do([&] {
            for (const Ref<Skeleton>& skeleton : skeletons)
                benchmark::DoNotOptimize(skeleton->MeshPlaces());
        });
    }
};

void Skeletons(benchmark::State& state) {
    Herd stage;
    for (auto _ : state) {
        stage.game.Step(FrameTime);
        stage.Show();
    }
}
BENCHMARK(Skeletons)->Unit(benchmark::kMicrosecond);

/// Nobody looks, as on a machine that only counts hits.
void SkeletonsUnseen(benchmark::State& state) {
    Herd stage;
    for (auto _ : state)
        stage.game.Step(FrameTime);
}
BENCHMARK(SkeletonsUnseen)->Unit(benchmark::kMicrosecond);

/// Each with a gun in its hand, so that a chain of bones are objects.
void SkeletonsWithGuns(benchmark::State& state) {
    Herd stage;
    stage.game.Do([&] {
        // Bones 0 to 4 form one chain from the root, so an object on bone 4 hangs at the end of
        // four parent links.
        for (const Ref<Skeleton>& skeleton : stage.skeletons)
            CreateEmpty("Gun", {.parent = skeleton->Object(4)});
    });
    for (auto _ : state) {
        stage.game.Step(FrameTime);
        stage.Show();
    }
}
BENCHMARK(SkeletonsWithGuns)->Unit(benchmark::kMicrosecond);

class Floor : public Component, public Ground {
public:
    static void Describe(ClassOf<Floor>&) {}
    // Answers the same height for whatever point is asked, and keeps its x and z, so the ground
    // query itself costs next to nothing.
    std::optional<Footing> Below(Vector3 point, float) override {
        return Footing{{point.x, 0.1f, point.z}, Vector3::Up};
    }
};

/// Each looks at a target with three bones and puts two feet on the ground.
void SkeletonsWithLimbs(benchmark::State& state) {
    Herd stage;
    stage.game.Do([&] {
        const Ref<SceneObject> target = CreateEmpty("Target", {.position = Vector3{5, 2, 9}});
        for (const Ref<Skeleton>& skeleton : stage.skeletons) {
            const Ref<LookAt> look = skeleton->object.Add<LookAt>();
            // In the creature's rig bone 5 hangs from the root, 6 from 5 and 7 from 6, so the
            // names run from parent to child along one limb.
            look->bones = {"bone 5", "bone 6", "bone 7"};
            look->target = target;
            const Ref<FeetOnGround> feet = skeleton->object.Add<FeetOnGround>();
            feet->hips = "bone 0";
            feet->feet = {{"bone 13"}, {"bone 18"}};
            feet->ground = skeleton->object.Add<Floor>();
        }
    });
    for (auto _ : state) {
        stage.game.Step(FrameTime);
        stage.Show();
    }
}
BENCHMARK(SkeletonsWithLimbs)->Unit(benchmark::kMicrosecond);

void SkeletonsPlain(benchmark::State& state) {
    Herd stage;
    std::shared_ptr<const Rig> rig;
    // The herd must exist first, because its constructor writes the model file that is read here.
    // The shared pointer keeps the rig alive for `clip`, which is a reference into it.
    stage.game.Do([&] { rig = RigOf({"creature"}); });
    const Clip& clip = rig->clips[0];
    float time = 0;
    for (auto _ : state) {
        time = std::fmod(time + FrameTime, clip.seconds);
        for (int i = 0; i < SkeletonCount; i++) {
            // Each skeleton is shifted by its share of a second, and the second `fmod` wraps the
            // sum. With a clip of one second, a time of 0.9 and a shift of 0.2 give 0.1, which is
            // 2.4 keys: key 2 and a share of 0.4.
            const float at = std::fmod(time + static_cast<float>(i) / SkeletonCount, clip.seconds) * 24;
            const auto key = static_cast<std::size_t>(at);
            const float share = at - static_cast<float>(key);
            std::array<Matrix, BoneCount> places;
            std::vector<Matrix> mesh(BoneCount);
            for (std::size_t bone = 0; bone < BoneCount; bone++) {
                // Places lie key after key, with all bones of one key together. Reading `key + 1`
                // needs no wrap: the model has 25 keys for 24 intervals, so the last interval
                // still has a key at its end.
                const BonePlace& a = clip.places[key * BoneCount + bone];
                const BonePlace& b = clip.places[(key + 1) * BoneCount + bone];
                const Matrix local = Matrix::Place(a.position + (b.position - a.position) * share,
                                                   Blend(a.rotation, b.rotation, share), Vector3::One);
                const int parent = rig->bones[bone].parent;
                // Needs parents to come before their children in the rig, since the parent's place
                // must already be worked out in this pass. A negative parent marks a root.
                places[bone] = parent < 0 ? local : places[static_cast<std::size_t>(parent)] * local;
                mesh[bone] = places[bone] * rig->bones[bone].toBone;
            }
            benchmark::DoNotOptimize(mesh);
        }
    }
}
BENCHMARK(SkeletonsPlain)->Unit(benchmark::kMicrosecond);

}  // namespace
