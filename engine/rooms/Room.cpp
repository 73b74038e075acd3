/*
 * Runs one room: its players, properties, scene and views, and what later joiners must be told.
 * `Handle` hands a request to the `On` for its kind, which checks it, changes the state and sends
 * notices through the carrier; an offence is thrown as `BadMessage`, while a request that merely
 * came too late is dropped. `Enter` tells a newcomer about the players, the room and the numbered
 * methods, and then about the objects, unless he is a stranger: he hears of those in `Welcome`.
 * The first entry of `players` is the master, so `Enter` and `Leave` both set `views.master` anew.
 */
#include "engine/rooms/Room.h"

#include <algorithm>
#include <tuple>

#include "engine/rooms/MastersWord.h"
#include "engine/rooms/Person.h"

namespace {

/// Of the properties of one room or player, packed. Clients stop at half of it, since several may write at
/// the same time.
constexpr std::size_t LargestTable = 2 * LargestProperties;
/// Of what players write about themselves, and of what all but the master have written into the room: its
/// master could write nothing more into a full table, and begin no match.
constexpr std::size_t LargestOwnTable = LargestProperties / 2, LargestOfGuests = LargestProperties / 4;
// `Listing` leaves out a property that would go beyond this.
constexpr std::size_t LargestListing = 1536;
constexpr std::size_t MostListed = 64;
// Of what is kept for later joiners: by one player, by all who have gone, and in all.
constexpr std::size_t LargestHistory = 8 * 1024 * 1024;
constexpr std::size_t LargestRemains = 4 * 1024 * 1024;
constexpr std::size_t LargestRoomHistory = 24 * 1024 * 1024;
// Once so many methods have a number, further ones travel by name.
constexpr std::size_t MostMethods = 1024;
/// Of a listed property, and of a method that gets a number.
constexpr std::size_t LongestWord = 64;
/// Of a template or a scene.
constexpr std::size_t LongestPath = 256;
/// What the account of one view takes, in bytes.
constexpr std::size_t SizeOfView = 48;
constexpr int MostPlayers = 32;
constexpr int MostViews = 64;
/// Created by one player, and there at the same time. An army with its weapons is a hundred, and a map on
/// which players work together has 900 things; the master's also has the aliens, and everything on a map.
constexpr int MostObjects = 1'000, MostObjectsOfMaster = 8'000;
/// Of all who have gone, their masters aside: several armies, and not one more with each visit.
constexpr std::size_t MostObjectsLeft = 2'000;
constexpr std::size_t MostGroups = 64;

/// Who somebody is is not for players to say.
ValueTable WithoutClaims(ValueTable properties) {
    properties.erase(PassProperty);
    properties.erase(PersonProperty);
    return properties;
}

/// Empty without one.
std::string PassOf(const ValueTable& properties) {
    const auto pass = properties.find(PassProperty);
    const std::string* text = pass == properties.end() ? nullptr : std::get_if<std::string>(&pass->second);
    return text ? *text : "";
}

// Throws on a broken rule, so nothing after the failed check is done. What the caller has changed
// before it stays changed.
void Expect(bool isAllowed, const char* offence) {
    if (!isAllowed)
        throw BadMessage(offence);
}

}  // namespace

Room::Room(std::string name, RoomOptions options, Carrier& carrier)
    : name(std::move(name)), options(std::move(options)), carrier(carrier) {
    // The parameter of the same name has been moved from by now, so the checks must go through
    // `this->`.
    Expect(this->options.maximum >= 0, "a room for less than nobody");
    Expect(PackedSize(this->options.properties) <= LargestTable, "too many properties");
    const std::vector<std::string>& listed = this->options.listed;
    Expect(listed.size() <= MostListed &&
               std::ranges::all_of(listed, [](const std::string& key) { return key.size() <= LongestWord; }),
           "too much to list");
    // `ofGuests` is left out: what the room is created with does not count against the guests'
    // share.
    tableSize.Apply(this->options.properties);
}

