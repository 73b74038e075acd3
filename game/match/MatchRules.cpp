/*
 * Works out what a player may spend and carry in a match, how long the fallen wait, how many
 * deaths they have, and where they come back. For most numbers a map's own value goes first, then
 * that of the mode, then the settings or the scene. The first frame fills the purse and publishes
 * it; after that each frame adds income while the wave manager is on. A place to return to is
 * found by narrowing: a gate of the mode, then the point nearest to an escorted actor, then one
 * drawn from those left after hidden or clear ones are sorted out.
 */
#include "game/match/MatchRules.h"

#include <algorithm>
#include <cmath>

#include "engine/network/Network.h"
#include "engine/paths/Agent.h"
#include "engine/physics/Physics.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/Dice.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/WaveManager.h"
#include "game/match/modes/BasesMode.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/world/WorldBuilder.h"

namespace {

constexpr float MineralsWithoutMatch = 10000;
constexpr float SecondsWithoutRespawns = 120;

float UsualMinerals(const AppSettings& settings) {
    using enum AppSettings::Difficulty;
    // Zero or less means that the mode has no amount of its own, and the difficulty decides.
    if (const int ofMode = ModeNow().minerals; ofMode > 0)
        return static_cast<float>(ofMode);
    return settings.difficulty == Easy ? 500 : settings.difficulty == Normal ? 400 : 300;
}

/// Those of a team's rivals, and of what they have built.
std::vector<Vector3> EyesAgainst(int team) {
    using enum ZelvorActor::ActorType;
    // Structures without a side, whose team is below 0, don't count, nor do warp gates. Aliens are
    // left out too; KeepClear deals with them.
    std::vector<Vector3> eyes;
    for (const Ref<ZelvorActor>& one : livingActors->All())
        if (one->teamId != team && (one->actorType == Player || one->actorType == Bot ||
                                    (one->actorType == Structure && one->teamId >= 0 &&
                                     one->actorNameId != ZelvorActor::ActorNameId::WarpGate)))
            eyes.push_back(one->GetPreferredTargetPoint() + Vector3::Up);
    return eyes;
}

/// Who came back there would come back into their sights.
bool IsSeen(const SceneObject& point, const std::vector<Vector3>& eyes) {
    constexpr float ChestHeight = 1.3f, TooNear = 15, FarthestView = 80;
    const Vector3 chest = point.transform.Position() + Vector3::Up * ChestHeight;
    return std::ranges::any_of(eyes, [&](Vector3 eye) {
        const Vector3 way = eye - chest;
        // Within 15 metres a rival counts as seeing the point even through a wall. From there up
        // to 80 the ray must get through, and it ends 2 metres before the eye, so what stands
        // right beside the eye is no cover: for an eye 50 metres away the ray is 48 long.
        return way.Length() < TooNear ||
               (way.Length() < FarthestView &&
                !physics->Ray(chest, way.Normalized(), way.Length() - 2, LayersForRays, Triggers::Skip));
    });
}

float MetresToNearest(const std::vector<Vector3>& rivals, const SceneObject& point) {
    // Without rivals this stays infinite. Both filters rely on it: infinity is not less than any
    // share of infinity, so they keep all points.
    float least = INFINITY;
    for (const Vector3 rival : rivals)
        least = std::min(least, Distance(rival, point.transform.Position()));
    return least;
}

/// Drops the places that a rival sees, or is much nearer to than to others. When all are seen, the one
/// farthest from any rival stays.
void KeepHidden(std::vector<Ref<SceneObject>>& points, int team) {
    constexpr float FarEnough = 0.75f;
    const std::vector<Vector3> eyes = EyesAgainst(team);
    const auto safety = [&](const Ref<SceneObject>& point) { return MetresToNearest(eyes, *point); };
    // Has to be found before the erasing, which may leave nothing to choose from. The list must
    // not be empty here, as the maximum of an empty range is undefined; the caller sees to that.
    const Ref<SceneObject> farthest = std::ranges::max(points, {}, safety);
    std::erase_if(points, [&](const Ref<SceneObject>& point) { return IsSeen(*point, eyes); });
    if (points.empty())
        points = {farthest};
    // Measured anew among the points that are left, as the farthest of all may just have been
    // dropped. With hidden points at 40, 32 and 20 metres the limit is 30, and only the last one
    // goes.
    const float most = safety(std::ranges::max(points, {}, safety));
    std::erase_if(points, [&](const Ref<SceneObject>& point) { return safety(point) < FarEnough * most; });
}

/// Drops the places that aliens hold: who came back there would fall again at once. When they are near all,
/// the farthest from any stay.
void KeepClear(std::vector<Ref<SceneObject>>& points, int team) {
    // One wants some seconds before they are there.
    constexpr float Clear = 25, FarEnough = 0.75f;
    std::vector<Vector3> aliens;
    for (const Ref<ZelvorActor>& one : livingActors->All())
        if (one->teamId != team && one->actorType == ZelvorActor::ActorType::Alien)
            aliens.push_back(one->transform.Position());
    const auto room = [&](const Ref<SceneObject>& point) { return MetresToNearest(aliens, *point); };
    const float most = room(std::ranges::max(points, {}, room));
    std::erase_if(points, [&](const Ref<SceneObject>& point) {
        // With the farthest point at 60 metres the limit is 25, since 45 would be stricter than
        // needed. With the farthest at 20 it sinks to 15, so that point at least passes.
        return room(point) < std::min(Clear, FarEnough * most);
    });
}

}  // namespace

