#include "game/scripted/Duty.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerDomination.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/modes/GameControllerSurvival.h"
#include "game/match/modes/objects/ZelvorPayload.h"
#include "game/match/strategist/Overmind.h"
#include "game/match/volumes/EndVolumeController.h"
#include "game/scripted/Senses.h"
#include "game/vehicles_ai/vehicles/ships/ExtractionShipController.h"

namespace {

using Kind = Duty::Kind;

/// From here guns reach a nest, and its brood does not come as a surprise.
constexpr float BeforeANest = 24;

Duty Defend(Ref<SceneObject> thing) {
    if (!thing)
        return {.place = Senses::Feet()};
    return {Kind::Defend, thing, PlaceBefore(*thing)->transform.Position()};
}

Duty Reach(SceneObject& thing, float nearness) {
    return {Kind::Reach, thing, PlaceBefore(thing)->transform.Position(), nearness};
}

Duty Destroy(AlienSpawner& nest) {
    return {Kind::Destroy, nest.object, nest.transform.Position(), BeforeANest};
}

float FarOff(const SceneObject& thing) {
    return Distance(thing.transform.Position(), Senses::Feet());
}

/// The nearest that lives within so many metres of a place.
Ref<AlienSpawner> NestAround(Vector3 place, float radius) {
    Ref<AlienSpawner> nearest;
    for (const Ref<AlienSpawner>& nest : FindAll<AlienSpawner>())
        if (!nest->IsDead && Distance(nest->transform.Position(), place) < radius &&
            (!nearest || FarOff(nest->object) < FarOff(nearest->object)))
            nearest = nest;
    return nearest;
}

bool IsBesieged(const SceneObject& base) {
    constexpr float Close = 15;
    return std::ranges::any_of(Senses::Enemies(), [&](const Ref<SceneObject>& enemy) {
        return !enemy->Get<AlienSpawner>() &&
               Distance(enemy->transform.Position(), base.transform.Position()) < Close;
    });
}

Duty OfDomination(const GameControllerDomination& mode) {
    constexpr float AtTheGate = 8;
    Ref<SceneObject> next;
    for (int gate = 0; gate < std::ssize(mode.stages); ++gate) {
        const Ref<SceneObject> base = mode.stages[gate]->mainBase;
        const bool isOurs = mode.OwnerOf(gate) == 0;
        if (isOurs && IsBesieged(*base))
            return Defend(base);
        if (!isOurs && (!next || FarOff(*base) < FarOff(*next)))
            next = base;
    }
    if (!next)
        return Defend(GameControllerBase::instance->MainObjective);
    if (const Ref<AlienSpawner> nest = NestAround(next->transform.Position(), AtTheGate))
        return Destroy(*nest);
    const Transform& button = next->FindChild("DominationPush")->transform;
    return {Kind::Capture, next, button.Position() + button.Forward() * 2, 1};
}

Duty OfSurvival(const GameControllerSurvival& mode) {
    constexpr float Aboard = 3;
    if (mode.extractionShip)
        return Reach(mode.extractionShip->object, Aboard);
    const int stage = std::min(mode.currentLevel + mode.waitingForPlayers, mode.CountStages() - 1);
    return Reach(*mode.stages[stage]->mainBase, 2 * Aboard);
}

/// As long as nests breed, no wave ends.
Duty RootOutNests() {
    // What a hive's waves go for may also be a player, or a fallen nest.
    const GameControllerBase& hub = *GameControllerBase::instance;
    const bool isConquer = AppSettings::instance->gameType == GameType::Conquer;
    const Ref<SceneObject> base = isConquer ? hub.MainObjective : hub.waveManager->target;
    const Ref<AlienSpawner> nest = base && IsBesieged(*base) ? nullptr : NestAround(Senses::Feet(), INFINITY);
    return nest ? Destroy(*nest) : Defend(base);
}

Duty OfProtect(const GameControllerProtect& mode) {
    constexpr float AtTheBase = 8, BesideIt = 5, Delivered = 4;
    if (!mode.isEscort && mode.waitingForPlayers)
        return Reach(*mode.stages[mode.currentLevel]->mainBase, AtTheBase);
    if (!mode.isEscort)
        return RootOutNests();
    if (mode.IsLastStage())
        return Defend(mode.stages.back()->mainBase);
    if (!mode.actorToProtect->Get<ZelvorPayload>())
        return {Kind::Defend, mode.actorToProtect, mode.actorToProtect->transform.Position(), BesideIt};
    const Ref<SceneObject> goal = mode.stages[mode.currentLevel + mode.waitingForPlayers]->mainBase;
    return {Kind::Carry, mode.actorToProtect, goal->transform.Position(), Delivered};
}

}  // namespace

Duty Duty::Now() {
    if (const auto mode = MatchMode::Played<GameControllerDomination>())
        return OfDomination(*mode);
    if (const auto mode = MatchMode::Played<GameControllerSurvival>())
        return OfSurvival(*mode);
    if (const auto mode = MatchMode::Played<GameControllerProtect>())
        return OfProtect(*mode);
    if (AppSettings::instance->gameType == GameType::Conquer)
        return RootOutNests();
    if (const Ref<EndVolumeController> exit = FindFirst<EndVolumeController>())
        return Reach(*exit->colliderTransform, 0);
    return AtHome();
}

Duty Duty::AtHome() {
    const GameControllerBase& hub = *GameControllerBase::instance;
    const Ref<SceneObject> base = hub.MainObjective ? hub.MainObjective : hub.waveManager->target;
    const Ref<ZelvorActor> actor = ZelvorActor::Of(base);
    return Defend(actor && actor->actorType == ZelvorActor::ActorType::Player ? nullptr : base);
}
