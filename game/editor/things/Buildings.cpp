/*
 * Sorts the things of a map into buildings that keep together, and tells how far the ground has
 * raised one since. `BuildingsOf` joins parts with the same building number, then lets new parts
 * join what they touch, both in one `Unions`. `FormerGround::OfNow` gives it all things as new and
 * keeps the ground heights below each building, which `RiseOf` later compares with the ground of
 * that moment. Both read `GroundDraft::instance`, so it has to exist.
 */
#include "game/editor/things/Buildings.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <optional>

#include "engine/objects/Find.h"
#include "game/editor/PropBounds.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/Foothold.h"
#include "game/editor/things/Holders.h"
#include "game/editor/things/SnapPointController.h"

namespace {

constexpr Vector3 Loose{Holders::Gap, Holders::Gap, Holders::Gap};

/// What is asked of a thing for each of its neighbours.
struct PartBody {
    explicit PartBody(const BuildingPart& part)
        : box(part.thing->Thing().actor),
          space(box.SeenFrom({})),
          group(part.thing->Thing().actor.groupUID),
          isPiece(part.thing->object.GetBelow<SnapPointController>()),
          isZone(part.thing->IsZone()),
          isNew(part.building == 0) {}

    TurnedBox box;
    Bounds space;
    const std::string& group;
    bool isPiece, isZone, isNew;

    // Seen from a turned box, the other one grows to its upright bounds, so one look alone may
    // find two meeting that don't. Both looks have to agree.
    bool Touches(const PartBody& other) const {
        return Meet(box.body, other.box.SeenFrom(box), Loose) &&
               Meet(other.box.body, box.SeenFrom(other.box), Loose);
    }
    /// Also in its doorway, but not below a bridge.
    bool StandsOn(const PartBody& piece) const {
        const Vector3 foot = piece.box.turn.Inverse() * (box.place - piece.box.place);
        return piece.isPiece && foot.y >= -Holders::Gap && Meet(piece.box.body, {foot, foot}, Loose);
    }
    bool IsBoundTo(const PartBody& other) const {
        if (isZone || other.isZone)
            return false;
        // Two pieces, or two things of one group, have to touch with their boxes. For other pairs
        // the place of one has to lie in or on a piece.
        if ((isPiece && other.isPiece) || (!group.empty() && group == other.group))
            return Touches(other);
        return StandsOn(other) || other.StandsOn(*this);
    }
};

/// Numbers of parts, each with that of another one in the same building, or with its own.
class Unions {
public:
    explicit Unions(std::size_t count) : others(count) { std::iota(others.begin(), others.end(), 0); }

    // Shortens the way as it goes: with 0 under 1, 1 under 2 and 2 under 3, a search from 0 leaves
    // 0 under 2 and ends at 3.
    std::size_t FirstOf(std::size_t one) {
        while (others[one] != one)
            one = others[one] = others[others[one]];
        return one;
    }
    void Join(std::size_t one, std::size_t other) { others[FirstOf(one)] = FirstOf(other); }

private:
    std::vector<std::size_t> others;
};

void JoinNew(const std::vector<BuildingPart>& parts, Unions& buildings) {
    const std::vector<PartBody> bodies(parts.begin(), parts.end());
    std::vector<std::size_t> alongX(parts.size());
    std::iota(alongX.begin(), alongX.end(), 0);
    std::ranges::sort(alongX, {}, [&](std::size_t one) { return bodies[one].space.low.x; });
    for (auto one = alongX.begin(); one != alongX.end(); ++one)
        for (auto other = one + 1; other != alongX.end(); ++other) {
            const PartBody &body = bodies[*one], &next = bodies[*other];
            // They are sorted by their low end, so the later ones begin no nearer and can't touch
            // this body either.
            if (next.space.low.x > body.space.high.x + Holders::Gap)
                break;
            // Two old parts are passed over, however close they are. The turned boxes are compared
            // last, and not for a pair that is already in one building.
            if ((body.isNew || next.isNew) && Meet(body.space, next.space, Loose) &&
                buildings.FirstOf(*one) != buildings.FirstOf(*other) && body.IsBoundTo(next))
                buildings.Join(*one, *other);
        }
}

float LandHeightAt(Vector3 place) {
    const GroundDraft& ground = *GroundDraft::instance;
    return ground.Sheet().MetresAt(place, ground.Limits());
}

}  // namespace

