#pragma once

#include "engine/objects/SceneObject.h"

class PhysicalControl;
class Text;
class VRAttachment;
class VRInteractableItem;
class ZelvorPlayerController;

/// The grip key: it presses or takes what the crosshair meets within reach, or lets go of it again, and a
/// prompt says which. Buttons can be pressed with something in the hand. The weapon that has to make room
/// comes back afterwards. At a mounted gun and aboard, the key is the `FlatGunner`'s. It belongs beside the
/// `FPSController`.
class FlatGrip : public Component {
public:
    static void Describe(ClassOf<FlatGrip>& it);

    // Set by the template.
    Ref<SceneObject> prompt;
    Ref<Text> promptText;
    /// For items, from the body along the ground; buttons have their own.
    float reach = 2;
    /// Of what the middle button throws, in metres a second.
    float throwSpeed = 9;

    /// Empties the right hand for something that is no weapon. The weapon comes back when that has gone.
    void MakeRoom();

private:
    /// At most one of them.
    struct Target {
        Ref<VRInteractableItem> item;
        Ref<PhysicalControl> button;
    };

    void OnCreated() override;
    void OnFrame() override;

    Target InSight() const;
    void Take(VRInteractableItem& item);
    /// Puts a part right on the gun in the hand; false when it doesn't go there.
    bool Fit(VRAttachment& part);
    void LetGo(bool throws);
    /// Takes the key of a text; empty for none.
    void Prompt(const std::string& key);

    Ref<ZelvorPlayerController> rig;
    /// What the hand has that is no weapon, and the weapon that was put away for it.
    Ref<VRInteractableItem> carried, displaced;
    std::string promptKey;
};
