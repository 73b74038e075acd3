#include "game/effects/props/TriggerBehaviour.h"

#include "engine/physics/Collider.h"

void TriggerBehaviour::Describe(ClassOf<TriggerBehaviour>& it) {
    it.Event("onPlayerEnter", &TriggerBehaviour::onPlayerEnter);
    it.Event("onPlayerExit", &TriggerBehaviour::onPlayerExit);
}

void TriggerBehaviour::OnEnter(const Contact& contact) {
    if (contact.other.object.Tag() == "Player")
        onPlayerEnter.Raise();
}

void TriggerBehaviour::OnLeave(const Contact& contact) {
    if (contact.other.object.Tag() == "Player")
        onPlayerExit.Raise();
}
