/*
 * Carries a player's wishes to the room service as requests, and turns the messages that come back
 * into changes of `room` and calls to the listener. Requests pass through `Send`, which either
 * bundles them or puts them on the link. Messages go from the link through `TakeNext` to `Take`,
 * which drops those that are void, sets aside those that need a loaded scene and hands on the
 * rest. `phase`, `isLoading` and `leaving` together decide what is accepted. Listener calls are
 * queued by `room.Tell` and made by `room.TellAll` in `Update`, so handlers finish their changes
 * before the listener sees them.
 */
#include "engine/rooms/RoomClient.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "engine/rooms/LocalService.h"

namespace {

constexpr double SecondsBetweenAsking = 1;
/// The service takes out of the room who does nothing. Some of these may be lost.
constexpr double SecondsBetweenSigns = 4;

int Thousandths(double time) {
    // Keeping 16 bits makes the value start again every 65.536 seconds: 70 seconds become 70000 &
    // 0xFFFF = 4464.
    return static_cast<int>(std::llround(time * 1000) & 0xFFFF);
}

/// The time near `now` that has these lowest bits.
double TimeNear(double now, int thousandths) {
    // The cast folds the difference into -32768 to 32767, which bridges the point where the stamps
    // start again. With `now` at 65.6 (stamp 64) and 65500 received, 65436 becomes -100, so the
    // result is 65.5. This holds for times less than about 32 seconds away.
    const auto away = static_cast<std::int16_t>(thousandths - Thousandths(now));
    return now + away / 1000.0;
}

}  // namespace

RoomClient::RoomClient(RoomListener& listener, const References& references)
    : listener(listener), references(references), room(listener, references) {}

RoomClient::~RoomClient() {
    SendBundle();
}

// The phase must be `Connecting` before the answer is taken, as `IsExpected` drops a `Welcome` in
// any other. With `nextAsking` at 0 the first question for the time goes out in the first `Update`
// that finds the client connected.
void RoomClient::Connect(std::unique_ptr<Link> newLink, const std::string& game) {
    Disconnect();
    link = std::move(newLink);
    nextAsking = 0;
    phase = Phase::Connecting;
    Send(Hello{.game = game});
}

void RoomClient::PlayOffline(const RoomOptions& newOptions) {
    Disconnect();
    auto service = std::make_unique<LocalService>(SendingLimits::None());
    // Steps the service by no time, so that it answers at once, and takes the answers without
    // telling the listener. Those calls stay queued until the next `Update`.
    const auto takeAnswer = [&] {
        service->Step(0);
        for (std::string message; Receive(message);)
            Take(message);
    };
    Connect(service->Connect(), "offline");
    // The `Welcome` has to be taken before a room is created, since `Enter` does nothing unless
    // the phase is `Connected`.
    takeAnswer();
    CreateRoom("", newOptions);
    takeAnswer();
    offline = std::move(service);
}

void RoomClient::Disconnect() {
    if (link)
        End(Ending::Left);
}

void RoomClient::Update(double seconds) {
    clock.Advance(seconds);
    SendBundle();
    std::erase_if(parting, [](const auto& old) { return old->HangUp(); });
    if (offline)
        offline->Step(seconds);
    // Makes the calls still queued from before this frame, such as those of `PlayOffline` or those
    // behind one that threw.
    room.TellAll();
    // An ended link is acted on once all that had arrived is taken, so its last messages still
    // count. `link` is tested after `TakeAll` because a bad message in there ends the connection
    // and resets it.
    if (TakeAll() && link && link->Ended()) {
        End(*link->Ended());
        room.TellAll();
    }
    if (IsConnected() && clock.Local() >= nextAsking) {
        nextAsking = clock.Local() + SecondsBetweenAsking;
        Send(AskTime{clock.Local()}, Delivery::State);
    }
}

void RoomClient::Flush() {
    SendBundle();
    // With no states to send, an empty `SendStates` serves as the sign that this player is still
    // there.
    if (!states.empty() || (IsInRoom() && !isLoading && clock.Local() >= nextSign))
        SendStates();
}

void RoomClient::WatchRooms(bool isWatching) {
    if (IsConnected())
        Send(::WatchRooms{isWatching});
}

void RoomClient::CreateRoom(const std::string& name, const RoomOptions& newOptions) {
    Enter(::CreateRoom{Introduction(), name, newOptions});
}

void RoomClient::JoinRoom(const std::string& name) {
    Enter(::JoinRoom{Introduction(), name});
}

void RoomClient::JoinAnyRoom() {
    Enter(::JoinAnyRoom{Introduction()});
}

void RoomClient::ReturnToRoom() {
    if (CanReturn())
        Enter(::ReturnToRoom{Introduction(), lostRoom, lostKey});
}

