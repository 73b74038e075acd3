/*
 * Shapes the land of a map around its match. OpenWays turns the things of the match into strips of
 * open ground, and the distance from these strips decides nearly all else: heights, paint, and
 * where rocks, plants and deck go. LandMaker takes the things out of the record, adds its own to
 * that list and puts them all back at the end. Its random draws come from one seeded source, so
 * adding or reordering draws changes what a seed gives.
 */
#include "game/editor/beginning/NewLand.h"

#include <algorithm>
#include <cmath>

#include "engine/content/Templates.h"
#include "engine/data/Image.h"
#include "engine/maths/Noise.h"
#include "engine/maths/Numbers.h"
#include "engine/maths/Random.h"
#include "engine/text/Guid.h"
#include "game/editor/draft/MapThings.h"
#include "game/editor/ground/GroundSheet.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/things/Foothold.h"
#include "game/world/map/MapObjects.h"

namespace {

using Land = MapPresentation::Biome;

/// Metres above the lowest ground, so that one can dig.
constexpr float LevelGround = 2;

// Goes from 0 at low to 1 at high, flat at both ends so that slopes begin without an edge. Soft(0,
// 12, 3) has a share of 0.25 and gives about 0.16.
float Soft(float low, float high, float value) {
    const float share = std::clamp(InverseBlend(low, high, value), 0.0f, 1.0f);
    return share * share * (3 - 2 * share);
}

/// Where the match takes place: from each thing that it needs to what is fought for there.
class OpenWays {
public:
    /// Scenery needs none.
    explicit OpenWays(std::vector<MapThing> things) {
        std::erase_if(things,
                      [](const MapThing& thing) { return thing.list == MapThing::List::StandardActors; });
        const auto placeOf = [](const MapThing& thing) {
            return Vector2{thing.actor.Position.x, thing.actor.Position.z};
        };
        std::vector<Vector2> targets;
        for (const MapThing& thing : things)
            if (thing.list == MapThing::List::Targets)
                targets.push_back(placeOf(thing));
        // Several gates are each joined to the middle of the map, and through it to one another. A
        // single gate needs no such way.
        if (targets.size() > 1)
            for (const Vector2 target : targets)
                ways.push_back({target, {}});
        for (const MapThing& thing : things) {
            const Vector2 place = placeOf(thing);
            // A gate finds itself here, at distance 0, and gets a way without length: a round
            // clearing. If there are no gates, things are joined to the middle of the map.
            const auto nearest = std::ranges::min_element(
                targets, {}, [&](Vector2 target) { return (target - place).Length(); });
            ways.push_back({place, nearest == targets.end() ? Vector2{} : *nearest});
        }
    }

    /// Metres to the side of the nearest one; negative on it.
    float From(Vector2 place) const {
        constexpr float HalfWidth = 11;
        // Without ways the result stays infinite, so that all of the land counts as beside them.
        float nearest = INFINITY;
        for (const auto& [from, to] : ways) {
            const Vector2 way = to - from, off = place - from;
            // This is the length squared. The lower bound avoids a division by zero where a way
            // begins and ends at one point.
            const float length = std::max(way.x * way.x + way.y * way.y, 0.01f);
            // The nearest point on the way, as a share of it. From (0, 0) to (20, 0), the place
            // (10, 15) has share 0.5 and is 15 m off, so 4 m beside. Clamping makes the ends
            // round.
            const float share = std::clamp((off.x * way.x + off.y * way.y) / length, 0.0f, 1.0f);
            nearest = std::min(nearest, (off - way * share).Length());
        }
        return nearest - HalfWidth;
    }

private:
    struct Way {
        Vector2 from, to;
    };
    std::vector<Way> ways;
};

class LandMaker {
public:
    LandMaker(MapRecords::World& map, unsigned seed)
        : map(map),
          things(TakeThings(map)),
          ways(things),
          limits(map.terrain.Limits()),
          chance(seed),
          offset{chance.Float(0, 900), chance.Float(0, 900)} {}

