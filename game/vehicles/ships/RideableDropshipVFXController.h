#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

class Hinge;
class SoundSource;

/// Gear, door, wings and engines of a ship, as they are seen and heard. Its owner asks for a change, which
/// all peers make; what is so already is not sent.
class RideableDropshipVFXController : public Component {
public:
    static void Describe(ClassOf<RideableDropshipVFXController>& it);

    // ---- Set by the template

    /// Off, the ship is silent until its engines start, and its wings stay as they are.
    bool executeStart = true;
    /// At rest the gear is down, the door closed, and the wings set for hovering.
    Ref<Hinge> gear, door, wings;
    std::vector<Ref<SceneObject>> engines;
    /// They go out when frames are missed.
    std::vector<Ref<SceneObject>> engineLights;
    Ref<SoundSource> audioMechanical, audioEngine;
    Sound engineLoop, engineAfterburner, flyingLoop;
    Sound openLandingClip, closeLandingClip, openDoorClip, closeDoorClip;

    // ---- To be read

    bool gearOpened = true, doorOpened = false, enginesActivated = false, moving = false;

    void OpenGear();
    void CloseGear();
    void OpenDoor();
    void CloseDoor();
    /// From outside, where anybody may open or close it.
    void AskForDoor();
    /// Starts the engines.
    void ElevateShip();
    void StartToMove();
    void StopMovement();

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void TellNewcomer(int player);
    void SetGear(bool down);
    void SetDoor(bool open);
    void LightEngines();
    void StartLoop();
    void OnShipDeath();

    void ToggleDoor();

    // On every peer.
    void OpenGearNetworked() { SetGear(true); }
    void CloseGearNetworked() { SetGear(false); }
    void OpenDoorNetworked() { SetDoor(true); }
    void CloseDoorNetworked() { SetDoor(false); }
    void Elevate();
    void StartMoving();
    void StopMoving();
    void SetShipState(bool isGearDown, bool isDoorOpen, bool enginesRun, bool isMoving);
};
