#pragma once

#include <vector>

#include "engine/models/ModelAsset.h"
#include "engine/objects/SceneObject.h"
#include "engine/scenery/Model.h"

/// The mannequin beside the weapons. It idles round, and turns the slot that is meant toward the player.
class LoadoutAvatarController : public Component {
public:
    static void Describe(ClassOf<LoadoutAvatarController>& it);

    /// In the order of the slots' buttons. Each faces away from the body, and has a `Model` for its weapon.
    std::vector<Ref<SceneObject>> markers;
    Colour highlight;
    /// Degrees a second.
    float lerpSpeed = 250;

    void SelectPosition(int id);
    void UnHoverAllSlots() { SelectPosition(-1); }
    /// None for an empty slot.
    void ShowWeapon(int id, const ModelAsset& model) const;

private:
    void OnFrame() override;

    Ref<SceneObject> editingSlot;
};