    // For a map that has its land already: only the record changes, and the caller writes it.
    void AddDeck() {
        LayDeck();
        PutThings(map, things);
    }
    std::map<std::string, std::string> Make() {
        std::map<std::string, std::string> files;
        const MapObjects& known = *Template("Map")->Get<MapObjects>();
        const auto land = std::ranges::find(known.biomes, map.environment.biome, &Land::name);
        // A biome that the Map template doesn't list has no style to draw with, and gets a deck.
        if (land == known.biomes.end()) {
            LayDeck();
        } else {
            // Only the height changes here. Places on the ground stay, so the ways found in the
            // constructor remain true.
            for (MapThing& thing : things)
                thing.actor.Position.y = HeightAt({thing.actor.Position.x, thing.actor.Position.z});
            const Land::Land& style = land->lands.at(0);
            DrawGround(style, files);
            // Outposts come before rocks and plants, for they leave out pieces that would stand
            // close to anything already in the list.
            SetOutposts();
            SetRocks(style);
            SetLandmark(style);
            Strew(land->strewn);
        }
        PutThings(map, things);
        // Written last, since DrawGround has changed the picture names in the record and PutThings
        // its actors.
        files[map.UID + ".txt"] = MapRecords::World::ToJSON(map);
        return files;
    }

private:
    // Width is the size of the bumps in metres. Each use passes its own number, which shifts it to
    // another part of the noise, so that paint, hills and rocks don't follow one pattern.
    float NoiseAt(Vector2 place, float width, float number) const {
        return Noise(place.x / width + offset.x + 37.3f * number,
                     place.y / width + offset.y - 21.7f * number);
    }
    /// Like that from the ways, but their sides wind.
    float Beside(Vector2 place) const { return ways.From(place) + (NoiseAt(place, 17, 1) - 0.5f) * 8; }
    float HeightAt(Vector2 place) const {
        constexpr float Lowest = 3, Highest = 13, Wide = 32, Slope = 12;
        // On the ways this is exactly LevelGround. At 6 m beside them Soft gives 0.5, and with a
        // noise of 0.5 the hill is 8 m, so the height is 2 + 0.5 * 8 = 6.
        return LevelGround + Soft(0, Slope, Beside(place)) * Blend(Lowest, Highest, NoiseAt(place, Wide, 2));
    }
    /// Metres up for each metre, toward the hills.
    Vector2 RiseAt(Vector2 place) const {
        // Compares heights 2 m to either side, thus 4 m apart: 5 m and 3 m give a rise of 0.5.
        constexpr float Stride = 2;
        return Vector2{HeightAt(place + Vector2{Stride, 0}) - HeightAt(place - Vector2{Stride, 0}),
                       HeightAt(place + Vector2{0, Stride}) - HeightAt(place - Vector2{0, Stride})} /
               (2 * Stride);
    }
    Vector2 AnyPlace(float fromEdge) {
        return {chance.Float(fromEdge - limits.x, limits.x - fromEdge),
                chance.Float(fromEdge - limits.y, limits.y - fromEdge)};
    }

