#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

class ZelvorPlayerController;

/// The keys that ask the rig for something: weapons, reloading, menus, the view from above, the microphone.
/// It belongs beside the `FPSController`.
class FlatKeys : public Component {
public:
    static void Describe(ClassOf<FlatKeys>& it);

private:
    void OnCreated() override;
    void OnFrame() override;

    Routine TakePicture();
    void Talk() const;
    void ChooseWeapon() const;
    void ReloadWeapon() const;
    void Escape() const;

    Ref<ZelvorPlayerController> rig;
    // Where the scene has put it.
    Vector3 home;
    Quaternion homeRotation;
};