std::vector<std::vector<Ref<EditorActor>>> BuildingsOf(const std::vector<BuildingPart>& parts) {
    Unions buildings(parts.size());
    std::map<int, std::size_t> known;
    // The first part with a number stands for its building: of the numbers 3, 0, 3 the last part
    // joins the first.
    for (std::size_t part = 0; part < parts.size(); ++part)
        if (const int building = parts[part].building)
            buildings.Join(part, known.try_emplace(building, part).first->second);
    if (std::ranges::any_of(parts, [](const BuildingPart& part) { return part.building == 0; }))
        JoinNew(parts, buildings);
    std::map<std::size_t, std::vector<Ref<EditorActor>>> byFirst;
    for (std::size_t part = 0; part < parts.size(); ++part)
        byFirst[buildings.FirstOf(part)].push_back(parts[part].thing);
    std::vector<std::vector<Ref<EditorActor>>> all;
    for (auto& [first, things] : byFirst)
        all.push_back(std::move(things));
    return all;
}

bool StandsOnGround(const MapRecords::WorldActor& thing, float ground) {
    // Rocks are sunk into the ground, large ones deep, and bridges lie above it.
    constexpr float Above = 0.4f, Sunk = 2;
    // A cellar stays as a whole.
    const bool isPiece = IsPiece(thing);
    const std::optional<Bounds> rock = isPiece ? std::nullopt : BoundsOfProp(thing);
    // A rock whose top is 3 above its place may, at scale 2, lie 6 deep.
    const float deepest = std::max(Sunk, rock ? rock->high.y * thing.Scale.y : 0),
                lift = thing.Position.y - ground - (isPiece ? FeetOf(thing) : 0);
    return lift <= Above && ground - thing.Position.y <= deepest;
}

FormerGround FormerGround::OfNow() {
    std::vector<BuildingPart> parts;
    for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
        parts.push_back({thing});
    std::map<int, Feet> all;
    for (const std::vector<Ref<EditorActor>>& building : BuildingsOf(parts)) {
        std::vector<Vector3> places;
        for (const Ref<EditorActor>& thing : building) {
            const MapRecords::WorldActor& actor = thing->Thing().actor;
            // Kept is the height of the ground, not of the thing, so that `RiseOf` measures the
            // ground alone. Where nothing stands on it, the list stays empty and the rise is 0.
            if (const float ground = LandHeightAt(actor.Position); StandsOnGround(actor, ground))
                places.push_back({actor.Position.x, ground, actor.Position.z});
        }
        const Feet feet = std::make_shared<const std::vector<Vector3>>(std::move(places));
        for (const Ref<EditorActor>& thing : building)
            all[thing->Thing().id] = feet;
    }
    FormerGround ground;
    ground.feet = std::make_shared<const std::map<int, Feet>>(std::move(all));
    return ground;
}

float FormerGround::RiseOf(int id, Vector3 beside) const {
    if (!feet || !feet->contains(id))
        return 0;
    std::vector<float> rises;
    for (const Vector3 foot : *feet->at(id))
        rises.push_back(LandHeightAt(foot + beside) - foot.y);
    return Median(std::move(rises));
}

float Median(std::vector<float> numbers) {
    if (numbers.empty())
        return 0;
    std::ranges::sort(numbers);
    // For an odd count both indexes are the same; for 1, 2, 4, 9 they give (2 + 4) / 2 = 3.
    return (numbers[(numbers.size() - 1) / 2] + numbers[numbers.size() / 2]) / 2;
}
