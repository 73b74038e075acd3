#pragma once

#include <optional>

#include "engine/objects/SceneObject.h"
#include "game/editor/things/Company.h"

class EditorActor;
class VRInteractor;
class VRPointer;

/// Lets a hand carry the `EditorActor` beside it, with its group. Its look shows where it would be put down;
/// at a screen that is where the crosshair meets the land, and for a hand that has taken it from afar, where
/// that points.
class ThingInHand : public Component {
public:
    static void Describe(ClassOf<ThingInHand>& it);

    /// By this player.
    bool IsHeld() const { return company.has_value(); }
    bool IsHeldFromAfar() const { return company && pointer; }
    /// Of the whole group, where it would be put down. None beside the land.
    Ref<EditorActor> LeaveCopy();
    /// Empties the hand, and all are again where they were taken.
    void PutBack();
    /// The thing is being deleted; those of its group are put down.
    void LeaveOthers();

private:
    void OnCreated() override;
    void OnFrame() override;

    EditorActor& Actor() const { return *object.Get<EditorActor>(); }
    void OnTaken();
    void OnDropped();
    void PutDown();
    void CopyByHand();
    std::optional<Company::Place> JoinedFrom(const Company::Place& place) const;
    std::optional<Company::Place> PlaceToPutDown() const;
    /// It was let go of at once, where it was taken.
    bool IsOnlyChosen() const;

    void BeginToPoint(const VRInteractor& hand);

    std::optional<Company> company;
    /// Of a hand that has taken it from afar, and how far beside that it lies, in metres of the played world.
    Ref<VRPointer> pointer;
    Vector3 besidePointer;
    /// When and where it was taken, in real time.
    double takenAt = 0;
    Vector3 takenFrom;
    /// Since grip and trigger were pressed together.
    bool hasCopied = false;
};
