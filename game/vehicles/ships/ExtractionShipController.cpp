/*
 * Brings a ship down by a clock, flown, that each peer counts for itself, opens it for boarding
 * and at last flies the local player away. Its state goes one way: approach, then isBoarding, then
 * isLeaving. Until it leaves, OnFrame moves the hull and keeps players out from under it; after
 * that OnFrame does nothing and the routine FlyAway alone moves the hull. The owner of the object
 * also works door and gear and tells newcomers the time.
 */
#include "game/vehicles/ships/ExtractionShipController.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Ease.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scenery/Drawn.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/rewards/ShipApproach.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/modes/GameControllerSurvival.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/RigTravel.h"
#include "game/vehicles/VehicleSeats.h"
#include "game/vehicles/ships/RideableDropshipVFXController.h"

void ExtractionShipController::Describe(ClassOf<ExtractionShipController>& it) {
    it.Field("hull", &ExtractionShipController::hull);
    it.Field("approach", &ExtractionShipController::approach);
    it.Field("arrivalSeconds", &ExtractionShipController::arrivalSeconds);
    it.Field("lookout", &ExtractionShipController::lookout);
    it.Field("slotsVisualizer", &ExtractionShipController::slotsVisualizer);
    it.Field("slots", &ExtractionShipController::slots);
    it.Field("busySlot", &ExtractionShipController::busySlot);
    it.Field("emptySlot", &ExtractionShipController::emptySlot);
    it.Remote("SetArrivalNetworked", &ExtractionShipController::SetArrivalNetworked, From::Owner);
}

void ExtractionShipController::OnFirstFrame() {
    ShowApproach();
    // A newcomer's clock starts at 0, so the owner sends its own, or the ship would land there
    // much later.
    network->PlayerInScene.Add(*this, [this](int player) {
        if (IsMine())
            Call(Receivers::Player(player), &ExtractionShipController::SetArrivalNetworked, flown);
    });
}

void ExtractionShipController::SetArrivalNetworked(float seconds) {
    // The clock is only ever put forward, so the hull never jumps back: at 4 seconds, a 6 is taken
    // and a 3 ignored.
    if (seconds > flown)
        flown = std::min(seconds, arrivalSeconds);
}

void ExtractionShipController::OnFrame() {
    if (isLeaving)
        return;
    // Whoever owns it now: the master may have left on the way.
    if (RideableDropshipVFXController& effects = *object.Get<RideableDropshipVFXController>(); IsMine()) {
        effects.ElevateShip();
        if (isBoarding)
            effects.OpenDoor();
    }
    // Stands before the return for boarding because the landed hull needs it as well.
    BlowAside();
    if (isBoarding)
        return;
    flown = std::min(flown + FrameTime(), arrivalSeconds);
    ShowApproach();
    if (flown >= arrivalSeconds)
        EnableShipBoarding();
}

void ExtractionShipController::ShowApproach() const {
    // The share of the way still to go: after 2.5 of 10 seconds 0.75, and 0 on landing.
    const ShipApproach now(approach, 1 - flown / arrivalSeconds);
    hull->transform.SetLocalPlace(now.position, now.rotation, Vector3::One);
}

void ExtractionShipController::TakeOff() {
    if (std::exchange(isLeaving, true))
        return;
    // Leaving may be asked for before the landing. OnFrame no longer runs the clock now, so the
    // approach is finished at once.
    EnableShipBoarding();
    Start(FlyAway());
}

