#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <unordered_map>
#include <utility>

#include "engine/rooms/Messages.h"
#include "engine/rooms/RoomListener.h"
#include "engine/rooms/Views.h"

/// What a client knows of its room. The service's notices keep it up to date; what the client itself has
/// changed reads back at once.
class KnownRoom {
public:
    KnownRoom(RoomListener& listener, const References& references)
        : listener(listener), references(references) {}

    const std::string& Name() const { return name; }
    /// Another number with every room that this player enters; 0 outside of rooms.
    int Visit() const { return isInside ? visits : 0; }
    /// With the current properties.
    const RoomOptions& Options() const { return options; }
    const std::string& Scene() const { return scene; }

    /// In the order of entering, the same for all.
    const std::map<int, RoomPlayer>& Players() const { return players; }
    /// A null pointer when nobody here has this number, or no longer.
    const RoomPlayer* FindPlayer(int number) const;
    /// Also while there is no room, then with the number 0.
    const RoomPlayer& Me() const { return isInside ? players.at(myNumber) : loner; }
    /// The number of the player who has been here longest; it acts for the room.
    int Master() const { return views.master; }
    bool IsMaster() const { return isInside && Master() == myNumber; }

    /// The number of a player, or 0 for the room.
    int OwnerOf(int view) const { return views.OwnerOf(view); }
    bool IsFree(int view) const { return views.IsFree(view); }
    /// Owned by this player, or by the room while this player is its master.
    bool IsMine(int view) const { return isInside && views.Controls(myNumber, view); }

    // ---- For the client that keeps it

    void Enter(const RoomEntered& notice);
    /// Also when it did not come to entering.
    void Leave();
    void ChangeScene(const std::string& newScene);
    /// The listener hears it when the client says so: after the message that is being taken in.
    void Tell(std::function<void()> news) { untold.push_back(std::move(news)); }
    void TellAll();

    void SetNick(const std::string& nick) { MyData().nick = nick; }
    /// `player` as in `SetProperties`. The service answers only what it `isTold`.
    void Write(int player, const ValueTable& changes, bool isTold);
    /// Finds the ids for an object that this player creates.
    int FindFreeViews(int count);
    void Guard(bool isGuarded) { options.isGuarded = isGuarded; }
    void Create(const RoomObject& object) { views.Add(object); }
    /// Both are false, and nothing changes, when this player may not.
    bool Destroy(int view);
    bool SetOwner(int view, int owner);

    void On(const RoomChanged& notice);
    void On(const PropertiesChanged& notice);
    void On(const NickChanged& notice);
    void On(const PlayerEntered& notice);
    void On(const PlayerLeft& notice);
    void On(const PlayerInScene& notice);
    void On(const ObjectCreated& notice);
    void On(const ObjectsDestroyed& notice);
    void On(const OwnerChanged& notice);
    void On(const MethodNumbered& notice) { methods.push_back(notice.method); }
    void On(const Called& notice);
    void On(const VoiceSent& notice);
    void TakeStates(const StatesSent& notice, double time);

private:
    RoomPlayer& MyData() { return isInside ? players.at(myNumber) : loner; }
    RoomPlayer& Known(int player);
    /// By the number that `SetProperties` knows them by.
    ValueTable& PropertiesOf(int player);
    void Forget(int view);
    void ForgetObjects();

    RoomListener& listener;
    const References& references;
    std::deque<std::function<void()>> untold;

    bool isInside = false;
    int visits = 0;
    std::string name;
    RoomOptions options;
    std::string scene;
    std::map<int, RoomPlayer> players;
    int myNumber = 0;
    /// This player while it is in no room.
    RoomPlayer loner;
    Views views;
    /// By their numbers, from 1.
    std::vector<std::string> methods;
    int nextView = 0;

    /// How many of this client's changes the service has not confirmed. Until it has, changes by others to
    /// the same thing are older, and are left out.
    std::map<std::pair<int, std::string>, int> openWrites;
    std::map<int, int> openOwners;

    struct Received {
        int player;
        double time;
    };
    std::unordered_map<int, Received> lastStates;
};
