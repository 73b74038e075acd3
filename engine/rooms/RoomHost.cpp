/*
 * Runs the rooms of many games for their connected clients. Receive charges a message and opens it
 * at once, or queues it when an allowance of its address is used up; Step works the queue off
 * later. Open splits a bundle, and Handle gives each request to an `On` here or to the client's
 * room. A BadMessage thrown on the way is caught in Judge and ends the connection, so a client may
 * be gone after handling. Step also moves `now`, the clock behind the allowances and deadlines,
 * and about once a second clears up and tells watchers what has changed.
 */
#include "engine/rooms/RoomHost.h"

#include "engine/rooms/Person.h"
#include "engine/text/Guid.h"
#include "engine/text/Utf8.h"

namespace {

// In seconds at the full rate: with Rush, 10 seconds' worth may come at once.
constexpr double Rush = 10, RushOfEntries = 40, RushOfScenes = 5, RushOfWork = 0.25;
/// Of guests: for how many seconds at the full rate.
constexpr double RushOfBytes = 2.0 / 3, RushOfObjects = 5, RushOfCalls = 5, RushOfChanges = 5,
                 RushOfVisits = 40;
/// In bytes: whoever has more waiting than this is not just in a hurry.
constexpr std::size_t MostLate = 16 * 1024 * 1024;
/// Getting into rooms makes the service work and others listen, so it counts as many messages.
constexpr double EntryCost = 200;
/// And as one more for so much of the room's `WelcomeWeight`.
constexpr double ToldForMessage = 4096;
/// To be refused: who may not get in must not ask again and again.
constexpr double RefusalCost = 100;
// A bundle is charged as one message on arrival, and its parts come on top: one with ten calls
// costs 1 + 10 * 0.2 = 3 messages.
constexpr double BundledCallCost = 0.2;
/// So that even a master creates no more than 400 objects a second, and ten times as many in a rush.
constexpr double CreationCost = 5;
/// For each room that a request has to look through, and for each that it is told of.
constexpr double SearchCost = 0.05;
constexpr double ListingCost = 1;
/// And one more for so many bytes of its properties.
constexpr double ListedForMessage = 256;
constexpr double SecondsToSayHello = 10;
constexpr double ShortVisit = 60;
/// So long a place is kept for who was cut off. Not after a short visit, or one client could fill a room by
/// itself.
constexpr double SecondsToComeBack = 90;
/// Of removals from a room, for all of one address who are not in it: so many cost no more than any short
/// visit. Each further one costs as much as this more than the last, up to ten minutes' worth.
constexpr int CheapRemovals = 2;
constexpr double CostOfFurtherRemoval = 6, HighestCostOfRemoval = 60;
/// In a room with others. Games send something every few seconds; a slow one may load a map for minutes.
constexpr double LongestRest = 30, LongestLoading = 5 * 60;
constexpr double SecondsBetweenListings = 1, SecondsBetweenSweeps = 60;
/// Of what the lobby shows of a room, when it changes all the time. Games show 400 bytes.
constexpr double ListedBytesPerSecond = 256;
/// Honest clients ask for the time once a second.
constexpr double SecondsUntilSilent = 3;
constexpr std::size_t LongestGame = 100;
/// No game is called so.
constexpr const char* AllGames = "";
constexpr std::size_t RoomsInOneNotice = 50;

/// Empty without one.
std::string PassBrought(const Newcomer& who) {
    const auto pass = who.properties.find(PassProperty);
    // A property of that name that is not text counts as no pass.
    const std::string* text =
        pass == who.properties.end() ? nullptr : std::get_if<std::string>(&pass->second);
    return text ? *text : "";
}

}  // namespace

RoomHost::RoomHost(Carrier& carrier, SendingLimits limits) : outbox(carrier), limits(limits) {}

void RoomHost::Connect(int connection, unsigned address) {
    // Shared by the connections of one address, so that more connections bring neither more work
    // nor a longer queue. It outlasts them until a sweep in Step, so a quick reconnect does not
    // start with a fresh allowance.
    std::shared_ptr<Origin>& origin = origins[address];
    if (!origin)
        origin = std::make_shared<Origin>(Allowance(limits.workPerSecond, RushOfWork, now));
    clients.insert_or_assign(connection, Client{.connection = connection,
                                                .address = address,
                                                .messages = {limits.messagesPerSecond, Rush, now},
                                                .bytes = {limits.bytesPerSecond, Rush, now},
                                                .scenes = {limits.scenesPerSecond, RushOfScenes, now},
                                                .origin = origin,
                                                .since = now});
}

