#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

class VRInteractor;
class ZelvorPlayerController;

/// Lets the stick of its hand walk the rig over the baked ground, or turn it about the head. The rig says
/// which hand does which. On a flat screen keys do both, and this rests; so does walking for who teleports.
class VRSmooth : public Component {
public:
    static void Describe(ClassOf<VRSmooth>& it);

    enum class MoveSetup { MOVE, TURN };
    enum class TurnSetup { SNAP, CONTINUOUS, DISABLED };

    MoveSetup moveSetup = MoveSetup::MOVE;
    TurnSetup turnSetup = TurnSetup::SNAP;
    /// The pace is its square, in centimetres a second: 20 is 4 m.
    float initialRunSpeed = 20;
    /// The same for the last step, which may have been run or slowed.
    float runSpeed = 20;
    float snapAngle = 45;
    /// How far a step of a continuous turn goes beside others, and how long it takes: the shorter, the faster
    /// one turns.
    float turnAngle = 2;
    float turnSpeed = 0.0025f;
    Sound turnSound;

    /// It scrolls a list or turns what is being placed, and is to move nobody.
    bool IsStickBusy() const;
    /// A frame of a lunge.
    void BladeMove(Vector3 moveDir);
    void SnapRotate(bool left);
    void StartRotate(bool left);

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

    /// Who teleports isn't moved by the stick, unless a button of the rig switches between both.
    bool MaySlide() const;
    void Move();
    /// The baked ground ends at edges. Who keeps pushing there means to get down.
    void Walk(Vector3 way);
    /// The share of the full speed by now, for who has just begun to move or turn.
    float Ease();
    /// The giant, who walks on no ground.
    void Float(Vector3 velocity);
    void Turn();
    void FollowTurnStick();
    void TurnAboutHead(float degrees) const;
    bool StickTurnsPreview() const;

    Ref<VRInteractor> hand;
    Ref<ZelvorPlayerController> rig;
    /// A continuous turn runs, or a snap waits for the stick to come back.
    bool rotating = false;
    bool leftRotate = false;
    /// The stick was busy as it was pushed, and still isn't back.
    bool isStickTaken = false;
    /// Seconds of the walk or turn that is on.
    float underWay = 0;
    /// Seconds for which the walk has got nowhere.
    float heldUp = 0;
};
