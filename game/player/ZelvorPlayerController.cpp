#include "game/player/ZelvorPlayerController.h"

#include "engine/paths/Agent.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractor.h"
#include "game/multiplayer/voice/PlayerVoiceManager.h"

void ZelvorPlayerController::Describe(ClassOf<ZelvorPlayerController>& it) {
    it.Field("trackingSpace", &ZelvorPlayerController::trackingSpace);
    it.Field("centerEyeAnchor", &ZelvorPlayerController::centerEyeAnchor);
    it.Field("leftHandAnchor", &ZelvorPlayerController::leftHandAnchor);
    it.Field("rightHandAnchor", &ZelvorPlayerController::rightHandAnchor);
    it.Field("LocalAvatar", &ZelvorPlayerController::LocalAvatar);
    it.Field("movementEnabled", &ZelvorPlayerController::movementEnabled);
}

void ZelvorPlayerController::OnCreated() {
    instance = *this;
}

void ZelvorPlayerController::OnFirstFrame() {
    ActivateSeatedMode(false);
    // The first frames of a scene are slow, and say nothing of the machine.
    Delay(10, &ZelvorPlayerController::StartCountingFPS);
}

void ZelvorPlayerController::StartCountingFPS() {
    if (AppSettings::instance)
        AppSettings::instance->countFps = true;
}

void ZelvorPlayerController::ActivateSeatedMode(bool) {
    if (AppSettings::instance)
        trackingSpace->transform.SetLocalPosition({0, AppSettings::instance->playerOffset, 0});
}

void ZelvorPlayerController::TakeControl(ZelvorCharacter& newCharacter) {
    newCharacter.myPlayerController = *this;
    myCharacter = newCharacter;
}

void ZelvorPlayerController::MovePlayerTo(const Transform& place) {
    transform.SetPlace(place.Position(), place.Rotation());
    if (const Ref<Agent> agent = object.Get<Agent>())
        agent->Warp(place.Position());
}

void ZelvorPlayerController::NewPlayerConnected(const RoomPlayer& player) {
    AppSettings::instance->isSinglePlayer = false;
    if (myCharacter && myCharacter->voiceManager)
        myCharacter->voiceManager->CheckAndFixVoiceStatus();
    CompanyChanged.Raise(player.nick, true);
}

void ZelvorPlayerController::PlayerDisconnected(const RoomPlayer& player) {
    CompanyChanged.Raise(player.nick, false);
}

Ref<VRInteractor> ZelvorPlayerController::SecondaryHand() const {
    const bool isLeftHanded = AppSettings::instance->mainHand == AppSettings::MainHand::Left;
    return (isLeftHanded ? rightHandAnchor : leftHandAnchor)->Get<VRInteractor>();
}

void ZelvorPlayerController::MutePushTalkMic(bool muted) {
    if (const Ref<PlayerVoiceManager> voice = myCharacter ? myCharacter->voiceManager : nullptr) {
        if (muted)
            voice->Mute();
        else
            voice->UnMute();
    }
    MicShown.Raise(!muted);
}

void ZelvorPlayerController::PushMap(bool show) {
    if (AppSettings::instance->contextualMenuEnabled)
        MapPushed.Raise(show);
}
