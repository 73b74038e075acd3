#include "game/actors/ZelvorActor.h"

void ZelvorActor::Describe(ClassOf<ZelvorActor>& it) {
    it.Field("actorType", &ZelvorActor::actorType);
    it.Field("actorName", &ZelvorActor::actorName);
    it.Field("teamId", &ZelvorActor::teamId);
    it.Field("StartingHealth", &ZelvorActor::StartingHealth);
}

void ZelvorActor::OnCreated() {
    photonView = object.Get<NetworkView>();
    if (photonView && photonView->IsShared()) {
        id = photonView->id;
        ownerId = photonView->Owner();
    }
    CurrentHealth = StartingHealth;
}