void MatchRules::Describe(ClassOf<MatchRules>& it) {
    it.Inherits<MatchScores>();
    it.Field("waveManager", &MatchRules::waveManager);
    it.Field("playerSpawnLocationsA", &MatchRules::playerSpawnLocationsA);
    it.Field("playerSpawnLocationsB", &MatchRules::playerSpawnLocationsB);
    it.Field("allowedWeapons", &MatchRules::allowedWeapons);
    it.Field("MaxSupply", &MatchRules::MaxSupply);
    it.Field("lowerHeightLimit", &MatchRules::lowerHeightLimit);
    it.Field("tacticalViewMaxDistance", &MatchRules::tacticalViewMaxDistance);
    it.Field("tacticalVerticalOffset", &MatchRules::tacticalVerticalOffset);
    it.Field("tacticalViewPlayersSpanwDist", &MatchRules::tacticalViewPlayersSpanwDist);
    it.Field("tacticalViewWarpSpawnDist", &MatchRules::tacticalViewWarpSpawnDist);
    it.Field("tacticalViewLocalPlayerSpanwDist", &MatchRules::tacticalViewLocalPlayerSpanwDist);
    it.Field("hasRespawnLimit", &MatchRules::hasRespawnLimit);
    it.Field("respawnLimit", &MatchRules::respawnLimit);
}

void MatchRules::OnFirstFrame() {
    // This override takes the place of the base's first frame, which therefore has to be called by
    // hand.
    MatchScores::OnFirstFrame();
    AppSettings& settings = *AppSettings::instance;
    const bool isSquad = RoomKeys::CoopMods.Read().value_or(false);
    // Written in both cases, so that whatever the setting held before doesn't last into a match
    // without a squad.
    settings.FriendlyFire = isSquad;
    disableRespawns = disableRespawns || isSquad;
    // In the lobby it is that of the next match.
    const PlaceRecord& place = PlaceRules::Here();
    // The mode's lives replace the limit that the scene has set; lessons keep the scene's.
    if (const int lives = ModeNow().lives; lives > 0 && place.hasMatch && !place.hasLessons) {
        respawnLimit = lives;
        hasRespawnLimit = true;
    }
    if (!waveManager)
        return;
    // The purse is filled before it is published, so that the first amount others read is the one
    // this player begins with.
    purse.minerals = GetInitialResources(false);
    purse.isShared = isSquad;
    purse.income = settings.GetResourcesXSecond(false);
    purse.mostIncome = settings.IsPlayingInVersusMode() ? settings.maxResourcesVS : settings.maxResourcesCoop;
    purse.Publish();
}

void MatchRules::OnFrame() {
    if (!waveManager || !waveManager->IsEnabled())
        return;
    // Only the income waits for the wave manager to be on. Publishing is called either way, as
    // long as the manager is enabled.
    if (waveManager->IsOn())
        purse.Earn(FrameTime());
    purse.PublishInTime(FrameTime());
}

// ---- Minerals, supply and weapons

float MatchRules::availableResources() const {
    if (!SquadModeActive())
        return purse.minerals;
    // What this player has published may be a second old, and could be spent twice.
    float sum = purse.minerals;
    // This player's own entry is skipped, as the purse is already in the sum. A missing amount
    // counts 0, and one that would make the sum infinite or not a number is left out: 200 here,
    // 150 and a NaN from others give 350.
    for (const auto& [number, player] : network->Room().Players())
        if (const float theirs = PlayerKeys::Resources.Of(player).value_or(0);
            number != network->Room().Me().number && std::isfinite(sum + theirs))
            sum += theirs;
    return sum;
}

bool MatchRules::SquadModeActive() const {
    return purse.isShared;
}

float MatchRules::GetInitialResources(bool getDefault) const {
    // The editor, which has no match either, asks what maps begin with.
    if (!getDefault && !PlaceRules::Here().hasMatch)
        return MineralsWithoutMatch;
    // A map that has 0 here has no amount of its own, and gets the usual one.
    const auto* map = WorldBuilder::RulesOfMap(getDefault);
    return map && map->initialMinerals > 0 ? static_cast<float>(map->initialMinerals)
                                           : UsualMinerals(*AppSettings::instance);
}

void MatchRules::SetResourcesCustomProperty() {
    purse.Publish();
}

