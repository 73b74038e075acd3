#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <unordered_map>

#include "engine/rooms/Allowance.h"
#include "engine/rooms/Outbox.h"
#include "engine/rooms/Room.h"

/// For all players of one room together who come from one address, its master aside: the master tells
/// newcomers the whole match, and its units fight.
struct GuestLimits {
    /// And two thirds of it in a rush. A fighting player sends 7 kB.
    double bytesPerSecond = 96 * 1024;
    /// And a hundred in a rush. To create an avatar can take the others' games 15 ms.
    double objectsPerSecond = 20;
    /// And five times as many in a rush. Some make the others' games look for a way or for all who are near;
    /// a fighting player sends less than a hundred.
    double callsPerSecond = 1'500;
    /// Of names and properties, and five times as many in a rush. For each, the others' games may dress an
    /// avatar or fill pages of the menu anew; a player changes a few in a second.
    double changesPerSecond = 60;
    /// Of less than a minute, and four in a rush; then the room is full for them. The master tells each
    /// newcomer the whole match, and its calls wait behind that.
    double shortVisitsPerSecond = 0.1;
};

/// What one client may send, in the long run and, ten times as much, in a rush.
struct SendingLimits {
    /// Five calls in a bundle count as one.
    double messagesPerSecond = 2'000;
    double bytesPerSecond = 512 * 1024;
    /// Of all clients together, into one room, and forty in a rush; for further ones it is full. Its players
    /// tell each newcomer the whole match, and would be dropped for what visitors make them send.
    double entriesPerSecond = 1;
    /// Into which a master takes its room, and five in a rush: each stops the games of all others for a
    /// while. On the way to a level there are two.
    double scenesPerSecond = 1;

    // What goes beyond these isn't refused, but waits. Only its sender is late, and the others hear each
    // other.

    /// Of all clients of one address, in bytes that the service sends for them, and a quarter of it in a
    /// rush.
    double workPerSecond = 4 * 1024 * 1024;
    GuestLimits guests;
    /// Of all clients of one address together, in open rooms whose masters are elsewhere; for further ones
    /// these are full. Nobody can take the places of all others, and a school class plays in rooms of its
    /// own.
    int placesAmongStrangers = 12;

    static SendingLimits None() {
        return {1e18, 1e18, 1e18, 1e18, 1e18, {1e18, 1e18, 1e18, 1e18, 1e18}, 1 << 30};
    }
};

/// A whole room service: its clients, the lobby and many rooms. It is told which messages arrive and how time
/// passes, and answers through its carrier, so it runs the same in a server, in a game and in a test.
class RoomHost {
public:
    explicit RoomHost(Carrier& carrier, SendingLimits limits = {});

    /// Connections have numbers from 1; one may be used again once it has ended. Those of one address share
    /// some limits.
    void Connect(int connection, unsigned address);
    void Receive(int connection, std::string_view message);
    /// Not needed for one that the carrier was told to drop.
    void Disconnect(int connection, Ending why);
    void Step(double seconds);
    /// Calls, objects and properties wait for this, so that many leave together.
    void Flush() { outbox.Flush(); }

    int ClientCount() const { return static_cast<int>(clients.size()); }
    int RoomCount() const { return static_cast<int>(rooms.size()); }
    /// What clients were dropped for since the last call, and how many each time.
    std::map<std::string, int> TakeOffences() { return std::exchange(offences, {}); }

private:
    /// Of one game, so that others never meet it.
    using RoomId = std::pair<std::string, std::string>;

    struct Guests {
        Allowance bytes, objects, calls, changes, shortVisits;
        /// How often one of them was taken out of the room, or not let in.
        int removals = 0;
    };

    /// What all clients of one address share.
    struct Origin {
        Allowance work;
        /// The size of their messages whose turn has not come.
        std::size_t late = 0;
    };

    struct Client {
        int connection;
        unsigned address;
        Allowance messages, bytes, scenes;
        std::shared_ptr<Origin> origin;
        double since;
        /// When its last message came.
        double heard = 0;
        /// Empty until it has said hello.
        std::string game;
        bool isWatching = false;
        Room* room = nullptr;
        int player = 0;
        /// Those whom it belongs to unless it is the master; a null pointer for who has created the room.
        Guests* guests = nullptr;
        /// By which it is known again; see Person.h.
        std::string pass;
        double entered = 0;
        /// In seconds: how long it has sent neither state nor call. What passes while nothing at all comes
        /// from it doesn't count, since a busy game says nothing for a while.
        double idle = 0;
        /// When it was last heard while it had the room's scene.
        double inScene = 0;
        /// What it was told of rooms of other versions.
        int elsewhere = 0;
        /// Messages whose turn has not come.
        std::deque<std::string> late;
    };

