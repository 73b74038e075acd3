#include "game/player/ZelvorPlayerController.h"

#include "engine/paths/Agent.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"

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
    CompanyChanged.Raise(player.nick, true);
}

void ZelvorPlayerController::PlayerDisconnected(const RoomPlayer& player) {
    CompanyChanged.Raise(player.nick, false);
}
