/*
 * Keeps one record of the map together with its networked object on the table, and finds such
 * objects by the id of the record. A change is applied here at once, sent to the master as a
 * difference, cut down there to what the asker may do, and sent to all as a whole record. The
 * counters `asked` and `answered` decide whether such a record is newer than what this player has
 * done. Carrying goes another way: only the transform is streamed, into `seen` on the other side,
 * and EndCarry turns the final place into an ordinary change.
 */
#include "game/editor/things/EditorActor.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "engine/data/ParseJson.h"
#include "engine/data/Records.h"
#include "engine/log/Log.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/physics/Collider.h"
#include "engine/text/Utf8.h"
#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/draft/Deeds.h"
#include "game/editor/draft/EditorMemory.h"
#include "game/editor/draft/MapCopies.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
#include "game/editor/things/ThingInHand.h"
#include "game/editor/things/ThingLook.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/world/map/MapFolder.h"

namespace {

/// By the ids of their things. Two may have deleted the same one, and bring it back at once.
PerGame<std::unordered_map<int, std::vector<Ref<EditorActor>>>> actorsById;

/// What the text leaves out is that of `thing`. Throws when it is damaged.
MapThing ReadThing(const std::string& text, MapThing thing = {}) {
    // The length is tested first, so an overlong text is never parsed.
    constexpr std::size_t Longest = 4000;
    if (text.size() > Longest || !FromJson(thing, text, "A thing of the map").empty())
        throw MapRefused(MapRefused::Damaged);
    TameActor(thing.actor);
    return thing;
}

/// Of names, types and groups that guests give. All players get them with each change.
constexpr std::size_t LongestName = 64;

void ShortenNames(MapRecords::WorldActor& actor) {
    for (std::string* name :
         {&actor.UID, &actor.AddressableId, &actor.Name, &actor.Type, &actor.groupUID, &actor.prefabType})
        *name = FirstCharacters(*name, LongestName);
}

/// What a player may make of a thing.
MapThing Granted(const MapThing& now, const MapThing& wanted, bool isMaster) {
    // A guest starts from the thing as it is and gets single wishes added; the master starts from
    // the wish. A guest who moves a thing and also sets its team gets the new place with the old
    // team.
    MapThing granted = isMaster ? wanted : now;
    granted.id = now.id;
    granted.list = now.list;
    granted.actor.UID = now.actor.UID;
    granted.actor.AddressableId = now.actor.AddressableId;
    granted.actor.isAddressable = now.actor.isAddressable;
    granted.actor.Type = now.actor.Type;
    granted.actor.Position = wanted.actor.Position;
    granted.actor.Rotation = wanted.actor.Rotation;
    granted.actor.Scale = wanted.actor.Scale;
    // Older maps have mirrored things, but guests make no new ones.
    for (float Vector3::* side : {&Vector3::x, &Vector3::y, &Vector3::z})
        if (!isMaster && now.actor.Scale.*side > 0)
            granted.actor.Scale.*side = std::abs(granted.actor.Scale.*side);
    if (granted.actor.groupUID != wanted.actor.groupUID)
        granted.actor.groupUID = FirstCharacters(wanted.actor.groupUID, LongestName);
    if (now.actor.Type == "AnimatedDoor")
        granted.actor.SpawnParams = wanted.actor.SpawnParams;
    return granted;
}

/// What is another now. Somebody else may be changing the rest.
std::string Difference(const MapThing& before, const MapThing& now) {
    // Compared field by field, so a step to the left sends the whole position, and a new team only
    // the team. Grant lays this over the thing as the master has it, which lets changes of two
    // players to different fields both survive.
    const Json old = ParseJson(ToJson(before), "A thing"), all = ParseJson(ToJson(now), "A thing");
    Json news = Json::object();
    for (const auto& [field, value] : all["actor"].items())
        if (value != old["actor"][field])
            news["actor"][field] = value;
    for (const auto& [field, value] : all.items())
        if (field != "actor" && value != old[field])
            news[field] = value;
    return news.dump();
}

/// The other thing, but where and as large as the first one.
MapThing WithPlaceOf(const MapThing& place, MapThing thing) {
    thing.actor.Position = place.actor.Position;
    thing.actor.Rotation = place.actor.Rotation;
    thing.actor.Scale = place.actor.Scale;
    return thing;
}

const MapTable& Table() {
    return *WorldEditor::instance->table;
}

bool IsMoved(const MapRecords::WorldActor& before, const MapRecords::WorldActor& now) {
    // Position and rotation can be compared exactly, as ThingAt keeps the stored numbers when they
    // are nearly the same. The size comes straight from the transform, so it needs this tolerance.
    constexpr float SameSize = 0.0001f;
    return now.Position != before.Position || now.Rotation != before.Rotation ||
           Distance(now.Scale, before.Scale) > SameSize;
}

}  // namespace

