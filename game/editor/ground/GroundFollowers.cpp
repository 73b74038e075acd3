/*
 * Moves the things of a map along when the ground below them is shaped or the land gets another
 * size. Changes of the ground start a wait, after which the master gathers all things into
 * buildings, plans the moves of one building after the other and carries them out, a few
 * milliseconds per frame. Until a round ends, `known` is the land that things stand on and `next`
 * the one they go to. `footings` tell how each thing stands, and `places` where it was on each
 * size; these are saved and told to guests.
 */
#include "game/editor/ground/GroundFollowers.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/log/Log.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/rooms/Wire.h"
#include "engine/time/WorkShare.h"
#include "game/editor/PropBounds.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/things/Buildings.h"
#include "game/editor/things/Foothold.h"
#include "game/world/map/MapFolder.h"

namespace {

// The limit for the file that is read, and for what a guest gathers from the master.
constexpr std::size_t MostBytes = 1 << 20;

/// In metres: what a record loses when it is sent.
constexpr float SamePlace = 0.001f;

// The number by which `footings` and `together` know a thing.
int ViewOf(const EditorActor& thing) {
    return thing.object.Get<NetworkView>()->id;
}

}  // namespace

// Comes after the ground in each frame, so it works with what the ground has just become. Only the
// master may tell places.
void GroundFollowers::Describe(ClassOf<GroundFollowers>& it) {
    it.RunsAfter<GroundDraft>();
    it.Remote("TakePlaces", &GroundFollowers::TakePlaces, From::Master);
}

void GroundFollowers::OnFirstFrame() {
    network->PlayerInScene.Add(*this, [this](int player) {
        if (network->Room().IsMaster() && player != network->Room().Me().number)
            Tell(Receivers::Player(player));
    });
    MapDraft::instance->Opened.Add(*this, &GroundFollowers::Begin);
    GroundDraft::instance->Changed.Add(*this, &GroundFollowers::NoteGround);
}

// Takes a copy, as the thing is first put at the height of the ground: how deep it sinks depends
// on the slope, not on where it is now.
float GroundFollowers::Land::DepthOf(MapRecords::WorldActor thing) const {
    thing.Position.y = HeightAt(thing.Position);
    return DepthInSlope(thing, [this](Vector3 at) { return HeightAt(at); });
}

// How far the thing has to rise since its footing was noted. If the ground went from 10 to 12, and
// it sank 0.5 then but must sink 0.8 now, that is 12 - 10 + (0.5 - 0.8) = 1.7. Without a depth
// only the ground counts.
float GroundFollowers::Footing::RiseOn(const Land& land, const MapRecords::WorldActor& thing) const {
    return land.HeightAt(thing.Position) - ground + (depth ? *depth - land.DepthOf(thing) : 0);
}

GroundFollowers::Land GroundFollowers::LandNow() {
    const GroundSheet& sheet = GroundDraft::instance->Sheet();
    return {sheet, sheet.Size()};
}

// Things of a map that was just opened count as standing right, so its ground becomes `known` and
// all work on the map before is dropped. A negative `quiet` means that nothing has to be done.
void GroundFollowers::Begin() {
    known = LandNow();
    waiting.clear();
    moves.clear();
    late.clear();
    footings.clear();
    quiet = -1;
    ReadPlaces();
}

// Each entry begins with a number: of the sizes for which it tells where a thing was, or 0 for a footing.

void GroundFollowers::ReadPlaces() {
    // Also for guests, who must not keep those of the map before, though only the master reads the
    // file.
    places.clear();
    savedFootings.clear();
    if (!network->Room().IsMaster())
        return;
    try {
        const std::string bytes =
            ReadMapFile(MapDraft::instance->Map().UID, OtherSizes::Places, MostBytes).value_or("");
        WireReader reader(bytes);
        const auto require = [](bool isSound) {
            if (!isSound)
                throw BadMessage("A place is no number");
        };
        while (!reader.IsAtEnd()) {
            int count = 0;
            reader.Read(count);
            if (count == 0) {
                Footing& footing = savedFootings.emplace_back();
                reader(footing.place, footing.follows, footing.height, footing.ground);
                // One test for both numbers: if either is infinite or no number, so is their sum.
                require(footing.place.IsFinite() && std::isfinite(footing.height + footing.ground));
                continue;
            }
            // An entry of 2, 1, a, 4, b says that a thing was at a on size 1 and at b on size 4.
            PlaceBySize bySize;
            for (; count > 0; --count) {
                int size = 0;
                Vector3 place;
                reader(size, place);
                require(place.IsFinite());
                bySize[size] = place;
            }
            Remember(std::move(bySize));
        }
    } catch (const std::exception& error) {
        // After a broken entry nobody can tell where the next one begins, so what was read before
        // it goes too. The map opens all the same.
        places.clear();
        savedFootings.clear();
        LogWarning(std::string("Where things were on a larger land is forgotten: ") + error.what());
    }
}