Routine ExtractionShipController::FlyAway() {
    constexpr float TurnedAtOnce = 65.0f / 180, FlightSeconds = 7;
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // Who sits in another vehicle must be out of it before a seat here can be taken.
    if (rig.isOnVehicle && rig.currentVehicle.Get() != &object) {
        rig.GetOffVehicle(rig.myCharacter->id);
        co_await Until([&rig] { return !rig.myCharacter || !rig.myCharacter->isInVehicle; });
    }
    // A teleport under way, or the button of an arc that is let go, would lead out of the seat again.
    if (const Ref<ArcTeleporter> arc = RigTravel::TeleporterOf(rig)) {
        co_await Until([arc] { return !arc || !arc->dashActive; });
        if (arc)
            arc->DisableTeleport();
    }
    // Who has only come to the ramp takes a seat, too.
    if (!rig.isOnVehicle) {
        // Sets the rig up as if it had just teleported to this ship, and lets the usual end of a
        // teleport do the seating.
        rig.currentVehicle = object;
        rig.isOnVehicle = true;
        rig.OnTeleportCompleted();
    }
    // The flight starts only when the character is seated, or the hull would leave without it.
    co_await Until([&rig] { return rig.myCharacter && rig.myCharacter->isInVehicle; });
    RigTravel::StandFacing(rig, RigTravel::Feet(rig), Quaternion::Look(-hull->transform.Forward()));
    rig.jetPackDisabled = true;
    rig.teleportEnabled = false;

    RideableDropshipVFXController& effects = *object.Get<RideableDropshipVFXController>();
    slotsVisualizer->SetActive(false);
    object.FindChild("Sign")->SetActive(false);
    // Only the owner works door, gear and engines, while each peer moves the hull for itself in
    // the loop below.
    if (IsMine()) {
        effects.OpenDoor();
        effects.CloseGear();
        effects.StartToMove();
    }
    // A turn that the eyes see and the body doesn't feel makes sick. So in a headset the ship has turned at
    // once, with the step into the seat, and then flies level. On a screen a part of the turn is left, which
    // takes the whole flight: bright and dark land that passes the door faster would flicker.
    const bool isLevel = !AppSettings::instance->FPSMode;
    for (float seconds = 0; seconds < FlightSeconds; seconds += FrameTime()) {
        const float time = seconds / FlightSeconds, gone = Eased(Ease::Smooth, time);
        // On a screen the turn starts at 65 degrees, reaches about 140 at half time and 180 at the
        // end. It is quickest at first and slows down steadily.
        const float turned = isLevel ? 1 : std::lerp(TurnedAtOnce, 1.0f, time * (1.6f - 0.6f * time));
        // The same path as the approach, run from 0 to 1: away from the landing place towards the
        // lookout.
        const ShipApproach now(lookout, gone);
        hull->transform.SetLocalPlace(
            now.position,
            Quaternion::Euler(0, 180 * turned, 0) * (isLevel ? Quaternion::Identity : now.rotation),
            Vector3::One);
        co_await NextFrame();
    }
}

void ExtractionShipController::BlowAside() const {
    constexpr float Reach = 6, Speed = 5, BeyondTheEngines = 4, Shoulders = 0.5f, FrontOfHold = 2.1f;
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (!rig)
        return;
    BoxCollider& solid = *hull->Get<BoxCollider>();
    // The head gives the place and the rig the height, as players may have walked away from the
    // middle of their rig.
    Vector3 feet = rig->centerEyeAnchor->transform.Position();
    feet.y = rig->transform.Position().y;
    const Vector3 inHull = hull->transform.PointToLocal(feet), place = inHull - solid.Centre(),
                  half = solid.Size() * 0.5f;
    // Whoever is in the hold when it has landed is aboard. In its nose there is no room.
    const bool mayStay = isBoarding && inHull.z < FrontOfHold;
    // While the ship comes down, the zone reaches 4 metres past each side; once landed, half a
    // metre, and for those in the hold nothing.
    const float shoulders = mayStay ? 0 : Shoulders, aside = isBoarding ? shoulders : BeyondTheEngines;
    const bool isBelow = !rig->isOnVehicle && std::abs(place.x) < half.x + aside &&
                         std::abs(place.z) < half.z + shoulders && place.y < half.y &&
                         place.y > -half.y - Reach;
    // Whoever stands in the hold is within these bounds too. So the hull's box is off for them,
    // and they can walk inside it.
    solid.SetEnabled(!isBelow);
    if (!isBelow || mayStay)
        return;
    // Who teleports can't bear to slide.
    const float way = RigTravel::Teleports() ? half.x + aside - std::abs(place.x) : Speed * FrameTime();
    rig->transform.SetPosition(rig->transform.Position() +
                               hull->transform.Right() * std::copysign(way, place.x));
}

void ExtractionShipController::EnableShipBoarding() {
    // Both the landing and TakeOff come here, and only the first call counts.
    if (std::exchange(isBoarding, true))
        return;
    // Puts the hull on the ground even if this was called early.
    flown = arrivalSeconds;
    ShowApproach();
    object.Get<VehicleSeats>()->SetRideable(true);
    slotsVisualizer->SetActive(true);
    if (const Ref<GameControllerSurvival> mode = FindFirst<GameControllerSurvival>()) {
        if (PlaceRules::Here().hasLessons)
            mode->ChangeToFinalState();
        mode->boardShip = true;
    }
}

// With 4 slots, 3 players and 1 present, three markers show, the first of them busy, and the
// fourth is hidden.
void ExtractionShipController::ShowSlots(int players, int present) const {
    for (int i = 0; i < int(slots.size()); ++i) {
        Drawn& slot = *slots[std::size_t(i)];
        slot.object.SetActive(i < players);
        slot.SetColour("colour", i < present ? busySlot : emptySlot);
    }
}
