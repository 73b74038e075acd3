#include "game/editor/things/EditorActor.h"

#include <algorithm>

#include "engine/data/Records.h"
#include "engine/log/Log.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/physics/Collider.h"
#include "engine/scenery/Model.h"
#include "engine/text/Guid.h"
#include "game/editor/MapDraft.h"
#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorSelection.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/flat/FPSController.h"
#include "game/world/map/MapFolder.h"
#include "game/world/map/MapObjects.h"

namespace {

/// Throws when it is damaged.
MapThing ReadThing(const std::string& text) {
    constexpr std::size_t Longest = 4000;
    MapThing thing;
    if (text.size() > Longest || !FromJson(thing, text, "A thing of the map").empty())
        throw MapRefused(MapRefused::Damaged);
    TameActor(thing.actor);
    return thing;
}

/// What a player may make of a thing.
MapThing Granted(const MapThing& now, const MapThing& wanted, bool isMaster) {
    MapThing granted = isMaster ? wanted : now;
    granted.list = now.list;
    granted.actor.UID = now.actor.UID;
    granted.actor.AddressableId = now.actor.AddressableId;
    granted.actor.isAddressable = now.actor.isAddressable;
    granted.actor.Type = now.actor.Type;
    granted.actor.Position = wanted.actor.Position;
    granted.actor.Rotation = wanted.actor.Rotation;
    granted.actor.Scale = wanted.actor.Scale;
    granted.actor.groupUID = wanted.actor.groupUID;
    if (now.actor.Type == "AnimatedDoor")
        granted.actor.SpawnParams = wanted.actor.SpawnParams;
    return granted;
}

const MapTable& Table() {
    return *WorldEditor::instance->table;
}

}  // namespace

void EditorActor::Look::Describe(ClassOf<Look>& it) {
    it.Field("kind", &Look::kind);
    it.Field("model", &Look::model);
    it.Field("scale", &Look::scale);
}

void EditorActor::Describe(ClassOf<EditorActor>& it) {
    it.Field("looks", &EditorActor::looks);
    it.Remote("AskForChange", &EditorActor::AskForChange, From::Anyone);
    it.Remote("TakeThing", &EditorActor::TakeThing, From::Master, Kept::Latest);
}

// ---- What it is

void EditorActor::OnNetworkCreated(const ValueList& data) {
    const std::string* text = data.empty() ? nullptr : std::get_if<std::string>(&data[0]);
    try {
        thing = ReadThing(text ? *text : "");
    } catch (const std::exception& error) {
        LogWarning(error.what());
        return object.SetActive(false);
    }
    object.SetName(thing.actor.UID.empty() ? std::string(NameOf(thing.list)) : thing.actor.UID);
    ShowLook();
    const Ref<VRInteractableItem> item = object.Get<VRInteractableItem>();
    item->pickupEvent.Add(*this, &EditorActor::OnTaken);
    item->dropEvent.Add(*this, &EditorActor::OnDropped);
    object.Get<NetworkView>()->OwnerChanged.Add(*this, &EditorActor::LoseToOther);
    VRInteractableItem::FreezeItem(object);
    Show();
}

std::string EditorActor::Kind() const {
    return thing.actor.Type.empty() ? std::string(NameOf(thing.list)) : thing.actor.Type;
}

std::vector<Ref<EditorActor>> EditorActor::Group() const {
    const std::string& group = thing.actor.groupUID;
    std::vector<Ref<EditorActor>> members = FindAll<EditorActor>();
    std::erase_if(members, [&](const Ref<EditorActor>& one) {
        return one.Get() != this && (group.empty() || one->thing.actor.groupUID != group);
    });
    return members;
}

void EditorActor::ShowLook() {
    const Ref<SceneObject> holder = object.FindChild("Look");
    const float toTable = Table().transform.WorldScale().x;
    if (const Ref<SceneObject> prop =
            thing.actor.isAddressable ? PropOfMaps(thing.actor.AddressableId) : nullptr) {
        const Ref<SceneObject> look =
            Create(*prop, {.parent = holder, .position = Vector3(), .rotation = Quaternion()});
        for (const Ref<Collider>& collider : look->GetAllBelow<Collider>())
            collider->Destroy();
        look->transform.SetLocalPlace({}, {}, look->transform.LocalScale() * toTable);
        return;
    }
    const auto found = std::ranges::find(looks, Kind(), &Look::kind);
    const Look& look = found == looks.end() ? looks.front() : *found;
    CreateEmpty("Model", {.parent = holder, .prepare = [&](SceneObject& model) {
                              model.transform.SetLocalPlace({}, {}, Vector3::One * look.scale);
                              model.Add<Model>()->name = look.model;
                          }});
}

// ---- Changing

void EditorActor::Change(const MapThing& wanted) {
    thing = Granted(thing, wanted, network->Room().IsMaster());
    Show();
    ++unanswered;
    Call(To::Master, &EditorActor::AskForChange, ToJson(thing));
}

void EditorActor::AskForChange(const std::string& text) {
    const int asker = network->Caller().player;
    try {
        const bool isMine = asker == network->Room().Me().number;
        const MapThing granted = Granted(thing, ReadThing(text), isMine);
        Call(To::AllBuffered, &EditorActor::TakeThing, asker, ToJson(granted));
    } catch (const std::exception&) {
        Call(Receivers::Player(asker), &EditorActor::TakeThing, asker, ToJson(thing));
    }
}