// Does not wait for the service: the client is free for another room at once. `leaving` counts the
// `RoomEnded` notices still due, and until they have come `IsExpected` drops what the old room
// sends.
void RoomClient::LeaveRoom() {
    if (!IsInRoom())
        return;
    Send(::LeaveRoom{});
    ++leaving;
    LetGoOfRoom(Ending::Left);
}

void RoomClient::SetNick(const std::string& nick) {
    room.SetNick(CleanName(nick));
    // Before entry is asked for, the nick is just kept, and `Introduction` brings it along. Once
    // that request is out, a change needs a message of its own.
    if (phase >= Phase::Entering)
        Send(::SetNick{nick});
}

void RoomClient::SetMyProperties(const ValueTable& changes) {
    SetProperties(::SetProperties::OfMyself, changes);
}

void RoomClient::SetRoomProperties(const ValueTable& changes) {
    if (IsInRoom())
        SetProperties(::SetProperties::OfRoom, changes);
}

void RoomClient::SetPlayerProperties(int player, const ValueTable& changes) {
    if (player == room.Me().number)
        SetMyProperties(changes);
    else if (room.IsMaster() && room.FindPlayer(player))
        SetProperties(player, changes);
}

void RoomClient::ChangeRoom(int maximum, bool isOpen, bool isVisible) {
    if (room.IsMaster())
        Send(::ChangeRoom{maximum, isOpen, isVisible});
}

void RoomClient::RemovePlayer(int player) {
    if (room.IsMaster())
        Send(::RemovePlayer{player});
}

void RoomClient::GuardRoom(bool isGuarded) {
    if (!room.IsMaster())
        return;
    room.Guard(isGuarded);
    Send(::GuardRoom{isGuarded});
}

void RoomClient::LetIn(int player) {
    if (room.IsMaster())
        Send(::LetIn{player});
}

void RoomClient::LoadScene(const std::string& name) {
    if (room.IsMaster())
        Send(::LoadScene{name});
}

bool RoomClient::IsSceneOutdated() {
    // Moves messages from the link to `arrived` without acting on them. `Receive` empties
    // `arrived` first, so their order stays as it was.
    for (std::string message; link && link->Receive(message);)
        arrived.push_back(std::move(message));
    return std::ranges::any_of(arrived, IsOfKind<Notice, SceneChanged>);
}

void RoomClient::SceneIsReady() {
    if (!IsInRoom() || !isLoading)
        return;
    // From here on `TakeNext` hands out what has waited, beginning with the next `Update`.
    isLoading = false;
    Send(::SceneIsReady{});
}

int RoomClient::Create(RoomObject object, const std::optional<ValueList>& data) {
    if (!IsInRoom())
        return 0;
    if (object.owner != room.Me().number && !(object.owner == 0 && room.IsMaster()))
        throw std::invalid_argument("Cannot create \"" + object.templateName +
                                    "\" for others: only the master creates objects of the room");
    object.view = room.FindFreeViews(object.views);
    // Goes before `room.Create`: if the packed data is too long, `Send` throws and the object is
    // not entered in the room.
    Send(CreateObject{object, data ? std::optional(PackValues(*data, &references)) : std::nullopt});
    room.Create(object);
    return object.view;
}

bool RoomClient::Destroy(int view) {
    const bool isAllowed = room.Destroy(view);
    if (isAllowed)
        Send(DestroyObject{view});
    return isAllowed;
}

bool RoomClient::SetOwner(int view, int owner) {
    const bool isAllowed = room.SetOwner(view, owner);
    if (isAllowed)
        Send(::SetOwner{view, owner});
    return isAllowed;
}

void RoomClient::CallOthers(int view, const std::string& method, const ValueList& arguments, Keep keep) {
    // Indexed by `Keep`, so the order here must match that of the enum.
    constexpr int receivers[] = {SendCall::ToOthers, SendCall::ToOthersAndLater, SendCall::ToOthersAndLatest};
    Call(receivers[static_cast<int>(keep)], view, method, arguments);
}

void RoomClient::CallMaster(int view, const std::string& method, const ValueList& arguments) {
    Call(SendCall::ToMaster, view, method, arguments);
}

void RoomClient::CallPlayer(int player, int view, const std::string& method, const ValueList& arguments) {
    // Player numbers share the receiver field with constants such as `SendCall::ToOthers`, so just
    // positive numbers pass as players.
    if (player > 0)
        Call(player, view, method, arguments);
}

std::size_t RoomClient::SendState(int view, const ValueList& state) {
    if (isLoading || !room.IsMine(view))
        return 0;
    const std::string values = PackValues(state, &references);
    constexpr std::size_t Head = 8;
    // Sends what has gathered when this state would no longer fit beside it. A state that is too
    // big by itself is still added, to an empty packet. `Head` is counted for every state: 92
    // bytes of values count as 100.
    if (!states.empty() && states.size() + values.size() + Head > PacketSize)
        SendStates();
    AddState(states, {view, values});
    return values.size() + Head;
}