void EditorActor::Describe(ClassOf<EditorActor>& it) {
    it.Remote("AskForChange", &EditorActor::AskForChange, From::Anyone);
    it.Remote("TakeThing", &EditorActor::TakeThing, From::Master, Kept::Latest);
}

Ref<EditorActor> EditorActor::Find(int id) {
    // Creates an empty list for an unknown id; the next line drops actors that have been destroyed
    // meanwhile.
    std::vector<Ref<EditorActor>>& actors = (*actorsById)[id];
    std::erase_if(actors, [](const Ref<EditorActor>& one) { return !one; });
    // What this player has just deleted may wait for the master, hidden.
    const auto found =
        std::ranges::find_if(actors, [](const Ref<EditorActor>& one) { return one->object.IsActiveSelf(); });
    return found == actors.end() ? nullptr : *found;
}

int EditorActor::NewId() {
    int id = 0;
    // The count wraps within this player's own range. If FirstViewOf(1) were 1000 and
    // FirstViewOf(3) 3000, a count of 1005 would give player 3 the id 3005, or the next one if
    // that is taken.
    do
        id = FirstViewOf(network->Room().Me().number) + ++editorMemory->things % FirstViewOf(1);
    while (Find(id));
    return id;
}

// ---- What it is

void EditorActor::OnNetworkCreated(const ValueList& data) {
    look = object.Get<ThingLook>();
    inHand = object.Get<ThingInHand>();
    const std::string* text = data.empty() ? nullptr : std::get_if<std::string>(&data[0]);
    try {
        thing = ReadThing(text ? *text : "");
    } catch (const std::exception& error) {
        LogWarning(error.what());
        return object.SetActive(false);
    }
    // Only the master lays things again that others have made.
    const int view = object.Get<NetworkView>()->id, creator = CreatorOf(view);
    // An id from the text counts only if its creator or the master made this object. Guest 3
    // sending an id of guest 2 gets the id of the new view instead.
    if (thing.id == 0 || (creator != CreatorOf(thing.id) && creator != network->Room().Master()))
        thing.id = view;
    if (creator != network->Room().Master())
        ShortenNames(thing.actor);
    // Asked before the entry below, or the thing would find itself.
    const bool isTwin = bool(Find(thing.id));
    (*actorsById)[thing.id].push_back(*this);
    object.SetName(thing.actor.UID.empty() ? std::string(NameOf(thing.list)) : thing.actor.UID);
    look->Show();
    const Ref<VRInteractableItem> item = object.Get<VRInteractableItem>();
    item->enableHoverEvent.Add(*this, [this] { ShowPointedAt(true); });
    item->disableHoverEvent.Add(*this, [this] { ShowPointedAt(false); });
    object.Get<NetworkView>()->OwnerChanged.Add(*this, &EditorActor::LoseToOther);
    object.Get<NetworkView>()->endsFor = [this](int player) { return WhyItStaysFor(player, {}).empty(); };
    VRInteractableItem::FreezeItem(object);
    EditorOptions::instance->Changed.Add(*this, &EditorActor::FollowOptions);
    FollowOptions();
    Show();
    // The master checks the room again for what others lay down, since several may have added
    // something at the same moment. The latecomer goes, by Delay and not in the midst of its own
    // creation.
    if (network->Room().IsMaster() && !network->Room().IsMine(object.Get<NetworkView>()->id)) {
        MapDraft::instance->NoteChange();
        if (isTwin || IsTooMuch())
            Delay(0, &EditorActor::Go);
    }
}

