/*
 * Keeps a client's picture of its room in step with the service. The `On` overloads work each
 * notice into the tables, and most news for the listener is queued by `Tell` until `TellAll` runs
 * it; created objects, calls, voice and states go to the listener at once. `Write` and `SetOwner`
 * change the picture straight away and count what is still unconfirmed, so that notices can leave
 * out older changes by others. The notices of players already there must come before `Enter`,
 * which picks the master from among them.
 */
#include "engine/rooms/KnownRoom.h"

#include <stdexcept>
#include <utility>

#include "engine/rooms/Person.h"

const RoomPlayer* KnownRoom::FindPlayer(int number) const {
    const auto found = players.find(number);
    return found == players.end() ? nullptr : &found->second;
}

void KnownRoom::Enter(const RoomEntered& notice) {
    name = notice.name;
    options = notice.options;
    myNumber = notice.myNumber;
    // The service may not know yet what was set since the request.
    ValueTable& mine = players[myNumber].properties;
    // Copied out first, because the next line replaces the whole table: of the properties that
    // came with the notices only this one survives.
    const Value person = mine[PersonProperty];
    mine = loner.properties;
    ApplyChanges(mine, {{PersonProperty, person}});
    isInside = true;
    ++visits;
    views.master = players.begin()->first;
    scene = notice.scene;
    nextView = 0;
    ForgetObjects();
    Tell([this] { listener.OnRoomEntered(); });
}

void KnownRoom::Leave() {
    methods.clear();
    // `Me()` reads from `players` while `isInside` holds, so the copy must be made before both are
    // reset. If entering never happened, `loner` stays as it is.
    if (isInside)
        loner = {.nick = Me().nick, .properties = Me().properties};
    isInside = false;
    players.clear();
    openWrites.clear();
    views.master = 0;
    scene.clear();
    ForgetObjects();
}

void KnownRoom::ChangeScene(const std::string& newScene) {
    scene = newScene;
    ForgetObjects();
    for (auto& [number, player] : players)
        player.isInScene = false;
    Tell([this] { listener.OnSceneChanged(); });
}

void KnownRoom::TellAll() {
    while (!untold.empty()) {
        const auto news = std::move(untold.front());
        // Taken off the queue before it runs, so that news which throws or calls `TellAll` again
        // is not told twice. News that it adds is told in this same loop.
        untold.pop_front();
        news();
    }
}

void KnownRoom::Write(int player, const ValueTable& changes, bool isTold) {
    // The changes are tried on a copy, so that nothing has changed when the size check throws.
    ValueTable changed = PropertiesOf(player);
    ApplyChanges(changed, changes);
    if (PackedSize(changed) > LargestProperties)
        throw std::length_error("The properties of a room or player take too much room");
    PropertiesOf(player) = std::move(changed);
    // Counted for each property: after two writes of "Score" the count is 2, and changes of it by
    // others are ignored until both have come back.
    if (isTold)
        for (const auto& [property, value] : changes)
            ++openWrites[{player, property}];
}

int KnownRoom::FindFreeViews(int count) {
    constexpr int All = FirstViewOf(1);
    // Round and round, so that a late call to something gone does not meet something new.
    for (int tries = 0; tries < All; ++tries) {
        nextView = nextView + count > All ? 0 : nextView;
        const int view = FirstViewOf(myNumber) + nextView;
        int free = 0;
        // Stops at the first id in use. With a count of 3 and the second id taken, `free` is 1 and
        // the search goes on 2 further, just behind the taken one.
        while (free < count && !views.Exists(view + free))
            ++free;
        nextView += free + 1;
        if (free == count)
            return view;
    }
    throw std::length_error("This player has created too many networked objects");
}

bool KnownRoom::Destroy(int view) {
    // An object goes as a whole, by its own view; the id of another view within it is refused.
    if (const RoomObject* object = views.ObjectOf(view); object && object->view != view)
        return false;
    if (!isInside || !views.Exists(view) || !views.MayDestroy(myNumber, view))
        return false;
    Forget(view);
    return true;
}

bool KnownRoom::SetOwner(int view, int owner) {
    if (!isInside || !views.Exists(view) || !views.MayTake(myNumber, view))
        return false;
    views.SetOwner(view, owner);
    ++openOwners[view];
    return true;
}

void KnownRoom::On(const RoomChanged& notice) {
    options.maximum = notice.change.maximum;
    options.isOpen = notice.change.isOpen;
    options.isVisible = notice.change.isVisible;
    options.isGuarded = notice.isGuarded;
    Tell([this] { listener.OnRoomChanged(); });
}

