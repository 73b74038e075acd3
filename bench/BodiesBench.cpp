#include <benchmark/benchmark.h>

#include <cmath>

#include "engine/content/Scenes.h"
#include "engine/content/Templates.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "game/Classes.h"
#include "game/player/avatar/AvatarModel.h"

namespace {

constexpr float BodiesFrameTime = 1 / 90.0f;

/// Moves a head and two hands around a circle: the even ones run, the odd ones stand and wave.
struct Puppet {
    Ref<SceneObject> head, left, right;

    void Move(int number, float time) const {
        const Quaternion heading =
            Quaternion::Euler(0, 45.0f * float(number) + time * (number % 2 ? 2 : 45), 0);
        const Vector3 eyes = heading * Vector3{-6, 1.7f, 0};
        const Vector3 swing{0, 0.1f * std::sin(3 * time), 0.15f * std::cos(3 * time)};
        head->transform.SetPlace(eyes, heading);
        left->transform.SetPlace(eyes + heading * (Vector3{-0.25f, -0.4f, 0.3f} + swing), heading);
        right->transform.SetPlace(eyes + heading * (Vector3{0.25f, -0.4f, 0.3f} - swing), heading);
    }
};

/// A player in the yard for hands, with so many avatars around it and so many things lying about. Nothing is
/// drawn, so all avatars count as seen. Without any it is the bare yard.
void Bodies(benchmark::State& state) {
    const TemporaryFolder data;
    Game game({.classes = AllClasses(), .contentFolder = CONTENT_FOLDER, .dataFolder = data.Path()});
    std::vector<Puppet> puppets;
    game.Do([&] {
        game.scenes.Load("gallery/hands");
        for (int i = 0; i < state.range(0); i++) {
            const Puppet& puppet =
                puppets.emplace_back(CreateEmpty("Head"), CreateEmpty("Left"), CreateEmpty("Right"));
            Create(*Template("Soldier"))
                ->Get<AvatarModel>()
                ->AssignIKTargets(puppet.head, puppet.left, puppet.right);
        }
        for (int i = 0; i < state.range(1); i++)
            Create(*Template("Loose thing"),
                   {.position = Vector3{0.4f * float(i % 20) - 4, 0.06f, -1 - 0.4f * float(i / 20)}});
    });
    float time = 0;
    const auto step = [&] {
        time += BodiesFrameTime;
        game.Do([&] {
            for (std::size_t i = 0; i < puppets.size(); i++)
                puppets[i].Move(int(i), time);
        });
        game.Step(BodiesFrameTime);
    };
    while (time < 6)
        step();
    for (auto _ : state)
        step();
}
BENCHMARK(Bodies)
    ->ArgNames({"avatars", "items"})
    ->Args({0, 0})
    ->Args({8, 0})
    ->Args({8, 200})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(900);

}  // namespace
