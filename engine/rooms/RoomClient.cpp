#include "engine/rooms/RoomClient.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "engine/rooms/LocalService.h"

namespace {

constexpr double SecondsBetweenAsking = 1;

int Thousandths(double time) {
    return static_cast<int>(std::llround(time * 1000) & 0xFFFF);
}

/// The time near `now` that has these lowest bits.
double TimeNear(double now, int thousandths) {
    const auto away = static_cast<std::int16_t>(thousandths - Thousandths(now));
    return now + away / 1000.0;
}

/// Of the room itself; the service's other notices concern the client wherever it is.
bool IsAboutRoom(const Notice& notice) {
    return !std::holds_alternative<RoomEnded>(notice) && !std::holds_alternative<TimeTold>(notice) &&
           !std::holds_alternative<RoomsListed>(notice);
}

}  // namespace

RoomClient::RoomClient(RoomListener& listener, const References& references)
    : listener(listener), references(references) {}

RoomClient::~RoomClient() = default;

void RoomClient::Connect(std::unique_ptr<Link> newLink, const std::string& game) {
    Disconnect();
    link = std::move(newLink);
    nextAsking = 0;
    phase = Phase::Connecting;
    Send(Hello{.game = game});
}

void RoomClient::PlayOffline(const RoomOptions& newOptions) {
    Disconnect();
    auto service = std::make_unique<LocalService>();
    Connect(service->Connect(), "offline");
    Send(::CreateRoom{Introduction(), "", newOptions});
    service->Step(0);
    std::string message;
    while (link->Receive(message))
        Take(message);
    offline = std::move(service);
}

void RoomClient::Disconnect() {
    if (link)
        End(Ending::Left);
}

void RoomClient::Update(double seconds) {
    clock.Advance(seconds);
    if (offline)
        offline->Step(seconds);
    TellAll();
    std::string message;
    while (!isLoading && !waiting.empty()) {
        message = std::move(waiting.front());
        waiting.pop_front();
        Take(message);
        TellAll();
    }
    while (link && link->Receive(message)) {
        Take(message);
        TellAll();
    }
    if (link && link->Ended()) {
        End(*link->Ended());
        TellAll();
    }
    if (IsConnected() && clock.Local() >= nextAsking) {
        nextAsking = clock.Local() + SecondsBetweenAsking;
        Send(AskTime{clock.Local()}, Delivery::State);
    }
}