int Room::Enter(int connection, unsigned address, const Newcomer& who, const std::string& key) {
    // Before there is a player, who would stay for ever without a connection.
    Expect(PackedSize(who.properties) <= LargestOwnTable, "too many properties");
    Expect(PassOf(who.properties).size() <= LongestWord, "a pass without end");
    // Counts on with each entry, so somebody who returns gets a new number; his old one lives on
    // only as his person.
    const int number = ++lastNumber;
    addresses[number] = address;
    Player& player = players[number];
    player.info.number = number;
    GiveNick(player, who.nick);
    // Needs the player's number, which is set above. The pass is gone from what it returns, so the
    // table that others are told of does not hold it.
    ValueTable properties = Recognise(player, who.properties);
    // The first player is the master himself, so nothing is refused him. For anybody else this
    // takes out of `properties` what only the master may write.
    const ValueTable refused =
        number == players.begin()->first ? ValueTable() : TakeMastersWord(properties, options.properties);
    // The place that was kept for this person is now taken by the player, and would otherwise
    // count twice in `IsFullFor`.
    missed.erase(player.person);
    ApplyChanges(player.info.properties, properties);
    player.tableSize.Apply(properties);
    player.connection = connection;
    player.key = key;
    lostKeys.erase(key);
    views.master = players.begin()->first;
    player.isStranger = options.isGuarded && number != Master();
    isListingChanged = true;

    for (const auto& [other, known] : players)
        Send(player, PlayerEntered{known.info});
    Send(player, RoomEntered{name, options, number, key, scene});
    // The refused properties were left out of the table above, so his client is told what really
    // stands there.
    TakeBack(player, {number, number, refused}, player.info.properties);
    // Before the objects, because kept calls among them may name their method by number only.
    // Strangers get the numbers too, so that their count agrees when they are let in.
    for (const std::string& method : methods)
        Send(player, MethodNumbered{method});
    if (!player.isStranger)
        TellObjects(player);
    SendToOthers(number, PlayerEntered{player.info});
    return number;
}

// The player must be in the room. His views are dealt with in three steps: objects that end with
// their owner are destroyed, the remains are limited, and whatever he still owns passes to the
// room. The others hear of his leaving last.
void Room::Leave(int number, Ending why) {
    const auto leaver = players.find(number);
    if (why == Ending::Lost)
        lostKeys.insert(leaver->second.key);
    // Must be asked before he is erased, since the next player then becomes master. `LimitRemains`
    // spares the works of former masters longest.
    if (number == Master())
        goneMasters.insert(number);
    players.erase(leaver);
    isListingChanged = true;
    if (players.empty())
        return;
    views.master = players.begin()->first;

    ObjectsDestroyed destroyed;
    for (const int view : views.OwnedBy(number)) {
        const RoomObject* object = views.ObjectOf(view);
        // An object may have several views, and only its first one stands for the whole. Without
        // this test an object with three views would be listed three times.
        if (object && object->view == view && !object->outlivesOwner)
            destroyed.views.push_back(view);
    }
    for (const int view : destroyed.views)
        Remove(view);
    if (!destroyed.views.empty())
        SendToAll(destroyed);
    // Works on those who are not in `players`, so it has to come after the erasure. It may remove
    // more views, which is why the owned ones are asked for again below.
    LimitRemains();

    // The list is taken before the loop, as `SetOwner` changes what `OwnedBy` would answer.
    const OwnerChanged passed{.views = views.OwnedBy(number), .owner = 0};
    for (const int view : passed.views)
        views.SetOwner(view, 0);
    if (!passed.views.empty())
        SendToAll(passed);
    SendToAll(PlayerLeft{number, why});
}

void Room::Handle(int number, const Request& request) {
    Player& player = players.at(number);
    // Other requests from strangers are dropped without an offence.
    if (!player.isStranger || IsForStrangers(request))
        std::visit([&](const auto& content) { On(player, content); }, request);
}

