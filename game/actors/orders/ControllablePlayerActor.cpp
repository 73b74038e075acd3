/*
 * Adapts hovering, selecting and healing to a player's character: the pointer changes the look of
 * its avatar, and healing goes to thisActor, which must be set. Where playerVisualStatus is unset,
 * hovering does nothing.
 */
#include "game/actors/orders/ControllablePlayerActor.h"

#include "game/actors/ZelvorCharacter.h"
#include "game/player/avatar/AvatarVisualStatus.h"
#include "game/player/avatar/VisualStatus.h"

void ControllablePlayerActor::Describe(ClassOf<ControllablePlayerActor>& it) {
    it.Inherits<ControllableActor>();
    it.Field("thisActor", &ControllablePlayerActor::thisActor);
    it.Field("playerVisualStatus", &ControllablePlayerActor::playerVisualStatus);
}

void ControllablePlayerActor::Hover(Ref<VRInteractor> interactor) {
    if (!playerVisualStatus)
        return;
    BeginHover(interactor);
    if (const Ref<AvatarVisualStatus> looks = playerVisualStatus->Looks())
        looks->SetHoverMaterial();
}

void ControllablePlayerActor::HoverOff() {
    if (!playerVisualStatus)
        return;
    isHover = false;
    using State = VisualStatus::VisualState;
    // The dead lie there as they were.
    const bool isGhost = thisActor->isInvisible && !thisActor->IsDead;
    if (const Ref<AvatarVisualStatus> looks = playerVisualStatus->Looks())
        looks->SetVisualState(isGhost ? State::Invisible : State::Alive);
}

void ControllablePlayerActor::Select() {
    // The exchange returns the old value, so the character speaks once per selection and not again
    // on repeated calls.
    if (!std::exchange(selected, true))
        PlaySelected(true);
}

void ControllablePlayerActor::AddHPBase(float /*health*/, bool showEffect) {
    constexpr int Cure = 50;
    if (showEffect)
        ShowMaterializing();
    // The amount asked for plays no part: a call with 200 still restores 50, and a dead character
    // is revived instead.
    if (thisActor->IsDead)
        thisActor->object.Get<ZelvorCharacter>()->ReviveActor();
    else
        thisActor->RestoreHealthToActor(Cure);
}