void RoomHost::Receive(int connection, std::string_view message) {
    Judge(connection, [&](Client& client) {
        // Grows by at most 3 seconds a message: a gap of 20 seconds in the connection counts as 3,
        // not as 20 seconds of doing nothing.
        client.idle += std::min(now - client.heard, SecondsUntilSilent);
        client.heard = now;
        if (message.size() > LongestRequest)
            throw BadMessage("too much");
        // Paid on arrival, even if the message then has to wait. It also waits when earlier ones
        // do, or it would overtake them.
        Charge(client, 1, static_cast<double>(message.size()));
        if (client.late.empty() && IsOnTime(client))
            Open(client, message);
        else
            Postpone(client, message);
    });
}

void RoomHost::Judge(int connection, const std::function<void(Client& client)>& handle) {
    // A connection that is no longer known is passed over. HandleLate needs this, as one client's
    // message may end another client.
    const auto client = clients.find(connection);
    if (client == clients.end())
        return;
    try {
        handle(client->second);
    } catch (const BadMessage& offence) {
        ++offences[offence.what()];
        Drop(connection, Ending::Misbehaved);
    }
}

// The master has no guest allowances. Nor has whoever created the room, until it leaves: Enter
// found no entry for the room and left `guests` null. The others of one address share theirs.
RoomHost::Guests* RoomHost::GuestsOf(const Client& client) {
    return client.room && client.player != client.room->Master() ? client.guests : nullptr;
}

bool RoomHost::IsOnTime(const Client& client) const {
    Guests* guests = GuestsOf(client);
    return client.origin->work.IsLeft(now) &&
           (!guests || (guests->bytes.IsLeft(now) && guests->objects.IsLeft(now) &&
                        guests->calls.IsLeft(now) && guests->changes.IsLeft(now)));
}

void RoomHost::Postpone(Client& client, std::string_view message) {
    // A queued call does not reach Handle, which would set this back, so without this line a
    // client could be removed as idle while it waits.
    client.idle = 0;
    // These may be lost, and would be of no use later.
    if (IsOfKind<Request, SendStates, SendVoice, AskTime>(message))
        return;
    client.late.emplace_back(message);
    // Counted for the connections of the address together. It is added before the throw, because
    // Disconnect takes back the bytes of the whole queue.
    client.origin->late += message.size();
    late.insert(client.connection);
    if (client.origin->late > MostLate)
        throw BadMessage("far more than its turn allows");
}

std::string RoomHost::TakeLate(Client& client) {
    std::string message = std::move(client.late.front());
    client.late.pop_front();
    client.origin->late -= message.size();
    return message;
}

void RoomHost::HandleLate() {
    // Over a copy, as Judge may drop connections and so take them out of `late`.
    for (const int connection : std::set(late))
        Judge(connection, [&](Client& client) {
            while (!client.late.empty() && IsOnTime(client)) {
                Open(client, TakeLate(client));
                // Once the connection is gone, `client` is too, and even the loop's condition must
                // not look at it.
                if (!clients.contains(connection))
                    return;
            }
            if (client.late.empty())
                late.erase(connection);
        });
}

void RoomHost::Open(Client& client, std::string_view message) {
    const int connection = client.connection;
    // Held separately, so that the work can still be booked below if a request ends the client.
    const std::shared_ptr<Origin> origin = client.origin;
    const std::size_t workBefore = outbox.Work();
    if (Guests* guests = GuestsOf(client))
        guests->bytes.Take(static_cast<double>(message.size()));
    for (const std::string_view request : Bundle::Open(message)) {
        const bool isCreation = IsOfKind<Request, CreateObject>(request);
        // A single message has been paid for in Receive, so a lone call adds nothing here, but a
        // creation does: alone it costs 1 + 5 = 6.
        if (isCreation || Bundle::IsOne(message))
            Charge(client, isCreation                             ? CreationCost
                           : IsOfKind<Request, SendCall>(request) ? BundledCallCost
                                                                  : 1);
        // Asked again for each request, since the one before may have changed the client's room or
        // the room's master.
        if (Guests* guests = GuestsOf(client)) {
            if (isCreation)
                guests->objects.Take(1);
            if (IsOfKind<Request, SendCall, SetOwner>(request))
                guests->calls.Take(1);
            if (IsOfKind<Request, SetNick, SetProperties>(request))
                guests->changes.Take(1);
        }
        Handle(client, request);
        // The request may have ended it.
        if (!clients.contains(connection))
            break;
    }
    // What a request costs in sending shows once it is handled, so it is taken afterwards and
    // holds back later messages through IsOnTime.
    origin->work.Take(static_cast<double>(outbox.Work() - workBefore));
}