// Has to write the same fields in the same order as `ReadPlaces` reads them.
std::string GroundFollowers::Places() const {
    std::string bytes;
    WireWriter writer(bytes);
    for (const PlaceBySize& bySize : places) {
        writer.Write(int(bySize.size()));
        for (const auto& [size, place] : bySize)
            writer(size, place);
    }
    if (!GroundDraft::instance->Sheet().HasOtherSizes())
        return bytes;
    // Depth, group, building and number of parts are left out, since `FootingNow` and
    // `NoteFootings` work them out again. The 0 in front tells a footing from places.
    const auto write = [&](const Footing& footing) {
        writer(0, footing.place, footing.follows, footing.height, footing.ground);
    };
    // Those read from the file that no thing has taken over yet are written again, or a save
    // before the first round would lose them.
    std::ranges::for_each(savedFootings, write);
    for (const auto& [view, footing] : footings)
        write(footing);
    return bytes;
}

// A guest passes on the bytes that the master has told it. Without any, no file is added.
void GroundFollowers::AddFile(std::map<std::string, std::string>& files) const {
    if (const std::string bytes = told.empty() ? Places() : told; !bytes.empty())
        files[OtherSizes::Places] = bytes;
}

// Cuts 130,000 bytes into pieces of 60,000, 60,000 and 10,000, of which only the first is marked
// as such.
void GroundFollowers::Tell(const Receivers& guests) {
    constexpr std::size_t LongestPiece = 60'000;
    const std::string bytes = Places();
    for (std::size_t at = 0; at < bytes.size(); at += LongestPiece)
        Call(guests, &GroundFollowers::TakePlaces, bytes.substr(at, LongestPiece), at == 0);
}

// The first piece throws away what was told before, so the pieces have to come in order. Seventeen
// full ones fit into the limit; an eighteenth would pass it and is left out.
void GroundFollowers::TakePlaces(const std::string& piece, bool isFirst) {
    if (isFirst)
        told.clear();
    if (told.size() + piece.size() <= MostBytes)
        told += piece;
}

void GroundFollowers::NoteGround() {
    // Shaping goes on for a while, but another size is there at once, with all things in the air.
    hasNewSize = GroundDraft::instance->Sheet().Size() != known.size;
    // With a new size the wait counts as over, so work begins in the next frame. Otherwise each
    // touch starts it again, and things follow only when the shaping rests.
    quiet = hasNewSize ? Pause : 0;
    isTouched = true;
}

void GroundFollowers::OnFrame() {
    // The order matters: -1 has to be caught before time is added to it, or it would slowly turn
    // into a wait. Guests stop here too, as the master moves things for all.
    if (quiet < 0 || !network->Room().IsMaster() || (quiet += FrameTime()) < Pause)
        return;
    // On a land of another size all would hang in the air meanwhile.
    GoOn(std::chrono::milliseconds(hasNewSize ? 6 : 2));
}

// Only another size counts. That things still have to follow some shaping holds nobody up.
bool GroundFollowers::IsBehind() const {
    return hasNewSize && quiet >= 0 && network->Room().IsMaster();
}

// `GoOn` compares the sizes again at its end, so `IsBehind` tells whether a second round is
// needed. A minute is meant to be enough for a whole one.
void GroundFollowers::CatchUp() {
    // The first time may end what has begun on the land before.
    for (int times = 0; times < 2 && IsBehind(); ++times)
        GoOn(std::chrono::minutes(1));
}

// Can stop after any step and go on in a later frame, since `waiting` and `moves` keep what is
// left. `next` stays as it was gathered, so that all things of a round go to the same land;
// touches made meanwhile lead to another round.
void GroundFollowers::GoOn(std::chrono::milliseconds length) {
    const WorkShare share(length);
    if (waiting.empty() && moves.empty())
        Gather();
    while (!(waiting.empty() && moves.empty()) && !share.IsUsed()) {
        if (moves.empty()) {
            moves = MovesOf(waiting.back());
            waiting.pop_back();
        }
        if (!moves.empty()) {
            Follow(moves.back());
            moves.pop_back();
        }
    }
    if (!waiting.empty() || !moves.empty())
        return;
    // Not before the last move: until then the footings are compared with the old `known`. By now
    // the things have footings of their own, so the saved ones can go. Guests are told only after
    // a new size, which is when places are added.
    known = std::move(next);
    hasNewSize = GroundDraft::instance->Sheet().Size() != known.size;
    savedFootings.clear();
    if (closer)
        Tell(To::Others);
    // Whatever touched the ground during the round, or was in somebody's hand, gets another one
    // after a new wait.
    quiet = isTouched ? 0 : -1;
}

