#pragma once

#include <string>
#include <string_view>
#include <variant>

#include "engine/rooms/RoomData.h"
#include "engine/rooms/Wire.h"

// What travels between the service and its clients. A message is the number of its kind in `Request` or
// `Notice`, then its fields; several may travel as a `Bundle`.
// Raise `ProtocolVersion` with every change to them or to `Wire`.

constexpr int ProtocolVersion = 4;

/// How a message travels. Each way keeps its own order.
enum class Delivery {
    /// Complete and in order.
    Reliable,
    /// May be lost or late: the newest counts.
    State,
    Voice
};

/// A request that is longer is an offence, so clients refuse to send it.
constexpr std::size_t LongestRequest = 128 * 1024;
/// The service takes care that none of its messages is longer.
constexpr std::size_t LongestNotice = 2 * LongestRequest;
/// Of all properties of one room or player; clients refuse to set more.
constexpr std::size_t LargestProperties = 64 * 1024;
/// What fits into one packet of the network. States and voice should: a lost piece costs the whole.
constexpr std::size_t PacketSize = 1200;

/// Clients of one game and version meet only each other.
struct Hello {
    int protocol = ProtocolVersion;
    std::string game;
    static void Fields(auto& wire, auto& it) { wire(it.protocol, it.game); }
};
/// Answered at once by all listed rooms, then by their changes.
struct WatchRooms {
    bool isWatching = true;
    static void Fields(auto& wire, auto& it) { wire(it.isWatching); }
};
struct AskTime {
    double sent = 0;
    static void Fields(auto& wire, auto& it) { wire(it.sent); }
};

/// Who wants to get into a room, in front of all requests to do so.
struct Newcomer {
    std::string nick;
    ValueTable properties;
    static void Fields(auto& wire, auto& it) { wire(it.nick, it.properties); }
};
struct CreateRoom {
    Newcomer who;
    /// The service finds one if it is empty.
    std::string name;
    RoomOptions options;
    static void Fields(auto& wire, auto& it) { wire(it.who, it.name, it.options); }
};
struct JoinRoom {
    Newcomer who;
    std::string name;
    static void Fields(auto& wire, auto& it) { wire(it.who, it.name); }
};
struct JoinAnyRoom {
    Newcomer who;
    static void Fields(auto& wire, auto& it) { wire(it.who); }
};
/// For somebody who was cut off; the key came with `RoomEntered`.
struct ReturnToRoom {
    Newcomer who;
    std::string name;
    std::string key;
    static void Fields(auto& wire, auto& it) { wire(it.who, it.name, it.key); }
};
struct LeaveRoom {
    static void Fields(auto&, auto&) {}
};

struct ChangeRoom {
    int maximum = 0;
    bool isOpen = true;
    bool isVisible = true;
    static void Fields(auto& wire, auto& it) { wire(it.maximum, it.isOpen, it.isVisible); }
};
struct RemovePlayer {
    int player = 0;
    static void Fields(auto& wire, auto& it) { wire(it.player); }
};
/// From the master of a guarded room: whoever enters it is a stranger until then.
struct LetIn {
    int player = 0;
    static void Fields(auto& wire, auto& it) { wire(it.player); }
};
/// From the master; without a guard all strangers are let in.
struct GuardRoom {
    bool isGuarded = true;
    static void Fields(auto& wire, auto& it) { wire(it.isGuarded); }
};
struct SetNick {
    std::string nick;
    static void Fields(auto& wire, auto& it) { wire(it.nick); }
};
struct SetProperties {
    static constexpr int OfRoom = 0, OfMyself = -1;
    int player = OfRoom;
    ValueTable changes;
    static void Fields(auto& wire, auto& it) { wire(it.player, it.changes); }
};

struct LoadScene {
    std::string scene;
    static void Fields(auto& wire, auto& it) { wire(it.scene); }
};
/// Has heard of the new scene: what comes after this belongs to it.
struct FollowScene {
    static void Fields(auto&, auto&) {}
};
struct SceneIsReady {
    static void Fields(auto&, auto&) {}
};

struct CreateObject {
    RoomObject object;
    /// None differs from an empty list.
    std::optional<std::string> data;
    static void Fields(auto& wire, auto& it) { wire(it.object, it.data); }
};
struct DestroyObject {
    int view = 0;
    static void Fields(auto& wire, auto& it) { wire(it.view); }
};
struct SetOwner {
    int view = 0;
    int owner = 0;
    static void Fields(auto& wire, auto& it) { wire(it.view, it.owner); }
};
struct SendCall {
    static constexpr int ToOthers = 0, ToOthersAndLater = -1, ToMaster = -2;
    /// Later joiners get it in place of the earlier one of that name, on that view.
    static constexpr int ToOthersAndLatest = -3;
    /// One of the above, or the number of a player.
    int receiver = ToOthers;
    int view = 0;
    std::string method;
    Packed arguments;
    static void Fields(auto& wire, auto& it) { wire(it.receiver, it.view, it.method, it.arguments); }
};
/// The states of several views, one behind the other: id, size, values. Without any it only says that the
/// sender is still there.
struct SendStates {
    /// Thousandths of a second on the shared clock, of which the lowest 16 bits travel.
    int time = 0;
    Packed states;
    static void Fields(auto& wire, auto& it) { wire(it.time, it.states); }
};
struct SendVoice {
    int group = 0;
    Packed sound;
    static void Fields(auto& wire, auto& it) { wire(it.group, it.sound); }
};
struct HearGroups {
    std::vector<int> groups;
    static void Fields(auto& wire, auto& it) { wire(it.groups); }
};

