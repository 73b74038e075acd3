/*
 * Turns four flags, gearOpened, doorOpened, enginesActivated and moving, into hinges, lights and
 * sound. Requests such as OpenGear send a call, and the handlers that it reaches on the peers
 * write the flags; OnFrame then follows them for wings, lights and the pitch of flight. A player
 * who comes later has missed those calls, so TellNewcomer sends the flags and SetShipState builds
 * the ship from them.
 */
#include "game/vehicles/ships/RideableDropshipVFXController.h"
#include "game/actors/MayCaller.h"

#include <algorithm>

#include "engine/animation/Hinge.h"
#include "engine/network/Network.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/ZelvorActor.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/vehicles/driving/FlightDrive.h"

using ShipEffects = RideableDropshipVFXController;

void ShipEffects::Describe(ClassOf<ShipEffects>& it) {
    it.Field("executeStart", &ShipEffects::executeStart);
    it.Field("gear", &ShipEffects::gear);
    it.Field("door", &ShipEffects::door);
    it.Field("wings", &ShipEffects::wings);
    it.Field("engines", &ShipEffects::engines);
    it.Field("engineLights", &ShipEffects::engineLights);
    it.Field("audioMechanical", &ShipEffects::audioMechanical);
    it.Field("audioEngine", &ShipEffects::audioEngine);
    it.Field("engineLoop", &ShipEffects::engineLoop);
    it.Field("engineAfterburner", &ShipEffects::engineAfterburner);
    it.Field("flyingLoop", &ShipEffects::flyingLoop);
    it.Field("openLandingClip", &ShipEffects::openLandingClip);
    it.Field("closeLandingClip", &ShipEffects::closeLandingClip);
    it.Field("openDoorClip", &ShipEffects::openDoorClip);
    it.Field("closeDoorClip", &ShipEffects::closeDoorClip);
    it.Remote("OpenGearNetworked", &ShipEffects::OpenGearNetworked, From::Owner);
    it.Remote("CloseGearNetworked", &ShipEffects::CloseGearNetworked, From::Owner);
    it.Remote("OpenDoorNetworked", &ShipEffects::OpenDoorNetworked, From::Owner);
    it.Remote("CloseDoorNetworked", &ShipEffects::CloseDoorNetworked, From::Owner);
    // Whoever wants the door need not own the ship, so this call is open to anyone; ToggleDoor
    // itself sees to it that the owner alone acts.
    it.Remote("ToggleDoor", &ShipEffects::ToggleDoor, From::Anyone);
    it.Remote("Elevate", &ShipEffects::Elevate, From::Owner);
    it.Remote("StartMoving", &ShipEffects::StartMoving, From::Owner);
    it.Remote("StopMoving", &ShipEffects::StopMoving, From::Owner);
    it.Remote("SetShipState", &ShipEffects::SetShipState, From::Owner);
}

void ShipEffects::OnFirstFrame() {
    constexpr float IdlePitch = 0.6f;
    const bool isShared = AppSettings::instance &&
                          AppSettings::instance->GameMode == AppSettings::GameNetWorkModeTypes::MultiPlayer;
    audioMechanical->volume = audioEngine->volume = isShared ? 0.5f : 1;
    network->PlayerInScene.Add(*this, &ShipEffects::TellNewcomer);
    object.Get<ZelvorActor>()->DeathEvent.Add(*this, &ShipEffects::OnShipDeath);
    // The engines may run already when the first frame comes; idling would then pull their pitch
    // down again.
    if (!executeStart || enginesActivated)
        return;
    audioEngine->pitch = IdlePitch;
    audioEngine->Play(engineLoop);
}

void ShipEffects::OnFrame() {
    constexpr int LightsFromRate = 65;
    if (!executeStart)
        return;
    wings->isSwung = moving;
    if (const Ref<FlightDrive> drive = object.Get<FlightDrive>(); drive && moving) {
        // A thrust of 0.8 gives pitch 1.2 and volume 0.8; at 0.3 both rest on their lower bounds,
        // 1 and 0.5. This replaces the volume from OnFirstFrame.
        audioEngine->pitch = std::clamp(drive->thrust * 1.5f, 1.0f, 1.5f);
        audioEngine->volume = std::clamp(drive->thrust, 0.5f, 1.0f);
    }
    // Set anew in each frame, so the lights come back by themselves once the counter is at 65
    // again.
    for (const Ref<SceneObject>& light : engineLights)
        light->SetActive(enginesActivated && AppSettings::instance->FPSCounter() >= LightsFromRate);
}

// ---- The owner