void GroundFollowers::Gather() {
    // Cleared before the land is read, so that a later touch counts for the next round. Moves that
    // came too late in the last one are carried out first.
    isTouched = false;
    moves = std::exchange(late, {});
    next = LandNow();
    waiting = Buildings();
    std::erase_if(footings, [](const auto& one) { return !NetworkView::Find(one.first); });
    closer.reset();
    if (next.size == known.size)
        return;
    together.clear();
    std::vector<MapThing> things;
    // Gives all parts of a building one group, so that they are moved closer as a whole. Things 41
    // and 42 without a group may both get "building/41"; if a part has a group of its own, that is
    // used for all.
    for (const Things& building : waiting) {
        std::string group = "building/" + std::to_string(ViewOf(*building.front()));
        for (const Ref<EditorActor>& thing : building)
            if (const std::string& own = thing->Thing().actor.groupUID; !own.empty())
                group = own;
        for (const Ref<EditorActor>& thing : building) {
            together[ViewOf(*thing)] = group;
            things.push_back(AsTogether(*thing));
        }
    }
    closer.emplace(things, known.Limits(), next.Limits());
}

// Only for things that `Gather` has put into `together`; `at` throws for others.
MapThing GroundFollowers::AsTogether(const EditorActor& thing) const {
    MapThing part = thing.Thing();
    part.actor.groupUID = together.at(ViewOf(thing));
    return part;
}

std::vector<GroundFollowers::Things> GroundFollowers::Buildings() {
    std::vector<BuildingPart> parts;
    std::map<int, std::size_t> counts;
    for (const Ref<EditorActor>& thing : FindAll<EditorActor>()) {
        const std::string& group = thing->Thing().actor.groupUID;
        Footing* footing = KnownFooting(*thing);
        // Only a thing that is where it was noted, with the same group, keeps the number of its
        // building. The new group is noted in passing. 0 means that its building has to be found
        // anew.
        const bool isSame = footing && std::exchange(footing->group, group) == group;
        parts.push_back({thing, isSame ? footing->building : 0});
        ++counts[parts.back().building];
    }
    // One that has lost a part may be two now.
    for (BuildingPart& part : parts)
        if (part.building != 0 && counts[part.building] < KnownFooting(*part.thing)->parts)
            part.building = 0;
    // If two of three noted parts are left, both have 0 by now, and their old number no longer
    // binds them together.
    return BuildingsOf(parts);
}

std::vector<GroundFollowers::Move> GroundFollowers::MovesOf(const Things& building) {
    Things parts = building;
    // Frames may have passed since these were gathered, and some things may be gone.
    // `NoteFootings` must come next, as the loop below relies on each thing having a footing.
    std::erase_if(parts, [](const Ref<EditorActor>& one) { return !one; });
    NoteFootings(parts);
    const std::optional<Vector3> wayBack = closer ? WayBack(parts) : std::nullopt;
    std::vector<Move> planned;
    std::vector<float> rises;
    for (const Ref<EditorActor>& thing : parts) {
        const Footing& footing = *KnownFooting(*thing);
        MapRecords::WorldActor moved = thing->Thing().actor;
        const Vector3 before = moved.Position;
        if (closer)
            moved.Position = PlaceOnNewSize(*thing, wayBack);
        if (footing.follows)
            rises.push_back(footing.RiseOn(next, moved));
        planned.push_back({thing, before, {moved.Position.x, footing.height, moved.Position.z}});
    }
    // All parts rise by the same amount, so the building stays in one piece. With rises of 1, 1.2
    // and 4 it is 1.2: one part above a new peak doesn't lift the whole house.
    const float rise = Median(std::move(rises));
    for (Move& move : planned)
        move.to.y += rise;
    return planned;
}

