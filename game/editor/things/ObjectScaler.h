#pragma once

#include "engine/objects/SceneObject.h"

class VRInteractableItem;
class VRInteractor;

/// Lets the other hand scale the thing that one hand holds: it reaches there, presses, and moves away or
/// nearer. At a screen the wheel does that, while the key for the second hand is held.
class ObjectScaler : public Component {
public:
    static void Describe(ClassOf<ObjectScaler>& it);

    /// How much a metre between the hands makes of it.
    float multiplier = 5;

    /// In the world, within the limits of things.
    void SetScale(Vector3 scale);

private:
    void OnCreated() override;
    void OnFrame() override;

    bool IsWithinReach(const VRInteractor& hand) const;
    void Begin(const Ref<VRInteractor>& hand);
    void Scale();
    void End();
    /// From the left hand to the right one, as large as the player is not.
    Vector3 Span() const;
    void ShowScale(bool on);

    Ref<VRInteractableItem> item;
    /// The other hand, while it scales.
    Ref<VRInteractor> helper;
    Vector3 baseScale;
    float baseDistance = 1;
    bool isShown = false;
};
