/*
 * Joins the room's client to the game: it takes in what others send, sends what this player owns,
 * and passes news on as events. `Receive` drives the client, and the `On…` methods handle its news
 * by creating, destroying, calling or updating objects. `Send` writes the states of owned views
 * and flushes the client. `follower` and `sceneGate` decide when the room's scene may be loaded,
 * and much here behaves differently while `follower.IsClosing()`. Because handlers can destroy
 * objects or leave the room, references and the visit are checked again after they have run.
 */
#include "engine/network/Network.h"

#include <algorithm>
#include <stdexcept>

#include "engine/content/Scenes.h"
#include "engine/network/SceneGate.h"
#include "engine/objects/Lifecycle.h"
#include "engine/rooms/EnetLink.h"

namespace {

/// A hostile player must not fill the log.
constexpr int MostComplaints = 20;

// Called before the news of a frame and again before each call or state, as an object may have
// been created a moment ago by the same batch. A `Follower`, for one, finds its view in its first
// frame and couldn't play back a state before that.
void RunFirstFrames() {
    Game::Current()->lifecycle.RunFirstFrames();
}

}  // namespace

Network::Network()
    : dial([](const ServiceAddress& address) {
          return std::make_unique<EnetLink>(address.host, address.port);
      }) {
    // For the scene that is already open, of which `Opened` won't tell any more.
    objects.AdoptSceneViews();
    // Scenes that are opened beside the present one just have their views adopted.
    Game::Current()->scenes.Opened.Listen([this](const Scene&, SceneMode mode) {
        if (mode == SceneMode::Replace) {
            follower.NoteNewScene();
            // Whoever walks out of the room's scene takes nothing from the others.
            objects.Sweep(!client.IsOnline());
        }
        objects.AdoptSceneViews();
    });
}

void Network::Connect(const ServiceAddress& address, const std::string& version) {
    Disconnect();
    client.Connect(dial(address), version);
}

void Network::PlayOffline(const RoomOptions& options) {
    Disconnect();
    client.PlayOffline(options);
}

// The client goes first, so that what was shared in its room then counts as belonging to a left
// room.
void Network::Disconnect() {
    client.Disconnect();
    objects.EndObjectsOfLeftRoom();
}

// What an earlier room left behind ends first. An owner of 0 stands for the room.
// `OnNetworkCreated` has run on the new object's components before the caller gets it.
Ref<SceneObject> Network::Create(const std::string& templateName, Vector3 position, Quaternion rotation,
                                 OwnedBy owner, const ValueList& data) {
    objects.EndObjectsOfLeftRoom();
    const RoomObject object{.templateName = templateName,
                            .position = position,
                            .rotation = rotation,
                            .owner = owner == OwnedBy::Me ? Room().Me().number : 0};
    const Ref<SceneObject> made = objects.CreateOwn(object, data, client.IsInRoom() && !follower.IsClosing());
    TellCreated(made, data);
    return made;
}

// True doesn't mean gone for all: of a free thing the end may merely have been asked for. While
// the scene is closing, the object ends here without a word to the others.
bool Network::Destroy(SceneObject& object) {
    if (!follower.IsClosing())
        return objects.Destroy(object);
    object.Destroy();
    return true;
}

Sender Network::Caller() const {
    return calls.Caller();
}

bool Network::LoadScene(const std::string& name) {
    return follower.Ask(name);
}

bool Network::IsLoadingScene() const {
    return follower.IsLoading() || follower.IsOutside() || sceneGate->IsWaiting(Room().Visit());
}

void Network::Receive() {
    // Whoever has just come into being gets to listen first.
    RunFirstFrames();
    const float seconds = Game::Current()->clock.RealFrameTime();
    follower.NoteFrame(seconds);
    client.Update(seconds);
    // Asked again in each frame, since a rest or a closed gate ends as time passes and no news
    // tells of it.
    if (follower.IsOutside() || follower.IsResting() || sceneGate->IsWaiting(Room().Visit()))
        follower.FollowIntoRoom();
}

// Flushes in frames without due states as well, so that calls don't wait for the next round.
void Network::Send() {
    SendStates();
    client.Flush();
}

void Network::SendStates() {
    const Clock& clock = Game::Current()->clock;
    const auto isDue = [&](double& next, double between) {
        if (!clock.HasReachedReal(next))
            return false;
        // Keeps the beat without catching up. With 0.1 s between, due at 10.0 and reached at
        // 10.02, the next is 10.1; after a halt until 12.0 it is 12.0, and the missed rounds are
        // dropped.
        next = std::max(next + between, clock.RealNow());
        return true;
    };
    const bool areAllDue = isDue(nextStates, SecondsBetweenStates);
    // The urgent clock is asked first so that it moves on in a full round too. The other way
    // round, `&&` would skip it and an urgent round would follow right behind.
    if (!isDue(nextUrgentStates, SecondsBetweenUrgentStates) && !areAllDue)
        return;
    // Comes before the check for company, as leftovers have to go even when the player is alone.
    if (areAllDue) {
        objects.EndObjectsOfLeftRoom();
        objects.Sweep(true);
    }
    if (Room().Players().size() < 2 || follower.IsClosing())
        return;
    // In an urgent round one urgent stream is enough to send the whole view. A view that observes
    // nothing has no news in either round.
    const auto hasNews = [&](const NetworkView& view) {
        return std::ranges::any_of(
            view.observed, [&](const Ref<Streamed>& one) { return areAllDue || (one && one->IsUrgent()); });
    };
    std::vector<Ref<NetworkView>> madeByOthers;
    for (const Ref<NetworkView>& view : objects.All())
        if (view && view->IsOn() && hasNews(*view) && view->IsShared() && view->IsMine()) {
            // What this player made, and what came with the scene, goes out at once. Things made
            // by others and handed over share an allowance.
            if (IsFromScene(view->id) || CreatorOf(view->id) == Room().Me().number)
                SendStateOf(*view);
            else
                madeByOthers.push_back(view);
        }
    const int before = lastInTurn;
    SendInTurn(madeByOthers);
    // An urgent one comes far more often, and would have the turn begin again behind it each time.
    if (!areAllDue)
        lastInTurn = before;
}

