#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"
#include "engine/time/Routine.h"

class Hinge;
class SoundSource;

/// A ship that stands in a level and takes off for space, or that is seen to arrive or leave in a scripted
/// scene. Every peer flies its own copy by time, and the master takes it away at the end.
class LandedDropship : public Component {
public:
    static void Describe(ClassOf<LandedDropship>& it);

    // ---- Set by the template or the scene

    /// It was there before the match, so who joins later doesn't find it.
    bool landed = true;
    /// It takes off when the match starts.
    bool goBackToSpace = true;
    /// It only comes down to its place, or leaves it, along `approach`.
    bool IntroToPlanet = false, IntroFromPlanet = false;
    Vector3 approach{0, 70, -160};
    float introSeconds = 10;
    /// It turns toward this after lifting off; may be none.
    Ref<SceneObject> shipDestination;
    /// Metres a second, squared.
    float verticalLandingThrust = 0.9f;
    /// At rest the gear is down, the door closed, and the wings set for hovering.
    Ref<Hinge> gear, door, wings;
    std::vector<Ref<SceneObject>> engines;
    Ref<SoundSource> audioMechanical, audioEngine;
    Sound engineAfterburner, engineAfterburnerBoost, doorOpen, doorClose, landingClose;

    /// If `goBackToSpace` allows it.
    void BackToSpace();
    /// The take-off: about half a minute. It runs once.
    Routine GoBackToSpace();
    void OpenDoor();

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    Routine PlayIntro();
    Routine TurnToDestination();
    void LightEngines(float size) const;
    void NetworkShipHasLeft() { object.SetActive(false); }

    bool isLeaving = false;
    /// Upward and forward, in metres and seconds.
    float landingThrust = 0, mainThrust = 0, landingSpeed = 0, mainSpeed = 0;
};
