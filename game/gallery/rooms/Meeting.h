#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "engine/rooms/RoomData.h"

/// Brings this player into the room that all visitors of its scene share, and gives it a cube. While there is
/// no service it plays alone and keeps trying; after a cut it comes back.
class Meeting : public Component {
public:
    static void Describe(ClassOf<Meeting>& it);

    // Set by the scene.
    std::string region;
    Ref<SceneObject> cubeTemplate;

    void Join();
    void Leave();
    /// Is in the room, or on the way there.
    bool IsWanted() const { return isWanted; }

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnDisabled() override { Leave(); }

    void Connect();
    void Enter();
    void TryOtherWay(Refusal why);
    void TryAgain();
    void MakeCube();

    bool isWanted = false;
    Ref<SceneObject> cube;
};
