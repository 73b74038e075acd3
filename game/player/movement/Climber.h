#pragma once

#include "engine/objects/SceneObject.h"

class VRInteractor;
class WorldLine;
class ZelvorPlayerController;

/// Lets its hand take hold of the world while the rig is climbing: the rig then moves so that the hand stays
/// where it gripped.
class Climber : public Component {
public:
    static void Describe(ClassOf<Climber>& it);

    enum class CurrentState {
        Climber,  // who lets go with both hands falls
        Editor,   // the rig floats; both hands together scale and turn it
    };

    // Set by the rig.
    CurrentState currentState = CurrentState::Climber;
    /// Where the line between the hands ends; at the hand unless set.
    Ref<SceneObject> controller;

    // Of the right hand, which leads what both do. "Right rig hand" brings them along.
    Ref<WorldLine> scaleVisualizer;
    /// Holds a text, which tells the scale.
    Ref<SceneObject> scaleTxtIndicator;

    /// Found on the rig unless set.
    Ref<Climber> otherHand;
    /// How fast the scale changes above 5.
    int multiplier = 25;
    /// At 0.5 the world turns just as the line between the hands does.
    float rotMultiplier = 0.5f;
    float movMultiplier = 1;

    bool isClimbing = false;

    /// The pivot stays where it is.
    static void ScaleAround(Transform& target, Vector3 pivot, Vector3 newScale);

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void Grab();
    void LetGo();
    void Drag();

    /// For a gesture of both hands.
    bool IsFree() const;
    void BeginGesture();
    void EndGesture();
    void ScaleStep();
    void TurnStep();
    void ShowScale(float size) const;
    /// From the right hand to the left one, as the rig sees it.
    Vector3 Span() const;
    Vector3 Midpoint() const;

    Ref<VRInteractor> interactor;
    Ref<ZelvorPlayerController> rig;
    /// The point of the world that is held.
    Vector3 climbStartPos;

    bool isGesturing = false;
    float timeSinceScale = 1;
    float baseScale = 1, baseDist = 1;
    Vector3 baseDirection;
};
