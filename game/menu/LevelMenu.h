#pragma once

#include "engine/maths/Quaternion.h"
#include "engine/objects/Component.h"

/// A panel that leads out of a level. It stands where the scene puts it, and the menu key calls it to the
/// player.
class LevelMenu : public Component {
public:
    static void Describe(ClassOf<LevelMenu>& it);

    /// What is there only while it has been called.
    Ref<SceneObject> whileCalled;

    void SetCalled(bool called);
    /// For the master: all players go there.
    void BackToLobby();
    void Leave();

private:
    void OnCreated() override;
    void OnFrame() override;

    bool isCalled = false;
    Vector3 homePosition;
    Quaternion homeRotation;
};
