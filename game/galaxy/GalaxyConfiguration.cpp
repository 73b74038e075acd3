/*
 * Bounds a campaign for the galaxy once it has been read and answers what the map asks of it: how
 * much of a planet is held, where the player may fight, and what has been won. `Tame` has to run
 * after a read and before any question, since the answers rest on what it leaves: official
 * missions have a level, links join known planets, and the divisor in `Share` is at least 1.
 * `NeighboursOf` walks the links for `IsAtFront` and `IsOpen`, while marks of won missions come
 * from the settings, not from the campaign.
 */
#include "game/galaxy/GalaxyConfiguration.h"

#include <algorithm>
#include <climits>
#include <functional>

#include "engine/maths/Numbers.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/AchievementsConfiguration.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/foundation/utilities/SafeNames.h"

namespace {

// A campaign with longer lists is cut to these lengths, not refused.
constexpr std::size_t MostPlanets = 64, MostMissions = 12, MostCells = 12, MostLinks = 200;
/// Twenty cells a row.
constexpr int PlacesOfBoard = 400;
/// So that what a win adds still fits.
constexpr int MostInfluence = 1'000'000'000;

// A negative number becomes 0. With the default for `most`, the lower bound alone has an effect.
void Limit(int& number, int most = INT_MAX) {
    number = std::clamp(number, 0, most);
}

// Drops what is beyond the first `most` elements and keeps the order of the rest.
template <class T>
void Limit(std::vector<T>& list, std::size_t most) {
    // Without this check, `resize` would pad a shorter list with default elements.
    if (list.size() > most)
        list.resize(most);
}

void TamePlanet(GalaxyPlanet& planet) {
    // Impossible missions go before the cut, so that they take none of the 12 places. Of 14
    // missions with 3 impossible ones, 11 stay; cutting first could leave as few as 9.
    std::erase_if(planet.missions, std::not_fn(&GalaxyMission::CanBe));
    Limit(planet.missions, MostMissions);
    Limit(planet.planetCells, MostCells);
    Limit(planet.influence, 4);
    for (GalaxyPlanetInfluence& share : planet.influence)
        Limit(share.influence, MostInfluence);
    // `Share` divides by this.
    planet.controlledWith = std::max(1, planet.controlledWith);
    // For an avatar the id is a place in a table. For other types it is an amount, so it goes
    // through `PlayerReward`, whose own bounds apply, and comes back.
    if (planet.rewardType != "Avatar")
        planet.rewardId = planet.Reward().Tamed().amount;
}

}  // namespace

// Keeps the promise on which `LeaderBoard` relies: an official mission that passes has a level in
// the settings. A players' map isn't looked up; its id must merely have the right form and begin
// with "GAL".
bool GalaxyMission::CanBe() const {
    if (official)
        return AppSettings::instance->GetLevel(sceneName) != nullptr;
    return IsMapId(mapId) && mapId.starts_with("GAL");
}

std::string GalaxyMission::MarkedAs() const {
    return official ? AppSettings::instance->GetMapName(sceneName) : mapId;
}

// Call it for missions that have passed `CanBe`, as the level is used here without a check for
// null. `TamePlanet` has removed the others.
std::string GalaxyMission::LeaderBoard() const {
    return official ? AppSettings::instance->GetLevel(sceneName)->leaderboardID : mapId;
}

// A faction without an entry has an influence of 0.
int GalaxyPlanet::InfluenceOf(std::string_view faction) const {
    const auto* share = FindIn(influence, &GalaxyPlanetInfluence::faction, faction);
    return share ? share->influence : 0;
}

// A held planet counts as 1, whatever its numbers say. Otherwise 30 of a needed 120 gives 0.25,
// and 150 of 120 is clamped to 1. The casts matter: a division of whole numbers would give 0 for
// 30 / 120.
float GalaxyPlanet::Share() const {
    return IsHeld() ? 1
                    : Clamp01(static_cast<float>(InfluenceOf(Keltars)) / static_cast<float>(controlledWith));
}

bool GalaxyPlanet::CheckAllMissionsCompleted() const {
    // `all_of` is true for an empty list, hence the check before it.
    return !missions.empty() && std::ranges::all_of(missions, [](const GalaxyMission& mission) {
        return AppSettings::CompletedDifficulty(mission.MarkedAs()).has_value();
    });
}

// With one mission won at "Hard" and the other at "Normal", this is true for "Normal" and false
// for "Hard".
bool GalaxyPlanet::CheckAllMissionsCompletedInDifficulty(const std::string& difficulty) const {
    return !missions.empty() && std::ranges::all_of(missions, [&](const GalaxyMission& mission) {
        // A mission that isn't won gives an empty optional, which equals none of the names below
        // and so fails.
        const std::optional<std::string> won = AppSettings::CompletedDifficulty(mission.MarkedAs());
        return won == "Insane" || won == "Hard" || (won == "Normal" && difficulty == "Normal");
    });
}

// Links have no direction here: the planet may be at either end, and the other end is returned.
// `enabled` is not asked. The pointers lead into `planets` and last as long as that list is
// unchanged. None is null after `Tame`, which drops links with an unknown end; the callers count
// on that.
std::vector<const GalaxyPlanet*> GalaxyConfiguration::NeighboursOf(const GalaxyPlanet& planet) const {
    std::vector<const GalaxyPlanet*> neighbours;
    for (const GalaxyPlanetLink& link : links)
        if (link.planet1Id == planet.planetId || link.planet2Id == planet.planetId)
            neighbours.push_back(FindIn(planets, &GalaxyPlanet::planetId,
                                        link.planet1Id == planet.planetId ? link.planet2Id : link.planet1Id));
    return neighbours;
}