using Request = std::variant<Hello, WatchRooms, AskTime, CreateRoom, JoinRoom, JoinAnyRoom, ReturnToRoom,
                             LeaveRoom, ChangeRoom, RemovePlayer, SetNick, SetProperties, LoadScene,
                             FollowScene, SceneIsReady, CreateObject, DestroyObject, SetOwner, SendCall,
                             SendStates, SendVoice, HearGroups, LetIn, GuardRoom>;

struct Welcome {
    double time = 0;
    static void Fields(auto& wire, auto& it) { wire(it.time); }
};
struct TimeTold {
    double asked = 0;
    double time = 0;
    static void Fields(auto& wire, auto& it) { wire(it.asked, it.time); }
};
struct RoomsListed {
    /// Forget all rooms that were listed before.
    bool isAnew = false;
    std::vector<ListedRoom> rooms;
    std::vector<std::string> gone;
    static void Fields(auto& wire, auto& it) { wire(it.isAnew, it.rooms, it.gone); }
};
/// How many rooms would be listed to games of other versions.
struct RoomsElsewhere {
    int count = 0;
    static void Fields(auto& wire, auto& it) { wire(it.count); }
};

struct EntryRefused {
    Refusal why{};
    static void Fields(auto& wire, auto& it) { wire(it.why); }
};
/// Comes after a `PlayerEntered` for everybody who is in the room, the receiver included.
struct RoomEntered {
    std::string name;
    RoomOptions options;
    int myNumber = 0;
    std::string key;
    std::string scene;
    static void Fields(auto& wire, auto& it) { wire(it.name, it.options, it.myNumber, it.key, it.scene); }
};
struct RoomEnded {
    Ending why{};
    static void Fields(auto& wire, auto& it) { wire(it.why); }
};
struct RoomChanged {
    ChangeRoom change;
    bool isGuarded = false;
    static void Fields(auto& wire, auto& it) { wire(it.change, it.isGuarded); }
};
struct PropertiesChanged {
    int writer = 0;
    /// 0 for the room.
    int player = 0;
    ValueTable changes;
    static void Fields(auto& wire, auto& it) { wire(it.writer, it.player, it.changes); }
};
struct NickChanged {
    int player = 0;
    std::string nick;
    static void Fields(auto& wire, auto& it) { wire(it.player, it.nick); }
};
struct PlayerEntered {
    RoomPlayer player;
    static void Fields(auto& wire, auto& it) { wire(it.player); }
};
struct PlayerLeft {
    int player = 0;
    Ending why{};
    static void Fields(auto& wire, auto& it) { wire(it.player, it.why); }
};
struct SceneChanged {
    std::string scene;
    static void Fields(auto& wire, auto& it) { wire(it.scene); }
};
struct PlayerInScene {
    int player = 0;
    static void Fields(auto& wire, auto& it) { wire(it.player); }
};

struct ObjectCreated {
    RoomObject object;
    std::optional<std::string> data;
    static void Fields(auto& wire, auto& it) { wire(it.object, it.data); }
};
struct ObjectsDestroyed {
    std::vector<int> views;
    static void Fields(auto& wire, auto& it) { wire(it.views); }
};
struct OwnerChanged {
    /// Who has asked for it; 0 when a player has left.
    int changer = 0;
    std::vector<int> views;
    int owner = 0;
    static void Fields(auto& wire, auto& it) { wire(it.changer, it.views, it.owner); }
};
/// Gives a method the room's next number, from 1. Its name would be most of a call.
struct MethodNumbered {
    std::string method;
    static void Fields(auto& wire, auto& it) { wire(it.method); }
};
struct Called {
    Sender sender;
    int view = 0;
    /// With 0 the name follows.
    int number = 0;
    std::string method;
    Packed arguments;
    static void Fields(auto& wire, auto& it) {
        wire(it.sender, it.view, it.number);
        if (it.number == 0)
            wire(it.method);
        wire(it.arguments);
    }
};
struct StatesSent {
    int player = 0;
    int time = 0;
    Packed states;
    static void Fields(auto& wire, auto& it) { wire(it.player, it.time, it.states); }
};
struct VoiceSent {
    int player = 0;
    Packed sound;
    static void Fields(auto& wire, auto& it) { wire(it.player, it.sound); }
};

using Notice = std::variant<Welcome, TimeTold, RoomsListed, EntryRefused, RoomEntered, RoomEnded, RoomChanged,
                            PropertiesChanged, NickChanged, PlayerEntered, PlayerLeft, SceneChanged,
                            PlayerInScene, ObjectCreated, ObjectsDestroyed, OwnerChanged, MethodNumbered,
                            Called, StatesSent, VoiceSent, RoomsElsewhere>;

std::string Pack(const Request& request);
std::string Pack(const Notice& notice);
/// `Packed` fields point into the message. Throw `BadMessage`.
Request UnpackRequest(std::string_view message);
Notice UnpackNotice(std::string_view message);

/// Whether a packed `Request` or `Notice` is of one of these kinds.
template <class Message, class... Kinds>
bool IsOfKind(std::string_view message) {
    static const char marks[] = {static_cast<char>(Message(Kinds()).index())...};
    return !message.empty() && std::string_view(marks, sizeof...(Kinds)).find(message[0]) != message.npos;
}

/// One view's part of `SendStates`.
struct ViewState {
    int view = 0;
    std::string_view values;
};
void AddState(std::string& states, const ViewState& state);
/// The next part, which is then taken off the front.
ViewState NextState(std::string_view& states);
