/*
 * Works out the launch that carries a player from their feet to a place and shows it. Each late
 * frame LaunchTo solves for direction and strength, OnLateFrame hands that to the jet pack and
 * steps the flight through for the line, and Demonstrate moves the figure along the same flight. A
 * zero launch stands for no flight and switches line and figure off.
 */
#include "game/tutorials/JetPackArcTutorial.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/effects/WorldLine.h"
#include "engine/physics/Physics.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/JetPack.h"
#include "game/player/movement/RigTravel.h"

void JetPackArcTutorial::Describe(ClassOf<JetPackArcTutorial>& it) {
    it.RunsAfter<ZelvorPlayerController>();
    it.Field("figure", &JetPackArcTutorial::figure);
}

// Solves the equation of a throw at full speed for its slope; a negative root means that the place
// is out of reach. With speed 10, gravity 10 and a level goal 5 m off, rest is 7500 and flat about
// 0.27, so the slope is raised to 0.6 and the share falls to about 0.75.
Vector3 JetPackArcTutorial::LaunchTo(Vector3 feet, Vector3 goal) {
    const float speed = ZelvorPlayerController::instance->object.Get<JetPack>()->bigJumpForce;
    const float gravity = physics->Gravity().Length();
    const Vector3 way = goal - feet;
    const float far = way.Flat().Length(), square = speed * speed;
    const float rest = square * square - gravity * (gravity * far * far + 2 * way.y * square);
    if (far < 1 || rest < 0)
        return Vector3::Zero;
    // The flatter of the two flights that meet the place. One that skims what it leaves, such as the deck of
    // a tower, would end on that: it sets off more steeply, and slower.
    constexpr float LeastSlope = 0.6f;
    const float flat = (square - std::sqrt(rest)) / (gravity * far), slope = std::max(flat, LeastSlope);
    // Solved for the speed that meets the place at the raised slope. The divisor stays above zero:
    // the flat flight already reaches the goal's height, so a steeper line passes above it.
    const float share =
        flat < LeastSlope
            ? std::sqrt(gravity * far * far * (1 + slope * slope) / (2 * (slope * far - way.y))) / speed
            : 1;
    return (way.Flat().Normalized() + Vector3::Up * slope).Normalized() * share;
}

// No late frame follows that would clear the way, so the jet pack would go on showing the last
// one.
void JetPackArcTutorial::OnDisabled() {
    if (const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance)
        rig->object.Get<JetPack>()->shownWay = Vector3::Zero;
}

void JetPackArcTutorial::OnLateFrame() {
    constexpr float Step = 0.05f, Longest = 4;
    constexpr Vector3 BeforeTheChest{0, 1.1f, 0};
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    WorldLine& line = *object.Get<WorldLine>();
    const Vector3 feet = RigTravel::Feet(rig), goal = teleportDestination->transform.Position();
    const Vector3 launch = rig.isJumping ? Vector3::Zero : LaunchTo(feet, goal);
    line.SetEnabled(launch.Length() > 0);
    rig.object.Get<JetPack>()->shownWay = launch;
    line.points.clear();
    const Vector3 start = launch * rig.object.Get<JetPack>()->bigJumpForce;
    Vector3 velocity = start, at = feet;
    float time = 0;
    // With no launch the loop doesn't run, and time stays 0. Otherwise LaunchTo has made sure that
    // the goal is at least 1 m away on the level, so the division below has a divisor.
    for (; line.IsEnabled() && time < Longest; time += Step) {
        // It begins before the eyes and ends at the feet.
        const float left = std::max(1 - (at - feet).Flat().Length() / (goal - feet).Flat().Length(), 0.0f);
        line.points.push_back(at + BeforeTheChest * left);
        velocity += physics->Gravity() * Step;
        at += velocity * Step;
        // Only a falling flight may end here: on the way up to a higher goal it is below it, too.
        if (velocity.y < 0 && at.y < goal.y)
            break;
    }
    if (!figure)
        return;
    figure->object.SetActive(line.IsEnabled());
    if (line.IsEnabled())
        Demonstrate(feet, start, time);
}

void JetPackArcTutorial::Demonstrate(Vector3 feet, Vector3 velocity, float flightSeconds) {
    constexpr float Ready = 0.8f, Landed = 1, Aside = 1.6f;
    constexpr int Standing = 0, Flying = 1;
    // One round is waiting, flight and rest. With a flight of 1.5 s it takes 3.3 s: at 0.5 s flown
    // is 0, at 2 s it is 1.2, and from 2.3 s on it stays 1.5 until the round begins anew.
    secondsShown = std::fmod(secondsShown + FrameTime(), Ready + flightSeconds + Landed);
    const float flown = std::clamp(secondsShown - Ready, 0.0f, flightSeconds);
    const Quaternion heading = Quaternion::Look(velocity.Flat());
    figure->transform.SetPlace(
        feet + heading * Vector3(Aside, 0, 0) + velocity * flown + physics->Gravity() * (flown * flown / 2),
        heading);
    figure->Set("Gait", flown > 0 && flown < flightSeconds ? Flying : Standing);
}