    void DrawGround(const Land::Land& style, std::map<std::string, std::string>& files) {
        MapRecords::WorldTerrain& terrain = map.terrain;
        // Must be set, because Heights spreads each height over two bytes.
        terrain.hasFineHeights = true;
        // The name in the record and the key among the files have to be the same, or the map would
        // not find its picture.
        const auto add = [&](std::string& name, const Image& picture) {
            name = NewGuid() + ".png";
            files[name] = picture.ToPng();
        };
        add(terrain.heightMapFileNameL, Heights(0));
        add(terrain.heightMapFileNameR, Heights(1));
        add(terrain.splatMapFileNameL, Weights(0, style));
        add(terrain.splatMapFileNameR, Weights(1, style));
    }
    /// Pictures begin in the north-east.
    Vector2 PlaceOf(float column, float row) const {
        // Rows are measured in widths of the land too. With limits (50, 100), column 0.5 and row 1
        // are the middle of the map, where the second half begins.
        return {limits.x - column * 2 * limits.x, limits.y - row * 2 * limits.x};
    }
    Image Heights(int half) const {
        constexpr int Cells = GroundSheet::Cells, Steps = 255 * 256, CellsHigh = 10;
        // The highest ground that a picture can hold, ten cells up. What rises above it is cut off
        // flat by the clamp below.
        const float highest = 2 * limits.x / Cells * CellsHigh;
        // Heights belong to the corners of cells, hence one more than there are cells. The last
        // row of one half and the first of the other are the same places, so the halves meet
        // without a step.
        Image picture(Cells + 1, Cells + 1);
        for (int row = 0; row <= Cells; ++row)
            for (int column = 0; column <= Cells; ++column) {
                const Vector2 place = PlaceOf(float(column) / Cells, float(half * Cells + row) / Cells);
                const int steps = std::clamp(int(HeightAt(place) / highest * Steps), 0, Steps);
                // High byte in red, low byte in green: 1000 steps become 3 and 232.
                picture.At(column, row) = {std::uint8_t(steps / 256), std::uint8_t(steps % 256), 0};
            }
        return picture;
    }
    Image Weights(int half, const Land::Land& style) const {
        constexpr int Across = GroundSheet::Across;
        Image picture(Across, Across);
        for (int row = 0; row < Across; ++row)
            for (int column = 0; column < Across; ++column) {
                const Vector2 place =
                    PlaceOf((float(column) + 0.5f) / Across, float(half) + (float(row) + 0.5f) / Across);
                // All ground begins as layer 0.
                float shares[4]{1};
                // Lays one coat over those before it and keeps the sum at 1. A share of 0.25 on
                // bare ground leaves 0.75 of layer 0. Later coats cover earlier ones, so the order
                // of the three calls below matters.
                const auto coat = [&](int layer, float share) {
                    for (float& other : shares)
                        other *= 1 - share;
                    shares[layer] += share;
                };
                const float uneven = (NoiseAt(place, 6, 3) - 0.5f) * 5, beside = Beside(place);
                // Patches on the hills only: nothing within 6 m of a way, full from 10 m on where
                // the noise is high enough.
                coat(style.terraceLayer, Soft(0.45f, 0.6f, NoiseAt(place, 15, 4)) * Soft(6, 10, beside));
                // Strongest from 6 m inside the side of a way, gone at 2 m inside. The unevenness
                // frays that border.
                coat(style.valleyLayer, 0.9f * (1 - Soft(-6, -2, beside + uneven)));
                // Steep ground, from a rise of about 0.3 and fully at 0.6, whatever lies under it.
                coat(style.footLayer, Soft(0.3f, 0.6f, RiseAt(place).Length() + uneven * 0.04f));
                const auto weight = [&](int layer) { return std::uint8_t(shares[layer] * 255); };
                picture.At(column, row) = {weight(0), weight(1), weight(2), weight(3)};
            }
        return picture;
    }

