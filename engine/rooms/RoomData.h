#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/classes/Value.h"
#include "engine/maths/Quaternion.h"

// What the service and its clients tell each other about rooms, players and objects.

/// Why somebody does not get into a room.
enum class Refusal { NameTaken, NoSuchRoom, NoneOpen, Closed, Full };

/// Why somebody is no longer in a room, or no longer connected.
enum class Ending {
    Left,
    /// Taken out of the room by its master, or for doing nothing in it.
    Removed,
    /// Nothing has been heard from the other side for a while, or ever.
    Lost,
    /// The other side speaks another version of the protocol.
    OtherVersion,
    /// Sent what no honest peer sends, or far too much.
    Misbehaved,
    /// The service is shutting down.
    ServiceEnded
};

struct RoomOptions {
    /// Players at once; 0 for as many as the service allows.
    int maximum = 0;
    /// Others may enter.
    bool isOpen = true;
    /// Listed in the lobby, and found by those who want any room.
    bool isVisible = true;
    /// Whoever enters learns only the names and properties of the others, and they its own, until the master
    /// lets it in.
    bool isGuarded = false;
    ValueTable properties;
    /// The names of the properties that the lobby shows: at most 64, of which it shows those that have a
    /// value, up to 1.5 kB in all.
    std::vector<std::string> listed;

    static void Fields(auto& wire, auto& it) {
        wire(it.maximum, it.isOpen, it.isVisible, it.isGuarded, it.properties, it.listed);
    }
};

/// A room as the lobby shows it. All of this comes from other players: show it, but expect anything.
struct ListedRoom {
    std::string name;
    int players = 0;
    int maximum = 0;
    bool isOpen = true;
    ValueTable properties;

    static void Fields(auto& wire, auto& it) {
        wire(it.name, it.players, it.maximum, it.isOpen, it.properties);
    }
};

struct RoomPlayer {
    /// From 1, in the order of entering; never given twice in one room. 0 outside of rooms.
    int number = 0;
    std::string nick;
    ValueTable properties;
    /// Has the room's scene loaded.
    bool isInScene = false;

    static void Fields(auto& wire, auto& it) { wire(it.number, it.nick, it.properties, it.isInScene); }
};

/// A networked object that was created in a room, for all who are in it and who will come.
struct RoomObject {
    /// The id of its first view. `RoomClient::Create` fills it in.
    int view = 0;
    /// How many views the object has, itself and below it; their ids follow each other.
    int views = 1;
    std::string templateName;
    Vector3 position;
    Quaternion rotation;
    /// The number of a player, or 0 for the room.
    int owner = 0;
    /// Passes to the room when its owner goes; otherwise it goes too.
    bool outlivesOwner = false;
    /// Every player may take it over, but only its creator and the master end it.
    bool isFree = false;

    static void Fields(auto& wire, auto& it) {
        wire(it.view, it.views, it.templateName, it.position, it.rotation, it.owner, it.outlivesOwner,
             it.isFree);
    }
};

/// Who has sent a call, and what it was at that moment. The service says so, not the sender.
struct Sender {
    int player = 0;
    bool isMaster = false;
    /// Owned the view, or acted for the room as its master.
    bool isOwner = false;

    static void Fields(auto& wire, auto& it) { wire(it.player, it.isMaster, it.isOwner); }
};

/// Changes some entries of a table: a none takes its entry away.
void ApplyChanges(ValueTable& table, const ValueTable& changes);

/// A name that others will read, without characters that cannot be seen or that turn lines around, and cut
/// when it is very long.
std::string CleanName(std::string_view name);
