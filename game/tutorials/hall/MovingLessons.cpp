/*
 * Runs three lessons about getting around as routines that wait on the player's own position and
 * deeds. What they put up belongs to the current stage, and each lesson ends as soon as its
 * condition holds.
 */
#include "engine/effects/WorldLine.h"
#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "game/match/modes/objects/DrawnWay.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/tutorials/JetPackArcTutorial.h"
#include "game/tutorials/hall/GameControllerTutorial.h"

// Returns at once without a place or when the learner already stands there. Distances are flat, so
// height doesn't count: 1.4 from the place is near enough, and so is 2.4 from the host.
Routine GameControllerTutorial::WalkTo(Ref<SceneObject> place, Ref<SceneObject> host) {
    constexpr float Near = 1.5f, NearHost = 2.5f, HeightOfSign = 1.5f;
    constexpr double SecondsAWay = 8;
    const auto isNear = [](const Ref<SceneObject>& thing, float metres) {
        return (FeetOfLearner() - thing->transform.Position()).Flat().Length() < metres;
    };
    const auto isThere = [=] { return !place || isNear(place, Near) || (host && isNear(host, NearHost)); };
    if (isThere())
        co_return;
    const Ref<SceneObject> sign = Mark(place, "flag", HeightOfSign);
    const Ref<DrawnWay> way = FindFirst<DrawnWay>();
    // Registered before the wait, so that hiding the way doesn't depend on the loop below reaching
    // its end.
    stage.Afterwards([=] {
        if (way)
            way->Hide();
    });
    while (!isThere()) {
        // Shown again after 8 seconds without arrival, so that it starts afresh from wherever the
        // learner has wandered.
        way->Show({.base = place, .isInView = true});
        const double end = Game::Current()->clock.Now() + SecondsAWay;
        co_await Until([=] { return isThere() || Game::Current()->clock.Now() > end; });
        // None leads down from a kerb.
        if (!isThere() && way->pathTrail->points.empty())
            SendTo(place);
    }
    way->Hide();
    sign->Destroy();
}

Routine GameControllerTutorial::JumpOnce() {
    const Ref<SceneObject> goal = Part("Deed");
    Mark(goal, "flag", 1.5f);
    stage.Bring("Jump arc", {})->Get<JetPackArcTutorial>()->teleportDestination = goal;
    Bring(stage, "Jet pack figure", Vector3::Right * 2);
    // Take-off must come first, since a learner still on the ground would pass the wait for
    // landing at once.
    co_await Until([] { return Learner().isJumping; });
    co_await Until([] { return !Learner().isJumping; });
    co_await LetBeSeen();
}

Routine GameControllerTutorial::LookAtMaps() {
    // Cleared before the button is heard, or a repeated lesson would end on the earlier press.
    mapsStepCompleted = false;
    const Ref<SceneObject> maps = Bring(stage, "Lesson maps");
    maps->GetBelow<Button>()->Pressed.Add(*this, &GameControllerTutorial::CompleteMaps);
    Mark(maps, "map", 2.3f);
    // Its button comes along with whoever walks round the table.
    for (Transform& front = maps->FindChild("Front")->transform; !mapsStepCompleted; co_await NextFrame())
        if (const Vector3 way = (FeetOfLearner() - front.Position()).Flat(); way.Length() > 1)
            front.SetRotation(Quaternion::Look(way));
}
