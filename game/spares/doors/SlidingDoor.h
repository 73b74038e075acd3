#pragma once

#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

/// A leaf of a door that slides aside, waits, and comes back. It plays the `SoundSource` on its object, if
/// any. Kept for doors that a button opens.
class SlidingDoor : public Component {
public:
    static void Describe(ClassOf<SlidingDoor>& it);

    /// To where it is open, as its parent sees it.
    Vector3 way = Vector3::Up;
    float seconds = 0.6f, staysOpen = 2;
    Sound opening, closing;

    /// One that is open stays so for longer.
    void OpenDoor();

private:
    void OnCreated() override { closed = transform.LocalPosition(); }
    void OnFrame() override;
    void Play(const Sound& sound) const;

    Vector3 closed;
    /// From 0 to 1, and the seconds until it closes.
    float openness = 0, left = 0;
};
