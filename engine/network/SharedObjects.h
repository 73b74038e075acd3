#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/network/NetworkView.h"
#include "engine/rooms/RoomClient.h"

/// All views of a game by their ids, and the making and ending of the objects that they are on.
class SharedObjects {
public:
    explicit SharedObjects(RoomClient& client) : client(client) {}

    Ref<NetworkView> Find(int id) const;
    /// In the order of their ids.
    std::vector<Ref<NetworkView>> All() const;

    /// Lists a view under the id that its scene has given it. One whose id is taken is left without any.
    void Adopt(NetworkView& view);
    /// The same for all, before their hooks run: inactive ones have none, but calls reach them.
    void AdoptSceneViews();

    /// `object` lacks what its template says. The room is told when `isShared`.
    Ref<SceneObject> CreateOwn(RoomObject object, const ValueList& data, bool isShared);
    /// What another player has created. Throws `std::invalid_argument` when it can't be made here.
    Ref<SceneObject> CreateForeign(const RoomObject& object, const ValueList& data);
    bool Destroy(SceneObject& object);

    /// Takes views off the list that were destroyed only here. With `tellRoom` this player's own end for
    /// everybody, so that later joiners don't find what nobody moves.
    void Sweep(bool tellRoom);
    /// Destroys all that was created in the room.
    void EndRoomObjects();
    /// The same if this player has left that room since.
    void EndObjectsOfLeftRoom();

private:
    Ref<SceneObject> Build(const SceneObject& original, const RoomObject& object, const ValueList& data,
                           bool isShared);
    void List(NetworkView& view, int id);

    RoomClient& client;
    std::map<int, Ref<NetworkView>> views;
    /// The `KnownRoom::Visit` that the created objects belong to.
    int visit = 0;
    /// Objects that no room knows have ids too, where no player's ever are.
    int nextOwnView = FirstViewOf(LastPlayer);
};
