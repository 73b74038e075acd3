#pragma once

#include <optional>

#include "engine/objects/SceneObject.h"

class Agent;
class Animator;
class ZelvorActor;

/// The robot that leads a player through lessons. It walks ahead toward wherever they are to go, waits in
/// view until they follow, and looks at them meanwhile. Nobody fights it, and it steps out of a fight's
/// sights; it shoots only at what a lesson names.
class LessonGuide : public Component {
public:
    static void Describe(ClassOf<LessonGuide>& it);

    /// Its body, with the moves.
    Ref<Animator> body;
    /// Asks whether to skip a step, when one may.
    Ref<SceneObject> skipPanel;

    /// Where the player is to go; without one it stays with them.
    std::optional<Vector3> goal;
    /// It shoots at that until it is dead.
    Ref<ZelvorActor> target;
    /// At once to the player's side, from wherever it was.
    void Catch();
    void Skip();

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void Choose();
    /// Some metres ahead of the player, on their way to the goal.
    Vector3 PlaceAhead() const;
    void Face(Vector3 place);
    /// At its side, and not before what the lesson marks.
    void PlaceSkipPanel() const;
    void ShootAtTarget();

    Ref<Agent> agent;
    double nextChoice = 0, nextShot = 0;
    float usualSpeed = 0;
};
