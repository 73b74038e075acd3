#include "game/editor/ground/GroundFollowers.h"

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/editor/MapDraft.h"

namespace {

/// In metres: what a record loses when it is sent.
constexpr float SamePlace = 0.001f;

}  // namespace

void GroundFollowers::OnFirstFrame() {
    MapDraft::instance->Opened.Add(*this, &GroundFollowers::Begin);
    GroundDraft::instance->Changed.Add(*this, &GroundFollowers::NoteGround);
}

GroundFollowers::Land GroundFollowers::LandNow() {
    return {GroundDraft::instance->Sheet(), MapDraft::instance->Map().terrain.size};
}

void GroundFollowers::Begin() {
    known = LandNow();
    waiting.clear();
    footings.clear();
    quiet = -1;
}

void GroundFollowers::NoteGround() {
    // Shaping goes on for a while, but another size is there at once, with all things in the air.
    hasNewSize = MapDraft::instance->Map().terrain.size != known.size;
    quiet = hasNewSize ? Pause : 0;
    isTouched = true;
}

void GroundFollowers::OnFrame() {
    const int aFrame = hasNewSize ? 100 : 10;
    if (quiet < 0 || !network->Room().IsMaster() || (quiet += FrameTime()) < Pause)
        return;
    if (waiting.empty())
        Gather();
    for (int count = 0; count < aFrame && !waiting.empty(); ++count) {
        const Ref<EditorActor> thing = waiting.back();
        waiting.pop_back();
        if (thing && !thing->IsCarried())
            Follow(*thing);
    }
    if (!waiting.empty())
        return;
    known = std::move(next);
    quiet = isTouched ? 0 : -1;
}

void GroundFollowers::Gather() {
    isTouched = false;
    next = LandNow();
    waiting = FindAll<EditorActor>();
    closer.reset();
    if (next.size == known.size)
        return;
    std::vector<MapThing> things;
    for (const Ref<EditorActor>& thing : waiting)
        things.push_back(thing->Thing());
    closer.emplace(things, known.Limits(), next.Limits());
}

void GroundFollowers::Follow(EditorActor& thing) {
    MapThing moved = thing.Thing();
    Vector3& place = moved.actor.Position;
    const Vector3 before = place;
    Footing& footing = FootingOf(thing);
    if (closer)
        place = PlaceOnNewSize(thing);
    if (footing.follows)
        place.y = footing.height + (next.HeightAt(place) - footing.ground);
    if (Distance(place, before) <= SamePlace)
        return;
    footing.place = place;
    thing.Change(moved);
}

GroundFollowers::Footing& GroundFollowers::FootingOf(const EditorActor& thing) {
    // Rocks are sunk into the ground, and bridges lie above it.
    constexpr float Above = 0.4f, Sunk = 2;
    const Vector3 place = thing.Thing().actor.Position;
    const auto [found, isNew] = footings.try_emplace(thing.object.Get<NetworkView>()->id);
    Footing& footing = found->second;
    if (isNew || Distance(footing.place, place) > SamePlace) {
        const float ground = known.HeightAt(place);
        footing = {place, place.y - ground <= Above && ground - place.y <= Sunk, place.y, ground};
    }
    return footing;
}

Vector3 GroundFollowers::PlaceOnNewSize(const EditorActor& thing) {
    const Vector3 now = thing.Thing().actor.Position;
    std::map<int, Vector3>& bySize = places[thing.object.Get<NetworkView>()->id];
    const auto before = bySize.find(known.size);
    // Somebody has moved it since.
    if (before == bySize.end() || before->second.Flat() != now.Flat())
        bySize = {{known.size, now}};
    const Vector3 place = bySize.try_emplace(next.size, closer->PlaceOf(thing.Thing())).first->second;
    return {place.x, now.y, place.z};
}
