/*
 * Decides frame by frame whether to tell a player on foot how to board something. PointAtHand
 * looks for the nearest perch, and HintNow compares it with that of the frame before, to measure
 * how long it has been looked at and to notice that the player has got in. IsErrand skips the wait
 * if the match sends the player to that vehicle.
 */
#include "game/tutorials/WayAboard.h"

#include <cmath>
#include <utility>

#include "engine/objects/Find.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/visuals/Floating.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/modes/MatchMode.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/TeleportSnapPoint.h"
#include "game/tutorials/OnBoardingManager.h"

Ref<TeleportSnapPoint> WayAboard::PointAtHand() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // Who reads a menu or the results has something else in mind.
    const bool isReading = rig.contextualUIOpen || AppSettings::instance->gameState == GameState::GameEnded;
    if (rig.IsDead() || rig.IsPlacing() || IsViewerAbove() || isReading)
        return nullptr;
    Ref<TeleportSnapPoint> nearest;
    // The search radius is the first distance to beat, so nothing at or beyond it is found.
    float distance = OnBoardingManager::NearVehicle;
    for (const Ref<TeleportSnapPoint>& point : FindAll<TeleportSnapPoint>()) {
        if (!point->IsPerch() || !point->IsValidPoint())
            continue;
        if (!point->isVehicle && point->HasPlayerInside())
            return nullptr;
        // A tower's deck is far above its foot.
        const Vector3 foot = ZelvorActor::Of(point->object)->transform.Position();
        if (const float away = Distance(foot, rig.transform.Position()); away < distance) {
            nearest = point;
            distance = away;
        }
    }
    return nearest;
}

bool WayAboard::IsErrand(const ZelvorActor& ride) {
    constexpr float SamePlace = 1;
    const std::optional<MatchMode::Errand> errand =
        MatchMode::played ? MatchMode::played->Elsewhere() : std::nullopt;
    return errand && Distance(errand->place, ride.transform.Position()) < SamePlace;
}

std::string WayAboard::HintNow() {
    constexpr float Ahead = 30, Long = 4, Storey = 3;
    const Ref<TeleportSnapPoint> before = std::exchange(atHand, PointAtHand());
    // PointAtHand never returns a tower or bunker with the player inside, so getting in shows only
    // on the point of the frame before. A frame later that one is no longer in atHand, and the
    // lesson is counted once.
    if (before && !before->isVehicle && before->HasPlayerInside())
        OnBoardingManager::Count(OnBoardingManager::DrivingLesson);
    if (!atHand || atHand != before)
        secondsLookedAt = 0;
    if (!atHand)
        return "";
    const ZelvorActor& actor = *ZelvorActor::Of(atHand->object);
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    const bool isAhead = std::abs(BearingOf(actor.transform.Position(), eyes)) < Ahead;
    secondsLookedAt = isAhead ? secondsLookedAt + Game::Current()->clock.FrameTime() : 0;
    // Looking away starts the four seconds anew, but an errand's vehicle gets its hint at once,
    // even if it isn't ahead.
    if (secondsLookedAt <= Long && !(atHand->isVehicle && IsErrand(actor)))
        return "";
    // Below a tower's deck the arc passes between its legs.
    const bool isHigh = atHand->transform.Position().y > actor.transform.Position().y + Storey;
    return isHigh ? "HintHoldToRise" : "HintHoldToBoard";
}