void RoomClient::Flush() {
    if (!states.empty())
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

void RoomClient::LeaveRoom() {
    if (!IsInRoom())
        return;
    Send(::LeaveRoom{});
    ++leaving;
    ForgetRoom();
    phase = Phase::Connected;
    Tell([this] { listener.OnRoomLeft(Ending::Left); });
}

const RoomPlayer* RoomClient::FindPlayer(int number) const {
    const auto found = players.find(number);
    return found == players.end() ? nullptr : &found->second;
}

const RoomPlayer& RoomClient::Me() const {
    return IsInRoom() ? players.at(myNumber) : loner;
}

void RoomClient::SetNick(const std::string& nick) {
    MyData().nick = CleanName(nick);
    if (phase >= Phase::Entering)
        Send(::SetNick{nick});
}

void RoomClient::SetMyProperties(const ValueTable& changes) {
    SetProperties(::SetProperties::OfMyself, MyData().properties, changes);
}

void RoomClient::SetRoomProperties(const ValueTable& changes) {
    if (IsInRoom())
        SetProperties(::SetProperties::OfRoom, options.properties, changes);
}

void RoomClient::SetPlayerProperties(int player, const ValueTable& changes) {
    if (IsInRoom() && player == myNumber)
        SetMyProperties(changes);
    else if (IsMaster() && players.contains(player))
        SetProperties(player, players.at(player).properties, changes);
}

void RoomClient::ChangeRoom(int maximum, bool isOpen, bool isVisible) {
    if (IsMaster())
        Send(::ChangeRoom{maximum, isOpen, isVisible});
}

void RoomClient::RemovePlayer(int player) {
    if (IsMaster())
        Send(::RemovePlayer{player});
}

void RoomClient::LoadScene(const std::string& name) {
    if (IsMaster())
        Send(::LoadScene{name});
}

void RoomClient::SceneIsReady() {
    if (!IsInRoom() || !isLoading)
        return;
    isLoading = false;
    Send(::SceneIsReady{});
}

int RoomClient::Create(RoomObject object, const std::optional<ValueList>& data) {
    if (!IsInRoom())
        return 0;
    if (object.owner != myNumber && !(object.owner == 0 && IsMaster()))
        throw std::invalid_argument("Cannot create \"" + object.templateName +
                                    "\" for others: only the master creates objects of the room");
    object.view = FindFreeViews(object.views);
    Send(CreateObject{object, data ? std::optional(PackValues(*data, &references)) : std::nullopt});
    views.Add(object);
    return object.view;
}

int RoomClient::FindFreeViews(int count) {
    constexpr int All = FirstViewOf(1);
    // Round and round, so that a late call to something gone does not meet something new.
    for (int tries = 0; tries < All; ++tries) {
        nextView = nextView + count > All ? 0 : nextView;
        const int view = FirstViewOf(myNumber) + nextView;
        int free = 0;
        while (free < count && !views.Exists(view + free))
            ++free;
        nextView += free + 1;
        if (free == count)
            return view;
    }
    throw std::length_error("This player has created too many networked objects");
}

bool RoomClient::Destroy(int view) {
    if (!IsInRoom() || !views.Exists(view) || !views.MayDestroy(myNumber, view))
        return false;
    Send(DestroyObject{view});
    Forget(view);
    return true;
}

bool RoomClient::SetOwner(int view, int owner) {
    if (!IsInRoom() || !views.Exists(view) || !views.MayTake(myNumber, view))
        return false;
    Send(::SetOwner{view, owner});
    views.SetOwner(view, owner);
    ++openOwners[view];
    return true;
}

void RoomClient::CallOthers(int view, const std::string& method, const ValueList& arguments, Keep keep) {
    Call(keep == Keep::No ? SendCall::ToOthers : SendCall::ToOthersAndLater, view, method, arguments);
}

void RoomClient::CallMaster(int view, const std::string& method, const ValueList& arguments) {
    Call(SendCall::ToMaster, view, method, arguments);
}

void RoomClient::CallPlayer(int player, int view, const std::string& method, const ValueList& arguments) {
    if (player > 0)
        Call(player, view, method, arguments);
}

void RoomClient::SendState(int view, const ValueList& state) {
    if (isLoading || !IsMine(view))
        return;
    const std::string values = PackValues(state, &references);
    constexpr std::size_t Head = 8;
    if (!states.empty() && states.size() + values.size() + Head > PacketSize)
        SendStates();
    AddState(states, {view, values});
}

void RoomClient::SendVoice(int group, std::string_view sound) {
    if (IsInRoom())
        Send(::SendVoice{group, {sound}}, Delivery::Voice);
}

void RoomClient::HearGroups(const std::vector<int>& groups) {
    if (IsInRoom())
        Send(::HearGroups{groups});
}

void RoomClient::Take(const std::string& message) {
    try {
        const Notice notice = UnpackNotice(message);
        if (MustWait(notice))
            waiting.push_back(message);
        else if (leaving == 0 || !IsAboutRoom(notice))
            std::visit([this](const auto& content) { On(content); }, notice);
    } catch (const BadMessage&) {
        End(Ending::Misbehaved);
    }
}

bool RoomClient::MustWait(const Notice& notice) const {
    if (!isLoading || leaving > 0)
        return false;
    if (const Called* call = std::get_if<Called>(&notice))
        return !IsInEveryScene(call->view);
    return std::holds_alternative<ObjectCreated>(notice) || std::holds_alternative<ObjectsDestroyed>(notice) ||
           std::holds_alternative<OwnerChanged>(notice);
}

void RoomClient::TellAll() {
    while (!untold.empty()) {
        const auto news = std::move(untold.front());
        untold.pop_front();
        news();
    }
}

void RoomClient::On(const Welcome& notice) {
    clock.Start(notice.time);
    phase = Phase::Connected;
    Tell([this] { listener.OnConnected(); });
}

void RoomClient::On(const TimeTold& notice) {
    clock.Learn(notice.asked, notice.time);
}

void RoomClient::On(const RoomsListed& notice) {
    if (notice.isAnew)
        rooms.clear();
    for (const std::string& name : notice.gone)
        std::erase_if(rooms, [&](const ListedRoom& known) { return known.name == name; });
    for (const ListedRoom& changed : notice.rooms) {
        const auto known = std::ranges::find(rooms, changed.name, &ListedRoom::name);
        if (known == rooms.end())
            rooms.push_back(changed);
        else
            *known = changed;
    }
    Tell([this] { listener.OnRoomListChanged(); });
}

void RoomClient::On(const EntryRefused& notice) {
    phase = Phase::Connected;
    openWrites.clear();
    Tell([this, notice] { listener.OnEntryRefused(notice.why); });
}

void RoomClient::On(const RoomEntered& notice) {
    roomName = notice.name;
    options = notice.options;
    key = notice.key;
    lostKey.clear();
    myNumber = notice.myNumber;
    for (const RoomPlayer& player : notice.players)
        players[player.number] = player;
    // The service may not know yet what was set since the request.
    players[myNumber].nick = loner.nick;
    players[myNumber].properties = loner.properties;
    views.master = players.begin()->first;
    scene = notice.scene;
    ForgetScene();
    nextView = 0;
    phase = Phase::InRoom;
    Tell([this] { listener.OnRoomEntered(); });
}

void RoomClient::On(const RoomEnded& notice) {
    if (leaving > 0) {
        --leaving;
        return;
    }
    ForgetRoom();
    phase = Phase::Connected;
    Tell([this, notice] { listener.OnRoomLeft(notice.why); });
}

void RoomClient::On(const RoomChanged& notice) {
    options.maximum = notice.change.maximum;
    options.isOpen = notice.change.isOpen;
    options.isVisible = notice.change.isVisible;
    Tell([this] { listener.OnRoomChanged(); });
}

void RoomClient::On(const PropertiesChanged& notice) {
    const bool isOfRoom = notice.player == ::SetProperties::OfRoom;
    const int owner = notice.player == myNumber ? ::SetProperties::OfMyself : notice.player;
    ValueTable& table = isOfRoom ? options.properties : players.at(notice.player).properties;
    ValueTable changes = notice.changes;
    for (const auto& [name, value] : notice.changes) {
        const auto open = openWrites.find({owner, name});
        if (open == openWrites.end())
            continue;
        if (notice.writer != myNumber)
            changes.erase(name);
        else if (--open->second == 0)
            openWrites.erase(open);
    }
    if (notice.writer != myNumber)
        ApplyChanges(table, changes);
    if (!changes.empty())
        Tell([this, player = notice.player, changes] { listener.OnPropertiesChanged(player, changes); });
}

void RoomClient::On(const NickChanged& notice) {
    if (notice.player != myNumber)
        players.at(notice.player).nick = notice.nick;
    Tell([this, notice] { listener.OnPropertiesChanged(notice.player, {}); });
}

void RoomClient::On(const PlayerEntered& notice) {
    players[notice.player.number] = notice.player;
    Tell([this, notice] { listener.OnPlayerEntered(notice.player); });
}

void RoomClient::On(const PlayerLeft& notice) {
    const RoomPlayer leaver = players.at(notice.player);
    players.erase(notice.player);
    Tell([this, leaver, notice] { listener.OnPlayerLeft(leaver, notice.why); });
    const int master = players.begin()->first;
    if (std::exchange(views.master, master) != master)
        Tell([this] { listener.OnMasterChanged(); });
}

void RoomClient::On(const SceneChanged& notice) {
    scene = notice.scene;
    ForgetScene();
    for (auto& [number, player] : players)
        player.isInScene = false;
    Send(FollowScene{});
    Tell([this] { listener.OnSceneChanged(); });
}

void RoomClient::On(const PlayerInScene& notice) {
    players.at(notice.player).isInScene = true;
    Tell([this, notice] { listener.OnPlayerInScene(notice.player); });
}

void RoomClient::On(const ObjectCreated& notice) {
    views.Add(notice.object);
    std::optional<ValueList> data;
    if (notice.data)
        data = UnpackValues(*notice.data, &references);
    listener.OnObjectCreated(notice.object, data);
}

void RoomClient::On(const ObjectsDestroyed& notice) {
    for (const int view : notice.views) {
        Forget(view);
        Tell([this, view] { listener.OnObjectDestroyed(view); });
    }
}

void RoomClient::On(const OwnerChanged& notice) {
    for (const int view : notice.views) {
        const auto open = openOwners.find(view);
        if (open != openOwners.end()) {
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

void RoomClient::On(const Called& notice) {
    listener.OnCalled(
        {notice.sender, notice.view, notice.method, UnpackValues(notice.arguments.bytes, &references)});
}

void RoomClient::On(const StatesSent& notice) {
    const double time = TimeNear(clock.Time(), notice.time);
    for (std::string_view left = notice.states.bytes; !left.empty() && !isLoading;) {
        const ViewState state = NextState(left);
        if (!views.Exists(state.view) || !views.Controls(notice.player, state.view))
            continue;
        Received& last = lastStates[state.view];
        if (last.player == notice.player && last.time > time)
            continue;
        last = {notice.player, time};
        listener.OnState(state.view, time, UnpackValues(state.values, &references));
    }
}

void RoomClient::On(const VoiceSent& notice) {
    listener.OnVoice(notice.player, notice.sound.bytes);
}

void RoomClient::Send(const Request& request, Delivery delivery) {
    const std::string message = Pack(request);
    if (message.size() > LongestRequest)
        throw std::length_error("A message of " + std::to_string(message.size()) +
                                " bytes is too long for the room service");
    link->Send(delivery, message);
}

void RoomClient::SendStates() {
    Send(::SendStates{Thousandths(clock.Time()), {states}}, Delivery::State);
    states.clear();
}

void RoomClient::Enter(const Request& request) {
    if (phase != Phase::Connected)
        return;
    Send(request);
    phase = Phase::Entering;
}

void RoomClient::Call(int receiver, int view, const std::string& method, const ValueList& arguments) {
    if (!IsInRoom())
        return;
    const std::string packed = PackValues(arguments, &references);
    Send(SendCall{receiver, view, method, {packed}});
}

void RoomClient::SetProperties(int player, ValueTable& table, const ValueTable& changes) {
    ValueTable changed = table;
    ApplyChanges(changed, changes);
    if (PackedSize(changed) > LargestProperties)
        throw std::length_error("The properties of a room or player take too much room");
    table = std::move(changed);
    if (phase < Phase::Entering)
        return;
    Send(::SetProperties{player, changes});
    for (const auto& [name, value] : changes)
        ++openWrites[{player, name}];
}

void RoomClient::Forget(int view) {
    views.Remove(view);
    openOwners.erase(view);
    lastStates.erase(view);
}

void RoomClient::ForgetScene() {
    views.Clear();
    waiting.clear();
    openOwners.clear();
    lastStates.clear();
    states.clear();
    isLoading = true;
}

void RoomClient::ForgetRoom() {
    loner = players.at(myNumber);
    loner.number = 0;
    loner.isInScene = false;
    players.clear();
    openWrites.clear();
    ForgetScene();
    isLoading = false;
    views.master = 0;
    scene.clear();
}

void RoomClient::End(Ending why) {
    if (IsInRoom()) {
        lostRoom = roomName;
        lostKey = why == Ending::Lost ? key : "";
        ForgetRoom();
        Tell([this, why] { listener.OnRoomLeft(why); });
    }
    Tell([this, why] { listener.OnDisconnected(why); });
    phase = Phase::Apart;
    leaving = 0;
    openWrites.clear();
    rooms.clear();
    link.reset();
    offline.reset();
}