// Returns 0 if nothing was written, and such a view uses up none of the allowance in `SendInTurn`.
std::size_t Network::SendStateOf(NetworkView& view) {
    std::size_t bytes = 0;
    Contain(view, "sending its state", [&] {
        if (const ValueList states = view.WriteStates(); !states.empty())
            bytes = client.SendState(view.id, states);
    });
    return bytes;
}

// Anybody can make hundreds of things and give them away. Were all of them sent as they fall, there would be
// no room for what their new owner does, and the service would drop it.
void Network::SendInTurn(std::vector<Ref<NetworkView>>& views) {
    const auto isNext = [this](const Ref<NetworkView>& view) { return view && view->id > lastInTurn; };
    // Goes on behind the last one sent: with ids 10, 20, 30, 40 and `lastInTurn` 20, the order
    // becomes 30, 40, 10, 20. If none is higher, it starts from the front.
    std::ranges::rotate(views, std::ranges::find_if(views, isNext));
    const double now = Game::Current()->clock.RealNow();
    Allowance& room = Room().IsMaster() ? forOthersAsMaster : forOthersAsGuest;
    for (const Ref<NetworkView>& view : views) {
        // Writing an earlier view's state runs component code, which may have destroyed this one.
        if (!view)
            continue;
        // `lastInTurn` still names the last view that was sent, so the next round begins with the
        // one that found no room here.
        if (!room.IsLeft(now))
            return;
        room.Take(static_cast<double>(SendStateOf(*view)));
        lastInTurn = view->id;
    }
}

void Network::OnRoomEntered() {
    objects.EndObjectsOfLeftRoom();
    const int visit = Room().Visit();
    // News is a frame old at most, but the room may have been left since.
    if (visit == 0)
        return;
    RoomEntered.Raise();
    // A listener may have left the room or entered another, and then this visit's scene is no
    // longer to be followed.
    if (visit == Room().Visit())
        follower.FollowIntoRoom();
}

// Listeners of `RoomLeft` find the room's objects and players already cleared. The complaints go
// too, as player numbers start afresh in another room.
void Network::OnRoomLeft(Ending why) {
    objects.EndObjectsOfLeftRoom();
    references.ForgetPlayers();
    complaints.clear();
    RoomLeft.Raise(why);
}

void Network::OnPropertiesChanged(int player, const ValueTable& changes) {
    PropertiesChanged.Raise(player, changes);
}

void Network::OnPlayerLeft(const RoomPlayer& player, Ending why) {
    references.Forget(player.number);
    PlayerLeft.Raise(player, why);
}

// `follower` gets the clearing up as a function and decides when it runs. The old objects end
// before anybody hears of the new scene.
void Network::OnSceneChanged() {
    follower.FollowChange([this] {
        objects.EndRoomObjects();
        SceneChanged.Raise();
    });
}

void Network::OnObjectCreated(const RoomObject& object, const std::optional<ValueList>& given) {
    const ValueList data = given.value_or(ValueList());
    try {
        // If `CreateForeign` throws, no component is told of the object.
        TellCreated(objects.CreateForeign(object, data), data);
    } catch (const std::invalid_argument& error) {
        // Blames whoever the view's id names as its maker, not the owner that the message claims.
        // The name is the sender's text and is cleaned before it is logged.
        Complain(CreatorOf(object.view),
                 "\"" + CleanName(object.templateName) + "\" is not created: " + error.what());
        // Later joiners would not know any more who has made it.
        if (Room().IsMaster())
            client.Destroy(object.view);
    }
}

void Network::OnObjectDestroyed(int id) {
    if (const Ref<NetworkView> view = objects.Find(id))
        view->object.Destroy();
}

void Network::OnOwnerChanged(int id) {
    if (const Ref<NetworkView> view = objects.Find(id))
        view->OwnerChanged.Raise();
}

void Network::OnCalled(const RoomCall& call) {
    RunFirstFrames();
    const Ref<NetworkView> view = objects.Find(call.view);
    // Calls for a view that is gone or was refused are dropped without a complaint, as they may
    // simply have crossed its end.
    if (view && view->IsShared() && !calls.Run(*view, call.sender, call.method, call.arguments))
        Complain(call.sender.player,
                 view->object.Path() + " doesn't take the call \"" + CleanName(call.method) + "\"");
}

void Network::OnState(int id, double time, const ValueList& state) {
    RunFirstFrames();
    if (const Ref<NetworkView> view = objects.Find(id); view && view->IsOn())
        view->ReadStates(state, time);
}

void Network::Complain(int player, const std::string& text) {
    // Counted per player and room: of 100 refused calls the first 20 are logged.
    if (++complaints[player] <= MostComplaints)
        LogWarning("From player " + std::to_string(player) + ": " + text);
}

void Network::TellCreated(const Ref<SceneObject>& object, const ValueList& data) {
    if (!object)
        return;
    // The list is taken beforehand, and a component's `OnNetworkCreated` may destroy others in it,
    // hence the check for each.
    for (const Ref<Component>& component : object->GetAllBelow<Component>())
        if (component)
            Contain(*component, "OnNetworkCreated", [&] { component->OnNetworkCreated(data); });
}