// Kept places count as taken, except for the person whose place it is. With a maximum of 4, three
// players and one kept place, a new person finds 4 taken and the room full, while the missed one
// finds 3 and gets in. A maximum of 0 or above `MostPlayers` means `MostPlayers`. A room that has
// given out its last number is full for everybody.
bool Room::IsFullFor(const Newcomer& who) const {
    const auto known = persons.find(PassOf(who.properties));
    const bool isMissed = known != persons.end() && missed.contains(known->second);
    const int taken = PlayerCount() + static_cast<int>(missed.size()) - isMissed;
    return taken >= (options.maximum == 0 ? MostPlayers : std::min(options.maximum, MostPlayers)) ||
           lastNumber == LastPlayer;
}

// Has to be called while the player is still in the room. Only a person who is on record under a
// pass gets a place, because nobody else could be recognised on coming back.
void Room::KeepPlaceOf(int player, double until) {
    const int person = players.at(player).person;
    if (std::ranges::any_of(persons, [&](const auto& entry) { return entry.second == person; }))
        missed[person] = until;
}

void Room::GiveUpPlaces(double now) {
    // A place kept until 100 is already given up at exactly 100.
    std::erase_if(missed, [&](const auto& entry) { return now >= entry.second; });
}

int Room::FindPlayer(const std::string& key) const {
    const auto found =
        std::ranges::find_if(players, [&](const auto& entry) { return entry.second.key == key; });
    return found == players.end() ? 0 : found->first;
}

// Finds the player in the room who is the person known by this pass, or 0. If the pass came first
// with player 3, who has since returned as player 7, `persons` holds 3 for it and the answer is 7.
int Room::FindTwin(const Newcomer& who) const {
    const auto known = persons.find(PassOf(who.properties));
    if (known == persons.end())
        return 0;
    const auto found = std::ranges::find_if(
        players, [&](const auto& entry) { return entry.second.person == known->second; });
    return found == players.end() ? 0 : found->first;
}

int Room::ConnectionOf(int player) const {
    const auto found = players.find(player);
    return found == players.end() ? 0 : found->second.connection;
}

// Names the player in the room for whom most is kept, once the whole history is too large; 0 while
// it is not.
int Room::Hoarder() const {
    if (history.Size() <= LargestRoomHistory)
        return 0;
    return std::ranges::max_element(players, {}, [&](const auto& one) { return history.SizeOf(one.first); })
        ->first;
}

std::size_t Room::WelcomeWeight() const {
    // Properties, views and methods are packed one by one, while the history lies ready.
    constexpr std::size_t OfTableByte = 8, OfView = 32, OfMethod = 256;
    std::size_t tables = tableSize.Total();
    for (const auto& [number, player] : players)
        tables += player.tableSize.Total();
    // Table bytes of 1,000, ten views and four methods weigh 8,000 + 320 + 1,024 = 9,344, on top
    // of the history.
    return history.Size() + OfTableByte * tables + OfView * views.Count() + OfMethod * methods.size();
}

ListedRoom Room::Listing() const {
    // Without the places that are kept: those whom they wait for must not read that the room is full.
    ListedRoom listing{name, PlayerCount(), options.maximum, options.isOpen, {}};
    std::size_t size = 0;
    for (const std::string& key : options.listed) {
        const auto property = options.properties.find(key);
        // Goes on after a property that does not fit, since a smaller one may. Of 1,000, 600 and
        // 500 bytes the first and the third are listed, 1,500 in all.
        if (property == options.properties.end() || size + tableSize.Of(key) > LargestListing)
            continue;
        size += tableSize.Of(key);
        listing.properties.insert(*property);
    }
    return listing;
}

