/*
 * Keeps all peers agreed on who mans a gun on a structure. A change of grip makes `AnnounceGrip`
 * call `ChangeTowerStructureType` everywhere, and each peer then sets `gunner` and the type of the
 * tower through `SetGunner`. The peer that owns the view passes it to the gunner. When the tower
 * dies or is recycled, a player standing at the gun is put down.
 */
#include "game/vehicles/guns/RidableCannon.h"

#include "engine/network/Network.h"
#include "game/actors/MayCaller.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"
#include "game/vehicles/guns/GunHandles.h"
#include "game/vehicles/guns/WeaponStation.h"

void RidableCannon::Describe(ClassOf<RidableCannon>& it) {
    it.Field("tower", &RidableCannon::tower);
    it.Remote("ChangeTowerStructureType", &RidableCannon::ChangeTowerStructureType, From::Anyone);
}

void RidableCannon::OnCreated() {
    station = object.Get<WeaponStation>();
    if (!tower)
        tower = object.GetAbove<ZelvorStructure>();
    tower->DeathEvent.Add(*this, &RidableCannon::DropCannon);
    station->handles->GripChanged.Add(*this, &RidableCannon::AnnounceGrip);
    object.Get<NetworkView>()->OwnerChanged.Add(*this, &RidableCannon::HandToGunner);
    network->PlayerInScene.Add(*this, &RidableCannon::TellNewcomer);
    network->PlayerLeft.Add(*this, [this](const RoomPlayer& player, Ending) {
        if (player.number == gunner)
            SetGunner(0);
    });
}

// ---- Who mans it

void RidableCannon::AnnounceGrip() {
    using enum ZelvorStructure::StructureType;
    // A second hand that joins, or one of two that lets go, leaves this as it was, and nothing is
    // sent.
    const bool isHeld = station->handles->IsHeld();
    // One hand that lets go after the other would take it back from who has just come.
    if (std::exchange(wasHeld, isHeld) != isHeld && !tower->object.IsDying())
        Call(To::All, &RidableCannon::ChangeTowerStructureType, isHeld ? Turret : Wall);
}

void RidableCannon::TellNewcomer(int player) {
    // Only the peer whose player holds the gun answers, since the receiver takes the caller for
    // the gunner.
    if (station->handles->IsHeld())
        Call(Receivers::Player(player), &RidableCannon::ChangeTowerStructureType,
             ZelvorStructure::StructureType::Turret);
}

// The gunner is whoever calls, not a number in the message. If player 3 takes the gun from player
// 2, the `Wall` that player 2 sends on letting go is ignored, as `gunner` is 3 by then.
void RidableCannon::ChangeTowerStructureType(ZelvorStructure::StructureType type) {
    constexpr float Platform = 15;
    const int player = network->Caller().player;
    if (type == ZelvorStructure::StructureType::Turret && MayCaller::Reach(transform.Position(), Platform)) {
        SetGunner(player);
        // Everyone but the new gunner lets go, so the gun has one holder. `gunner` is set before,
        // which keeps the resulting `Wall` from freeing it.
        if (player != network->Room().Me().number)
            station->handles->LetGo();
    } else if (player == gunner) {
        SetGunner(0);
    }
}

void RidableCannon::SetGunner(int player) {
    using enum ZelvorStructure::StructureType;
    gunner = player;
    tower->structureType = gunner != 0 ? Turret : Wall;
    HandToGunner();
}

// It is given and not taken: a view that is free for all would let anybody destroy the tower.
void RidableCannon::HandToGunner() {
    // Called for a new gunner and also when the owner changes, as the view may reach this peer
    // only after the gunner is known. With nobody at the gun the owner stays.
    const Ref<NetworkView> view = object.Get<NetworkView>();
    if (gunner != 0 && view->IsMine() && view->Owner() != gunner)
        view->SetOwner(gunner);
}

void RidableCannon::DropCannon() {
    station->handles->SetUsable(false);
    DropGunner();
}

// A tower that is recycled goes without dying.
void RidableCannon::OnDisabled() {
    // For a tower that has died, `DropCannon` has already done this through `DeathEvent`.
    if (tower->object.IsDying() && !tower->IsDead)
        DropGunner();
}

void RidableCannon::DropGunner() const {
    constexpr float OnDeck = 2.5f, AboveGround = 1;
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    // A gun less than 1 above its tower's position has no deck to fall from.
    if (!rig || rig->object.IsDying() || rig->IsGiant() ||
        transform.Position().y - tower->transform.Position().y < AboveGround)
        return;
    // Measured from the feet, so whoever stands within 2.5 of the gun comes down, holding it or
    // not.
    if (Distance(RigTravel::Feet(*rig), transform.Position()) < OnDeck)
        rig->PutDown();
}
