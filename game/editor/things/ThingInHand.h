#pragma once

#include <optional>

#include "engine/objects/SceneObject.h"
#include "game/editor/things/Company.h"

class EditorActor;

/// Lets a hand carry the `EditorActor` beside it, with its group. Its look shows where it would be put down;
/// at a screen that is where the crosshair meets the land.
class ThingInHand : public Component {
public:
    static void Describe(ClassOf<ThingInHand>& it);

    /// By this player.
    bool IsHeld() const { return company.has_value(); }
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
    std::optional<Company::Place> PlaceToPutDown() const;
    /// It was let go of at once, where it was taken.
    bool IsOnlyChosen() const;

    std::optional<Company> company;
    /// When and where it was taken, in real time.
    double takenAt = 0;
    Vector3 takenFrom;
    /// Since grip and trigger were pressed together.
    bool hasCopied = false;
};