void RoomClient::SendVoice(int group, std::string_view sound) {
    if (IsInRoom())
        Send(::SendVoice{group, {sound}}, Delivery::Voice);
}

void RoomClient::HearGroups(const std::vector<int>& groups) {
    if (IsInRoom())
        Send(::HearGroups{groups});
}

bool RoomClient::TakeAll() {
    for (std::string message; TakeNext(message);) {
        Take(message);
        // Telling after each message lets the listener answer before the next is taken; it may
        // load a scene and call `SceneIsReady` right here.
        room.TellAll();
        // By the time that a scene is loaded the next may be here. Without a frame between them, a master who
        // sends one after the other would keep this player from so much as leaving.
        if (!isLoading && IsOfKind<Notice, SceneChanged>(message))
            return false;
    }
    return true;
}

bool RoomClient::TakeNext(std::string& message) {
    // While loading, waiting messages must be left alone: `Take` would put them back at the end of
    // the queue, and the loop in `TakeAll` would not finish.
    if (isLoading || waiting.empty())
        return Receive(message);
    message = std::move(waiting.front());
    waiting.pop_front();
    return true;
}

bool RoomClient::Receive(std::string& message) {
    if (arrived.empty())
        return link && link->Receive(message);
    message = std::move(arrived.front());
    arrived.pop_front();
    return true;
}

void RoomClient::Take(const std::string& message) {
    try {
        if (Bundle::IsOne(message)) {
            const std::vector<std::string_view> messages = Bundle::Open(message);
            // The contents go in front, in their own order, because whatever is already in
            // `arrived` came after this bundle.
            arrived.insert(arrived.begin(), messages.begin(), messages.end());
            return;
        }
        const Notice notice = UnpackNotice(message);
        if (MustWait(notice))
            waiting.push_back(message);
        else if (IsExpected(notice))
            std::visit(
                [this](const auto& content) {
                    // Notices with an `On` in this class are handled here; the others go straight
                    // to the room.
                    if constexpr (requires { On(content); })
                        On(content);
                    else
                        room.On(content);
                },
                notice);
    } catch (const BadMessage&) {
        // Clears `arrived` and the link, so the loop in `TakeAll` finds nothing more to take.
        End(Ending::Misbehaved);
    }
}

bool RoomClient::IsExpected(const Notice& notice) const {
    if (std::holds_alternative<Welcome>(notice))
        return phase == Phase::Connecting;
    if (std::holds_alternative<TimeTold>(notice) || std::holds_alternative<RoomsListed>(notice) ||
        std::holds_alternative<::RoomsElsewhere>(notice))
        return true;
    if (std::holds_alternative<RoomEnded>(notice))
        return leaving > 0 || IsInRoom();
    // Stands after the test for `RoomEnded`, which has to get through to bring `leaving` back to
    // 0, and before those for the answers to an entry.
    if (leaving > 0)
        return false;
    if (std::holds_alternative<RoomEntered>(notice) || std::holds_alternative<EntryRefused>(notice))
        return phase == Phase::Entering;
    // `PlayerEntered` is accepted early, as it can come ahead of the `RoomEntered` that it belongs
    // to.
    return IsInRoom() || (phase == Phase::Entering && std::holds_alternative<PlayerEntered>(notice));
}

// Creation, destruction and change of owner wait in one queue with the calls on views of the
// scene, so a call can't overtake the object it is for. Other notices, such as those about
// players, are not held up.
bool RoomClient::MustWait(const Notice& notice) const {
    if (!isLoading || leaving > 0)
        return false;
    if (const Called* call = std::get_if<Called>(&notice))
        return !IsInEveryScene(call->view);
    return std::holds_alternative<ObjectCreated>(notice) ||
           std::holds_alternative<ObjectsDestroyed>(notice) || std::holds_alternative<OwnerChanged>(notice);
}

void RoomClient::On(const Welcome& notice) {
    clock.Start(notice.time);
    phase = Phase::Connected;
    room.Tell([this] { listener.OnConnected(); });
}

void RoomClient::On(const TimeTold& notice) {
    clock.Learn(notice.asked, notice.time);
}

void RoomClient::On(const RoomsListed& notice) {
    if (notice.isAnew)
        rooms.clear();
    // Names that are gone are removed before the changed ones are added, so a name in both lists
    // ends up listed.
    for (const std::string& name : notice.gone)
        std::erase_if(rooms, [&](const ListedRoom& known) { return known.name == name; });
    for (const ListedRoom& changed : notice.rooms) {
        const auto known = std::ranges::find(rooms, changed.name, &ListedRoom::name);
        if (known == rooms.end())
            rooms.push_back(changed);
        else
            *known = changed;
    }
    room.Tell([this] { listener.OnRoomListChanged(); });
}

