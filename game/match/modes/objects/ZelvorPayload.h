#pragma once

#include <optional>

#include "game/actors/ZelvorActor.h"

class Bar;
class Grabbable;
class Text;
class VRInteractableItem;

/// The bomb that the players carry from base to base before its clock runs out. Who holds it can neither
/// fly nor shield, and teleports only if they have no other way to walk. The holder's peer moves it; the
/// master's mode keeps its clock. Let go, it soon lies where nobody can push it, and always where one can
/// walk; who falls between rocks with it is brought back there, too.
class ZelvorPayload : public ZelvorActor {
public:
    static void Describe(ClassOf<ZelvorPayload>& it);

    // ---- Set by the template

    Ref<VRInteractableItem> interactable;
    Ref<Text> counterText;
    Ref<Bar> progressBar;
    /// Shows all but its holder where it is, and what to do there.
    Ref<SceneObject> sign;
    Ref<Text> signText;
    /// A template.
    Ref<SceneObject> explosion;

    // ---- Set by the mode, in seconds: what is left of this leg, and how long one is

    float countDownTimer = 0, stageTimer = 0;

    /// By any player.
    bool IsCarried() const;
    /// Friends also where they hurt each other.
    bool IsSparedBy(int team) const override { return team == teamId; }
    /// As the master, for all.
    void Explode() { Call(To::All, &ZelvorPayload::ExplodeNetworked); }
    /// On this peer: it has arrived for good, and goes.
    void Deliver();

protected:
    void OnCreated() override;

private:
    /// What the holder was allowed before.
    struct Freedoms {
        bool jetPackDisabled, energyShieldEnabled, teleportEnabled;
    };

    void OnFrame() override;

    void ObjectGrabbed();
    void ObjectDropped();
    void LeaveHand();
    void ExplodeNetworked();
    void ShowExplosion();
    /// On every peer: when its bearer leaves the room, any of them may have to let it fall.
    std::optional<Vector3> WayNear(float within) const;
    void NoteWay();
    /// On the holder's peer: nobody can walk on from where they are.
    void BringBack();
    void ComeToRest();
    /// None where it can stay.
    std::optional<Vector3> WayBack() const;

    Ref<Grabbable> grabbable;
    std::optional<Freedoms> freedoms;
    bool isAtRest = false;
    float secondsLoose = 0, secondsAstray = 0;
    Vector3 cameInAt;
    /// The last place on the ways where it was in a hand.
    std::optional<Vector3> carriedAt;
};