float MatchRules::GetMaxSupply(bool getDefault) const {
    const auto* map = WorldBuilder::RulesOfMap(getDefault);
    return map && map->maxSupply > 0 ? map->maxSupply : MaxSupply;
}

bool MatchRules::IsWeaponAllowed(const std::string& weaponId) const {
    // "Multi" passes in both branches, even when the scene's list doesn't name it, so no place or
    // list takes it away.
    if (!PlaceRules::Here().allowsWeapons)
        return weaponId == "Multi";
    return allowedWeapons.empty() || weaponId == "Multi" || Contains(allowedWeapons, weaponId);
}

// ---- Coming back

float MatchRules::GetPlayerRespawnTime(bool getDefault) const {
    // Goes before the map's own time, so a squad waits the full 120 seconds on any map.
    if (disableRespawns)
        return SecondsWithoutRespawns;
    if (const auto* map = WorldBuilder::RulesOfMap(getDefault); map && map->respawnTime > 0)
        return static_cast<float>(map->respawnTime);
    const AppSettings& settings = *AppSettings::instance;
    return settings.IsPlayingInVersusMode() ? settings.playerVSRespawnDelay : settings.playerRespawnDelay;
}

int MatchRules::GetRespawnLimit(bool getDefault) const {
    // Unlike the other numbers of a map, 0 is a limit here and not a missing value; only a
    // negative one leaves the choice to the mode and the scene.
    if (const auto* map = WorldBuilder::RulesOfMap(getDefault); map && map->respawnLimit >= 0)
        return map->respawnLimit;
    const int lives = PlaceRules::Here().hasLessons ? 0 : ModeNow().lives;
    return lives > 0 ? lives : respawnLimit;
}

std::optional<int> MatchRules::LastDeath() const {
    const int limit = GetRespawnLimit(false);
    // A map may have a limit of its own.
    return hasRespawnLimit || (WorldBuilder::instance && limit >= 0) ? std::optional(limit) : std::nullopt;
}

std::optional<int> MatchRules::LivesLeft() const {
    const std::optional<int> last = LastDeath();
    if (!last)
        return std::nullopt;
    // Whoever was helped up after the last death lives on.
    const Ref<ZelvorCharacter> self = ZelvorCharacter::Local();
    // With a limit of 3, one death leaves 2. After the third it is 0 for the dead, but 1 for a
    // player who is on their feet again.
    return std::max(*last - currentRespawnNumber, self && !self->IsDead ? 1 : 0);
}

Ref<SceneObject> MatchRules::GetPlayerSpawnTransform(int team, Ref<SceneObject> character) const {
    // Without a match the team doesn't matter: all get the first point of the first list.
    if (!PlaceRules::Here().hasMatch)
        return playerSpawnLocationsA.empty() ? character : playerSpawnLocationsA.front();

    const bool isVersus = AppSettings::instance->IsPlayingInVersusMode();
    // In versus a gate that rivals can see is passed over, and the search goes on among the spawn
    // points. Against aliens the gate is taken as it is.
    if (const auto bases = MatchMode::Played<BasesMode>(); bases && character)
        if (const Ref<SceneObject> gate = bases->GetRespawnTransform(team, *character);
            gate && !(isVersus && IsSeen(*gate, EyesAgainst(team))))
            return gate;

    // A copy, because the filters below erase from it and the scene's lists must stay whole.
    std::vector<Ref<SceneObject>> points = SpawnPointsOf(team);
    if (ModeNow().IsFreeForAll()) {
        points = playerSpawnLocationsA;
        points.insert(points.end(), playerSpawnLocationsB.begin(), playerSpawnLocationsB.end());
    }
    // The filters read the position of each point and take a maximum, so empty references must go
    // first, and an empty list must return before them.
    std::erase_if(points, [](const Ref<SceneObject>& point) { return !point; });
    if (points.empty())
        return character;

    // The escorted actor counts only if it has an Agent. This choice looks at distance alone:
    // neither rivals nor aliens are considered.
    const Ref<GameControllerProtect> escort = GameControllerProtect::Escort();
    if (escort && escort->actorToProtect && escort->actorToProtect->Get<Agent>())
        return SearchNearestSpawnpoint(team, escort->actorToProtect->transform.Position());
    if (isVersus)
        KeepHidden(points, team);
    else
        KeepClear(points, team);
    // There is at least one point to pick from, since both filters keep the farthest of those they
    // compare.
    return dice->Pick(points);
}

Ref<SceneObject> MatchRules::SearchNearestSpawnpoint(int team, Vector3 place) const {
    const auto distance = [&](const SceneObject& point) {
        return (point.transform.Position() - place).Length();
    };
    Ref<SceneObject> nearest;
    // With equal distances the earlier point in the list wins, as only a strictly nearer one
    // replaces it.
    for (const Ref<SceneObject>& point : SpawnPointsOf(team))
        if (point && (!nearest || distance(*point) < distance(*nearest)))
            nearest = point;
    return nearest;
}
