#pragma once

#include <map>

#include "engine/network/NetworkPlayer.h"
#include "engine/rooms/RoomClient.h"

class SharedObjects;

/// Lets calls, states and creation data name players, and objects that have a view.
class SharedReferences : public References {
public:
    SharedReferences(const SharedObjects& objects, const RoomClient& client)
        : objects(objects), client(client) {}

    /// An object that the room doesn't know arrives as none. Throws for components.
    int NumberOf(const Ref<Referable>& thing) const override;
    Ref<Referable> Find(int number) const override;

    Ref<NetworkPlayer> Player(int number) const;
    void Forget(int player) { players.erase(player); }
    void ForgetPlayers() { players.clear(); }

private:
    const SharedObjects& objects;
    const RoomClient& client;
    /// Made when they are first asked for.
    mutable std::map<int, NetworkPlayer> players;
};
