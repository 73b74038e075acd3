/*
 * Carries a thing and its group from the moment a hand takes it until it is dropped. The thing
 * itself stays with the hand, while its look and the `Company` are moved each frame to where it
 * would go. The drop works out that place once more and either keeps it or lets all go back.
 * `company` exists for as long as this player carries, and `pointer` says whether the hand's beam
 * decides the place instead of the hand.
 */
#include "game/editor/things/ThingInHand.h"

#include <utility>

#include "engine/Game.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
#include "game/editor/things/Snapping.h"
#include "game/editor/things/ThingLook.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

namespace {

const MapTable& Land() {
    return *WorldEditor::instance->table;
}

}  // namespace

void ThingInHand::Describe(ClassOf<ThingInHand>&) {}

void ThingInHand::OnCreated() {
    const Ref<VRInteractableItem> item = object.Get<VRInteractableItem>();
    item->pickupEvent.Add(*this, &ThingInHand::OnTaken);
    item->dropEvent.Add(*this, &ThingInHand::OnDropped);
}

void ThingInHand::OnFrame() {
    if (!company || !Actor().IsCarried())
        return;
    const Company::Place inHand = Company::Place::Of(transform);
    const Company::Place place = *FPSController::active || pointer
                                     ? PlaceToPutDown().value_or(inHand)
                                     : JoinedFrom(inHand).value_or(OnGrid(inHand));
    // The look is moved and not the thing, so the next frame starts again from the hand's own
    // place and not from one that was already joined or put on the grid.
    object.Get<ThingLook>()->MoveTo(place);
    company->Follow(place);
    CopyByHand();
}

void ThingInHand::OnTaken() {
    takenAt = Game::Current()->clock.RealNow();
    takenFrom = transform.Position();
    company.emplace(Actor(), Company::Rising::Alone);
    if (!Actor().IsCarried()) {
        // Another player has it.
        SoundManager::instance->NotValid();
        return Delay(0, &ThingInHand::PutBack);
    }
    EditorSelection::instance->Select(Actor());
    BeginToPoint(*object.Get<VRInteractableItem>()->heldBy);
}

void ThingInHand::BeginToPoint(const VRInteractor& hand) {
    constexpr float Touching = 0.2f;
    const Vector3 place = hand.transform.Position();
    const bool isFar = !*FPSController::active && Distance(Actor().Reach().Nearest(place), place) > Touching;
    // Set anew each time it is taken, or a hand that touches it would go on with the beam of an
    // earlier one.
    pointer = isFar ? hand.object.Get<VRPointer>() : nullptr;
    if (!pointer)
        return;
    const Camera::Ray way = pointer->Way();
    const Vector3 here = Actor().Thing().actor.Position;
    // Keeps it from jumping to the beam. If it lies at x 12 and the beam meets the land at 10, it
    // stays 2 beside that, and goes to 32 when the beam is at 30. Where the beam misses the land,
    // nothing is added.
    besidePointer = (here - Land().SurfaceAlong(way.origin, way.direction).value_or(here)).Flat();
}

void ThingInHand::OnDropped() {
    // The hand gives it back to physics after this.
    Delay(0, &ThingInHand::PutDown);
}

void ThingInHand::PutDown() {
    // This runs after the drop, and by then a hand may hold it again; the carrying then goes on.
    if (object.Get<VRInteractableItem>()->heldBy)
        return;
    VRInteractableItem::FreezeItem(object);
    // `PutBack` and `LeaveOthers` have already let go of the company, so there is no place to
    // decide here.
    if (!company)
        return Actor().EndCarry(false);
    if (IsOnlyChosen())
        return std::exchange(company, std::nullopt)->LetGo(false);
    // Beside the land it goes back to where it was, as large as it has become.
    const Vector3 size = Actor().WithinLimits(transform.WorldScale());
    const std::optional<Company::Place> place = PlaceToPutDown();
    if (place)
        company->MoveTo(*place);
    else
        company->Resize(size);
    constexpr float SameSize = 0.001f;
    // The member is emptied before `LetGo` runs, so `IsHeld` is false by then. Without a place, a
    // new size is still kept: from 1 to 1.1 on each side is a distance of about 0.17.
    std::exchange(company, std::nullopt)
        ->LetGo(place || Distance(size, Actor().Thing().actor.Scale) > SameSize);
}