void RoomHost::Disconnect(int connection, Ending why) {
    const auto client = clients.find(connection);
    if (client == clients.end())
        return;
    // Done while the client is still known, as leaving sends notices and looks clients up by
    // connection. Leave erases no client, so the iterator stays valid.
    Leave(client->second, why);
    // Gives the bytes back to the address, whose other connections share the count.
    while (!client->second.late.empty())
        TakeLate(client->second);
    clients.erase(client);
    late.erase(connection);
    outbox.Forget(connection);
}

void RoomHost::Step(double seconds) {
    now += seconds;
    HandleLate();
    if (now >= nextSweep) {
        nextSweep = now + SecondsBetweenSweeps;
        // One reference means that just this map holds it, so no client of that address is left.
        std::erase_if(origins, [](const auto& entry) { return entry.second.use_count() == 1; });
    }
    if (now < nextListing)
        return;
    nextListing = now + SecondsBetweenListings;
    for (auto& [id, entry] : rooms) {
        // Ends the places held in the room, and the next line the records of whose they are;
        // KeepPlaceOf gave both the same end.
        entry.room->GiveUpPlaces(now);
        std::erase_if(entry.missed, [this](const auto& one) { return now >= one.second.until; });
    }
    // Before the listing, so that a listed room which this empties is told as gone in the same
    // round.
    RemoveIdlers();
    TellListChanges();
    // Gathered first, as Drop erases from `clients`.
    std::vector<int> silent;
    for (const auto& [connection, client] : clients)
        if (client.game.empty() && now > client.since + SecondsToSayHello)
            silent.push_back(connection);
    for (const int connection : silent)
        Drop(connection, Ending::Misbehaved);
}

void RoomHost::Handle(Client& client, std::string_view message) {
    const Request request = UnpackRequest(message);
    if (client.game.empty() && !std::holds_alternative<Hello>(request))
        throw BadMessage("a request without a hello");
    // Other requests, such as asking for the time, do not count as playing.
    if (IsOfKind<Request, SendStates, SendCall>(message))
        client.idle = 0;
    std::visit(
        [&]<class T>(const T& content) {
            // Decided at compile time: a request type with an `On` of its own stays here, and one
            // without goes to the room. Adding an `On` therefore cuts the room off, unless it
            // passes the request on as the one for LoadScene does.
            if constexpr (requires { On(client, content); })
                On(client, content);
            else if (client.room)  // or it has just been taken out
                HandleInRoom(*client.room, client.player, request);
        },
        request);
}

void RoomHost::HandleInRoom(Room& room, int player, const Request& request) {
    room.Handle(player, request);
    // A player's number, or 0 for nobody. It may be the sender or somebody else, so callers must
    // not rely on either still being there.
    if (const int hoarder = room.Hoarder()) {
        ++offences["most of a room that keeps too much for later joiners"];
        Drop(room.ConnectionOf(hoarder), Ending::Misbehaved);
    }
}

void RoomHost::Charge(Client& client, double messages, double bytes) {
    if (!client.messages.Spend(messages, now) || !client.bytes.Spend(bytes, now))
        throw BadMessage("too much");
}

void RoomHost::On(Client& client, const Hello& hello) {
    // Drop erases the client, so nothing may touch it afterwards.
    if (hello.protocol != ProtocolVersion)
        return Drop(client.connection, Ending::OtherVersion);
    if (!client.game.empty() || hello.game.empty() || hello.game.size() > LongestGame)
        throw BadMessage("a second hello, or a game without a proper name");
    client.game = hello.game;
    Send(client, Welcome{now});
}