void GroundFollowers::Follow(const Move& move) {
    const Ref<EditorActor>& thing = move.thing;
    if (!thing || Distance(move.to, move.from) <= SamePlace)
        return;
    // Whoever has it in hand may still put it back to where it was.
    if (thing->IsCarried()) {
        isTouched = true;
        // A mere rise is planned again from its footing in the next round. A move to the side is
        // not, because by then `known` already has the new size, so it is kept as it is.
        if (move.to.Flat() != move.from.Flat())
            late.push_back(move);
        return;
    }
    // Somebody may have moved it meanwhile.
    if (Distance(thing->Thing().actor.Position, move.from) > SamePlace)
        return;
    MapThing moved = thing->Thing();
    moved.actor.Position = move.to;
    // Noted before the thing is changed: a thing that isn't where its footing says counts as moved
    // by somebody, and would be noted anew.
    footings.at(ViewOf(*thing)).place = move.to;
    thing->Change(moved);
}

// None if the thing was never noted or has been moved since, so whoever moves something gives it a
// new footing without having to tell.
GroundFollowers::Footing* GroundFollowers::KnownFooting(const EditorActor& thing) {
    const auto found = footings.find(ViewOf(thing));
    return found != footings.end() && Distance(found->second.place, thing.Thing().actor.Position) <= SamePlace
               ? &found->second
               : nullptr;
}

// Does nothing while the building is the same as before, with all parts where they were noted.
// Otherwise it gives new parts a footing and sets the heights of all, so that height plus rise is
// where each stands now.
void GroundFollowers::NoteFootings(const Things& building) {
    const auto isNoted = [&](const Ref<EditorActor>& thing) {
        const Footing* footing = KnownFooting(*thing);
        return footing && footing->parts == building.size() &&
               footing->building == KnownFooting(*building.front())->building;
    };
    if (std::ranges::all_of(building, isNoted))
        return;
    const auto rise = [&] {
        std::vector<float> rises;
        for (const Ref<EditorActor>& thing : building)
            if (const Footing* footing = KnownFooting(*thing); footing && footing->follows)
                rises.push_back(footing->RiseOn(known, thing->Thing().actor));
        return Median(std::move(rises));
    };
    // As if new parts had been there when the ground was still what it was below the others.
    const float before = rise();
    for (const Ref<EditorActor>& thing : building)
        if (!KnownFooting(*thing)) {
            Footing& footing = footings[ViewOf(*thing)];
            // Only one that stands alone is where its own ground has left it.
            footing = FootingNow(*thing, building.size() == 1 && footing.parts == 0);
            // If the others have risen by 2 since they were noted, and a new part stands on ground
            // at 12, its ground is noted as 10. From then on it rises like them.
            footing.ground -= before;
        }
    const float now = rise();
    ++lastBuilding;
    for (const Ref<EditorActor>& thing : building) {
        Footing& footing = footings.at(ViewOf(*thing));
        // The middle may have changed with the new parts, so it is taken off again: a part at 15
        // with a rise of 2 is noted at 13, and goes to 16.5 when the rise becomes 3.5.
        footing.height = thing->Thing().actor.Position.y - now;
        footing.building = lastBuilding;
        footing.parts = building.size();
    }
}

// Prefers a footing from the file, which still knows how high the thing was before the land was
// cut down. Without one, the present height and ground are noted, and whether the thing stands on
// it.
GroundFollowers::Footing GroundFollowers::FootingNow(const EditorActor& thing, bool maybeSaved) const {
    const MapRecords::WorldActor& actor = thing.Thing().actor;
    const Vector3 place = actor.Position;
    const float ground = known.HeightAt(place);
    const auto saved = std::ranges::find_if(
        savedFootings, [&](const Footing& one) { return maybeSaved && IsFootingOf(one, place); });
    Footing footing = saved != savedFootings.end()
                          ? *saved
                          : Footing{place, StandsOnGround(actor, ground), place.y, ground};
    footing.place = place;
    footing.depth = DepthOfStanding(thing);
    footing.group = actor.groupUID;
    return footing;
}

// None if it doesn't sink into slopes, or isn't in the ground as deep as it should be. With the
// ground at 12 and a depth of 0.5, feet at 11.45 count, but feet at 12 don't. Its depth is then
// left out of its rise.
std::optional<float> GroundFollowers::DepthOfStanding(const EditorActor& thing) const {
    constexpr float Loose = 0.1f;
    const MapRecords::WorldActor& actor = thing.Thing().actor;
    if (!SinksIntoSlopes(actor))
        return {};
    const float depth = known.DepthOf(actor), feet = actor.Position.y - FeetOf(actor);
    return std::abs(feet - (known.HeightAt(actor.Position) - depth)) < Loose ? std::optional(depth)
                                                                             : std::nullopt;
}

