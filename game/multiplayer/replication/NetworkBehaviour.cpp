/*
 * Keeps a component's whole state as one table in a room property, so that those who join later
 * can read it too.
 */
#include "game/multiplayer/replication/NetworkBehaviour.h"

#include "game/multiplayer/replication/PropertyEventHandler.h"

void NetworkBehaviour::SetProperties(const ValueTable& content) const {
    NetUtils::SetRoomCustomProperty(PropKey(), content);
}

void NetworkBehaviour::RecvStoredState() {
    if (const auto content = NetUtils::ReadRoom<ValueTable>(PropKey()))
        RecvState(*content);
}

// Without a path the last part stays empty: "ngm$" and 1001 give "ngm$1001$$".
std::string NetworkBehaviour::MakeKey(std::string_view prefix, const NetworkReference& reference) {
    return std::string(prefix) + std::to_string(reference.parentHandleId) + "$" +
           reference.pathFromParent.value_or("") + "$";
}

void NetworkBehaviour::OnCreated() {
    PropertyEventHandler::Instance();
}