void EditorActor::TakeThing(int asker, const std::string& text) {
    if (asker == network->Room().Me().number)
        unanswered = std::max(unanswered - 1, 0);
    if (unanswered > 0)
        return;
    thing = ReadThing(text);
    seen.Clear();
    Show();
    MapDraft::instance->NoteChange();
    Changed.Raise();
}

void EditorActor::Show() {
    if (!isCarried && seen.IsEmpty())
        transform.SetLocalPlace(Table().transform.PointToWorld(thing.actor.Position),
                                Quaternion::Euler(thing.actor.Rotation), thing.actor.Scale);
}

bool EditorActor::IsNeeded() const {
    using enum MapThing::List;
    if (thing.list == StandardActors || thing.list == PathIndicators || thing.list == MinerWayPoints ||
        (thing.list == NetworkActors && thing.actor.Type != "Spawner"))
        return false;
    return std::ranges::none_of(FindAll<EditorActor>(), [&](const Ref<EditorActor>& other) {
        return other.Get() != this && other->thing.list == thing.list && other->Kind() == Kind() &&
               other->thing.stage == thing.stage && other->thing.actor.Team == thing.actor.Team;
    });
}

bool EditorActor::MayDelete() const {
    const int me = network->Room().Me().number;
    return std::ranges::all_of(Group(), [&](const Ref<EditorActor>& one) {
        const int creator = CreatorOf(one->object.Get<NetworkView>()->id);
        return (creator == me || network->Room().IsMaster()) && !one->IsNeeded();
    });
}

void EditorActor::Delete() {
    if (!MayDelete())
        return;
    MapDraft::instance->NoteChange();
    for (const Ref<EditorActor>& one : Group()) {
        one->object.Get<NetworkView>()->SetOwner(network->Room().Me().number);
        network->Destroy(one->object);
    }
}

Ref<EditorActor> EditorActor::Clone() {
    const std::vector<Ref<EditorActor>> group = Group();
    if (!WorldEditor::instance->HasRoomFor(group.size()))
        return {};
    const std::string groupId = group.size() > 1 ? NewGuid() : "";
    Ref<EditorActor> copy;
    for (const Ref<EditorActor>& one : group) {
        MapThing thing = one->thing;
        thing.actor.UID = NewGuid();
        thing.actor.groupUID = groupId;
        const Ref<EditorActor> made = WorldEditor::instance->Place(thing);
        if (one.Get() == this)
            copy = made;
    }
    return copy;
}

// ---- Carrying

bool EditorActor::BeginCarry() {
    if (isCarried || !seen.IsEmpty())
        return isCarried;
    const Ref<NetworkView> view = object.Get<NetworkView>();
    view->SetOwner(network->Room().Me().number);
    isCarried = true;
    return true;
}

void EditorActor::EndCarry(bool stays) {
    if (!std::exchange(isCarried, false))
        return;
    if (!stays)
        return Show();
    MapThing moved = thing;
    moved.actor.Position = Table().transform.PointToLocal(transform.Position());
    // Angles have more than one way to be written.
    if (!IsNear(transform.Rotation(), Quaternion::Euler(thing.actor.Rotation)))
        moved.actor.Rotation = transform.Rotation().ToEuler();
    moved.actor.Scale = transform.WorldScale();
    Change(moved);
}

void EditorActor::LoseToOther() {
    if (!isCarried || object.Get<NetworkView>()->IsMine())
        return;
    EndCarry(false);
    if (const Ref<VRInteractor> hand = object.Get<VRInteractableItem>()->heldBy)
        hand->Drop();
}

void EditorActor::WriteState(ValueList& state) {
    if (isCarried)
        state = {transform.Position(), transform.Rotation(), transform.WorldScale()};
}

void EditorActor::ReadState(StateReader& state) {
    const Place place{state.ReadPlausible(), state.Read<Quaternion>(), state.ReadPlausible()};
    lastSeen = network->Client().Time();
    seen.Add(place, state.time, lastSeen);
}

void EditorActor::OnFrame() {
    if (seen.IsEmpty())
        return;
    // Whoever carried it has let go, or is gone.
    constexpr double Patience = 1;
    const double now = network->Client().Time();
    if (isCarried || now - lastSeen > Patience) {
        seen.Clear();
        return Show();
    }
    const auto [before, after, share] = *seen.Advance(now);
    transform.SetLocalPlace(Blend(before.position, after.position, share),
                            Blend(before.rotation, after.rotation, share),
                            Blend(before.scale, after.scale, share));
}

// ---- In a hand

void EditorActor::OnTaken() {
    if (!BeginCarry())
        return Delay(0, &EditorActor::LoseToOther);
    EditorSelection::instance->Select(*this);
}

void EditorActor::OnDropped() {
    // The hand gives it back to physics after this.
    Delay(0, &EditorActor::StandOnGround);
}

std::optional<Vector3> EditorActor::GroundBelow() const {
    // At a screen the hand stays beside the body, and the crosshair says where things go.
    if (const Ref<FPSController> flat = *FPSController::active) {
        const Camera::Ray aim = flat->AimRay();
        return Table().GroundAlong(aim.origin, aim.direction);
    }
    return Table().GroundAt(Table().transform.PointToLocal(transform.Position()));
}

void EditorActor::StandOnGround() {
    if (object.Get<VRInteractableItem>()->heldBy)
        return;
    VRInteractableItem::FreezeItem(object);
    // Beside the land it goes back to where it was.
    const std::optional<Vector3> ground = GroundBelow();
    if (ground)
        transform.SetPlace(Table().transform.PointToWorld(*ground), Quaternion::Euler(thing.actor.Rotation));
    EndCarry(bool(ground));
}
