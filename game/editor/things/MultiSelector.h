#pragma once

#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"

class EditorActor;
class VRInteractor;
class WorldLine;

/// Makes a group of what the player's main hand strokes in precision mode: with the hand empty it holds the
/// trigger in the air, touches one thing after the other, and lets go.
class MultiSelector : public Component {
public:
    static void Describe(ClassOf<MultiSelector>& it);

    static inline Instance<MultiSelector> instance;

    // ---- Set by the scene
    /// Follows the hand.
    Ref<WorldLine> line;
    /// Holds a text: what the last touch has done.
    Ref<SceneObject> sign;

    bool isSelecting = false;
    std::vector<Ref<EditorActor>> SelectedItems;

private:
    void OnCreated() override { instance = *this; }
    void OnFrame() override;

    bool HasMovedOn(Vector3 point) const;
    /// The pull is over, or was never one that chooses.
    void EndPull();
    void Begin();
    void Stroke(Vector3 point);
    void Touch(const Ref<EditorActor>& thing);
    void Finish();
    /// After a pull that has touched nothing: what was just added goes to where the hand points.
    void PutAdded() const;
    void Say(const std::string& text) const;

    Ref<VRInteractor> hand;
    /// The trigger, while the hand has nothing else to do with it.
    bool isPulled = false;
    /// The hand pointed at a panel when it pulled, so the trigger is that panel's until the hand gets from
    /// there to a thing. A stroke that has begun may pass over panels.
    bool isOnPanel = false;
    Vector3 pulledAt;
    /// Seconds for which the trigger is held.
    float pressed = 0;
    /// The trigger went down, or would now, in an empty hand. What the hand held is put down by another pull.
    bool beganEmpty = false;
    /// For the rest of the pull the hand takes nothing that it meets.
    bool staysEmpty = false;
    /// What lies under the hand, so that each thing is told of once.
    Ref<EditorActor> touched;
};