void RoomHost::On(Client& client, const WatchRooms& request) {
    client.isWatching = request.isWatching;
    if (!request.isWatching)
        return;
    Send(client, RoomsListed{.isAnew = true});
    TellElsewhere(client);
    std::vector<Entry*> visible;
    for (auto& [id, entry] : rooms)
        if (id.first == client.game && entry.room->Options().isVisible)
            visible.push_back(&entry);
    // As they would have come to who had watched all the time.
    std::ranges::stable_sort(visible, {}, &Entry::opened);
    std::vector<ListedRoom> listings;
    // With 100 rooms, 10 of them to be shown with 256 bytes each, the sum is 100 * 0.05 + 10 * 2 =
    // 25 messages.
    double cost = SearchCost * RoomCount();
    for (Entry* entry : visible) {
        // Leave announces the end of a room only if this is set, and whoever is told of the room
        // now must hear of its end.
        entry->isListed = true;
        listings.push_back(entry->room->Listing());
        cost += ListingCost + static_cast<double>(PackedSize(listings.back().properties)) / ListedForMessage;
    }
    // Strangers' rooms must not make the list more than an honest client can afford.
    Charge(client, std::min(cost, limits.messagesPerSecond * Rush / 3));
    SendListed({&client.connection, 1}, listings);
}

void RoomHost::On(Client& client, const AskTime& request) {
    outbox.Send({&client.connection, 1}, Delivery::State, Pack(TimeTold{request.sent, now}));
}

void RoomHost::On(Client& client, const CreateRoom& request) {
    std::string name = CleanName(request.name);
    // A name of nothing but blanks or hidden characters ends up here too.
    if (name.empty())
        name = NewGuid();
    if (Find(client, name))
        return Refuse(client, Refusal::NameTaken);
    // Not in `rooms` until Enter has succeeded: Enter thus skips the checks for guests, and if it
    // throws, the room goes with this pointer. Moving the pointer later leaves the room where
    // `client.room` points.
    auto room = std::make_unique<Room>(name, request.options, outbox);
    Enter(client, *room, request.who);
    rooms.emplace(RoomId(client.game, name),
                  Entry{std::move(room), {limits.entriesPerSecond, RushOfEntries, now}, {}, {}, false, now});
}

void RoomHost::On(Client& client, const JoinRoom& request) {
    Room* room = Find(client, CleanName(request.name));
    if (!room)
        return Refuse(client, Refusal::NoSuchRoom);
    if (!room->Options().isOpen)
        return Refuse(client, Refusal::Closed);
    // Whoever takes over from its own ghost needs no free place, so it passes this check even when
    // the room is full.
    const int ghost = FindGhost(*room, request.who);
    if (ghost == 0 && room->IsFullFor(request.who))
        return Refuse(client, Refusal::Full);
    Enter(client, *room, request.who, ghost);
}

void RoomHost::On(Client& client, const JoinAnyRoom& request) {
    // Paid before looking: 1000 rooms cost 1000 * 0.05 = 50 messages, whether one is found or not.
    Charge(client, SearchCost * RoomCount());
    // The fullest, to bring players together.
    Room* best = nullptr;
    for (const auto& [id, entry] : rooms) {
        Room& room = *entry.room;
        const RoomOptions& options = room.Options();
        const bool isFit = id.first == client.game && options.isVisible && options.isOpen &&
                           !options.isGuarded && !room.IsFullFor(request.who);
        // Among equally full rooms the first in the map's order stays.
        if (isFit && (!best || room.PlayerCount() > best->PlayerCount()))
            best = &room;
    }
    if (!best)
        return Refuse(client, Refusal::NoneOpen);
    Enter(client, *best, request.who);
}

void RoomHost::On(Client& client, const ReturnToRoom& request) {
    Room* room = Find(client, CleanName(request.name));
    if (!room)
        return Refuse(client, Refusal::NoSuchRoom);
    // Found by its key, so unlike with FindGhost the old connection is replaced even if it was
    // heard just now.
    const int lost = room->FindPlayer(request.key);
    // A closed room still takes back whoever is in it under that key or is missed by it.
    if (!room->Options().isOpen && lost == 0 && !room->Misses(request.key))
        return Refuse(client, Refusal::Closed);
    if (lost == 0 && room->IsFullFor(request.who))
        return Refuse(client, Refusal::Full);
    Enter(client, *room, request.who, lost);
}