bool EditorActor::IsTooMuch() const {
    const Catalogue& catalogue = *Catalogue::instance;
    const Catalogue::Entry* entry = catalogue.EntryOf(thing);
    // This thing is already counted, so exactly MostThings is still allowed and RoomToKeep is
    // asked for 0 more. DeletedThings::Return asks before placing and adds its number instead.
    return catalogue.Count().things > Catalogue::MostThings ||
           (entry && catalogue.RoomToKeep(*entry, 0) != Catalogue::Room::Enough);
}

void EditorActor::Go() {
    network->Destroy(object);
}

void EditorActor::OnDisabled() {
    if (thing.id == 0 || !WorldEditor::instance || !WorldEditor::instance->NoteEnd(thing))
        return;
    isCarried = false;
    inHand->LeaveOthers();
}

std::string EditorActor::Kind() const {
    return thing.actor.Type.empty() ? std::string(NameOf(thing.list)) : thing.actor.Type;
}

bool EditorActor::IsZone() const {
    const Catalogue::Entry* entry = Catalogue::instance->EntryOf(thing);
    return entry && entry->IsZone();
}

Bounds EditorActor::Reach() const {
    Bounds whole{transform.Position(), transform.Position()};
    for (const Ref<Collider>& collider : object.GetAllBelow<Collider>())
        whole = whole.Joined(collider->WorldBounds());
    return whole;
}

bool EditorActor::IsAt(Vector3 point) const {
    constexpr float Near = 0.003f;
    return std::ranges::any_of(object.GetAllBelow<Collider>(), [&](const Ref<Collider>& collider) {
        return Distance(collider->WorldBounds().Nearest(point), point) < Near;
    });
}

void EditorActor::ShowSelected(bool on) {
    look->ShowSelected(on);
}

void EditorActor::ShowPointedAt(bool on) {
    look->ShowPointedAt(on);
}

Vector3 EditorActor::WithinLimits(Vector3 scale) const {
    // Nobody would find again what is smaller. But maps may have such things, and mirrored ones.
    constexpr float Smallest = 0.1f, Largest = 50;
    const auto limited = [=](float side, float before) {
        // Stays negative only if it was so before: from -2 a wish of -3 is kept, while from 2 it
        // ends at the smallest size, 0.1.
        const float way = side < 0 && before < 0 ? -1.0f : 1.0f;
        // The lower bound follows the old size between 0.01 and 0.1. What is 0.05 large may stay
        // so but not shrink to 0.02; what is 1 large stops at 0.1.
        return way * std::clamp(way * side, std::clamp(way * before, 0.01f, Smallest), Largest);
    };
    const Vector3 now = thing.actor.Scale;
    return {limited(scale.x, now.x), limited(scale.y, now.y), limited(scale.z, now.z)};
}

// ---- Changing

void EditorActor::Change(const MapThing& wanted) {
    MapCopies::NoteWork();
    // The master's rules are applied here too, so a guest shows and sends only what the master
    // would grant from the same state.
    const MapThing before = std::exchange(thing, Granted(thing, wanted, network->Room().IsMaster()));
    const std::string news = Difference(before, thing);
    NoteDeed(before, thing);
    Show();
    Call(To::Master, &EditorActor::AskForChange, news, ++asked);
}