// Settles which person the player is and returns his properties without the claims. A pass that is
// new is recorded under his own number; a known one gives him the number recorded then. Without a
// pass, or with a twin in the room, he is a person of his own.
ValueTable Room::Recognise(Player& player, ValueTable properties) {
    const std::string pass = PassOf(properties);
    player.person = player.info.number;
    // Two copies of a game may have the same pass, and are not one player.
    if (!pass.empty() && FindTwin({.properties = properties}) == 0)
        player.person = persons.try_emplace(pass, player.info.number).first->second;
    // The claims go first and the service's own word is added after, so a "Person" in the table is
    // one that was written here.
    properties = WithoutClaims(std::move(properties));
    if (player.person != player.info.number)
        properties[PersonProperty] = player.person;
    return properties;
}

void Room::GiveNick(Player& player, std::string_view asked) {
    const std::string name = CleanName(asked);
    // Asking again for the same name changes nothing; otherwise "Ann 2" might lose or change his
    // number with a repeated request.
    if (name == player.askedNick)
        return;
    player.askedNick = player.info.nick = name;
    const auto isTaken = [&player](const auto& entry) {
        return &entry.second != &player && entry.second.info.nick == player.info.nick;
    };
    // Looks at the nicks in use, not at those asked for. If "Ann" and "Ann 2" are taken, a third
    // who asks for "Ann" tries both and becomes "Ann 3".
    for (int i = 2; std::ranges::any_of(players, isTaken); ++i)
        player.info.nick = name + " " + std::to_string(i);
}

void Room::On(Player& player, const ChangeRoom& change) {
    Expect(player.info.number == Master(), "a change to the room by somebody who is not its master");
    Expect(change.maximum >= 0, "a room for less than nobody");
    options.maximum = change.maximum;
    options.isOpen = change.isOpen;
    options.isVisible = change.isVisible;
    isListingChanged = true;
    SendToAll(RoomChanged{change, options.isGuarded});
}

void Room::On(Player& player, const SetNick& request) {
    GiveNick(player, request.nick);
    SendToAll(NickChanged{player.info.number, player.info.nick});
}

// Players write about themselves and into the room, the master about others too. What is refused
// for want of room or of rights is taken back with `TakeBack` instead of being punished; the rest
// is applied and told to all, the writer included, whose client waits for that echo.
void Room::On(Player& player, const SetProperties& request) {
    const int writer = player.info.number;
    const int owner = request.player == SetProperties::OfMyself ? writer : request.player;
    Expect(owner == SetProperties::OfRoom || owner == writer || writer == Master(),
           "a change to somebody else's properties");
    const auto found = players.find(owner);
    // The player may have left while the master's change was on its way.
    if (owner != SetProperties::OfRoom && found == players.end())
        return;
    ValueTable& table = owner == SetProperties::OfRoom ? options.properties : found->second.info.properties;
    TableSize& size = owner == SetProperties::OfRoom ? tableSize : found->second.tableSize;
    ValueTable changes = owner == SetProperties::OfRoom ? request.changes : WithoutClaims(request.changes);
    // Measures this request by itself. Clients keep to that limit, so going beyond it is an
    // offence, unlike a table that has filled up.
    Expect(TableSize().After(changes) <= LargestProperties, "too many properties");
    const bool isGuests = writer != Master(), isOfRoom = owner == SetProperties::OfRoom;
    // A guest may bring the guests' part of the room's table to 16 KiB, and his own table to 32
    // KiB. The master is held only to `LargestTable`, which is 128 KiB and checked below for
    // everybody.
    const bool leavesRoom = !isGuests || (isOfRoom ? ofGuests.After(changes) <= LargestOfGuests
                                                   : size.After(changes) <= LargestOwnTable);
    // No offence: somebody else may have filled the table while this was on its way.
    if ((player.isStranger && isOfRoom) || !leavesRoom || size.After(changes) > LargestTable) {
        TakeBack(player, {writer, owner, changes}, table);
        return;
    }
    // Takes the master's properties out of `changes`, so that only the allowed ones are applied.
    // It may leave nothing.
    if (isGuests)
        TakeBack(player, {writer, owner, TakeMastersWord(changes, options.properties)}, table);
    if (changes.empty())
        return;
    size.Apply(changes);
    // What the master writes over is his from then on, and no longer counts against the guests.
    if (isOfRoom)
        isGuests ? ofGuests.Apply(changes) : ofGuests.Forget(changes);
    ApplyChanges(table, changes);
    // The other properties do not show in the listing, so a change to them need not renew it.
    isListingChanged |=
        owner == SetProperties::OfRoom &&
        std::ranges::any_of(options.listed, [&](const std::string& name) { return changes.contains(name); });
    SendToAll(PropertiesChanged{writer, owner, changes});
}