void ShipEffects::OpenGear() {
    // A second request sent before the flag has changed does no harm: SetGear plays no clip for a
    // state that it has already.
    if (!gearOpened)
        Call(To::All, &ShipEffects::OpenGearNetworked);
}

void ShipEffects::CloseGear() {
    if (gearOpened)
        Call(To::All, &ShipEffects::CloseGearNetworked);
}

void ShipEffects::OpenDoor() {
    if (!doorOpened)
        Call(To::All, &ShipEffects::OpenDoorNetworked);
}

void ShipEffects::CloseDoor() {
    if (doorOpened)
        Call(To::All, &ShipEffects::CloseDoorNetworked);
}

void ShipEffects::AskForDoor() {
    Call(To::All, &ShipEffects::ToggleDoor);
}

void ShipEffects::ToggleDoor() {
    constexpr float FarthestHand = 15;
    // The request reaches all peers but one answers, so one request makes one change. OpenDoor or
    // CloseDoor then sends the result to everybody.
    if (IsMine() && MayCaller::Reach(transform.Position(), FarthestHand))
        doorOpened ? CloseDoor() : OpenDoor();
}

void ShipEffects::ElevateShip() {
    if (!enginesActivated)
        Call(To::All, &ShipEffects::Elevate);
}

void ShipEffects::StartToMove() {
    Call(To::All, &ShipEffects::StartMoving);
}

void ShipEffects::StopMovement() {
    Call(To::All, &ShipEffects::StopMoving);
}

void ShipEffects::TellNewcomer(int player) {
    // Peers take SetShipState from the owner alone, so nobody else sends it. The owner's own flags
    // are right already.
    if (IsMine() && player != network->Room().Me().number)
        Call(Receivers::Player(player), &ShipEffects::SetShipState, gearOpened, doorOpened, enginesActivated,
             moving);
}

// ---- On every peer

void ShipEffects::SetGear(bool down) {
    // The exchange hands back the old state, so the clip sounds on a change and not on a repeated
    // call.
    if (std::exchange(gearOpened, down) != down)
        audioMechanical->PlayOnce(down ? openLandingClip : closeLandingClip);
    // The gear rests down, so swung means raised: the reverse of the door, which rests closed.
    gear->isSwung = !down;
}

void ShipEffects::SetDoor(bool open) {
    if (std::exchange(doorOpened, open) != open)
        audioMechanical->PlayOnce(open ? openDoorClip : closeDoorClip);
    door->isSwung = open;
}

void ShipEffects::Elevate() {
    constexpr float AfterburnerSeconds = 5;
    // StartMoving comes through here each time; without this, a ship that sets off again would
    // repeat its afterburner.
    if (enginesActivated)
        return;
    LightEngines();
    audioEngine->PlayOnce(engineAfterburner);
    Delay(AfterburnerSeconds, &ShipEffects::StartLoop);
}

// Makes no sound of its own, so that SetShipState can use it without the afterburner, which
// Elevate adds.
void ShipEffects::LightEngines() {
    enginesActivated = true;
    audioEngine->pitch = 1;
    for (const Ref<SceneObject>& engine : engines)
        engine->SetActive(true);
}

void ShipEffects::StartLoop() {
    audioEngine->Play(flyingLoop);
}

void ShipEffects::StartMoving() {
    moving = true;
    // A ship told to move with cold engines starts them too, so ElevateShip need not come first.
    Elevate();
}

void ShipEffects::StopMoving() {
    moving = false;
    // OnFrame leaves the pitch alone once moving is false, and it would stay where the last thrust
    // put it.
    audioEngine->pitch = 1;
}

void ShipEffects::SetShipState(bool isGearDown, bool isDoorOpen, bool enginesRun, bool isMoving) {
    gearOpened = isGearDown;
    doorOpened = isDoorOpen;
    moving = isMoving;
    // The flags were written directly and not through SetGear or SetDoor, so a newcomer hears no
    // clips for changes long past. A raised gear arrives as false and swings the hinge.
    gear->Show(gear->isSwung = !isGearDown);
    door->Show(door->isSwung = isDoorOpen);
    wings->Show(wings->isSwung = isMoving);
    // OnShipDeath has silenced a wreck for the others, and it must not start to roar for a
    // newcomer.
    if (!enginesRun || object.Get<ZelvorActor>()->IsDead)
        return;
    LightEngines();
    StartLoop();
}

void ShipEffects::OnShipDeath() {
    // A ship that dies within five seconds of Elevate still has its loop waiting, which would
    // sound after the Stop below.
    CancelDelays(&ShipEffects::StartLoop);
    audioMechanical->Stop();
    audioEngine->Stop();
}