bool GalaxyConfiguration::IsAtFront(const GalaxyPlanet& planet) const {
    return !planet.IsHeld() && std::ranges::any_of(NeighboursOf(planet), &GalaxyPlanet::IsHeld);
}

// In a chain of a held planet A, then B, then C, B is open because it is at the front. C opens
// once the player has won all of B's missions, though it is still not at the front.
bool GalaxyConfiguration::IsOpen(const GalaxyPlanet& planet) const {
    return planet.IsHeld() || IsAtFront(planet) ||
           std::ranges::any_of(NeighboursOf(planet), &GalaxyPlanet::CheckAllMissionsCompleted);
}

// Planets come first, as links are checked against those that are left.
void GalaxyConfiguration::Tame() {
    for (int* number : {&version, &day, &bugsKilled, &keltarsKilled, &minContribution})
        Limit(*number);
    // Of several planets with the same id, the first sound one stays, so that an id leads to one
    // planet. Planets off the board, without a name, or beyond the 64th go too.
    std::vector<GalaxyPlanet> sound;
    for (GalaxyPlanet& planet : planets)
        if (planet.gridIndex >= 0 && planet.gridIndex < PlacesOfBoard && !planet.name.empty() &&
            !FindIn(sound, &GalaxyPlanet::planetId, planet.planetId) && sound.size() < MostPlanets) {
            TamePlanet(planet);
            sound.push_back(std::move(planet));
        }
    planets = std::move(sound);
    // A link goes together with a planet that was dropped above. The cut comes last, so that
    // broken links don't take the place of good ones.
    std::erase_if(links, [&](const GalaxyPlanetLink& link) {
        return !FindIn(planets, &GalaxyPlanet::planetId, link.planet1Id) ||
               !FindIn(planets, &GalaxyPlanet::planetId, link.planet2Id);
    });
    Limit(links, MostLinks);
    // Joining and claiming give nothing else away.
    const auto* reward = AppSettings::instance->achievementsConfig.FindById(achievementId);
    // An id that the table doesn't know, or whose name begins otherwise, becomes 0, which
    // `GalaxyEndedPanel::CanClaim` takes as no reward.
    if (!reward || !reward->name.starts_with("Galaxy"))
        achievementId = 0;
}

void GalaxyMission::Describe(ClassOf<GalaxyMission>& it) {
    it.Field("mapId", &GalaxyMission::mapId);
    it.Field("official", &GalaxyMission::official);
    it.Field("sceneName", &GalaxyMission::sceneName);
}

void GalaxyCell::Describe(ClassOf<GalaxyCell>& it) {
    it.Field("gridIndex", &GalaxyCell::gridIndex);
    it.Field("mapId", &GalaxyCell::mapId);
    it.Field("official", &GalaxyCell::official);
    it.Field("sceneName", &GalaxyCell::sceneName);
    it.Field("planetId", &GalaxyCell::planetId);
    it.Field("completed", &GalaxyCell::completed);
    it.Field("locked", &GalaxyCell::locked);
    it.Field("enemy", &GalaxyCell::enemy);
    it.Field("contested", &GalaxyCell::contested);
}

void GalaxyPlanetLink::Describe(ClassOf<GalaxyPlanetLink>& it) {
    it.Field("planet1Id", &GalaxyPlanetLink::planet1Id);
    it.Field("planet2Id", &GalaxyPlanetLink::planet2Id);
    it.Field("enabled", &GalaxyPlanetLink::enabled);
}

void GalaxyPlanetInfluence::Describe(ClassOf<GalaxyPlanetInfluence>& it) {
    it.Field("faction", &GalaxyPlanetInfluence::faction);
    it.Field("influence", &GalaxyPlanetInfluence::influence);
}

void GalaxyPlanet::Describe(ClassOf<GalaxyPlanet>& it) {
    it.Field("name", &GalaxyPlanet::name);
    it.Field("planetId", &GalaxyPlanet::planetId);
    it.Field("gridIndex", &GalaxyPlanet::gridIndex);
    it.Field("official", &GalaxyPlanet::official);
    it.Field("biome", &GalaxyPlanet::biome);
    it.Field("planetCells", &GalaxyPlanet::planetCells);
    it.Field("missions", &GalaxyPlanet::missions);
    it.Field("homeworld", &GalaxyPlanet::homeworld);
    it.Field("controlledBy", &GalaxyPlanet::controlledBy);
    it.Field("controlledWith", &GalaxyPlanet::controlledWith);
    it.Field("influence", &GalaxyPlanet::influence);
    it.Field("rewardType", &GalaxyPlanet::rewardType);
    it.Field("rewardId", &GalaxyPlanet::rewardId);
    it.Field("achievementId", &GalaxyPlanet::achievementId);
}

// The controller reads galaxy.json through this description, and the lists in it through those of
// their element types.
void GalaxyConfiguration::Describe(ClassOf<GalaxyConfiguration>& it) {
    it.Field("GalaxyName", &GalaxyConfiguration::GalaxyName);
    it.Field("version", &GalaxyConfiguration::version);
    it.Field("day", &GalaxyConfiguration::day);
    it.Field("bugsKilled", &GalaxyConfiguration::bugsKilled);
    it.Field("keltarsKilled", &GalaxyConfiguration::keltarsKilled);
    it.Field("planets", &GalaxyConfiguration::planets);
    it.Field("links", &GalaxyConfiguration::links);
    it.Field("winner", &GalaxyConfiguration::winner);
    it.Field("nextCampaign", &GalaxyConfiguration::nextCampaign);
    it.Field("minContribution", &GalaxyConfiguration::minContribution);
    it.Field("achievementId", &GalaxyConfiguration::achievementId);
}
