#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

#include "engine/rooms/Carrier.h"
#include "engine/rooms/RoomHistory.h"
#include "engine/rooms/TableSize.h"
#include "engine/rooms/Views.h"

/// One room: its players, properties, scene and networked objects. Requests of players come in, notices for
/// all whom they concern go out. Its master is whoever has been in it longest.
class Room {
public:
    /// Throws `BadMessage` when no honest player asks for such a room.
    Room(std::string name, RoomOptions options, Carrier& carrier);

    /// Tells the newcomer all that others know, and the others about it. Gives it a number.
    int Enter(int connection, unsigned address, const Newcomer& who, const std::string& key);
    /// What belonged to the player goes or passes to the room.
    void Leave(int player, Ending why);
    /// For the player who comes back while the old connection has not been missed yet.
    void MakeWayFor(int ghost) {
        players.at(ghost).info.nick.clear();
        players.at(ghost).person = 0;
    }
    /// Does what a player asks for. Throws `BadMessage` for what no honest player asks.
    void Handle(int player, const Request& request);

    const std::string& Name() const { return name; }
    const RoomOptions& Options() const { return options; }
    int PlayerCount() const { return static_cast<int>(players.size()); }
    /// Also when the last places are kept for others.
    bool IsFullFor(const Newcomer& who) const;
    /// Keeps the place of a player who is about to go, if it can be known again.
    void KeepPlaceOf(int player, double until);
    void GiveUpPlaces(double now);
    /// The player with this key, or 0.
    int FindPlayer(const std::string& key) const;
    /// The player who is here with this newcomer's pass, or 0.
    int FindTwin(const Newcomer& who) const;
    /// Had this key and was cut off.
    bool Misses(const std::string& key) const { return lostKeys.contains(key); }
    /// The number of the player who acts for the room.
    int Master() const { return views.master; }
    /// 0 when the player is not here.
    int ConnectionOf(int player) const;
    /// Has been let in, if the room is guarded.
    bool IsLetIn(int player) const { return !players.at(player).isStranger; }
    bool IsInScene(int player) const { return players.at(player).info.isInScene; }

    /// The work of telling a newcomer everything, in bytes of history that would take as much.
    std::size_t WelcomeWeight() const;
    /// While all together keep too much for later joiners: the player here who keeps most. Otherwise 0.
    int Hoarder() const;

    ListedRoom Listing() const;
    /// The listing has changed since the last call.
    bool TakeListingChange() { return std::exchange(isListingChanged, false); }

private:
    struct Player {
        RoomPlayer info;
        std::string askedNick;
        TableSize tableSize;
        int connection = 0;
        std::string key;
        int person = 0;
        /// Scene changes that it has not followed yet: until then it speaks of things that are gone.
        int scenesBehind = 0;
        /// Those that it has created and that are still there.
        int objects = 0;
        std::set<int> voiceGroups;
        /// Waits for the master's word.
        bool isStranger = false;
        /// A stranger that has the room's scene, which others hear once it is let in.
        bool isReady = false;
    };

    /// Puts the person into the place of the pass; see Person.h.
    ValueTable Recognise(Player& player, ValueTable properties);
    /// Who comes second under a name gets a number behind it, so that players can be told apart.
    void GiveNick(Player& player, std::string_view asked);
    void On(Player& player, const ChangeRoom& change);
    void On(Player& player, const SetNick& request);
    void On(Player& player, const SetProperties& request);
    void On(Player& player, const LoadScene& request);
    void On(Player& player, const FollowScene&);
    void On(Player& player, const SceneIsReady&);
    void On(Player& player, const CreateObject& request);
    void On(Player& player, const DestroyObject& request);
    void On(Player& player, const SetOwner& request);
    void On(Player& player, const SendCall& call);
    void On(Player& player, const SendStates& request);
    void On(Player& player, const SendVoice& voice);
    void On(Player& player, const HearGroups& request);
    void On(Player& player, const LetIn& request);
    void On(Player& player, const GuardRoom& request);
    /// All else is for the service.
    template <class T>
    void On(Player&, const T&) {
        throw BadMessage("a request that makes no sense inside a room");
    }

    /// What a stranger does before it is let in: who it is, and its word to the master. The rest is void.
    static bool IsForStrangers(const Request& request);
    void Welcome(Player& stranger);
    /// All that others know of the networked objects.
    void TellObjects(const Player& joiner) const;
    /// Undoes a write, which only its writer has seen.
    void TakeBack(const Player& writer, PropertiesChanged write, const ValueTable& table) const;
    void Keep(RoomHistory::Entry entry);
    void Remove(int view);
    /// Of those who have gone, whoever has left most behind loses it, until the rest is little enough. All
    /// behind one address count as one, or a stranger would push out what others have made by coming again.
    /// Masters come last.
    void LimitRemains();
    /// 0 for a name that travels in full.
    int NumberOf(const std::string& method);

    void Send(const Player& receiver, const Notice& notice) const;
    void SendToAll(const Notice& notice) const { SendToOthers(0, notice); }
    void SendToOthers(int player, const Notice& notice) const;

    std::string name;
    RoomOptions options;
    TableSize tableSize;
    /// Of the room's properties, those that somebody else than the master wrote last.
    TableSize ofGuests;
    Carrier& carrier;
    std::map<int, Player> players;
    std::set<std::string> lostKeys;
    /// By their passes.
    std::map<std::string, int> persons;
    /// Persons who were cut off, and until when their places are kept.
    std::map<int, double> missed;
    std::set<int> goneMasters;
    /// Of all who have been here.
    std::map<int, unsigned> addresses;
    int lastNumber = 0;
    std::string scene;
    Views views;
    RoomHistory history;
    std::vector<std::string> methods;
    std::unordered_map<std::string, int> methodNumbers;
    bool isListingChanged = true;
};
