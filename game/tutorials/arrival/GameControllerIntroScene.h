#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"
#include "engine/time/Routine.h"

class DrawnWay;
class LandedDropship;
class SoundSource;

/// Belongs to "IntroScene". The player stands in the hold of a ship, whose ramp opens on the dock. Somebody
/// says welcome, and lines on the floor lead to the menu and to the training hall; but nobody has to listen
/// or to follow them. Behind the player the ship leaves again.
class GameControllerIntroScene : public Component {
public:
    static void Describe(ClassOf<GameControllerIntroScene>& it);

    // ---- Set by the scene

    Ref<SceneObject> playerInitialPosition;
    Ref<LandedDropship> dropship;
    /// The ship leaves once the player is so far from it.
    float dropshipDistance = 15;

    /// From the ramp to the menu, and to the training hall.
    Ref<DrawnWay> pathTrail, trainingTrail;
    Ref<SceneObject> startPoint, pathEnd, trainingStart, trainingEnd;

    /// Speaks.
    Ref<SoundSource> aiAssistant;
    Sound WelcomeClip, TrainingReminder;
    /// Seconds from one reminder to the next.
    float counterPlayerNotInTraining = 45;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    Routine Welcome();
    Routine Remind();
    /// With the mouse, the last steps to where all panels can be read.
    Routine StepUpToThePanels();
    /// With the mouse, without holding a button.
    void LetLookAround(bool freely) const;

    bool hasArrived = false;
};