void RoomClient::On(const ::RoomsElsewhere& notice) {
    elsewhere = notice.count;
    room.Tell([this] { listener.OnRoomListChanged(); });
}

void RoomClient::On(const EntryRefused& notice) {
    // Players may already have been noted while entering. `lostKey` stays, so a refused return can
    // be tried again.
    room.Leave();
    phase = Phase::Connected;
    room.Tell([this, notice] { listener.OnEntryRefused(notice.why); });
}

void RoomClient::On(const RoomEntered& notice) {
    room.Enter(notice);
    key = notice.key;
    lostKey.clear();
    isLoading = true;
    phase = Phase::InRoom;
}

void RoomClient::On(const RoomEnded& notice) {
    if (leaving > 0)
        --leaving;
    else
        LetGoOfRoom(notice.why);
}

void RoomClient::On(const SceneChanged& notice) {
    isLoading = true;
    // What waited or was gathered belongs to the scene that has just ended.
    waiting.clear();
    states.clear();
    // Leaves at once, behind any calls still in the bundle, so the service can tell requests made
    // before the change from those made after it.
    Send(FollowScene{});
    room.ChangeScene(notice.scene);
}

void RoomClient::On(const StatesSent& notice) {
    // States that come during loading are dropped rather than kept, as newer ones replace them.
    if (!isLoading)
        room.TakeStates(notice, TimeNear(clock.Time(), notice.time));
}

void RoomClient::Send(const Request& request, Delivery delivery) {
    const std::string message = Pack(request);
    if (message.size() > LongestRequest)
        throw std::length_error("A message of " + std::to_string(message.size()) +
                                " bytes is too long for the room service");
    if (delivery != Delivery::Reliable)
        return link->Send(delivery, message);
    if (bundle.IsTooFullFor(message))
        SendBundle();
    bundle.Add(message);
    // These kinds stay in the bundle until it is full, the frame is flushed or a request of
    // another kind follows. Such a request takes the whole bundle along, which keeps the order.
    if (!IsOfKind<Request, SendCall, CreateObject, DestroyObject, ::SetOwner, ::SetProperties>(message))
        SendBundle();
}

void RoomClient::SendBundle() {
    if (const std::optional<std::string> message = bundle.Take())
        link->Send(Delivery::Reliable, *message);
}

void RoomClient::SendStates() {
    // An object comes before its first state.
    SendBundle();
    Send(::SendStates{Thousandths(clock.Time()), {states}}, Delivery::State);
    states.clear();
    nextSign = clock.Local() + SecondsBetweenSigns;
}

void RoomClient::Enter(const Request& request) {
    if (phase != Phase::Connected)
        return;
    // If this throws because the request is too long, the phase is still `Connected` and another
    // entry can be asked for.
    Send(request);
    phase = Phase::Entering;
}

void RoomClient::Call(int receiver, int view, const std::string& method, const ValueList& arguments) {
    if (!IsInRoom())
        return;
    const std::string packed = PackValues(arguments, &references);
    Send(SendCall{receiver, view, method, {packed}});
}

void RoomClient::SetProperties(int player, const ValueTable& changes) {
    const bool isTold = phase >= Phase::Entering;
    room.Write(player, changes, isTold);
    if (isTold)
        Send(::SetProperties{player, changes});
}

void RoomClient::LetGoOfRoom(Ending why) {
    room.Leave();
    isLoading = false;
    waiting.clear();
    states.clear();
    phase = Phase::Connected;
    room.Tell([this, why] { listener.OnRoomLeft(why); });
}

// Needs a link. Requests still in the bundle go out first, while there is something to send them
// on.
void RoomClient::End(Ending why) {
    SendBundle();
    arrived.clear();
    if (IsInRoom()) {
        // Name and key are saved before `LetGoOfRoom` empties the room. Any ending but `Lost`
        // clears the key, and with it the way back. Outside a room both stay as they are, so a
        // failed attempt to reconnect does not spoil the return.
        lostRoom = room.Name();
        lostKey = why == Ending::Lost ? key : "";
        LetGoOfRoom(why);
    }
    // Also clears what was noted while entering, when the branch above is not taken.
    room.Leave();
    room.Tell([this, why] { listener.OnDisconnected(why); });
    phase = Phase::Apart;
    leaving = elsewhere = 0;
    rooms.clear();
    // A link that is not done yet moves to `parting`, where `Update` asks it again every frame
    // until it is.
    if (!link->HangUp())
        parting.push_back(std::move(link));
    link.reset();
    offline.reset();
}
