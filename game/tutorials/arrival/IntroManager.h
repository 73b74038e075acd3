#pragma once

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"

class EditorDoorController;
class SoundSource;
class WalkArea;

/// Belongs to the hangar. After a newcomer's first battle it adds the scene "IntroScene": the ship that has
/// brought the player home, with its crew, in the dock behind the hangar's door. All that goes again once the
/// player is at the menu and the door has closed.
class IntroManager : public Component {
public:
    static void Describe(ClassOf<IntroManager>& it);

    static inline Instance<IntroManager> instance;

    // ---- Set by the scene

    Ref<EditorDoorController> controlRoomDoorController;
    Ref<SceneObject> dock;
    /// The ground of hangar and dock, on which the ship stands for a while.
    Ref<WalkArea> ways;
    Ref<SoundSource> musicAudioSource;

    /// "IntroScene" is there.
    bool loaded = false;

    /// The ship brings the player the next time they come to the hangar, even if they end the game before.
    static void AwaitPlayer();
    /// The player comes aboard for the first time, and is told where to go.
    static bool IsGuiding();

    void LoadIntro();
    /// The player has come to the menu.
    void EndIntro();

private:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;
    void OnFrame() override;

    void UnloadScene();
};
