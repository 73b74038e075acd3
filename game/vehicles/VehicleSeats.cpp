/*
 * Keeps the seats of one vehicle the same on every peer and holds the riders in them. A rider's
 * peer takes the rig along at once and asks everybody for a seat; all peers queue the request, but
 * the vehicle's owner alone answers it, with a seat or by sending the rider off. The answers reach
 * all peers, where seats are filled and freed. Every frame the riders of other peers are put on
 * their seats and this player's rig is carried along. Ownership goes to whoever gets the driver's
 * seat, so the queue is kept everywhere for the next owner to go on with.
 */
#include "game/vehicles/VehicleSeats.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/network/NetworkTransform.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/Drawn.h"
#include "game/actors/AskLessons.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/AvatarVisualStatus.h"
#include "game/player/movement/RigTravel.h"
#include "game/player/movement/TeleportSnapPoint.h"
#include "game/vehicles/driving/FlightDrive.h"
#include "game/vehicles/driving/GroundDrive.h"
#include "game/vehicles/guns/GunHandles.h"

namespace {

// Leaves this player's own character alone and acts just when the looks differ from what is
// wanted, so it can be called every frame without setting the same state again.
void HideRider(const ZelvorCharacter& rider, bool hide) {
    using enum VisualStatus::VisualState;
    if (const Ref<AvatarVisualStatus> looks = rider.object.Get<VisualStatus>()->Looks())
        if (!rider.myPlayerController && looks->object.IsActiveSelf() == hide)
            looks->SetVisualState(hide ? Hidden : Alive);
}

}  // namespace

void VehicleSeats::VehicleSeat::Describe(ClassOf<VehicleSeat>& it) {
    it.Field("seatPosition", &VehicleSeat::seatPosition);
    it.Field("isInCabin", &VehicleSeat::isInCabin);
    it.Field("hidePlayer", &VehicleSeat::hidePlayer);
}

void VehicleSeats::Describe(ClassOf<VehicleSeats>& it) {
    // The vehicle has to be moved for this frame before riders are put on its seats, or they would
    // trail a frame behind it.
    it.RunsAfter<NetworkTransform>();
    it.RunsAfter<FlightDrive>();
    it.RunsAfter<GroundDrive>();
    it.Field("driverSeat", &VehicleSeats::driverSeat);
    it.Field("passengersSeat", &VehicleSeats::passengersSeat);
    it.Field("rideable", &VehicleSeats::rideable);
    it.Field("onlyPassangers", &VehicleSeats::onlyPassangers);
    it.Field("teleportPoint", &VehicleSeats::teleportPoint);
    it.Field("exit", &VehicleSeats::exit);
    it.Field("vehicleCabin", &VehicleSeats::vehicleCabin);
    it.Field("hull", &VehicleSeats::hull);
    it.Field("handles", &VehicleSeats::handles);
    it.Event("keltarBoarded", &VehicleSeats::keltarBoarded);
    it.Method("RideVehicle", &VehicleSeats::RideVehicle);
    it.Method("GetOffVehicle", &VehicleSeats::GetOffVehicle);
    // Requests may come from any peer, so these two check the caller themselves. The two that fill
    // seats are decisions and are taken from the owner alone.
    it.Remote("RideVehicleNetworked", &VehicleSeats::RideVehicleNetworked, From::Anyone);
    it.Remote("GetOffVehicleNetworked", &VehicleSeats::GetOffVehicleNetworked, From::Anyone);
    it.Remote("SetDriverSeatStateNetworked", &VehicleSeats::SetDriverSeatStateNetworked, From::Owner);
    it.Remote("SetPassengerSeatStateNetworked", &VehicleSeats::SetPassengerSeatStateNetworked, From::Owner);
}

void VehicleSeats::OnCreated() {
    actor = object.Get<ZelvorActor>();
    actor->DeathEvent.Add(*this, &VehicleSeats::DropVehicle);
    teleportPoint->isVehicle = true;
    teleportPoint->vehicle = object;
    // Begins as seen from outside: no cabin, the hull drawn, and the handles out of use.
    ShowInside(nullptr);
    // A newcomer has missed the earlier calls. Every peer gets this event, but TellSeats goes on
    // for the owner alone, so the newcomer is told once.
    network->PlayerInScene.Add(*this, [this](int player) { TellSeats(Receivers::Player(player)); });
    // Somebody may have come while the view was on its way, and was told by nobody.
    object.Get<NetworkView>()->OwnerChanged.Add(*this, [this] { TellSeats(To::Others); });
}

// ---- How it stands

std::vector<VehicleSeats::VehicleSeat*> VehicleSeats::AllSeats() {
    std::vector<VehicleSeat*> seats{&driverSeat};
    for (VehicleSeat& seat : passengersSeat)
        seats.push_back(&seat);
    return seats;
}