void RoomHost::On(Client& client, const LeaveRoom&) {
    Leave(client, Ending::Left);
}

void RoomHost::On(Client& client, const RemovePlayer& request) {
    // No offence, as the client may have just been taken out itself.
    if (!client.room)
        return;
    if (client.player != client.room->Master())
        throw BadMessage("a removal by somebody who is not the master");
    const auto removed = clients.find(client.room->ConnectionOf(request.player));
    if (removed != clients.end())
        Leave(removed->second, Ending::Removed);
}

void RoomHost::On(Client& client, const LoadScene& request) {
    // One that was left out or came late would leave the master's next objects in the wrong scene.
    if (!client.scenes.Spend(1, now))
        throw BadMessage("scene after scene");
    if (client.room)
        HandleInRoom(*client.room, client.player, request);
}

// Case matters in the names of games but not in those of rooms: once `Arena` exists, `arena` finds
// it and is refused as a new name.
bool RoomHost::IgnoringCase::operator()(const RoomId& one, const RoomId& other) const {
    return std::pair(one.first, LowerCase(one.second)) < std::pair(other.first, LowerCase(other.second));
}

Room* RoomHost::Find(const Client& client, const std::string& name) {
    const auto found = rooms.find({client.game, name});
    return found == rooms.end() ? nullptr : found->second.room.get();
}

int RoomHost::FindGhost(const Room& room, const Newcomer& who) const {
    const int twin = room.FindTwin(who);
    const auto old = clients.find(room.ConnectionOf(twin));
    // A twin last heard at 100 becomes a ghost just after 103. Until then it may well be alive and
    // must not lose its place.
    return old != clients.end() && now > old->second.heard + SecondsUntilSilent ? twin : 0;
}

void RoomHost::Enter(Client& client, Room& room, const Newcomer& who, int ghost) {
    if (client.room)
        throw BadMessage("an entry from within a room");
    // Stays null for a room that is just being created.
    Guests* guests = nullptr;
    const std::string pass = PassBrought(who);
    const auto found = rooms.find({client.game, room.Name()});
    if (found != rooms.end()) {
        Entry& entry = found->second;
        const GuestLimits& limit = limits.guests;
        // Allowances that are there already are kept, so leaving and coming back does not refill
        // them.
        guests = &entry.guests
                      .try_emplace(client.address, Guests{{limit.bytesPerSecond, RushOfBytes, now},
                                                          {limit.objectsPerSecond, RushOfObjects, now},
                                                          {limit.callsPerSecond, RushOfCalls, now},
                                                          {limit.changesPerSecond, RushOfChanges, now},
                                                          {limit.shortVisitsPerSecond, RushOfVisits, now}})
                      .first->second;
        // First its own: who comes again and again must not keep others out.
        const bool hasPlace =
            !IsOfStrangers(room, client.address) ||
            PlacesAmongStrangers(client.address, room, pass, ghost) < limits.placesAmongStrangers;
        // Stops at the first check that fails, so that a client refused on its own account uses up
        // nothing of the room's allowance for newcomers.
        if (!hasPlace || !guests->shortVisits.IsLeft(now) || !entry.newcomers.Spend(1, now))
            return Refuse(client, Refusal::Full);
    }
    // A `WelcomeWeight` of 40960 makes this 200 + 10 = 210 messages.
    Charge(client, EntryCost + static_cast<double>(room.WelcomeWeight()) / ToldForMessage);
    if (ghost != 0)
        room.MakeWayFor(ghost);
    // Before the ghost is dropped: if that was alone, dropping it first would leave the room
    // empty, and Leave would destroy it.
    client.player = room.Enter(client.connection, client.address, who, NewGuid());
    client.room = &room;
    client.guests = guests;
    // Dropping the ghost may keep a place under this same pass, which is why `missed` is cleared
    // of it at the very end.
    client.pass = pass;
    client.entered = client.inScene = now;
    client.idle = 0;
    client.isWatching = false;
    // The player must not meet its own ghost.
    if (ghost != 0)
        Drop(room.ConnectionOf(ghost), Ending::Lost);
    // A guarded room of which that was the master has ended with it.
    if (client.room && found != rooms.end())
        found->second.missed.erase(pass);
}

