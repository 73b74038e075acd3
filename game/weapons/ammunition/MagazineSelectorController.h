#pragma once

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"

/// The pouch of a player who reloads by hand. A hand that takes hold of the `VRInteractableItem` beside it
/// gets a fresh magazine, or a cartridge, for the gun in the other one. Copies on other players' bodies
/// remove themselves.
class MagazineSelectorController : public Component {
public:
    static void Describe(ClassOf<MagazineSelectorController>& it);

    Event<> magazineGrabbed;

private:
    void OnFirstFrame() override;

    void SelectMagazine();
};