    void Add(const std::string& name, Vector2 place, float turn, Vector3 scale, float sunk = 0) {
        const bool isInSpace = map.environment.biome == "Space";
        // The y of a place on the map is z in the world. Decks lie at height 0.
        const float height = isInSpace ? 0 : HeightAt(place);
        things.push_back({.actor = {.UID = NewGuid(),
                                    .AddressableId = name,
                                    .isAddressable = true,
                                    .Type = "Prop",
                                    .isNeutral = true,
                                    .Position = {place.x, height, place.y},
                                    .Rotation = {0, turn, 0},
                                    .Scale = scale}});
        MapRecords::WorldActor& thing = things.back().actor;
        // A thing added with no depth stays on the surface. Others go at least as deep as asked,
        // and deeper where the slope would leave part of them in the air. The depth is measured
        // from the actor as it stands, so it must have its position, turn and scale by now.
        if (sunk > 0 && !isInSpace && SinksIntoSlopes(thing))
            sunk = std::max(sunk, DepthInSlope(thing, [&](Vector3 at) { return HeightAt({at.x, at.z}); }));
        thing.Position.y -= sunk;
    }
    /// Some cover and light before the first gate of each side, as a hint of what one can build.
    void SetOutposts() {
        struct Piece {
            const char* name;
            /// Metres to the right of the gate, and ahead of it.
            Vector2 place;
            float turn;
        };
        constexpr Piece Pieces[] = {{"Outpost low wall", {-5, 23}, 0}, {"Outpost low wall", {5, 23}, 0},
                                    {"Outpost low wall", {9, 20}, 50}, {"Outpost crate", {-8.5f, 5}, 20},
                                    {"Outpost crate", {-9, 8}, 75},    {"Outpost lamp", {-9, 13}, 90},
                                    {"Outpost lamp", {9, 14}, -90}};
        constexpr float Room = 3.5f;
        // A copy, because Add makes the list grow while this loop runs. It also keeps the pieces
        // from ruling each other out: the two crates stand about 3 m apart, which is less than
        // Room.
        const std::vector<MapThing> needed = things;
        for (const MapThing& gate : needed)
            for (const Piece& piece : Pieces) {
                // Only gates of the first stage get an outpost.
                if (gate.list != MapThing::List::Targets || gate.stage > 0)
                    break;
                const Vector3 place = gate.actor.Position + Quaternion::Euler(0, gate.actor.Rotation.y, 0) *
                                                                Vector3{piece.place.x, 0, piece.place.y};
                const bool isFree = std::ranges::none_of(needed, [&](const MapThing& thing) {
                    return (thing.actor.Position - place).Flat().Length() < Room;
                });
                // Pieces that would land on the hills beside the way are left out.
                if (isFree && Beside({place.x, place.z}) < 0)
                    Add(piece.name, {place.x, place.z}, gate.actor.Rotation.y + piece.turn, Vector3::One);
            }
    }
    /// Where the hills rise, in groups, so that one can walk up between them.
    void SetRocks(const Land::Land& style) {
        // The number of draws is limited, as a small or crowded land may not have room for all the
        // rocks.
        constexpr int Most = 26, Draws = 900;
        // A rock's foot reaches so far down the slope.
        constexpr float Apart = 4.6f, Foot = 2;
        std::vector<Vector2> rocks;
        for (int draw = 0; draw < Draws && std::ssize(rocks) < Most; ++draw) {
            const Vector2 place = AnyPlace(3);
            const float beside = Beside(place);
            // A band of 4 m on the lower slope. The noise leaves about whole stretches of it
            // empty, and these are the gaps to walk through.
            if (beside < 3.5f || beside > 7.5f || NoiseAt(place, 21, 5) < 0.5f ||
                std::ranges::any_of(rocks, [&](Vector2 one) { return (one - place).Length() < Apart; }))
                continue;
            rocks.push_back(place);
            const Vector2 up = RiseAt(place);
            const float size = chance.Float(0.65f, 1.15f);
            // Turned to look downhill. The steeper the ground, the deeper it goes: size 1 on a
            // rise of 0.5 sinks 1 * (1 + 2 * 0.5) = 2 m.
            Add(chance.Pick(style.cliffs)->Name(), place, std::atan2(-up.x, -up.y) * ToDegrees,
                Vector3::One * size, size * (1 + Foot * up.Length()));
        }
    }
    static int TrianglesOf(const Land::Strewn& one) {
        const std::vector<Catalogue::Entry>& known = Template("Catalogue")->Get<Catalogue>()->entries;
        const auto entry = std::ranges::find(known, one.prop->Name(), &Catalogue::Entry::id);
        // What the catalogue doesn't know counts as 0, so it passes the limit for landmarks and
        // adds nothing to the sum in Strew.
        return entry == known.end() ? 0 : entry->triangles;
    }
    void SetLandmark(const Land::Land& style) {
        constexpr int MostTriangles = 11'000, Draws = 60;
        constexpr float FromEdge = 14, Far = 14;
        std::vector<const Land::Strewn*> landmarks;
        for (const Land::Strewn& one : style.landmarks)
            if (TrianglesOf(one) < MostTriangles)
                landmarks.push_back(&one);
        if (landmarks.empty())
            return;
        Vector2 best;
        // Keeps the draw that comes nearest to 14 m beside the ways: 10 m beats 20 m, being 4 off
        // instead of 6.
        for (int draw = 0; draw < Draws; ++draw)
            if (const Vector2 place = AnyPlace(FromEdge);
                std::abs(Beside(place) - Far) < std::abs(Beside(best) - Far))
                best = place;
        const Land::Strewn& landmark = *chance.Pick(landmarks);
        Add(landmark.prop->Name(), best, chance.Float(0, 360),
            Vector3::One * chance.Float(landmark.scale.x, landmark.scale.y), 0.3f);
    }
    /// There are few of them, so each kind should be seen. Most of what a map may have is left to its makers.
    void Strew(const std::vector<Land::Strewn>& kinds) {
        constexpr int Count = 44, MostTriangles = 9000;
        float all = 0;
        // Roots bring rare kinds forward. Densities of 1 and 100 weigh 1 and 10, so the rare one
        // comes once in 11 draws instead of once in 101.
        for (const Land::Strewn& kind : kinds)
            all += std::sqrt(kind.density);
        // Ends at whichever limit is reached first; the last thing may go beyond that of the
        // triangles. Draws that find no good place are not counted.
        for (int count = 0, triangles = 0; count < Count && triangles < MostTriangles;) {
            const Vector2 place = AnyPlace(2);
            if (Beside(place) < 0.5f || RiseAt(place).Length() > 0.7f)
                continue;
            float drawn = chance.Float(0, all);
            // Takes each weight off the drawn number until nothing is left. With weights 1 and 10,
            // a 4 leaves 3 after the first kind and picks the second. The kinds must be passed in
            // order, as the lambda changes drawn.
            const auto kind = std::ranges::find_if(
                kinds, [&](const Land::Strewn& one) { return (drawn -= std::sqrt(one.density)) <= 0; });
            // Rounding can leave a tiny rest after the last kind; then the first one is taken.
            const Land::Strewn& chosen = kind == kinds.end() ? kinds.front() : *kind;
            Add(chosen.prop->Name(), place, chance.Float(0, 360),
                Vector3::One * chance.Float(chosen.scale.x, chosen.scale.y) * 1.15f, 0.1f);
            ++count;
            triangles += TrianglesOf(chosen);
        }
    }

