#pragma once

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

class ZelvorPlayerController;

/// The keys that ask the rig for something: weapons, reloading, menus, the view from above, the microphone.
/// It belongs beside the `FPSController`.
class FlatKeys : public Component {
public:
    static void Describe(ClassOf<FlatKeys>& it);

    /// Whether a match that is played alone pauses when its player turns to another window.
    inline static PerGame<bool> pausesUnattended;

private:
    void OnCreated() override;
    void OnFrame() override;

    Routine TakePicture();
    void Talk() const;
    void ChooseWeapon() const;
    void ReloadWeapon() const;
    void Escape() const;
    void MindOtherWindows();
    void PauseIfAlone() const;

    Ref<ZelvorPlayerController> rig;
    // Where the scene has put it.
    Vector3 home;
    Quaternion homeRotation;
    bool hadFocus = false;
};