    /// Who was cut off, and until when the place is kept.
    struct Missed {
        unsigned address;
        double until;
    };

    struct Entry {
        std::unique_ptr<Room> room;
        Allowance newcomers;
        /// By their addresses.
        std::map<unsigned, Guests> guests;
        /// By their passes.
        std::map<std::string, Missed> missed;
        bool isListed = false;
        double opened = 0;
        /// Until then its changes wait.
        double nextListing = 0;
    };

    void On(Client& client, const Hello& hello);
    void On(Client& client, const WatchRooms& request);
    void On(Client& client, const AskTime& request);
    void On(Client& client, const CreateRoom& request);
    void On(Client& client, const JoinRoom& request);
    void On(Client& client, const JoinAnyRoom& request);
    void On(Client& client, const ReturnToRoom& request);
    void On(Client& client, const LeaveRoom&);
    void On(Client& client, const RemovePlayer& request);
    void On(Client& client, const LoadScene& request);

    /// Drops the client if what it has sent is an offence.
    void Judge(int connection, const std::function<void(Client& client)>& handle);
    /// Whose limits it shares; null outside of rooms, and for a master.
    static Guests* GuestsOf(const Client& client);
    /// False while it has to wait its turn.
    bool IsOnTime(const Client& client) const;
    void Postpone(Client& client, std::string_view message);
    std::string TakeLate(Client& client);
    void HandleLate();
    void Open(Client& client, std::string_view message);
    void Handle(Client& client, std::string_view message);
    void HandleInRoom(Room& room, int player, const Request& request);
    /// For what makes the service work more than its size suggests. Throws when the client can't afford it.
    void Charge(Client& client, double messages, double bytes = 0);
    Room* Find(const Client& client, const std::string& name);
    /// `ghost` is who the newcomer was until now, or 0.
    void Enter(Client& client, Room& room, const Newcomer& who, int ghost = 0);
    /// The player of the newcomer's last visit, when its connection broke and has not been missed yet; or 0.
    int FindGhost(const Room& room, const Newcomer& who) const;
    /// Anybody may enter, and its master is at another address.
    bool IsOfStrangers(const Room& room, unsigned address) const;
    /// Kept ones too, but without the one that the newcomer had in this room.
    int PlacesAmongStrangers(unsigned address, const Room& room, const std::string& pass, int ghost) const;
    void Refuse(Client& client, Refusal why);
    /// Out of its room, which ends with its last player.
    void Leave(Client& client, Ending why);
    void KeepPlaceOf(const Client& client, Room& room);
    /// In short visits: friends who mistype a password pay no more than that, and who comes back after every
    /// removal waits longer and longer.
    double CostOfRemoval(Guests& guests) const;
    /// Makes room for those who play.
    void RemoveIdlers();
    bool IsIdle(Client& client) const;
    void Drop(int connection, Ending why);
    void TellListChanges();
    void CountListed();
    /// Nothing if the client knows already.
    void TellElsewhere(Client& client);
    void SendListed(std::span<const int> connections, std::span<const ListedRoom> listed);
    void Send(const Client& client, const Notice& notice);

    Outbox outbox;
    SendingLimits limits;
    double now = 0;
    double nextListing = 0, nextSweep = 0;
    std::unordered_map<int, Client> clients;
    /// Those with messages whose turn has not come.
    std::set<int> late;
    std::unordered_map<unsigned, std::shared_ptr<Origin>> origins;
    /// Friends tell each other the names of rooms, and nobody hears capitals.
    struct IgnoringCase {
        bool operator()(const RoomId& one, const RoomId& other) const;
    };
    std::map<RoomId, Entry, IgnoringCase> rooms;
    /// How many rooms each game has lately listed; under no name, all together.
    std::map<std::string, int> listed;
    /// Listed rooms that have ended since the last listing.
    std::vector<RoomId> gone;
    std::map<std::string, int> offences;
};