// Clears what belonged to the old scene, and marks every player as one scene further behind.
// Requests that were sent before a client heard of the change are thereby told from later ones:
// after two loads in a row `scenesBehind` is 2, and his objects and states are ignored until
// `FollowScene` has come twice.
void Room::On(Player& player, const LoadScene& request) {
    Expect(player.info.number == Master(), "a new scene from somebody who is not the master");
    Expect(request.scene.size() <= LongestPath, "a scene without a proper name");
    scene = request.scene;
    views.Clear();
    history.ForgetScene();
    for (auto& [number, other] : players) {
        other.info.isInScene = other.isReady = false;
        other.objects = 0;
        ++other.scenesBehind;
    }
    SendToAll(SceneChanged{scene});
}

void Room::On(Player& player, const FollowScene&) {
    Expect(player.scenesBehind > 0, "a step into a scene that never came");
    --player.scenesBehind;
}

void Room::On(Player& player, const SceneIsReady&) {
    // Others answer an arrival with all that they know, so there is only one.
    if (player.scenesBehind > 0 || player.info.isInScene)
        return;
    // A stranger's arrival is only noted here; `Welcome` makes it known when he is let in.
    player.isReady = player.isStranger;
    if (player.isStranger)
        return;
    player.info.isInScene = true;
    SendToAll(PlayerInScene{player.info.number});
}

void Room::On(Player& player, const CreateObject& request) {
    const RoomObject& object = request.object;
    const int creator = player.info.number;
    Expect(object.views > 0 && object.views <= MostViews, "an object with too many views");
    Expect(object.templateName.size() <= LongestPath, "a template without a proper name");
    // Each view number must name the sender as its creator and be unused. This keeps two players
    // from creating objects under the same number at the same time.
    for (int i = 0; i < object.views; ++i)
        Expect(CreatorOf(object.view + i) == creator && !views.Exists(object.view + i),
               "an object under a number that is not free");
    // Only the master may create something that belongs to the room, which is owner 0.
    Expect(object.owner == creator || (object.owner == 0 && creator == Master()),
           "an object made for somebody else");
    CheckValues(request.data.value_or(""));
    // The object was meant for a scene whose views are cleared already. The checks above still
    // apply to it.
    if (player.scenesBehind > 0)
        return;
    // Counts objects, not views. `Remove` counts down again, and a new scene starts from 0.
    Expect(++player.objects <= (creator == Master() ? MostObjectsOfMaster : MostObjects), "too many objects");
    views.Add(object);
    SendToOthers(creator, ObjectCreated{object, request.data});
    // A template name of 20 letters with three views counts as 20 + 48 * 3 = 164 bytes, beside the
    // data.
    Keep({.view = object.view,
          .player = creator,
          .data = request.data,
          .objectSize = object.templateName.size() + SizeOfView * static_cast<std::size_t>(object.views)});
}

void Room::On(Player& player, const DestroyObject& request) {
    // Somebody else may have destroyed it in the meantime, so a view that is gone is no offence.
    if (player.scenesBehind > 0 || !views.Exists(request.view))
        return;
    const RoomObject* object = views.ObjectOf(request.view);
    // An object ends by its first view only. A view that belongs to no created object may be named
    // directly.
    Expect(!object || object->view == request.view, "the end of half an object");
    Expect(views.MayDestroy(player.info.number, request.view), "the end of somebody else's object");
    Remove(request.view);
    SendToOthers(player.info.number, ObjectsDestroyed{{request.view}});
}

