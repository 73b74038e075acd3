#include "game/editor/things/DeletedThings.h"

#include <algorithm>
#include <utility>

#include "engine/network/Network.h"
#include "game/editor/Deeds.h"
#include "game/editor/MapCopies.h"
#include "game/editor/MapDraft.h"
#include "game/editor/MapTable.h"
#include "game/editor/SmallerLand.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/pages/Refusal.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorSelection.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

float GroundAt(Vector3 place) {
    return WorldEditor::instance->table->GroundAt(place).value_or(Vector3{}).y;
}

}  // namespace

void DeletedThings::OnFirstFrame() {
    EditorSelection::instance->Changed.Add(*this, [this] {
        if (const Ref<EditorActor> selected = EditorSelection::instance->Last();
            selected && selected != stayed)
            LeaveOffer();
    });
    MapDraft::instance->Opened.Add(*this, [this] { deleted.clear(); });
}

// ---- Going

DeletedThings::Gone DeletedThings::TakeAway(const Things& going) const {
    Gone gone{.limits = MapDraft::instance->Map().terrain.Limits()};
    for (const Ref<EditorActor>& thing : going) {
        gone.things.push_back(thing->Thing());
        gone.ids.push_back(thing->object.Get<NetworkView>()->id);
        gone.grounds.push_back(GroundAt(gone.things.back().actor.Position));
        gone.areFree = gone.areFree && thing->WhyItStays(going).empty();
    }
    MapCopies::NoteWork();
    for (const Ref<EditorActor>& thing : going) {
        thing->object.Get<NetworkView>()->SetOwner(network->Room().Me().number);
        network->Destroy(thing->object);
    }
    return gone;
}

void DeletedThings::Delete(const Things& going) {
    // As many as `Deeds` keeps.
    constexpr std::size_t Most = 100;
    const int number = ++lastNumber;
    stayed = EditorSelection::instance->Last();
    deleted.push_back({number, TakeAway(going)});
    if (deleted.size() > Most)
        deleted.erase(deleted.begin());
    isOffered = true;
    Deeds::instance->Note({.isThere = [=, this] { return FindIn(deleted, &Deletion::number, number); },
                           .takeBack =
                               [=, this] {
                                   const Gone gone = FindIn(deleted, &Deletion::number, number)->gone;
                                   if (!BringBack(number))
                                       return false;
                                   NoteReturned(gone);
                                   return true;
                               }});
}

void DeletedThings::NoteReturned(const Gone& gone) {
    const auto find = [ids = gone.ids, this] {
        Things back;
        for (const int id : ids)
            if (const Ref<EditorActor> thing = Find(id))
                back.push_back(thing);
        return back;
    };
    Deeds::instance->Note({.isAsLeft = [=] { return find().size() == gone.ids.size(); },
                           .takeBack =
                               [=, areFree = gone.areFree, this] {
                                   const Things going = find();
                                   for (const Ref<EditorActor>& thing : going)
                                       if (const std::string obstacle = thing->WhyItStays(going);
                                           areFree && !obstacle.empty()) {
                                           SayNo(obstacle);
                                           return false;
                                       }
                                   Delete(going);
                                   return true;
                               }});
}

// ---- Coming back

Ref<EditorActor> DeletedThings::Find(int id) const {
    for (auto next = idsOfReturned.find(id); next != idsOfReturned.end(); next = idsOfReturned.find(id))
        id = next->second;
    const Ref<NetworkView> view = NetworkView::Find(id);
    return view ? view->object.Get<EditorActor>() : nullptr;
}

void DeletedThings::BringBack() {
    if (!deleted.empty())
        BringBack(deleted.back().number);
}

bool DeletedThings::BringBack(int number) {
    const auto last = std::ranges::find(deleted, number, &Deletion::number);
    if (!Return(last->gone))
        return false;
    deleted.erase(last);
    lastBack = EditorSelection::instance->Last();
    SoundManager::instance->PlaySingle({"interface/item-snapped"});
    return true;
}

bool DeletedThings::Return(const Gone& gone) {
    const auto refuse = [](Catalogue::Room why) {
        Catalogue::instance->Refuse(why);
        return false;
    };
    const auto& [things, ids, limits, grounds, areFree] = gone;
    const Catalogue& catalogue = *Catalogue::instance;
    if (catalogue.Count().things + int(things.size()) > Catalogue::MostThings)
        return refuse(Catalogue::Room::Full);
    std::map<const Catalogue::Entry*, int> counts;
    for (const MapThing& thing : things)
        if (const Catalogue::Entry* entry = catalogue.EntryOf(thing))
            ++counts[entry];
    for (const auto& [entry, count] : counts)
        if (const Catalogue::Room room = catalogue.RoomFor(*entry, count); room != Catalogue::Room::Enough)
            return refuse(room);

    const SmallerLand closer(things, limits, MapDraft::instance->Map().terrain.Limits());
    Ref<EditorActor> first;
    for (std::size_t one = 0; one < things.size(); ++one) {
        MapThing thing = things[one];
        if (const Vector3 place = closer.PlaceOf(thing); place != thing.actor.Position)
            thing.actor.Position = place + Vector3::Up * (GroundAt(place) - grounds[one]);
        const Ref<EditorActor> back = WorldEditor::instance->Place(thing);
        idsOfReturned[ids[one]] = back->object.Get<NetworkView>()->id;
        first = first ? first : back;
    }
    MapDraft::instance->NoteChange();
    EditorSelection::instance->Select(first);
    return true;
}

// ---- What was added

void DeletedThings::NoteAdded(const EditorActor& thing) {
    const int id = thing.object.Get<NetworkView>()->id;
    // Whoever carries it owns it from then on.
    Deeds::instance->Note({.isThere = [=, this] { return !idsOfPutBack.contains(id); },
                           .isAsLeft =
                               [=, this] {
                                   const Ref<EditorActor> added = Find(id);
                                   return added && added->object.Get<NetworkView>()->IsMine();
                               },
                           .takeBack = [=, this] { return TakeBackAdded(id); },
                           .what = "thing/" + std::to_string(id)});
}

void DeletedThings::PutBack(const EditorActor& added) {
    idsOfPutBack.insert(added.object.Get<NetworkView>()->id);
    network->Destroy(added.object);
}

bool DeletedThings::TakeBackAdded(int id) {
    const Ref<EditorActor> added = Find(id);
    if (const std::string obstacle = added->WhyItStays(); !obstacle.empty()) {
        SayNo(obstacle);
        return false;
    }
    Deeds::instance->Note({.takeBack = [gone = TakeAway({added}), this] {
        if (!Return(gone))
            return false;
        NoteAdded(*Find(gone.ids.front()));
        return true;
    }});
    return true;
}

// ---- The offer

bool DeletedThings::IsJustBack(const EditorActor& thing) const {
    return lastBack.Get() == &thing && !thing.IsCarried() && !thing.WasMoved();
}

const std::vector<MapThing>* DeletedThings::Offered() const {
    const Ref<EditorActor> selected = EditorSelection::instance->Last();
    const bool isWanted = !selected || selected == stayed ? isOffered : IsJustBack(*selected);
    return isWanted && !deleted.empty() ? &deleted.back().gone.things : nullptr;
}
