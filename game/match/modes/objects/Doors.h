#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

/// A door whose leaves slide aside, on each peer for its own player.
class Doors : public Component {
public:
    static void Describe(ClassOf<Doors>& it);

    // ---- Set by the template

    /// Each slides along x, away from the middle, by `travel` metres.
    std::vector<Ref<SceneObject>> leaves;
    float travel = 1, seconds = 0.6f;
    /// It is open while this player's head is within so many metres; with 0 it waits to be told.
    float opensWithin = 0;
    Sound doorSound;

    void OpenDoor() { Slide(true); }
    void CloseDoor() { Slide(false); }
    /// "Open" or "Close".
    void DoorControl(const std::string& what) { Slide(what == "Open"); }
    bool IsOpen() const { return isOpen; }

private:
    void OnFrame() override;
    void Slide(bool opens);

    bool isOpen = false, hasVisitor = false;
    /// From 0, shut, to 1.
    float share = 0;
};