VehicleSeats::VehicleSeat* VehicleSeats::SeatOf(Ref<ZelvorCharacter> rider) {
    // The rider is checked for null because free seats hold null too, and the first of them would
    // match.
    for (VehicleSeat* seat : AllSeats())
        if (rider && seat->seatedActor == rider)
            return seat;
    return nullptr;
}

// The seat alone is not enough: it is freed by a call, while the rig may have left the vehicle
// already.
bool VehicleSeats::IsDrivenHere() const {
    return Driver() && Driver()->myPlayerController && IsRigAboard();
}

bool VehicleSeats::IsRigAboard() const {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    return rig && rig->isOnVehicle && rig->currentVehicle.Get() == &object;
}

bool VehicleSeats::VehicleHasEmptySeats() const {
    return !driverSeat.isTaken || !std::ranges::all_of(passengersSeat, &VehicleSeat::isTaken);
}

bool VehicleSeats::IsDeserted() const {
    // A vehicle that takes passengers alone does not count as deserted, even when it is empty.
    return !onlyPassangers && !driverSeat.isTaken &&
           std::ranges::none_of(passengersSeat, &VehicleSeat::isTaken);
}

void VehicleSeats::SetRideable(bool is) {
    rideable = is;
    SetTeleportState();
}

// Works the state out afresh from all its conditions, so it has to be called whenever one of them
// changes: a seat, the death of the vehicle, being rideable, or this player's coming and going.
void VehicleSeats::SetTeleportState() {
    teleportPoint->object.SetActive(rideable && !actor->IsDead && VehicleHasEmptySeats() && !IsRigAboard());
}

// ---- This player

void VehicleSeats::RideVehicle(int playerId) {
    AskLessons::NoteDone(object);
    // It may not stay behind while the owner answers.
    carrier.Lift(teleportPoint->transform);
    // Nothing is seated here yet. The owner's answer comes back through Seat, or through
    // GetOffVehicleNetworked if there is no place.
    Call(To::All, &VehicleSeats::RideVehicleNetworked, playerId);
}

void VehicleSeats::GetOffVehicle(int playerId) {
    // The rig is set down before the others hear of it. One who has come down inside the vehicle
    // counts as sent off and is put at the exit, instead of being left within its walls.
    carrier.SetDown(WayOut(), HasLandedInside());
    if (!object.IsDying())
        Call(To::All, &VehicleSeats::GetOffVehicleNetworked, playerId);
}

// Takes both being lower than the boarding point by more than 0.3 and touching a part of this
// vehicle at chest height. With the point at a height of 2, feet at 1.6 can be inside, while feet
// at 1.8 count as standing on top.
bool VehicleSeats::HasLandedInside() const {
    constexpr float Chest = 1, Thickness = 0.3f;
    const Vector3 feet = RigTravel::Feet(*ZelvorPlayerController::instance);
    return feet.y < teleportPoint->transform.Position().y - Thickness &&
           std::ranges::any_of(
               physics->InSphere(feet + Vector3::Up * Chest, Thickness),
               [this](const Ref<Collider>& part) {
                   return part->object.GetAbove<VehicleSeats>().Get() == this;
               });
}

// Tries three places in turn: the exit, its mirror image on the other side, and the vehicle's own
// place. An exit at (3, 0, -1), seen from the vehicle, is mirrored to (-3, 0, -1). The first that
// has a way within 1.5 and ground beneath it wins. The outer two must also be reachable from the
// vehicle, so nobody is put behind a wall.
Vector3 VehicleSeats::WayOut() const {
    constexpr float Within = 1.5f, Slack = 1;
    const Vector3 here = transform.Position(), beside = exit->transform.Position();
    const Vector3 seen = transform.PointToLocal(beside);
    for (const Vector3 place : {beside, transform.PointToWorld({-seen.x, seen.y, seen.z}), here})
        if (const std::optional<Vector3> way = Paths::instance->NearestPoint(place, Within);
            way && (place == here || Paths::instance->CanReach(here, *way)))
            // Ways lie a little above or below the ground.
            if (const std::optional<Hit> ground =
                    physics->Ray(*way + Vector3::Up * Slack, -Vector3::Up, 2 * Slack, LayersNamed({"Ground"}),
                                 Triggers::Skip))
                return ground->point;
    // With no way anywhere, as high in the air, the plain exit has to do.
    return beside;
}

// Null means outside. Passengers may see the cabin as well, but the handles answer to the driver's
// seat alone.
void VehicleSeats::ShowInside(const VehicleSeat* seat) const {
    const bool isInCabin = seat && seat->isInCabin;
    if (vehicleCabin)
        vehicleCabin->SetActive(isInCabin);
    if (hull)
        hull->SetEnabled(!isInCabin);
    if (handles)
        handles->SetUsable(seat == &driverSeat);
}

