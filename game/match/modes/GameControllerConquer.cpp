/*
 * Runs the match against a hive: one base is drawn as the aliens' target, and the players'
 * starting places follow the front as nests fall. The master draws the base and sends its id,
 * which SetWavesTarget applies on the peers. For a fallen nest, NestFell takes the prize locally,
 * and the master sends the nest's places to AddStarts, which keeps them as a new group. From the
 * start of the match, ChooseStarts hands one group to the hub each second. The level's own places
 * must stay the first group, because ChooseStarts falls back on them.
 */
#include "game/match/modes/GameControllerConquer.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/network/Streamed.h"
#include "engine/objects/Create.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/StartingPlaces.h"
#include "game/match/modes/WayToNests.h"
#include "game/match/modes/objects/VictorySight.h"
#include "game/match/strategist/Overmind.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/world/WorldBuilder.h"

namespace {

/// None when none lives.
Ref<AlienSpawner> NearestNest(Vector3 place) {
    Ref<AlienSpawner> nearest;
    const auto distance = [&](const AlienSpawner& nest) {
        return Distance(nest.transform.Position(), place);
    };
    // Destroyed and dead nests are passed over. Of two equally near, the earlier in the list
    // stays.
    for (const Ref<AlienSpawner>& nest : Overmind::instance->spawners)
        if (nest && !nest->IsDead && (!nearest || distance(*nest) < distance(*nearest)))
            nearest = nest;
    return nearest;
}

}  // namespace

void GameControllerConquer::Describe(ClassOf<GameControllerConquer>& it) {
    it.Inherits<MatchMode>();
    it.Field("targets", &GameControllerConquer::targets);
    it.Field("possibleTargets", &GameControllerConquer::possibleTargets);
    it.Field("conquerDisableCorruptors", &GameControllerConquer::conquerDisableCorruptors);
    it.Remote("SetWavesTarget", &GameControllerConquer::SetWavesTarget, From::Master, Kept::Latest);
    it.Remote("AddStarts", &GameControllerConquer::AddStarts, From::Master);
}

bool GameControllerConquer::GetConquerDisableCorruptos(bool getDefault) const {
    const auto* map = WorldBuilder::RulesOfMap(getDefault);
    // Either switch is enough, and without rules of a map the mode's own flag decides.
    return conquerDisableCorruptors || (map && map->conquerDisableCorruptors);
}

void GameControllerConquer::Begin() {
    GameControllerBase::instance->GameStarted.Add(*this, &GameControllerConquer::OnGameStarted);
    GameControllerBase::instance->GameEnded.Add(*this, &GameControllerConquer::AnnounceVictory);
    network->MasterChanged.Add(*this, &GameControllerConquer::ChooseTarget);
    // In a running match the choice is still on its way here.
    if (!GameControllerBase::IsRunning())
        ChooseTarget();
}

void GameControllerConquer::ChooseTarget() {
    // Destroyed candidates would otherwise still be counted and could be drawn.
    std::erase_if(possibleTargets, [](const Ref<SceneObject>& candidate) { return !candidate; });
    // A new master that already knows the choice doesn't draw again, thanks to hasTarget. With
    // fewer than two candidates there is nothing to draw, and targets stays as it was set.
    if (!IsMine() || hasTarget || possibleTargets.size() < 2)
        return;
    const Ref<SceneObject> chosen = dice->Pick(possibleTargets);
    // Buffered, so that who joins later learns of the choice too.
    Call(To::AllBuffered, &GameControllerConquer::SetWavesTarget, chosen->Get<NetworkView>()->id);
    for (const Ref<SceneObject>& candidate : possibleTargets)
        if (candidate != chosen)
            network->Destroy(*candidate);
}

void GameControllerConquer::SetWavesTarget(int id) {
    const Ref<NetworkView> view = NetworkView::Find(id);
    // An id without a view here leaves hasTarget false and the old target in place.
    if (!view)
        return;
    hasTarget = true;
    // The list may be empty, so it gets a first entry before that is overwritten. Further targets
    // stay.
    targets.resize(std::max<std::size_t>(targets.size(), 1));
    targets.front() = view->object;
    GameControllerBase::instance->waveManager->SetWavesTarget(view->object);
}