void Room::On(Player& player, const SetOwner& request) {
    if (player.scenesBehind > 0 || !views.Exists(request.view))
        return;
    Expect(views.MayTake(player.info.number, request.view), "a hand on somebody else's object");
    // Whoever was to have it may have left: then it is the room's.
    const int owner = players.contains(request.owner) ? request.owner : 0;
    views.SetOwner(request.view, owner);
    SendToAll(OwnerChanged{player.info.number, {request.view}, owner});
}

// Sends a call to the others, to the master or to one player, and keeps it for later joiners if
// asked to. A call on a view that is gone, or from an earlier scene, is dropped, unless the view
// is there in every scene.
void Room::On(Player& player, const SendCall& call) {
    Expect(call.receiver >= SendCall::ToOthersAndLatest, "a call to nobody");
    CheckValues(call.arguments.bytes);
    if ((player.scenesBehind > 0 && !IsInEveryScene(call.view)) || !views.Exists(call.view))
        return;
    const int number = player.info.number;
    const Sender sender{number, number == Master(), views.Controls(number, call.view)};
    // `NumberOf` may announce a new method to all, and has to do so before the call that uses the
    // number is sent.
    const Called called{sender, call.view, NumberOf(call.method), call.method, call.arguments};
    const bool isLatest = call.receiver == SendCall::ToOthersAndLatest;
    const bool isKept = isLatest || call.receiver == SendCall::ToOthersAndLater;
    if (isKept || call.receiver == SendCall::ToOthers)
        SendToOthers(number, called);
    if (isKept) {
        // A stranger's call, which nobody will obey, must not push out that of the owner or the master.
        const char standing = static_cast<char>('0' + sender.isMaster + 2 * sender.isOwner);
        // The standing is a digit from 0 to 3: a call "Open" by the master on a view he controls
        // has the topic "3Open", one by a guest who does not control it "0Open". So a call
        // replaces only those of equal standing.
        Keep({.view = call.view,
              .player = number,
              .call = Pack(called),
              .topic = isLatest ? standing + call.method : ""});
    }
    // The other special receivers are 0 or less, and no player has such a number, so the search
    // ends there for them.
    const auto receiver = players.find(call.receiver == SendCall::ToMaster ? Master() : call.receiver);
    if (receiver == players.end())
        return;
    // Strangers hear the master's answer, and nothing else.
    if (!receiver->second.isStranger || (sender.isMaster && IsInEveryScene(call.view)))
        Send(receiver->second, called);
}

void Room::On(Player& player, const SendStates& request) {
    if (player.scenesBehind > 0 || request.states.bytes.empty())
        return;
    // Nearly always all of them are the sender's, and travel on as they came.
    std::string_view left = request.states.bytes;
    std::string own;
    bool areAllOwn = true;
    while (!left.empty()) {
        const std::string_view before = left;
        const ViewState state = NextState(left);
        CheckValues(state.values);
        const bool isOwn = views.Exists(state.view) && views.Controls(player.info.number, state.view);
        // At the first foreign state, all before it are copied in one piece. With three states of
        // 20 bytes and the second one foreign, `before` holds 40 of 60 bytes, so 20 are copied;
        // the third is added on its own below.
        if (areAllOwn && !isOwn)
            own = request.states.bytes.substr(0, request.states.bytes.size() - before.size());
        areAllOwn &= isOwn;
        if (!areAllOwn && isOwn)
            AddState(own, state);
    }
    const std::string message =
        Pack(StatesSent{player.info.number, request.time, areAllOwn ? request.states : Packed{own}});
    std::vector<int> receivers;
    // Whoever is not in the scene yet could have no use for states.
    for (const auto& [number, other] : players)
        if (number != player.info.number && other.info.isInScene)
            receivers.push_back(other.connection);
    carrier.Send(receivers, Delivery::State, message);
}

