/*
 * Keeps a map from id to attachment, filled as attachments are created; the first to come with an
 * id keeps it while it lives.
 */
#include "game/multiplayer/replication/NetworkAttachment.h"

void NetworkAttachment::Describe(ClassOf<NetworkAttachment>& it) {
    it.Field("id", &NetworkAttachment::id);
}

Ref<NetworkAttachment> NetworkAttachment::Find(int id) {
    const auto found = ids->find(id);
    return found == ids->end() ? nullptr : found->second;
}

void NetworkAttachment::OnCreated() {
    if (Find(id))
        LogError("Duplicate ID, NetworkAttachment IDs must be unique!");
    else
        (*ids)[id] = *this;
}