bool ThingInHand::IsOnlyChosen() const {
    constexpr double Moment = 0.5;
    constexpr float Slip = 0.02f;
    // Grows with the player: at twice the scale, 0.04 still counts as not moved.
    const float slip = Slip * ZelvorPlayerController::instance->transform.LocalScale().x;
    return !*FPSController::active && Game::Current()->clock.RealNow() < takenAt + Moment &&
           Distance(transform.Position(), takenFrom) < slip;
}

void ThingInHand::PutBack() {
    // Let go before the hand drops it, so that the `PutDown` which follows the drop finds no
    // company and moves nothing.
    if (company)
        std::exchange(company, std::nullopt)->LetGo(false);
    if (const Ref<VRInteractor> hand = object.Get<VRInteractableItem>()->heldBy)
        hand->Drop();
}

void ThingInHand::LeaveOthers() {
    if (!company)
        return;
    if (const std::optional<Company::Place> place = PlaceToPutDown())
        company->Follow(*place);
    std::exchange(company, std::nullopt)->LetGo();
}

std::optional<Company::Place> ThingInHand::JoinedFrom(const Company::Place& place) const {
    // It will come out of the ground anyway, and from there it joins others at their own height.
    return Joined(*company, EditorOptions::instance->Now().usesGravity ? company->OutOfGround(place) : place);
}

std::optional<Company::Place> ThingInHand::PlaceToPutDown() const {
    const MapTable& table = Land();
    const EditorOptions::Record& options = EditorOptions::instance->Now();
    Company::Place place = Company::Place::Of(transform);
    place.scale = Actor().WithinLimits(place.scale);
    // At a screen the hand stays beside the body, and the crosshair says where things go.
    if (const Ref<FPSController> flat = *FPSController::active; flat || pointer) {
        const Camera::Ray aim = flat ? flat->AimRay() : pointer->Way();
        const std::optional<Vector3> seen = table.SurfaceAlong(aim.origin, aim.direction);
        if (!seen)
            return {};
        place.position = table.transform.PointToWorld(*seen + (flat ? Vector3() : besidePointer));
        place.rotation = Quaternion::Euler(Actor().Thing().actor.Rotation);
    }
    // Joining goes before the grid, and what joins another thing isn't asked for land below it.
    if (const std::optional<Company::Place> joined = JoinedFrom(place))
        return joined;
    place = OnGrid(place);
    // Asked after the grid, which may have moved it past the edge of the land.
    if (!table.SurfaceBelow(table.transform.PointToLocal(place.position)))
        return {};
    if (options.usesGravity) {
        // It stands upright and keeps its heading: angles of 20, 90 and 5 become 0, 90 and 0.
        place.rotation = Quaternion::Euler(0, place.rotation.ToEuler().y, 0);
        return company->AtRest(place);
    }
    return place;
}

// ---- Copies

void ThingInHand::CopyByHand() {
    const Ref<VRInteractor> hand = object.Get<VRInteractableItem>()->heldBy;
    const bool wants = EditorOptions::instance->Now().fastClone && hand && !hand->overUI &&
                       hand->vrInput->TriggerPressed() && hand->vrInput->GripPressed();
    // One copy for each time both are pressed, however long they are held. Passing over a panel
    // counts as letting go, so coming back with both still held leaves another.
    if (!std::exchange(hasCopied, wants) && wants)
        LeaveCopy();
}

// Needs a company, so it may be called only while `IsHeld`.
Ref<EditorActor> ThingInHand::LeaveCopy() {
    const std::optional<Company::Place> place = PlaceToPutDown();
    if (!place) {
        SoundManager::instance->NotValid();
        return {};
    }
    // The others have to be in place before they are copied as seen. The thing in the hand is
    // copied at the place itself.
    company->Follow(*place);
    return Actor().Group().Copy(
        [&](const EditorActor& one) { return &one == &Actor() ? one.ThingAt(*place) : one.ThingAsSeen(); });
}
