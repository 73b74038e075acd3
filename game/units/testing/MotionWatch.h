#pragma once

#include <map>
#include <string>

#include "engine/scenery/Drawn.h"
#include "game/actors/LivingActors.h"
#include "game/units/UnitGait.h"
#include "game/units/aliens/RammingBody.h"
#include "game/units/testing/Arena.h"

/// How the bodies of a game's living units move from one frame to the next, as they are drawn.
class MotionWatch {
public:
    explicit MotionWatch(TestGame& game) : game(game) {}

    /// To be called after each step of all games.
    void Look() {
        game.Do([this] {
            const double now = Game::Current()->clock.Now();
            const auto seconds = static_cast<float>(now - std::exchange(last, now));
            if (seconds <= 0)
                return;
            std::map<int, Pose> poses;
            for (const Ref<ZelvorActor>& actor : livingActors->All())
                if (const Ref<UnitGait> gait = actor->object.Get<UnitGait>(); gait && !actor->IsDead) {
                    const Transform& body = gait->model->transform;
                    poses[actor->id] = {body.Position().Flat(), body.Forward().Flat()};
                    if (const auto before = previous.find(actor->id); before != previous.end())
                        Compare(*actor, before->second, poses[actor->id], seconds);
                }
            previous = std::move(poses);
        });
    }

    /// Of the longest jump in one frame: how many metres were more than anybody runs.
    float longestJump = 0;
    /// Who made it.
    std::string jumper;
    int jumps = 0;
    float unitMinutes = 0;
    /// In degrees a second.
    float quickestTurn = 0;
    /// By the number of the unit: all degrees that it has turned to the right, and to the left.
    std::map<int, std::pair<float, float>> turned;

private:
    struct Pose {
        Vector3 place, forward;
    };

    void Compare(const ZelvorActor& unit, const Pose& before, const Pose& now, float seconds) {
        constexpr float FastestPace = 14, Felt = 0.1f;
        const Ref<RammingBody> ram = unit.object.Get<RammingBody>();
        if (ram && ram->IsOn())
            return;
        unitMinutes += seconds / 60;
        const float turn = SignedAngle(before.forward, now.forward, Vector3::Up);
        (turn > 0 ? turned[unit.id].first : turned[unit.id].second) += std::abs(turn);
        quickestTurn = std::max(quickestTurn, std::abs(turn) / seconds);
        const float jump = Distance(before.place, now.place) - FastestPace * seconds;
        jumps += jump > Felt;
        if (jump > longestJump) {
            longestJump = jump;
            jumper = unit.object.Name();
        }
    }

    TestGame& game;
    double last = 0;
    std::map<int, Pose> previous;
};