void Room::On(Player& player, const SendVoice& voice) {
    std::vector<int> receivers;
    // Group 0 is heard by all but strangers, whatever the scene; another group only by those who
    // have asked for it.
    for (const auto& [number, other] : players)
        if (number != player.info.number && !other.isStranger &&
            (voice.group == 0 || other.voiceGroups.contains(voice.group)))
            receivers.push_back(other.connection);
    carrier.Send(receivers, Delivery::Voice, Pack(VoiceSent{player.info.number, voice.sound}));
}

void Room::On(Player& player, const HearGroups& request) {
    Expect(request.groups.size() <= MostGroups, "too many groups to hear");
    // Replaces the former choice. An empty list leaves only group 0 to be heard.
    player.voiceGroups = {request.groups.begin(), request.groups.end()};
}

void Room::On(Player& player, const LetIn& request) {
    Expect(player.info.number == Master(), "a stranger let in by somebody who is not the master");
    // The stranger may have left or been let in already; then there is nothing to do.
    if (const auto found = players.find(request.player); found != players.end() && found->second.isStranger)
        Welcome(found->second);
}

void Room::On(Player& player, const GuardRoom& request) {
    Expect(player.info.number == Master(), "a guard from somebody who is not the master");
    // Those who are already in stay what they are: a new guard only holds up later newcomers, and
    // taking it away lets in the strangers who wait.
    options.isGuarded = request.isGuarded;
    SendToAll(RoomChanged{{options.maximum, options.isOpen, options.isVisible}, options.isGuarded});
    for (auto& [number, other] : players)
        if (other.isStranger && !options.isGuarded)
            Welcome(other);
}

// Strangers may call the master, on a view that is in every scene, and so ask to be let in.
// Besides that they may look after their own name, properties, scene and voice groups.
bool Room::IsForStrangers(const Request& request) {
    if (const SendCall* call = std::get_if<SendCall>(&request))
        return call->receiver == SendCall::ToMaster && IsInEveryScene(call->view);
    return std::holds_alternative<SetNick>(request) || std::holds_alternative<SetProperties>(request) ||
           std::holds_alternative<FollowScene>(request) || std::holds_alternative<SceneIsReady>(request) ||
           std::holds_alternative<HearGroups>(request);
}

void Room::Welcome(Player& stranger) {
    // Comes first, because `On` for `SceneIsReady` would otherwise only note the arrival once
    // more.
    stranger.isStranger = false;
    TellObjects(stranger);
    if (std::exchange(stranger.isReady, false))
        On(stranger, SceneIsReady{});
}

// Replays what a joiner has missed: destroyed views, then kept objects and calls in the order of
// the history, and separate owners last, since they may concern objects that are created just
// before.
void Room::TellObjects(const Player& joiner) const {
    if (!views.Destroyed().empty())
        Send(joiner, ObjectsDestroyed{{views.Destroyed().begin(), views.Destroyed().end()}});
    for (const auto& [place, entry] : history.Entries()) {
        // An entry is either a call that is packed already or an object, whose present state is
        // looked up. So an object's entry must not outlive its views; `Remove` sees to both.
        if (entry.call)
            carrier.Send({&joiner.connection, 1}, Delivery::Reliable, *entry.call);
        else
            Send(joiner, ObjectCreated{*views.ObjectOf(entry.view), entry.data});
    }
    for (const auto& [view, owner] : views.SeparateOwners())
        Send(joiner, OwnerChanged{0, {view}, owner});
}

// Answers a refused write with two notices: the write itself as its echo, then what the table
// really holds, from writer 0. If 5 was refused and 3 stands there, the client hears 5 and then 3.
// A property that the table lacks is sent as an empty `Value`.
void Room::TakeBack(const Player& writer, PropertiesChanged write, const ValueTable& table) const {
    if (write.changes.empty())
        return;
    // Its client waits for the echo, and heeds nobody else's word on these properties before that.
    Send(writer, write);
    for (auto& [property, value] : write.changes)
        value = table.contains(property) ? table.at(property) : Value();
    write.writer = 0;
    Send(writer, write);
}

