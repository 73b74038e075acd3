#pragma once

#include <map>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/rooms/Allowance.h"
#include "engine/rooms/Outbox.h"
#include "engine/rooms/Room.h"

/// What one client may send, in the long run and, ten times as much, in a rush.
struct SendingLimits {
    /// Five calls in a bundle count as one.
    double messagesPerSecond = 2'000;
    double bytesPerSecond = 512 * 1024;
    /// Of all clients together, into one room, and forty in a rush; for further ones it is full. Its players
    /// tell each newcomer the whole match, and would be dropped for what visitors make them send.
    double entriesPerSecond = 1;

    static SendingLimits None() { return {1e18, 1e18, 1e18}; }
};

/// A whole room service: its clients, the lobby and many rooms. It is told which messages arrive and how time
/// passes, and answers through its carrier, so it runs the same in a server, in a game and in a test.
class RoomHost {
public:
    explicit RoomHost(Carrier& carrier, SendingLimits limits = {});

    /// Connections have numbers from 1; one may be used again once it has ended.
    void Connect(int connection);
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

    struct Client {
        int connection;
        Allowance messages, bytes;
        double since;
        /// Empty until it has said hello.
        std::string game;
        bool isWatching = false;
        Room* room = nullptr;
        int player = 0;
    };

    struct Entry {
        std::unique_ptr<Room> room;
        Allowance newcomers;
        bool isListed = false;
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

    void Handle(Client& client, std::string_view message);
    void HandleInRoom(Room& room, int player, const Request& request);
    /// For what makes the service work more than its size suggests. Throws when the client can't afford it.
    void Charge(Client& client, double messages, double bytes = 0);
    Room* Find(const Client& client, const std::string& name);
    void Enter(Client& client, Room& room, const Newcomer& who);
    void Refuse(const Client& client, Refusal why);
    /// Out of its room, which ends with its last player.
    void Leave(Client& client, Ending why);
    void Drop(int connection, Ending why);
    void TellListChanges();
    void SendListed(const Client& client, std::span<const ListedRoom> listed);
    void Send(const Client& client, const Notice& notice);

    Outbox outbox;
    SendingLimits limits;
    double now = 0;
    double nextListing = 0;
    std::unordered_map<int, Client> clients;
    std::map<RoomId, Entry> rooms;
    /// Listed rooms that have ended since the last listing.
    std::vector<RoomId> gone;
    std::map<std::string, int> offences;
};
