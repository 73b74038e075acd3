#include "game/multiplayer/replication/PropertyEventHandler.h"

#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/text/NumberText.h"
#include "engine/text/Strings.h"
#include "game/multiplayer/replication/NetworkBehaviour.h"

namespace {

struct StateKey {
    std::string prefix;
    NetworkReference reference;
};

/// None for the room's ordinary properties.
std::optional<StateKey> ReadKey(const std::string& key) {
    const std::vector<std::string> pieces = Split(key, '$');
    const std::optional<int> id = pieces.size() < 3 ? std::nullopt : ReadInt(pieces[1]);
    if (!id)
        return std::nullopt;
    return StateKey{pieces[0] + "$", NetworkReference::FromIdAndPath(*id, pieces[2])};
}

}  // namespace

Ref<PropertyEventHandler> PropertyEventHandler::Instance() {
    if (!instance)
        instance = CreateEmpty("[PropertyEventHandlerAnchor]")->Add<PropertyEventHandler>();
    return instance;
}

void PropertyEventHandler::OnCreated() {
    network->PropertiesChanged.Add(*this, &PropertyEventHandler::Dispatch);
    network->RoomEntered.Add(*this, &PropertyEventHandler::DispatchAll);
    network->SceneChanged.Add(*this, &PropertyEventHandler::DropStates);
    // Who plays alone can also change scenes without the room.
    if (!network->Client().IsOnline())
        DropStates();
}

void PropertyEventHandler::Dispatch(int player, const ValueTable& changes) {
    if (player != 0)
        return;
    for (const auto& [key, value] : changes)
        Deliver(key);
}

void PropertyEventHandler::DispatchAll() {
    Dispatch(0, ValueTable(NetUtils::RoomProperties()));
}

void PropertyEventHandler::Deliver(const std::string& key) {
    const std::optional<StateKey> named = ReadKey(key);
    // The room's present value: the echo of a write may come after this peer has written again.
    const auto content = named ? NetUtils::ReadRoom<ValueTable>(key) : std::nullopt;
    if (!content)
        return;
    for (const Ref<NetworkBehaviour>& behaviour : named->reference.FindComponents<NetworkBehaviour>())
        if (behaviour && behaviour->PropKey().starts_with(named->prefix))
            behaviour->RecvState(*content);
}

// A level that starts anew has the same keys, and would begin where the last round ended. Every peer does
// this, because its scene may be there before the word of any other.
void PropertyEventHandler::DropStates() {
    ValueTable dropped;
    for (const auto& [key, value] : NetUtils::RoomProperties())
        if (ReadKey(key))
            dropped[key] = Value();
    if (!dropped.empty())
        network->Client().SetRoomProperties(dropped);
}