// Asks whether the thing is where this footing would have put it. With a height of 13 noted on
// ground at 10, which is now at 12, it has to be at 15; one that doesn't follow has to be at 13
// still.
bool GroundFollowers::IsFootingOf(const Footing& footing, Vector3 place) const {
    const float height = footing.height + (footing.follows ? known.HeightAt(place) - footing.ground : 0);
    return Distance(footing.place.Flat(), place.Flat()) <= SamePlace &&
           std::abs(height - place.y) <= SamePlace;
}

void GroundFollowers::Remember(PlaceBySize bySize) {
    // While the land gets another size, each thing may add one before the last finds its own.
    constexpr std::size_t Most = 2 * Catalogue::MostThings;
    // The newest are at the end, and `PlacesOf` moves there what is used, so the front loses what
    // nobody has needed for longest.
    places.push_back(std::move(bySize));
    if (places.size() > Most)
        places.pop_front();
}

// Finds the entry by where the thing is on the known size, not by its number. Once somebody has
// moved it to the side, its old places no longer count. `splice` only relinks the entry, so the
// pointer stays good until the entry is dropped.
GroundFollowers::PlaceBySize* GroundFollowers::PlacesOf(const EditorActor& thing) {
    const Vector3 now = thing.Thing().actor.Position;
    const auto found = std::ranges::find_if(places, [&](const PlaceBySize& bySize) {
        const auto here = bySize.find(known.size);
        return here != bySize.end() && Distance(here->second.Flat(), now.Flat()) < SamePlace;
    });
    if (found == places.end())
        return nullptr;
    places.splice(places.end(), places, found);
    return &places.back();
}

std::optional<Vector3> GroundFollowers::WayBack(const Things& building) {
    // By size. What was built on since was never there, and goes with the others.
    PlaceBySize ways;
    for (const Ref<EditorActor>& thing : building)
        if (const PlaceBySize* bySize = PlacesOf(*thing))
            for (const auto& [size, place] : *bySize)
                ways.try_emplace(size, (place - thing->Thing().actor.Position).Flat());
    // The building goes back as a whole or not at all: one part beyond the edge of the new land is
    // enough to refuse a way.
    const auto fits = [&, limits = next.Limits()](Vector3 way) {
        return std::ranges::all_of(building, [&](const Ref<EditorActor>& thing) {
            const Vector3 there = thing->Thing().actor.Position + way;
            return std::abs(there.x) <= limits.x && std::abs(there.z) <= limits.y;
        });
    };
    // If the land has had this size before, only that way counts. Otherwise the larger sizes are
    // tried, largest first: from 2 to 3, with ways for 1 and 5, only that for 5 is tried.
    if (const auto way = ways.find(next.size); way != ways.end())
        return fits(way->second) ? std::optional(way->second) : std::nullopt;
    // A larger land knows best where it should be.
    for (auto way = ways.rbegin(); way != ways.rend() && way->first > known.size; ++way)
        if (fits(way->second))
            return way->second;
    return {};
}

// Takes the thing's own place on that size if it has one, then the way of its building, and only
// then a new place closer to the middle. The height stays for `MovesOf` to set.
Vector3 GroundFollowers::PlaceOnNewSize(const EditorActor& thing, std::optional<Vector3> wayBack) {
    const Vector3 now = thing.Thing().actor.Position;
    const auto isTaken = [&](Vector3 place) {
        return std::ranges::any_of(places, [&](const PlaceBySize& bySize) {
            const auto there = bySize.find(next.size);
            return there != bySize.end() && Distance(there->second.Flat(), place.Flat()) < SamePlace;
        });
    };
    // Several may end in the same corner, and each has to find back to its own place.
    const auto newPlace = [&] {
        constexpr float Apart = 0.01f;
        Vector3 place = closer->PlaceOf(AsTogether(thing));
        // Steps of 1 cm towards the middle, ten times what counts as the same place: from a taken
        // 40 to 39.99, then 39.98. A thing that needn't move stays where it is.
        while (place != now && isTaken(place))
            place.x -= std::copysign(Apart, place.x);
        return place;
    };
    PlaceBySize* bySize = PlacesOf(thing);
    if (bySize && bySize->contains(next.size)) {
        const Vector3 place = bySize->at(next.size);
        return {place.x, now.y, place.z};
    }
    const Vector3 place = wayBack ? now + *wayBack : newPlace();
    // Adds this size to what is known of the thing. One without an entry gets its first only when
    // it is moved, with both places, so that it can find back.
    if (bySize)
        bySize->emplace(next.size, place);
    else if (place != now)
        Remember({{known.size, now}, {next.size, place}});
    return place;
}