bool RoomHost::IsOfStrangers(const Room& room, unsigned address) const {
    const auto master = clients.find(room.ConnectionOf(room.Master()));
    // Hidden rooms, guarded ones and those whose master shares the address do not count against
    // it.
    return room.Options().isVisible && !room.Options().isGuarded && master != clients.end() &&
           master->second.address != address;
}

int RoomHost::PlacesAmongStrangers(unsigned address, const Room& room, const std::string& pass,
                                   int ghost) const {
    // The ghost's place is left out, since this entry replaces it.
    auto places = std::ranges::count_if(clients, [&](const auto& entry) {
        const Client& client = entry.second;
        const bool isGhost = client.room == &room && client.player == ghost;
        return client.address == address && client.room && !isGhost && IsOfStrangers(*client.room, address);
    });
    // Places kept for those who were cut off count as taken, except the one this pass comes back
    // to: with two players in and one place kept, an address has 3, but 2 for the one who returns.
    for (const auto& [id, entry] : rooms)
        for (const auto& [owner, missed] : entry.missed)
            places += missed.address == address && !(entry.room.get() == &room && owner == pass) &&
                      IsOfStrangers(*entry.room, address);
    return static_cast<int>(places);
}

void RoomHost::Refuse(Client& client, Refusal why) {
    // Throws when too little is left to pay with, and then the connection ends without an answer.
    Charge(client, RefusalCost);
    Send(client, EntryRefused{why});
}

void RoomHost::Leave(Client& client, Ending why) {
    // Cleared first: CostOfRemoval must not count the client among its own friends, and a second
    // Leave then finds nothing to do.
    Room* room = std::exchange(client.room, nullptr);
    if (!room)
        return;
    // Going before the master has let it in costs as much as being removed.
    const bool isRemoved = why == Ending::Removed || !room->IsLetIn(client.player);
    // At most one of these applies: a removal, a short visit or a kept place. A guest cut off
    // within its first 60 seconds pays for the visit and has no place kept.
    if (client.guests && isRemoved)
        client.guests->shortVisits.Take(CostOfRemoval(*client.guests));
    else if (client.guests && now < client.entered + ShortVisit)
        client.guests->shortVisits.Take(1);
    else if (why == Ending::Lost)
        KeepPlaceOf(client, *room);
    room->Leave(client.player, why);
    Send(client, RoomEnded{why});
    // This repeats through Leave while the next master is not let in, and the innermost call
    // erases the room once nobody is left. So `room` must not be used after that call.
    if (room->PlayerCount() > 0) {
        // A stranger who is next in line has nobody left who could let it in.
        if (!room->IsLetIn(room->Master()))
            Leave(clients.at(room->ConnectionOf(room->Master())), Ending::Removed);
        return;
    }
    const auto entry = rooms.find({client.game, room->Name()});
    // Rooms that were not listed end without a word to the watchers.
    if (entry->second.isListed)
        gone.push_back(entry->first);
    // `client.guests` may still point into this entry. It is not followed until Enter sets it
    // anew, as its users check `client.room` first.
    rooms.erase(entry);
}

void RoomHost::KeepPlaceOf(const Client& client, Room& room) {
    const double until = now + SecondsToComeBack;
    room.KeepPlaceOf(client.player, until);
    // This record counts against the address in PlacesAmongStrangers. Without a pass just the room
    // keeps the place.
    if (!client.pass.empty())
        rooms.at({client.game, room.Name()}).missed[client.pass] = {client.address, until};
}

double RoomHost::CostOfRemoval(Guests& guests) const {
    // A school class behind one address mistypes more often than one stranger.
    const auto friends = std::ranges::count_if(clients, [&](const auto& entry) {
        const Client& client = entry.second;
        return client.room && client.guests == &guests && client.room->IsLetIn(client.player);
    });
    // Without friends, removals 1 and 2 give -1 and 0 and cost 1 each, the third costs 6, the
    // fourth 12, and from the twelfth on it is 60. Three friends put this off by three, so that
    // the sixth is the first to cost 6.
    const int dear = ++guests.removals - CheapRemovals - static_cast<int>(friends);
    return std::clamp(dear * CostOfFurtherRemoval, 1.0, HighestCostOfRemoval);
}

