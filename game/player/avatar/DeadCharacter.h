#pragma once

#include "game/actors/orders/ControllablePlayerActor.h"

class ZelvorCharacter;

/// On the body of another who has fallen: who points at it, selects or repairs it reaches its player. Its
/// object goes when that one is alive again.
class DeadCharacter : public ControllablePlayerActor {
public:
    static void Describe(ClassOf<DeadCharacter>& it) { it.Inherits<ControllablePlayerActor>(); }

    /// Nothing happens to a character without a body, or that can't be pointed at.
    static void PutOnBodyOf(ZelvorCharacter& character);
    static void TakeOffBodyOf(ZelvorCharacter& character);

    Ref<ControllablePlayerActor> baseActor;

    void Hover(Ref<VRInteractor> interactor) override { baseActor->Hover(interactor); }
    void HoverOff() override { baseActor->HoverOff(); }
    void Select() override { baseActor->Select(); }
    void UnSelect() override { baseActor->UnSelect(); }
    void AddHPBase(float health, bool showEffect) override { baseActor->AddHPBase(health, showEffect); }
};