void EditorActor::NoteDeed(const MapThing& before, const MapThing& after) {
    // With the old place put in, a mere move gives the same text twice and notes nothing.
    const std::string text = ToJson(WithPlaceOf(before, after));
    if (text == ToJson(before))
        return;
    Deeds::instance->Note(
        {.isAsLeft = [=] { return ToJson(WithPlaceOf(before, Find(before.id)->thing)) == text; },
         .isDeleted = [=] { return !Find(before.id); },
         .takeBack =
             [=] {
                 const Ref<EditorActor> now = Find(before.id);
                 // Keeps the present place and restores the rest. Change notes a deed of its own,
                 // so this can be taken back in turn.
                 now->Change(WithPlaceOf(now->thing, before));
                 return true;
             },
         .what = "thing/" + std::to_string(before.id) + "/what it is"});
}

void EditorActor::AskForChange(const std::string& text, int number) {
    const int asker = network->Caller().player;
    const bool isTaken = MapDraft::instance->DoForCaller([me = Ref<EditorActor>(*this), asker, text, number] {
        if (me)
            me->Grant(asker, text, number);
    });
    // A request turned away needs an answer too: until its last number is settled, the asker
    // ignores the records that arrive.
    if (!isTaken)
        Refuse(asker, number);
}

void EditorActor::Grant(int asker, const std::string& text, int number) {
    try {
        const bool isMine = asker == network->Room().Me().number;
        const std::string granted = ToJson(Granted(thing, ReadThing(text, thing), isMine));
        // A change of the master's own goes to all even if it alters nothing. A guest's that
        // alters nothing, such as a wish for another team, is answered to that guest alone.
        if (isMine || granted != ToJson(thing)) {
            MapDraft::instance->ChargeCallerBytes(granted.size());
            return Call(To::AllBuffered, &EditorActor::TakeThing, asker, granted, number);
        }
    } catch (const std::exception&) {
        // The asker hears what it is instead.
    }
    Refuse(asker, number);
}

void EditorActor::Refuse(int asker, int number) {
    // A later number replaces the earlier. Refusing 4 and then 5 before an answer can go out leads
    // to one answer, with 5, which settles both.
    refused[asker] = number;
    AnswerRefused();
}

// Who waits for an answer follows no one else's changes.
void EditorActor::AnswerRefused() {
    // What returns false stays in the list and is tried again in the next frame. A player who has
    // left is dropped without an answer.
    std::erase_if(refused, [this](const auto& one) {
        const auto& [asker, number] = one;
        const bool isHere = network->Room().FindPlayer(asker);
        if (isHere && !MapDraft::instance->MayAnswer(asker))
            return false;
        if (isHere)
            Call(Receivers::Player(asker), &EditorActor::TakeThing, asker, ToJson(thing), number);
        return true;
    });
}

void EditorActor::TakeThing(int asker, const std::string& text, int number) {
    // Only rises, and no further than what was asked. With 3 asked, an answer to 2 leaves this at
    // 2 and its record is dropped below; the answer to 3 is taken.
    if (asker == network->Room().Me().number)
        answered = std::max(answered, std::min(number, asked));
    // A record dropped here is older than this player's last change and would show it undone for a
    // moment. Nothing is lost, since the answer still to come is a whole record too.
    if (answered < asked)
        return;
    const MapThing before = std::exchange(thing, ReadThing(text));
    if (thing.id != before.id) {
        std::erase((*actorsById)[before.id], Ref<EditorActor>(*this));
        (*actorsById)[thing.id].push_back(*this);
    }
    // Comes before Show, which does nothing while the timeline has places in it.
    seen.Clear();
    Show();
    MapDraft::instance->NoteChange();
    Changed.Raise();
}

void EditorActor::Show() {
    if (isCarried || !seen.IsEmpty())
        return;
    const auto [position, rotation, scale] = PlaceInMap();
    transform.SetLocalPlace(position, rotation, scale);
}

