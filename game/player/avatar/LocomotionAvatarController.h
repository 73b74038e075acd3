#pragma once

#include "engine/objects/SceneObject.h"

class Animator;
class TrackedBody;

/// Moves an avatar's legs as fast as its head travels, whoever moves that: they step by themselves while it
/// stands about, and walk, run or dangle by the clips of its animator otherwise.
class LocomotionAvatarController : public Component {
public:
    static void Describe(ClassOf<LocomotionAvatarController>& it);

    // Set by the template.
    Ref<TrackedBody> Ik;
    Ref<Animator> anim;
    /// In metres a second: those at which the clips' feet don't slide.
    float walkSpeed = 1.6f, runSpeed = 4.5f;

    /// A bot, or played at a flat screen: it turns with its whole body.
    bool isFps = false;

    /// It stands below its head at once, and goes on as it went.
    void TeleportCompleted();
    /// The same, at rest.
    void ResetAvatar();
    /// It has been hit, and reels that way for a moment.
    void Flinch(Vector3 way);
    /// In metres a second.
    Vector3 Momentum() const;
    /// It has moved by itself since it was last put somewhere.
    bool IsSettled() const { return isSettled; }

private:
    /// The values of the animator's "Gait"; four directions follow each other clockwise from `Walk` and
    /// `Run`.
    enum Gait { Stand, Fly, Walk, Run = Walk + 4 };

    void OnFirstFrame() override;
    void OnFrame() override;

    void Measure();
    void ChooseGait();
    bool IsInTheAir() const;
    /// Whoever lands goes down a little, the more the deeper the fall was.
    void GiveAtTheKnees(bool hasLanded);
    /// It jumps off with straight legs, draws them up at the top, and reaches for the ground.
    void StretchInTheAir();
    void ChooseDetail() const;
    void EnableIKLOD() { IkLodEnabled = true; }

    bool IkLodEnabled = false;
    bool isSettled = false;
    Vector3 lastPlace;
    /// Smoothed, along the ground.
    Vector3 velocity;
    /// How it changes.
    Vector3 drive;
    /// What a blow adds to that.
    Vector3 jolt;
    /// Downwards, in metres a second.
    float fall = 0;
    float dip = 0, dipSpeed = 0;
    Gait gait = Stand;
    /// Of the clip, in quarter turns to the right.
    int direction = 0;
};
