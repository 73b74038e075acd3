#pragma once

#include "engine/objects/SceneObject.h"

/// Now and then, calibrates anew for a player who has sat down or stood up; once, for who has just chosen to
/// play seated, as soon as they sit. Who only bends down or reaches up is left alone. In the world editor
/// only once.
class PlayerAutoCalibrate : public Component {
public:
    static void Describe(ClassOf<PlayerAutoCalibrate>& it);

    // In seconds: until the first look, and between the later ones.
    float startCheckTime = 2;
    float counterLimit = 15;

private:
    /// In seconds.
    static constexpr int Settled = 4;

    void OnFirstFrame() override;
    void Check();
    void FollowSeated();
    void NoteHeight();
    bool KeepsHeight() const;
    /// How far the eyes are above those of anybody who stands; less than 0 if below.
    float OddHeight() const;

    bool wasSeated = false;
    /// Who has just chosen to play seated is still to sit down.
    bool mustFollow = false;
    /// When they were looked at last, so that nobody is measured on the way down.
    bool wasLow = false;
    /// For how long the eyes have been at that height. The first look is at who has just put on the headset.
    float heightKept = 0;
    int secondsKept = Settled;
};