Company::Place EditorActor::PlaceInMap() const {
    return {Table().transform.PointToWorld(thing.actor.Position), Quaternion::Euler(thing.actor.Rotation),
            thing.actor.Scale};
}

bool EditorActor::IsNeeded(const ThingGroup::Things& going) const {
    using enum MapThing::List;
    // Where there is but one stage, players also earn without them.
    if (thing.list == MineralSpots && MapDraft::instance->Map().stages.size() < 2)
        return false;
    if (thing.list == StandardActors || thing.list == PathIndicators || thing.list == MinerWayPoints ||
        (thing.list == NetworkActors && thing.actor.Type != "Spawner"))
        return false;
    // Looks for another of the same list, kind, stage and team that remains. Of two alike either
    // may go alone, but with both in `going` neither finds another and both are needed.
    return std::ranges::none_of(FindAll<EditorActor>(), [&](const Ref<EditorActor>& other) {
        return other.Get() != this && !Contains(going, other) && other->thing.list == thing.list &&
               other->Kind() == Kind() && other->thing.stage == thing.stage &&
               other->thing.actor.Team == thing.actor.Team;
    });
}

std::string EditorActor::WhyItStays(const ThingGroup::Things& going) const {
    return WhyItStaysFor(network->Room().Me().number, going);
}

std::string EditorActor::WhyItStaysFor(int player, const ThingGroup::Things& going) const {
    // Goes by the id of the thing and not by its view, so what the master has laid again still
    // belongs to the player who first made it.
    if (CreatorOf(thing.id) != player && player != network->Room().Master())
        return "OthersMadeThis";
    return IsNeeded(going) ? "MapNeedsThis" : "";
}

Ref<EditorActor> EditorActor::Clone(Vector3 beside) {
    if (isCarried)
        return inHand->IsHeld() ? inHand->LeaveCopy() : Group().Copy(&EditorActor::ThingAsSeen);
    // They go there for a moment, so that each copy finds the ground below it.
    Company all(*this);
    Company::Place there = Company::Place::Of(transform);
    there.position += Table().transform.VectorToWorld(beside);
    all.MoveTo(there);
    // Carried ones already show the shift, locked ones do not. With `beside` 2 along x, a carried
    // thing from 5 is seen at 7, and a locked one at 5 gets the 2 added, so both copies lie at 7.
    const Ref<EditorActor> copy = Group().Copy([&](const EditorActor& one) {
        MapThing thing = one.ThingAsSeen();
        // What is locked stays.
        if (!one.isCarried)
            thing.actor.Position += beside;
        return thing;
    });
    all.LetGo(false);
    return copy;
}

// ---- Carrying

MapThing EditorActor::ThingAsSeen() const {
    return isCarried ? ThingAt(Company::Place::Of(transform)) : thing;
}

MapThing EditorActor::ThingAt(const Company::Place& place) const {
    MapThing moved = thing;
    // Going to the table and back can change the last digits. Within 0.001 the stored position is
    // kept, so a thing merely picked up and let go does not count as moved.
    constexpr float Unmoved = 0.001f;
    const Vector3 position = Table().transform.PointToLocal(place.position);
    if (Distance(position, thing.actor.Position) > Unmoved)
        moved.actor.Position = position;
    // Angles have more than one way to be written.
    if (!IsNear(place.rotation, Quaternion::Euler(thing.actor.Rotation)))
        moved.actor.Rotation = place.rotation.ToEuler();
    moved.actor.Scale = place.scale;
    return moved;
}

void EditorActor::SetActorLocked(bool locked) {
    if (IsLockedAlone() == locked)
        return;
    locked ? void(editorMemory->locked.insert(thing.id)) : void(editorMemory->locked.erase(thing.id));
    NoteLock(thing.id, locked);
    FollowOptions();
    Changed.Raise();
}