void VehicleSeats::PutRiderDown() {
    constexpr float Tilted = 1;
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // Such a one is set upright at once.
    const bool isTurned = Angle(rig.transform.Up(), Vector3::Up) > Tilted;
    rig.GetOffVehicle(rig.myCharacter->id);
    rig.PutDown(isTurned);
}

// Runs on every peer when the vehicle dies, but each one harms just its own player, and only if
// the rig is aboard. One who has jumped off in time is spared.
void VehicleSeats::DropVehicle() {
    constexpr int Fatal = 10'000'000;
    constexpr float ImpactForce = 100;
    teleportPoint->DisablePoint();
    SetTeleportState();
    if (!IsRigAboard())
        return;
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    // Off the vehicle first, then the blow: the rig should no longer hang on the wreck when its
    // character dies.
    PutRiderDown();
    // After a crash there is no killer, and a blow of one's own side would not count.
    const Ref<ZelvorActor> killer = ZelvorActor::Of(actor->LastHitBy);
    // Falls back on the rider's own rig when nobody is to blame or the killer is on the same team,
    // so that the fatal blow counts in these cases too.
    const Ref<SceneObject> blamed =
        killer && killer->teamId != rig->myCharacter->teamId ? killer->object : rig->object;
    rig->myCharacter->TakeDamage(Fatal, DamageType::Explosive, ImpactForce, blamed, blamed);
}

// ---- The owner

void VehicleSeats::GrantSeats() {
    // Ownership is asked again for each rider, because it may go away within the loop. With two
    // waiting, the first gets the driver's seat and the vehicle; the second stays in the queue
    // here and is seated by the new owner from its own queue.
    while (!waiting.empty() && IsMine()) {
        const Ref<ZelvorCharacter> rider = waiting.front();
        waiting.erase(waiting.begin());
        // The character may have vanished while it waited.
        if (!rider)
            continue;
        const auto vacant = std::ranges::find(passengersSeat, false, &VehicleSeat::isTaken);
        // A neutral vehicle takes anybody, any other just riders of the same owner. The seats are
        // filled from the front, the driver's before the first free one of the passengers.
        const bool isWelcome = rideable && !actor->IsDead && !rider->IsDead && !rider->isInVehicle &&
                               actor->teamId != ZelvorActor::AlienTeam &&
                               (teleportPoint->NeutralStructure || rider->ownerId == actor->ownerId);
        if (isWelcome && !driverSeat.isTaken && !onlyPassangers) {
            // This has to be sent before the ownership is handed over, as the others accept it
            // from the owner alone.
            Call(To::All, &VehicleSeats::SetDriverSeatStateNetworked, rider->id);
            object.Get<NetworkView>()->SetOwner(rider->ownerId);
        } else if (isWelcome && vacant != passengersSeat.end()) {
            Call(To::All, &VehicleSeats::SetPassengerSeatStateNetworked, rider->id,
                 int(vacant - passengersSeat.begin()));
        } else {
            // A refusal also has to reach the rider's peer, whose rig has been riding along since
            // it asked.
            Call(To::All, &VehicleSeats::GetOffVehicleNetworked, rider->id);
        }
    }
}

// May be sent to peers that know it all already: Seat ignores a rider who has a place.
void VehicleSeats::TellSeats(const Receivers& to) {
    if (!IsMine())
        return;
    if (Driver())
        Call(to, &VehicleSeats::SetDriverSeatStateNetworked, Driver()->id);
    for (std::size_t i = 0; i < passengersSeat.size(); ++i)
        if (const Ref<ZelvorCharacter> rider = passengersSeat[i].seatedActor)
            Call(to, &VehicleSeats::SetPassengerSeatStateNetworked, rider->id, int(i));
}

// ---- On every peer

void VehicleSeats::RideVehicleNetworked(int viewId) {
    // Peers may ask for their own characters alone, and once: whoever sits or waits here already
    // is passed over. The request is queued on every peer, whether or not it is the owner.
    const Ref<ZelvorCharacter> rider = ZelvorCharacter::Find(viewId);
    if (!rider || rider->ownerId != network->Caller().player || rider->isBot || SeatOf(rider) ||
        std::ranges::count(waiting, rider) > 0)
        return;
    waiting.push_back(rider);
    GrantSeats();
}

void VehicleSeats::SetDriverSeatStateNetworked(int viewId) {
    if (!onlyPassangers)
        Seat(driverSeat, ZelvorCharacter::Find(viewId));
}