void GameControllerConquer::OnGameStarted() {
    if (std::exchange(hasBegun, true))
        return;
    constexpr float SecondsToHearOfOldOnes = 2;
    // Above 0 the match was already running when this peer came. Who joins at 300 seconds is paid
    // from 302 on, so a nest reported at 301 brings no prize.
    if (const float sinceStart = GameControllerBase::instance->gameDuration; sinceStart > 0)
        paysFrom = sinceStart + SecondsToHearOfOldOnes;
    GameControllerBase::instance->activeAlerts.push_back({GameControllerBase::Alert::AlertType::Spawner, ""});
    if (GameControllerBase::MyTeam() == 0)
        MoveToStartingPlace(0);
    // AddStarts may have been called before the start, so the level's places go to the front, not
    // to the end. From here on there is at least one group, which ChooseStarts needs.
    starts.insert(starts.begin(), GameControllerBase::instance->playerSpawnLocationsA);
    Repeat(1, 1, &GameControllerConquer::ChooseStarts);
}

void GameControllerConquer::AnnounceVictory() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (GameControllerBase::instance->LastGameWon && !VictorySight::IsThere() && rig && rig->HUD)
        rig->HUD->ShowWaveCleared();
}

// The order decides: first fortifying the base, then a ride to the nearest nest, then the plain
// reminder. At home and without a ride there is no errand. The player's controller must exist by
// now.
std::optional<MatchMode::Errand> GameControllerConquer::Elsewhere() const {
    const Vector3 feet = ZelvorPlayerController::instance->transform.Position();
    const Ref<AlienSpawner> nest = GameControllerBase::IsRunning() ? NearestNest(feet) : nullptr;
    if (!nest)
        return {};
    const Ref<SceneObject> base = GameControllerBase::instance->MainObjective;
    // The hive's first attacks come while everybody is away, and would decide the match.
    if (const std::optional<Errand> first = base ? FortifyFirst(base->transform.Position()) : std::nullopt)
        return first;
    const Vector3 goal = nest->transform.Position();
    const std::optional<Errand> ride = RideTo(goal);
    const bool isAtHome = base && IsAtHome(base->transform.Position());
    // Who builds at home needs no reminder, but a flier soon has the nests behind.
    return ride || isAtHome ? ride : Errand{goal, LocalizationManager::GetText("Destroy the nests")};
}

// ---- Coming back

void GameControllerConquer::NestFell(const AlienSpawner& nest) {
    // A bud is none yet.
    GameControllerBase& hub = *GameControllerBase::instance;
    const bool isThere = hasBegun && GameControllerBase::IsRunning() && hub.gameDuration >= paysFrom;
    if (nest.spawnerLevel >= 1 && isThere)
        TakePrize();
    // The prize is taken on each peer, but the places are sent by the master alone, or the same
    // group would be added once per peer.
    if (nest.spawnPositions.empty() || !network->Room().IsMaster())
        return;
    ValueList places;
    for (const Ref<SceneObject>& place : nest.spawnPositions)
        places.emplace_back(place->transform.Position());
    Call(To::AllBuffered, &GameControllerConquer::AddStarts, places);
}

void GameControllerConquer::AddStarts(const ValueList& places) {
    std::vector<Ref<SceneObject>> added;
    // Built from bare positions, the starts are objects of their own and don't depend on those of
    // the fallen nest.
    for (StateReader reader(places, 0); !reader.IsAtEnd();)
        added.push_back(CreateEmpty("Start", {.position = reader.ReadPlausible()}));
    starts.push_back(added);
}

// Takes the group closest to the front that is still safe. Only a group's first place is measured:
// it must be more than 50 from the nearest living nest, and the least such distance wins. Of
// groups at 40, 70 and 120, the one at 70 is chosen.
void GameControllerConquer::ChooseStarts() {
    constexpr float SafeDistance = 50;
    const std::vector<Ref<SceneObject>>* chosen = &starts.front();
    float least = INFINITY;
    for (const std::vector<Ref<SceneObject>>& places : starts) {
        if (places.empty() || !places.front())
            continue;
        const Vector3 place = places.front()->transform.Position();
        const Ref<AlienSpawner> nest = NearestNest(place);
        // When no nest lives the distance is 0, which fails the test below, so the level's own
        // places stay chosen.
        const float distance = nest ? Distance(nest->transform.Position(), place) : 0;
        if (distance > SafeDistance && distance < least) {
            least = distance;
            chosen = &places;
        }
    }
    // A besieged base calls the fallen home, whichever group was chosen.
    GameControllerBase::instance->playerSpawnLocationsA = IsBaseBesieged() ? starts.front() : *chosen;
}

bool GameControllerConquer::IsBaseBesieged() const {
    constexpr float Close = 30;
    const Ref<SceneObject> base = GameControllerBase::instance->MainObjective;
    // One living alien within 30 of the base is enough; without a base there is no siege.
    return base &&
           std::ranges::any_of(
               GameControllerBase::instance->waveManager->aliveEnemies, [&](const Ref<ZelvorActor>& alien) {
                   return alien && !alien->IsDead &&
                          Distance(alien->transform.Position(), base->transform.Position()) < Close;
               });
}
