#pragma once

#include <vector>

#include "engine/models/ModelAsset.h"
#include "engine/objects/SceneObject.h"
#include "engine/scenery/Model.h"

/// The player's figure beside the weapons. It idles round, and turns the slot that is meant toward the
/// player.
class LoadoutAvatarController : public Component {
public:
    static void Describe(ClassOf<LoadoutAvatarController>& it);

    /// In the order of the slots' buttons. Each faces away from the body, and has a `Model` for its weapon.
    std::vector<Ref<SceneObject>> markers;
    Colour highlight;
    /// Degrees a second.
    float lerpSpeed = 250;
    /// Where it stands while the page needs its place.
    Vector3 aside;

    void SelectPosition(int id);
    void UnHoverAllSlots() { SelectPosition(-1); }
    void StepAside(bool away) { isAside = away; }
    /// None for an empty slot. `turn` is how it lies there, unlike a gun.
    void ShowWeapon(int id, const ModelAsset& model, Quaternion turn) const;

private:
    void OnCreated() override { home = transform.LocalPosition(); }
    void OnEnabled() override;
    void OnFrame() override;

    Ref<SceneObject> editingSlot;
    Vector3 home;
    bool isAside = false;
    /// Of the body that the markers fit.
    float girth = 0;
    /// From 0 at home to 1.
    float wayAside = 0;
};