void Room::Keep(RoomHistory::Entry entry) {
    // Read before the entry is moved away.
    const int player = entry.player;
    history.Keep(std::move(entry));
    Expect(history.SizeOf(player) <= LargestHistory, "too much to keep for later joiners");
}

// Takes a view, or the whole object that begins with it, out of the history and the views.
// `object` must be used up before `views.Remove`. The creator's count goes down only if he is
// still here.
void Room::Remove(int view) {
    const RoomObject* object = views.ObjectOf(view);
    for (int i = 0; i < (object ? object->views : 1); ++i)
        history.Forget(view + i);
    if (const auto creator = players.find(CreatorOf(view)); object && creator != players.end())
        --creator->second.objects;
    views.Remove(view);
}

// Trims what is kept from players who have gone until both bytes and objects are within their
// limits. Each round sums up anew and removes all from one player. First come those who were not
// masters, among them those from the address with the largest share, and of these the one with the
// most kept.
void Room::LimitRemains() {
    std::erase_if(addresses, [&](const auto& entry) {
        return !players.contains(entry.first) && !history.Sizes().contains(entry.first);
    });
    for (;;) {
        std::map<unsigned, std::size_t> bytesOf, objectsOf;
        std::size_t remains = 0, objects = 0;
        for (const auto& [player, size] : history.Sizes())
            if (!players.contains(player)) {
                remains += size;
                bytesOf[addresses[player]] += size;
            }
        for (const auto& [place, kept] : history.Entries())
            if (!kept.call && !players.contains(kept.player) && !goneMasters.contains(kept.player)) {
                ++objects;
                ++objectsOf[addresses[kept.player]];
            }
        if (remains <= LargestRemains && objects <= MostObjectsLeft)
            return;
        // What a master has made is the match itself, and no visitor can be one.
        std::map<unsigned, std::size_t>& shares = objects > MostObjectsLeft ? objectsOf : bytesOf;
        const auto rank = [&](int player) {
            return std::tuple(!goneMasters.contains(player), shares[addresses[player]],
                              history.SizeOf(player));
        };
        int most = 0;
        for (const auto& [player, size] : history.Sizes())
            if (!players.contains(player) && (most == 0 || rank(player) > rank(most)))
                most = player;
        // The views it returns go through `Remove` too, so that history and views agree before the
        // players are told.
        const ObjectsDestroyed destroyed{history.ForgetCallsOf(most)};
        for (const int view : destroyed.views)
            Remove(view);
        if (!destroyed.views.empty())
            SendToAll(destroyed);
    }
}

// Gives the number of a method, announcing a new one, or 0 if it has to travel by name.
int Room::NumberOf(const std::string& method) {
    if (const auto known = methodNumbers.find(method); known != methodNumbers.end())
        return known->second;
    if (methods.size() == MostMethods || method.size() > LongestWord)
        return 0;
    methods.push_back(method);
    SendToAll(MethodNumbered{method});
    // The size after adding makes the first number 1. The notice carries no number: clients count
    // along, so `methods` keeps its order and `Enter` repeats it from the start.
    return methodNumbers[method] = static_cast<int>(methods.size());
}

void Room::Send(const Player& receiver, const Notice& notice) const {
    carrier.Send({&receiver.connection, 1}, Delivery::Reliable, Pack(notice));
}

void Room::SendToOthers(int player, const Notice& notice) const {
    // Strangers miss these kinds here; `TellObjects` makes up for what is kept.
    const bool isWord =
        std::holds_alternative<Called>(notice) || std::holds_alternative<ObjectCreated>(notice) ||
        std::holds_alternative<ObjectsDestroyed>(notice) || std::holds_alternative<OwnerChanged>(notice);
    std::vector<int> receivers;
    for (const auto& [number, other] : players)
        if (number != player && !(isWord && other.isStranger))
            receivers.push_back(other.connection);
    carrier.Send(receivers, Delivery::Reliable, Pack(notice));
}
