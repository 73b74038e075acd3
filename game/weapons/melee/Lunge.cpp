/*
 * Counts fast frames along both body and blade, and after three of them with the arm stretched
 * lets Pass return true until lungeTimer runs out.
 */
#include "game/weapons/melee/Lunge.h"

namespace {

constexpr float SlowestThrust = 1, ShortestStretch = 0.35f;
/// Cosines between the movement and the body's facing, and the blade.
constexpr float AlongFacing = 0.6f, AlongBlade = 0.65f;
constexpr int FramesOfAThrust = 3;
constexpr float SecondsOfLaterLunges = 0.35f, SecondsBetweenLunges = 1;

}  // namespace

bool Lunge::Pass(float seconds, const Arm& arm) {
    cooldown -= seconds;
    if (!lunge && cooldown <= 0 && arm.velocity.Length() > SlowestThrust)
        Watch(arm);
    if (!lunge)
        return false;
    // The first dash lasts 0.25 s, later ones 0.35; the second of cooldown starts at its end.
    if ((lungeTimer -= seconds) > 0)
        return true;
    lunge = false;
    lungeFrames = 0;
    lungeTimer = SecondsOfLaterLunges;
    cooldown = SecondsBetweenLunges;
    return false;
}

void Lunge::Watch(const Arm& arm) {
    const Vector3 way = arm.velocity.Normalized();
    lungeFrames =
        Dot(way, arm.facing) > AlongFacing && Dot(way, arm.blade) > AlongBlade ? lungeFrames + 1 : 0;
    if (lungeFrames < FramesOfAThrust)
        return;
    // With a bent arm the count starts over.
    lunge = arm.stretch > ShortestStretch;
    lungeFrames = 0;
}