void KnownRoom::On(const PropertiesChanged& notice) {
    // `openWrites` has this player's own properties under `OfMyself`, not under its number, so the
    // notice must be looked up in the same way.
    const int owner = notice.player == myNumber ? SetProperties::OfMyself : notice.player;
    ValueTable changes = notice.changes;
    for (const auto& [name, value] : notice.changes) {
        const auto open = openWrites.find({owner, name});
        if (open == openWrites.end())
            continue;
        // Another's change to something still open came before ours and would undo it, so it is
        // dropped. Our own coming back only lowers the count: `Write` has applied it already, but
        // the listener still hears of it.
        if (notice.writer != myNumber)
            changes.erase(name);
        else if (--open->second == 0)
            openWrites.erase(open);
    }
    if (notice.writer != myNumber)
        ApplyChanges(PropertiesOf(owner), changes);
    if (!changes.empty())
        Tell([this, player = notice.player, changes] { listener.OnPropertiesChanged(player, changes); });
}

void KnownRoom::On(const NickChanged& notice) {
    Known(notice.player).nick = notice.nick;
    Tell([this, notice] { listener.OnPropertiesChanged(notice.player, {}); });
}

void KnownRoom::On(const PlayerEntered& notice) {
    players[notice.player.number] = notice.player;
    // Before `Enter` these notices only fill the table, without news.
    if (isInside)
        Tell([this, notice] { listener.OnPlayerEntered(notice.player); });
}

void KnownRoom::On(const PlayerLeft& notice) {
    if (notice.player == myNumber)
        throw BadMessage("news of this player's own leaving");
    // A copy, because the entry is erased before the queued news is told.
    const RoomPlayer leaver = Known(notice.player);
    players.erase(notice.player);
    Tell([this, leaver, notice] { listener.OnPlayerLeft(leaver, notice.why); });
    // The lowest number left is the master: when 1 leaves 1, 3 and 4, it is 3. When 4 leaves, the
    // master stays the same and there is no news.
    const int master = players.begin()->first;
    if (std::exchange(views.master, master) != master)
        Tell([this] { listener.OnMasterChanged(); });
}

void KnownRoom::On(const PlayerInScene& notice) {
    Known(notice.player).isInScene = true;
    Tell([this, notice] { listener.OnPlayerInScene(notice.player); });
}

void KnownRoom::On(const ObjectCreated& notice) {
    views.Add(notice.object);
    std::optional<ValueList> data;
    if (notice.data)
        data = UnpackValues(*notice.data, &references);
    listener.OnObjectCreated(notice.object, data);
}

void KnownRoom::On(const ObjectsDestroyed& notice) {
    for (const int view : notice.views) {
        Forget(view);
        Tell([this, view] { listener.OnObjectDestroyed(view); });
    }
}

void KnownRoom::On(const OwnerChanged& notice) {
    for (const int view : notice.views) {
        const auto open = openOwners.find(view);
        if (open != openOwners.end()) {
            // Only this player's own changes lower the count. The last of them goes on to the
            // comparison below, so an owner other than the one assumed by `SetOwner` is still put
            // right.
            if (notice.changer != myNumber || --open->second > 0)
                continue;
            openOwners.erase(open);
        }
        if (views.OwnerOf(view) == notice.owner || !views.Exists(view))
            continue;
        views.SetOwner(view, notice.owner);
        Tell([this, view] { listener.OnOwnerChanged(view); });
    }
}

void KnownRoom::On(const Called& notice) {
    if (notice.number < 0 || notice.number > std::ssize(methods))
        throw BadMessage("a method that has no name");
    // 0 means that the notice carries the name itself; otherwise 3 stands for `methods[2]`.
    const std::string method = notice.number == 0 ? notice.method : methods[std::size_t(notice.number - 1)];
    listener.OnCalled(
        {notice.sender, notice.view, method, UnpackValues(notice.arguments.bytes, &references)});
}

void KnownRoom::On(const VoiceSent& notice) {
    listener.OnVoice(notice.player, notice.sound.bytes);
}

void KnownRoom::TakeStates(const StatesSent& notice, double time) {
    for (std::string_view left = notice.states.bytes; !left.empty();) {
        const ViewState state = NextState(left);
        if (!views.Exists(state.view) || !views.Controls(notice.player, state.view))
            continue;
        Received& last = lastStates[state.view];
        // Times are compared only within one sender, so the first state from a new owner counts
        // whatever its time. After a state of 5.0, one of 4.9 from the same player is skipped.
        if (last.player == notice.player && last.time > time)
            continue;
        last = {notice.player, time};
        listener.OnState(state.view, time, UnpackValues(state.values, &references));
    }
}

RoomPlayer& KnownRoom::Known(int player) {
    const auto found = players.find(player);
    if (found == players.end())
        throw BadMessage("news of a player who is not here");
    return found->second;
}

ValueTable& KnownRoom::PropertiesOf(int player) {
    if (player == SetProperties::OfRoom)
        return options.properties;
    return player == SetProperties::OfMyself ? MyData().properties : Known(player).properties;
}

void KnownRoom::Forget(int view) {
    views.Remove(view);
    openOwners.erase(view);
    lastStates.erase(view);
}

void KnownRoom::ForgetObjects() {
    views.Clear();
    openOwners.clear();
    lastStates.clear();
}
