/*
 * Decides whether something in an earlier state of a map is gone from a later one. The records are
 * compared first, things by their number and waves by the aliens in them, then the ground by its
 * hills, colours and holes; the first loss found ends the search. It looks for what is missing and
 * not for what is new, so the two maps can't be swapped in a call.
 */
#include "game/editor/draft/LostWork.h"

#include <algorithm>
#include <array>
#include <map>

#include "game/editor/draft/MapThings.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

using World = MapRecords::World;

// ---- Things

/// Those without an id, such as starting places, only by their kind.
std::map<std::string, int> CountThings(World map) {
    std::map<std::string, int> counts;
    for (const MapThing& thing : TakeThings(map))
        ++counts[thing.actor.UID.empty() ? std::string(NameOf(thing.list)) : thing.actor.UID];
    return counts;
}

// Fewer of the same key are a loss, more are not: with three starting places before and two now,
// one was deleted. Where things stand plays no part.
bool HasLostThings(const World& before, const World& now) {
    const std::map<std::string, int> left = CountThings(now);
    return std::ranges::any_of(CountThings(before), [&](const auto& thing) {
        const auto found = left.find(thing.first);
        return found == left.end() || found->second < thing.second;
    });
}

// ---- Waves

using Waves = std::vector<Wave>;

std::vector<std::string> KindsIn(const Wave& wave) {
    std::vector<std::string> kinds = wave.enemyTypes;
    for (const WaveBoss& boss : wave.bossTypes)
        kinds.push_back(boss.enemyType);
    return kinds;
}

/// They have no ids, so one that keeps an alien counts as the same.
bool AreStillIn(const Waves& now, const Waves& before) {
    // Waves are matched in order, each with the first fitting one behind the last match. With A,
    // B, C before and A, C now, the search for B starts at C and finds none, so the list counts as
    // lost. B, A in place of A, B does, too.
    auto next = now.begin();
    for (const Wave& wave : before) {
        const std::vector<std::string> kinds = KindsIn(wave);
        // A wave without aliens has nothing to be recognised by, and nothing to lose.
        if (kinds.empty())
            continue;
        next = std::find_if(next, now.end(), [&](const Wave& other) {
            return std::ranges::any_of(KindsIn(other),
                                       [&](const std::string& kind) { return Contains(kinds, kind); });
        });
        if (next == now.end())
            return false;
        // One wave of now can't stand for two earlier ones.
        ++next;
    }
    return true;
}

/// One list for each difficulty that has waves. The map's own one may have become another.
std::vector<Waves> WavesOf(const World& map, std::size_t stage) {
    std::vector<Waves> lists;
    if (stage >= map.stages.size())
        return lists;
    lists.push_back(map.stages[stage].Waves.waves);
    for (const WaveManagerConfig& other : map.stages[stage].OtherDifficulties)
        lists.push_back(other.waves);
    // Empty lists would count when the numbers of lists are compared, though nothing can be lost
    // from them.
    std::erase_if(lists, [](const Waves& waves) { return waves.empty(); });
    return lists;
}

bool HasLostWaves(const World& before, const World& now) {
    for (std::size_t stage = 0; stage < before.stages.size(); ++stage) {
        const std::vector<Waves> then = WavesOf(before, stage), left = WavesOf(now, stage);
        const auto isLost = [&](const Waves& waves) {
            return std::ranges::none_of(left, [&](const Waves& one) { return AreStillIn(one, waves); });
        };
        // The numbers are compared as well, since two earlier lists could both be found in the
        // same one of now.
        if (left.size() < then.size() || std::ranges::any_of(then, isLost))
            return true;
    }
    return false;
}

// ---- Ground

constexpr GroundSheet::Half Halves[] = {GroundSheet::Left, GroundSheet::Right};

/// How much the ground rises around each of its points, as a share of the highest.
std::vector<float> RisesOf(const GroundSheet& ground) {
    constexpr float Cell = 1.0f / GroundSheet::Cells;
    std::vector<float> rises;
    // Points on the edges are left out, as they lack some of the eight neighbours that are read
    // below.
    for (int row = 1; row < 2 * GroundSheet::Cells; ++row)
        for (int column = 1; column < GroundSheet::Cells; ++column) {
            float low = 1, high = 0;
            for (int y = row - 1; y <= row + 1; ++y)
                for (int x = column - 1; x <= column + 1; ++x) {
                    const float height = ground.HeightAt(Vector2{float(x), float(y)} * Cell);
                    low = std::min(low, height);
                    high = std::max(high, height);
                }
            rises.push_back(high - low);
        }
    return rises;
}

bool HasLostHills(const GroundSheet& before, const GroundSheet& now) {
    // What one sees as a hill, and what the smallest brush makes.
    constexpr float Hill = 0.02f;
    constexpr int Points = 8;
    const std::vector<float> then = RisesOf(before), left = RisesOf(now);
    int lost = 0;
    // A rise of 0.05 that is now 0.02 is lost, being less than 0.025; one that is now 0.03 is
    // still a hill. Single points prove little, so several must agree.
    for (std::size_t point = 0; point < then.size(); ++point)
        lost += then[point] > Hill && left[point] < then[point] / 2;
    return lost >= Points;
}

/// The strongest layer of each pixel.
std::vector<int> ColoursOf(const GroundSheet& ground) {
    std::vector<int> colours;
    for (const GroundSheet::Half half : Halves)
        for (const Pixel& pixel : ground.Weights(half).Pixels()) {
            const std::array weights{pixel.r, pixel.g, pixel.b, pixel.a};
            // The place of the largest weight, from 0 for red to 3 for alpha; of equal ones the
            // first.
            colours.push_back(int(std::ranges::max_element(weights) - weights.begin()));
        }
    return colours;
}

/// What was painted has the colour of most of the land again.
bool HasLostColours(const GroundSheet& before, const GroundSheet& now) {
    constexpr int Pixels = 50;
    const std::vector<int> then = ColoursOf(before), left = ColoursOf(now);
    std::array<int, 4> counts{};
    for (const int colour : then)
        ++counts[std::size_t(colour)];
    // The bare colour is taken from the earlier ground alone. A pixel that was repainted in a
    // third colour is therefore no loss, only one that fell back to the bare one.
    const int bare = int(std::ranges::max_element(counts) - counts.begin());
    int lost = 0;
    for (std::size_t pixel = 0; pixel < then.size(); ++pixel)
        lost += then[pixel] != bare && left[pixel] == bare;
    return lost >= Pixels;
}

// Holes are compared by their index within each half, and a single missing one is enough.
bool HasLostHoles(const GroundSheet& before, const GroundSheet& now) {
    return std::ranges::any_of(Halves, [&](GroundSheet::Half half) {
        const std::vector<int> left = now.Holes(half);
        return std::ranges::any_of(before.Holes(half), [&](int hole) { return !Contains(left, hole); });
    });
}

// The later ground comes by value, since it is brought to the earlier size before the two are
// compared.
bool HasLostGround(const GroundSheet& before, GroundSheet now) {
    // It knows what another size has hidden.
    now.Apply({.kind = GroundDab::Kind::Resize, .number = before.Size()});
    return HasLostHills(before, now) || HasLostColours(before, now) || HasLostHoles(before, now);
}

}  // namespace

bool HasLostWork(const WholeMap& before, const WholeMap& now) {
    return HasLostThings(before.record, now.record) || HasLostWaves(before.record, now.record) ||
           HasLostGround(before.ground, now.ground);
}