    /// Where there is no ground.
    void LayDeck() {
        constexpr float Tile = 10, PieceWidth = 4;
        const std::string floor = "Station floor";
        // Gathered before anything is laid, so this holds the floors that the map came with.
        std::vector<Vector3> floors;
        for (const MapThing& thing : things)
            if (thing.actor.AddressableId == floor)
                floors.push_back(thing.actor.Position);
        const std::vector<std::string> cargo{"Station crate", "Station lamp", "Station beacon",
                                             "Station crate"};
        // Tiles are placed by their middles: with a limit of 50 they run from -45 to 45.
        for (float x = Tile / 2 - limits.x; x < limits.x; x += Tile)
            for (float z = Tile / 2 - limits.y; z < limits.y; z += Tile) {
                // Straight from the ways and not from Beside, as a deck has no winding sides.
                const float beside = ways.From({x, z});
                // A floor whose middle lies within this tile counts as covering it, so a second
                // call lays none twice.
                const bool hasFloor = std::ranges::any_of(floors, [&](Vector3 one) {
                    return std::abs(one.x - x) < Tile / 2 && std::abs(one.z - z) < Tile / 2;
                });
                if (beside > 0 || hasFloor)
                    continue;
                // The piece is 4 m wide at scale 1, so 2.5 makes it fill a tile of 10 m.
                Add(floor, {x, z}, 0, {Tile / PieceWidth, 1, Tile / PieceWidth});
                // Cargo stands only on the outer 3 m of a way, leaving its middle free. Crates are
                // in the list twice and come up twice as often as lamps.
                if (beside > -3 && chance.Float() < 0.3f)
                    Add(chance.Pick(cargo), {x, z}, 90 * float(chance.Int(0, 4)), Vector3::One);
            }
    }

    // The constructor fills these in the order in which they are declared: things are taken from
    // the map, ways come from things, and offset needs chance.
    MapRecords::World& map;
    std::vector<MapThing> things;
    OpenWays ways;
    Vector2 limits;
    Random chance;
    Vector2 offset;
};

}  // namespace

// The map itself is changed too, and names the pictures that are returned, so the files must be
// stored together.
std::map<std::string, std::string> ShapeNewLand(MapRecords::World& map, unsigned seed) {
    return LandMaker(map, seed).Make();
}

void LayDeck(MapRecords::World& map) {
    // A fixed seed, so that cargo falls alike each time for the same match.
    LandMaker(map, 1).AddDeck();
}