void RoomHost::RemoveIdlers() {
    std::vector<int> idlers;
    for (auto& [connection, client] : clients)
        if (client.room && IsIdle(client))
            idlers.push_back(connection);
    // An earlier turn of this loop may have taken this one out already, as a next master who was
    // not let in; then Leave does nothing.
    for (const int connection : idlers)
        Leave(clients.at(connection), Ending::Removed);
}

bool RoomHost::IsIdle(Client& client) const {
    const bool isAlone = client.room->PlayerCount() == 1, isInScene = client.room->IsInScene(client.player);
    // Idling adds up just for those who are in the scene with others.
    if (isAlone || !isInScene)
        client.idle = 0;
    // Alone, the time for loading does not run. In the scene it runs from the last message, so
    // long silence there leads to removal too.
    if (isAlone || isInScene)
        client.inScene = isAlone ? now : client.heard;
    return client.idle > LongestRest || now > client.inScene + LongestLoading;
}

void RoomHost::Drop(int connection, Ending why) {
    // Erases the client, so references to it are invalid once this returns.
    Disconnect(connection, why);
    outbox.Drop(connection, why);
}

void RoomHost::TellListChanges() {
    struct Changes {
        std::vector<std::string> gone;
        std::vector<ListedRoom> rooms;
    };
    std::map<std::string, Changes> changesOf;
    for (const auto& [game, name] : std::exchange(gone, {}))
        changesOf[game].gone.push_back(name);
    for (auto& [id, entry] : rooms) {
        // The time is checked first: TakeListingChange would use the change up, and the later
        // round would not find it.
        if (now < entry.nextListing || !entry.room->TakeListingChange())
            continue;
        const bool wasListed = std::exchange(entry.isListed, entry.room->Options().isVisible);
        if (entry.isListed) {
            const ListedRoom& listing = changesOf[id.first].rooms.emplace_back(entry.room->Listing());
            // A room with 1024 bytes of properties waits 4 seconds before it is told again.
            entry.nextListing = now + double(PackedSize(listing.properties)) / ListedBytesPerSecond;
        } else if (wasListed) {
            changesOf[id.first].gone.push_back(id.second);
        }
    }
    // Must come before TellElsewhere, which reads these counts.
    CountListed();
    std::map<std::string, std::vector<int>> watching;
    for (auto& [connection, client] : clients)
        if (client.isWatching) {
            TellElsewhere(client);
            watching[client.game].push_back(connection);
        }
    for (const auto& [game, changes] : changesOf) {
        const std::vector<int>& connections = watching[game];
        // Sent ahead of the listings: a room that ended and was opened again under the same name
        // since the last round must stay in the list.
        if (!changes.gone.empty())
            outbox.Send(connections, Delivery::Reliable, Pack(RoomsListed{.gone = changes.gone}));
        SendListed(connections, changes.rooms);
    }
}

void RoomHost::CountListed() {
    // Counted anew each time, so rooms that were hidden or have ended need not be subtracted.
    listed.clear();
    for (const auto& [id, entry] : rooms)
        if (entry.room->Options().isVisible) {
            ++listed[id.first];
            ++listed[AllGames];
        }
}

void RoomHost::TellElsewhere(Client& client) {
    const auto count = [&](const std::string& game) {
        const auto found = listed.find(game);
        return found == listed.end() ? 0 : found->second;
    };
    // Of 12 visible rooms, 5 in the client's own game leave 7. The notice goes out only if that
    // differs from the number stored for this client.
    const int elsewhere = count(AllGames) - count(client.game);
    if (std::exchange(client.elsewhere, elsewhere) != elsewhere)
        Send(client, RoomsElsewhere{elsewhere});
}

void RoomHost::SendListed(std::span<const int> connections, std::span<const ListedRoom> listed) {
    // 120 rooms go out as 50, 50 and 20, and an empty list sends nothing. The parameter hides the
    // member `listed`, which holds the counts.
    for (; !listed.empty(); listed = listed.subspan(std::min(listed.size(), RoomsInOneNotice))) {
        const auto part = listed.first(std::min(listed.size(), RoomsInOneNotice));
        outbox.Send(connections, Delivery::Reliable, Pack(RoomsListed{.rooms = {part.begin(), part.end()}}));
    }
}

void RoomHost::Send(const Client& client, const Notice& notice) {
    outbox.Send({&client.connection, 1}, Delivery::Reliable, Pack(notice));
}
