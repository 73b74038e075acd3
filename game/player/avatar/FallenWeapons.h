#pragma once

#include <vector>

#include "engine/models/Rig.h"
#include "engine/objects/SceneObject.h"

class WeaponNetManager;

/// Lets the weapons of somebody else fall with them. They lie beside the body, and are back in its hands when
/// it lives again. They are still its own: nobody can take them or hit them.
class FallenWeapons : public Component {
public:
    static void Describe(ClassOf<FallenWeapons>& it);

    // ---- Set by the template
    Ref<SceneObject> leftGrip, rightGrip;

private:
    struct Fall {
        Ref<WeaponNetManager> weapon;
        Ref<SceneObject> grip;
        /// In that hand.
        BonePlace held;
        /// In the world.
        BonePlace from, to;
        float seconds = 0;

        BonePlace Now() const;
    };

    void OnCreated() override;
    void OnLateFrame() override;

    void DropAll();
    void Drop(WeaponNetManager& weapon);
    void TakeUp();

    std::vector<Fall> falls;
};