void VehicleSeats::SetPassengerSeatStateNetworked(int viewId, int seatIndex) {
    // The index comes from another peer, so it is checked before it is used; with two seats, -1
    // and 2 are both ignored.
    if (seatIndex >= 0 && std::size_t(seatIndex) < passengersSeat.size())
        Seat(passengersSeat[std::size_t(seatIndex)], ZelvorCharacter::Find(viewId));
}

void VehicleSeats::Seat(VehicleSeat& seat, Ref<ZelvorCharacter> rider) {
    // Out of the queue before anything else, so that a rider who gets no further here is not
    // granted a seat later on.
    std::erase(waiting, rider);
    if (!rider || rider->isBot || SeatOf(rider))
        return;
    // This player has gone again meanwhile, and the others may have heard of that first.
    if (rider->myPlayerController && !IsRigAboard())
        return Call(To::Others, &VehicleSeats::GetOffVehicleNetworked, rider->id);
    // The owner's word counts: whoever this peer still believes to be in the seat makes room.
    Free(seat);
    seat.seatedActor = rider;
    seat.isTaken = rider->isInVehicle = true;
    SetTeleportState();
    if (rider->myPlayerController) {
        carrier.Seat(seat.seatPosition->transform);
        ShowInside(&seat);
    }
    // A new driver is announced on every peer, a new passenger just on the passenger's own.
    if (&seat == &driverSeat)
        DriverChanged.Raise();
    else if (rider->myPlayerController)
        keltarBoarded.Raise();
}

void VehicleSeats::GetOffVehicleNetworked(int viewId) {
    const Ref<ZelvorCharacter> rider = ZelvorCharacter::Find(viewId);
    const Sender caller = network->Caller();
    // Taken from the rider's own peer or from the vehicle's owner, nobody else.
    if (!rider || (rider->ownerId != caller.player && !caller.isOwner))
        return;
    std::erase(waiting, rider);
    if (VehicleSeat* seat = SeatOf(rider))
        Free(*seat);
    // Asked apart from the seat, because a refused rider has none and is aboard all the same. The
    // rig is then put at the way out, whatever it was doing.
    if (rider->myPlayerController && IsRigAboard()) {
        carrier.SetDown(WayOut(), true);
        rider->myPlayerController->GetOffVehicle(viewId);
    }
    SetTeleportState();
}

void VehicleSeats::Free(VehicleSeat& seat) {
    // Clearing the mark first makes a second call do nothing, so OnFrame can call this every frame
    // for seats that are empty.
    if (!std::exchange(seat.isTaken, false))
        return;
    if (const Ref<ZelvorCharacter> rider = std::exchange(seat.seatedActor, nullptr)) {
        rider->isInVehicle = false;
        HideRider(*rider, false);
        if (rider->myPlayerController && !object.IsDying())
            ShowInside(nullptr);
    }
    // A vehicle on its way out of the game still lets its riders go, but touches none of its own
    // parts and raises no event.
    if (object.IsDying())
        return;
    SetTeleportState();
    if (&seat == &driverSeat)
        DriverChanged.Raise();
}

void VehicleSeats::OnFrame() {
    for (VehicleSeat* seat : AllSeats()) {
        const Ref<ZelvorCharacter> rider = seat->seatedActor;
        if (!rider) {
            // The seat may still be marked as taken when its rider has vanished, as after a lost
            // connection; this frees it.
            Free(*seat);
        } else if (!rider->myPlayerController) {
            // A newcomer may hear of the seat before the rider has a body.
            HideRider(*rider, seat->hidePlayer);
            // Its own stream has come another way than the vehicle's, and would trail behind it.
            const Vector3 head =
                rider->transform.DirectionToWorld(rider->Avatar->transform.LocalPosition().Flat());
            // Puts the head and not the middle of the play area over the seat. With the head 0.3
            // to the right of the body's origin, the body goes 0.3 to the left.
            rider->transform.SetPosition(seat->seatPosition->transform.Position() - head);
        }
    }
    // Also called without a new request, for this peer may have become the owner since the riders
    // queued.
    GrantSeats();
    if (!IsRigAboard())
        return;
    // A rider who has died is put down and no longer carried.
    if (!ZelvorPlayerController::instance->IsDead())
        return carrier.Carry();
    PutRiderDown();
}

// A unit's model and agent have moved since.
void VehicleSeats::OnLateFrame() {
    // Carried a second time in the frame. Carry goes by what has changed since its last call, so
    // this adds just the rest of the movement.
    if (IsRigAboard())
        carrier.Carry();
}

void VehicleSeats::OnDisabled() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    // The rig is put down while the seats are still filled, and they are freed after that. A rig
    // that is going away itself is left alone.
    if (IsRigAboard() && rig->myCharacter && !rig->object.IsDying())
        PutRiderDown();
    for (VehicleSeat* seat : AllSeats())
        Free(*seat);
}
