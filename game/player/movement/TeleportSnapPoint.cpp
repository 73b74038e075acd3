/*
 * Decides who may land on a point, where they land, and how the point looks while the arc is on
 * it. The team is settled on the first frame, or later when a structure is activated, and
 * `IsValidPoint` compares it with the local player's. `Hover` and `Select` light the point up;
 * `HoverOff` undoes both.
 */
#include "game/player/movement/TeleportSnapPoint.h"

#include <algorithm>

#include "engine/network/NetworkView.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/Drawn.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/ZelvorStructure.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/Dice.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"

namespace {

/// Somebody within this of the landing spot stands on it.
constexpr float SpotRadius = 0.35f;
/// Who has to land beside it keeps so far from the rim.
constexpr float RimMargin = 0.5f;

}  // namespace

void TeleportSnapPoint::Describe(ClassOf<TeleportSnapPoint>& it) {
    it.Field("teleportPoint", &TeleportSnapPoint::teleportPoint);
    it.Field("teleportSnapPoint", &TeleportSnapPoint::teleportSnapPoint);
    it.Field("Team", &TeleportSnapPoint::Team);
    it.Field("NeutralStructure", &TeleportSnapPoint::NeutralStructure);
    it.Field("isVehicle", &TeleportSnapPoint::isVehicle);
    it.Field("vehicle", &TeleportSnapPoint::vehicle);
    it.Field("isBeside", &TeleportSnapPoint::isBeside);
    it.Field("mesh", &TeleportSnapPoint::mesh);
    it.Field("teleportEffect", &TeleportSnapPoint::teleportEffect);
    it.Field("meshTube", &TeleportSnapPoint::meshTube);
    it.Field("normalColor", &TeleportSnapPoint::normalColor);
    it.Field("selectedColor", &TeleportSnapPoint::selectedColor);
    it.Method("DisablePoint", &TeleportSnapPoint::DisablePoint);
}

void TeleportSnapPoint::OnFirstFrame() {
    // An actor above overrides the team set in the scene.
    if (const Ref<ZelvorActor> actor = object.GetAbove<ZelvorActor>())
        Team = actor->teamId;
    // The others learn the team of what a player builds only as it is activated.
    if (const Ref<ZelvorStructure> structure = object.GetAbove<ZelvorStructure>())
        structure->StructureActiveEvent.Add(*this, [this, structure] { Team = structure->teamId; });
    // Vehicles are left out because `IsValidPoint` accepts a neutral point before it looks at the
    // owner, which would open every seat to everybody.
    if (ModeNow().IsFreeForAll() && !isVehicle)
        NeutralStructure = true;
    // Starts the point hidden and in its normal colour, however the scene was saved.
    HoverOff();
}

bool TeleportSnapPoint::IsValidPoint() const {
    const Ref<ZelvorCharacter> player = ZelvorCharacter::Local();
    // Comes first, so that a disabled point stays shut even if it is neutral.
    if (isDisabled)
        return false;
    if (NeutralStructure || !player)
        return true;
    if (!isVehicle)
        return Team == player->teamId;
    const Ref<NetworkView> view = vehicle ? vehicle->Get<NetworkView>() : nullptr;
    // A vehicle without a view serves nobody, and neither does one whose owner is 0, even if its
    // view counts as ours.
    return view && view->IsMine() && view->Owner() != 0;
}

float TeleportSnapPoint::Radius() const {
    const Ref<CapsuleCollider> area = object.Get<CapsuleCollider>();
    // Without a capsule the radius is 0, and `HasPlayerInside` is then false, as no distance is
    // below it.
    return area ? area->Radius() : 0;
}

bool TeleportSnapPoint::HasPlayerInside() const {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    return rig && Distance(RigTravel::Feet(*rig), transform.Position()) < Radius();
}

bool TeleportSnapPoint::IsPerch() const {
    return !isBeside && ZelvorActor::Of(object);
}

Vector3 TeleportSnapPoint::GetTeleportPoint() const {
    const Vector3 spot = teleportPoint->transform.Position();
    // The local player is left out, or they would block their own spot.
    const bool isTaken =
        std::ranges::any_of(physics->InSphere(spot, SpotRadius), [](const Ref<Collider>& part) {
            const Ref<ZelvorCharacter> character = part->object.GetAbove<ZelvorCharacter>();
            return character && character != ZelvorCharacter::Local();
        });
    if (!isTaken)
        return spot;
    // With a radius of 2 and a scale of 1.5 the circle is scaled by (2 - 0.5) * 1.5 = 2.25. A
    // radius of 0.5 or less gives 0 and so the centre. Each call draws again, so a caller that
    // needs one place must keep the result.
    const Vector2 aside =
        dice->InCircle() * (std::max(Radius() - RimMargin, 0.0f) * transform.LocalScale().x);
    // Spread around this object and not around the taken spot, but at the spot's height.
    return transform.Position().Flat() + Vector3{aside.x, spot.y, aside.y};
}

Vector3 TeleportSnapPoint::GetTeleportSnapPoint() const {
    return (teleportSnapPoint ? teleportSnapPoint : teleportPoint)->transform.Position();
}

void TeleportSnapPoint::Hover() {
    if (mesh)
        mesh->SetActive(true);
}

void TeleportSnapPoint::HoverOff() {
    if (mesh)
        mesh->SetActive(false);
    UnSelect();
}

void TeleportSnapPoint::Select() {
    // On other devices choosing changes the tube's colour alone.
    if (AppSettings::instance->deviceType == AppSettings::DeviceType::PC) {
        Hover();
        if (teleportEffect)
            teleportEffect->SetActive(true);
    }
    if (meshTube)
        meshTube->SetColour("colour", selectedColor);
}

// Leaves `mesh` as it is, since a point may still be offered when it is no longer chosen.
void TeleportSnapPoint::UnSelect() {
    if (teleportEffect)
        teleportEffect->SetActive(false);
    if (meshTube)
        meshTube->SetColour("colour", normalColor);
}