void EditorActor::NoteLock(int id, bool locked) {
    Deeds::instance->Note({.isThere =
                               [=] {
                                   const Ref<EditorActor> now = Find(id);
                                   return !now || now->IsLockedAlone() == locked;
                               },
                           .takeBack =
                               [=] {
                                   const Ref<EditorActor> now = Find(id);
                                   if (!now)
                                       return true;
                                   now->SetActorLocked(!locked);
                                   // Only its panel shows that.
                                   if (!EditorSelection::instance->Has(*now))
                                       EditorSelection::instance->Select(now);
                                   return true;
                               }});
}

void EditorActor::FollowOptions() {
    constexpr float Reach = 0.1f, FineReach = 0.01f;
    VRInteractableItem& item = *object.Get<VRInteractableItem>();
    item.interactionDisabled = IsLocked();
    item.interactionDistance = item.originalInteractionDistance =
        EditorOptions::instance->IsPrecise() ? FineReach : Reach;
}

bool EditorActor::IsLockedAlone() const {
    return editorMemory->locked.contains(thing.id);
}

bool EditorActor::IsLocked() const {
    const EditorOptions::Record& options = EditorOptions::instance->Now();
    // The options come on top of the thing's own lock, so turning them off leaves what was locked
    // alone as it was.
    return IsLockedAlone() || options.actorsLocked ||
           (options.occlusionsLocked && thing.actor.AddressableId.starts_with("Occlusion"));
}

bool EditorActor::BeginCarry() {
    // A second call gives true if this player has it already. It is false if the thing is locked,
    // or while places from another player are still in the timeline.
    if (isCarried || !seen.IsEmpty() || IsLocked())
        return isCarried;
    const Ref<NetworkView> view = object.Get<NetworkView>();
    view->SetOwner(network->Room().Me().number);
    isCarried = true;
    return true;
}

void EditorActor::EndCarry(bool stays) {
    // Read while it is still carried; afterwards ThingAsSeen would give the stored place.
    const MapThing moved = ThingAsSeen();
    if (!std::exchange(isCarried, false))
        return Show();
    look->MoveBack();
    if (!stays || !IsMoved(thing.actor, moved.actor))
        return Show();
    wasMoved = true;
    Change(moved);
}

void EditorActor::PutBack() {
    inHand->PutBack();
}

void EditorActor::LoseToOther() {
    if (!isCarried || object.Get<NetworkView>()->IsMine())
        return;
    // Not to stay, as the thing now has another owner and no change may go out from this hand.
    EndCarry(false);
    inHand->PutBack();
}

void EditorActor::WriteState(ValueList& state) {
    if (isCarried)
        state = {transform.Position(), transform.Rotation(), transform.WorldScale()};
}

void EditorActor::ReadState(StateReader& state) {
    // Braces read from left to right, in the order in which WriteState wrote; parentheses would
    // not promise that.
    const Company::Place place{state.ReadPlausible(), state.Read<Quaternion>(), state.ReadPlausible()};
    lastSeen = network->Client().Time();
    seen.Add(place, state.time, lastSeen);
}

void EditorActor::OnFrame() {
    if (!refused.empty())
        AnswerRefused();
    if (seen.IsEmpty())
        return;
    // Whoever carried it has let go, or is gone.
    constexpr double Patience = 1;
    const double now = network->Client().Time();
    // A place may still arrive after this player has taken the thing, so the own hand comes first.
    // Otherwise more than a second of silence ends it: last heard at 12.0, it is back at the map's
    // place soon after 13.0.
    if (isCarried || now - lastSeen > Patience) {
        seen.Clear();
        return Show();
    }
    const auto [before, after, share] = *seen.Advance(now);
    transform.SetLocalPlace(Blend(before.position, after.position, share),
                            Blend(before.rotation, after.rotation, share),
                            Blend(before.scale, after.scale, share));
}
