/*
 * Turns contacts with the trigger into two events for players. Both handlers first ask Counts who
 * is there, so a visitor that raises no enter event for its tag raises no exit event either.
 */
#include "game/effects/props/TriggerBehaviour.h"

#include "engine/network/NetworkView.h"
#include "engine/physics/Collider.h"

void TriggerBehaviour::Describe(ClassOf<TriggerBehaviour>& it) {
    it.Event("onPlayerEnter", &TriggerBehaviour::onPlayerEnter);
    it.Event("onPlayerExit", &TriggerBehaviour::onPlayerExit);
    it.Field("onlyOwn", &TriggerBehaviour::onlyOwn);
}

void TriggerBehaviour::OnEnter(const Contact& contact) {
    if (Counts(contact.other.object))
        onPlayerEnter.Raise();
}

void TriggerBehaviour::OnLeave(const Contact& contact) {
    if (Counts(contact.other.object))
        onPlayerExit.Raise();
}

bool TriggerBehaviour::Counts(const SceneObject& visitor) const {
    const Ref<NetworkView> view = visitor.GetAbove<NetworkView>();
    // With onlyOwn, a player without a NetworkView still counts, since nothing marks it as
    // somebody else's.
    return visitor.Tag() == "Player" && (!onlyOwn || !view || view->IsMine());
}
