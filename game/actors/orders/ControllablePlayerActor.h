#pragma once

#include "game/actors/orders/ControllableActor.h"

class VisualStatus;
class ZelvorActor;

/// Lets the pointer pick a player's character, to cure or revive it.
class ControllablePlayerActor : public ControllableActor {
public:
    static void Describe(ClassOf<ControllablePlayerActor>& it);

    // Set by the template, or by whoever adds it.
    Ref<ZelvorActor> thisActor;
    Ref<VisualStatus> playerVisualStatus;

    void Hover(Ref<VRInteractor> interactor) override;
    void HoverOff() override;
    void Select() override;
    void UnSelect() override { selected = false; }
    /// Revives the dead and heals the living, always by the same amount.
    void AddHPBase(float health, bool showEffect) override;
};
