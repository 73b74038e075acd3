/*
 * Works out, from the state of the running match, the one thing a player should do now and where
 * to stand for it. `Duty::Now` asks the traits and the played mode in a fixed order, and the first
 * branch that fits answers through a helper; `Duty::AtHome` gives the defensive answer. Nothing is
 * kept between calls: the scene is searched anew and distances are taken from the player's feet,
 * so a caller hands in its former prey where the choice must stay steady.
 */
#include "game/scripted/Duty.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/BasesMode.h"
#include "game/match/modes/GameControllerCTF.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/modes/GameControllerSurvival.h"
#include "game/match/modes/objects/ZelvorPayload.h"
#include "game/match/strategist/Overmind.h"
#include "game/match/volumes/EndVolumeController.h"
#include "game/scripted/Senses.h"
#include "game/units/aliens/EnemyVolumeSpawner.h"
#include "game/vehicles/ships/ExtractionShipController.h"
#include "game/world/generator/DungeonSeal.h"

namespace {

using Kind = Duty::Kind;

/// From here guns reach a nest or a gate, and who guards it does not come as a surprise.
constexpr float BeforeIt = 24;

// Without a thing the duty is to stay put: kind and nearness keep their defaults, and the place is
// where the feet are at the time of the call.
Duty Defend(Ref<SceneObject> thing) {
    if (!thing)
        return {.place = Senses::Feet()};
    return {Kind::Defend, thing, PlaceBefore(*thing)->transform.Position()};
}

Duty Reach(SceneObject& thing, float nearness) {
    return {Kind::Reach, thing, PlaceBefore(thing)->transform.Position(), nearness};
}

// The place is a copy of where the enemy stands now, so for one that moves the duty has to be
// asked for again.
Duty Destroy(ZelvorActor& enemy, float nearness = BeforeIt) {
    return {Kind::Destroy, enemy.object, enemy.transform.Position(), nearness};
}

float FarOff(const SceneObject& thing) {
    return Distance(thing.transform.Position(), Senses::Feet());
}

/// The nearest that lives within so many metres of a place.
Ref<AlienSpawner> NestAround(Vector3 place, float radius) {
    // The radius only decides which nests count; among those the one nearest to the player's feet
    // wins, not the one nearest to the place. The result is null when none lives there.
    Ref<AlienSpawner> nearest;
    for (const Ref<AlienSpawner>& nest : FindAll<AlienSpawner>())
        if (!nest->IsDead && Distance(nest->transform.Position(), place) < radius &&
            (!nearest || FarOff(nest->object) < FarOff(nearest->object)))
            nearest = nest;
    return nearest;
}

// Nests don't count as besiegers. One that stands within 15 m of a base would otherwise keep the
// duty on defence until it fell, and nobody would be sent to destroy it.
bool IsBesieged(const SceneObject& base) {
    constexpr float Close = 15;
    return std::ranges::any_of(Senses::Enemies(), [&](const Ref<SceneObject>& enemy) {
        return !enemy->Get<AlienSpawner>() &&
               Distance(enemy->transform.Position(), base.transform.Position()) < Close;
    });
}

// A gate of one's own under siege ends the search at once, in the order of the stages, even when a
// gate to be taken is nearer. Otherwise the nearest gate that is not ours is next, whoever holds
// it.
Duty OfGates(const BasesMode& mode) {
    constexpr float AtTheGate = 8;
    Ref<SceneObject> next;
    for (int gate = 0; gate < std::ssize(mode.stages); ++gate) {
        const Ref<SceneObject> base = mode.stages[gate]->mainBase;
        const bool isOurs = mode.OwnerOf(gate) == GameControllerBase::MyTeam();
        if (isOurs && IsBesieged(*base))
            return Defend(base);
        if (!isOurs && (!next || FarOff(*base) < FarOff(*next)))
            next = base;
    }
    if (!next)
        return Duty::AtHome();
    // A living nest within 8 m of the gate comes before its button.
    if (const Ref<AlienSpawner> nest = NestAround(next->transform.Position(), AtTheGate))
        return Destroy(*nest);
    // The player stands 2 m out on the side the button faces, and within 1 m of that spot instead
    // of the usual 4. The base has to have this child, as it is used without a check.
    const Transform& button = next->FindChild("DominationPush")->transform;
    return {Kind::Capture, next, button.Position() + button.Forward() * 2, 1};
}

/// The one that is this side's own, or the rivals'.
Ref<SceneObject> BaseInFlagGame(bool own) {
    // Team 0 has base A, and another team has base B. For team 1 with `own` true the comparison is
    // false == true, which picks B; with `own` false it is false == false, which picks A. Null
    // without a controller of this mode.
    const Ref<GameControllerCTF> mode = FindFirst<GameControllerCTF>();
    return !mode ? nullptr : (GameControllerBase::MyTeam() == 0) == own ? mode->TeamABase : mode->TeamBBase;
}

Duty HuntRivals() {
    constexpr float FaceToFace = 15;
    Ref<ZelvorCharacter> nearest;
    for (const Ref<ZelvorCharacter>& one : FindAll<ZelvorCharacter>())
        if (!one->IsDead && one->teamId != GameControllerBase::MyTeam() &&
            (!nearest || FarOff(one->object) < FarOff(nearest->object)))
            nearest = one;
    return nearest ? Destroy(*nearest, FaceToFace) : Defend(nullptr);
}

Duty OfSurvival(const GameControllerSurvival& mode) {
    constexpr float Aboard = 3;
    if (mode.extractionShip)
        return Reach(mode.extractionShip->object, Aboard);
    // While waiting, the index already points to the next stage, and the minimum keeps it in
    // range. With 5 stages, level 2 gives 3 while waiting, and level 4 stays at 4.
    const int stage = std::min(mode.currentLevel + mode.waitingForPlayers, mode.CountStages() - 1);
    return Reach(*mode.stages[stage]->mainBase, 2 * Aboard);
}

/// As long as nests breed, no wave ends.
Duty RootOutNests(const Ref<SceneObject>& prey) {
    // What a hive's waves go for may also be a player, or a fallen nest.
    const GameControllerBase& hub = *GameControllerBase::instance;
    // A siege of the base goes before hunting nests. The base can be null here, and then the siege
    // is not asked about.
    const Ref<SceneObject> base = ModeNow().isAgainstHive ? hub.MainObjective : hub.waveManager->target;
    if (base && IsBesieged(*base))
        return Defend(base);
    // On the way around a mountain to one nest another can become the nearest, and back there the first
    // again.
    Ref<AlienSpawner> nest = prey ? prey->Get<AlienSpawner>() : nullptr;
    // A living nest that is already the prey is kept. A prey without a spawner counts as none, and
    // then the search covers the whole map, since each distance is below infinity.
    if (!nest || nest->IsDead)
        nest = NestAround(Senses::Feet(), INFINITY);
    return nest ? Destroy(*nest) : Defend(base);
}

// The order of the checks carries the meaning: without an escort the players first gather at the
// stage's base and then hunt nests. With one, the last stage is a defence, an actor that is no
// payload is kept company within 5 m, and a payload is brought to the stage's base.
Duty OfProtect(const GameControllerProtect& mode, const Ref<SceneObject>& prey) {
    constexpr float AtTheBase = 8, BesideIt = 5, Delivered = 4;
    if (!mode.isEscort && mode.waitingForPlayers)
        return Reach(*mode.stages[mode.currentLevel]->mainBase, AtTheBase);
    if (!mode.isEscort)
        return RootOutNests(prey);
    if (mode.IsLastStage())
        return Defend(mode.stages.back()->mainBase);
    if (!mode.actorToProtect->Get<ZelvorPayload>())
        return {Kind::Defend, mode.actorToProtect, mode.actorToProtect->transform.Position(), BesideIt};
    const Ref<SceneObject> goal = mode.stages[mode.currentLevel + mode.waitingForPlayers]->mainBase;
    return {Kind::Carry, mode.actorToProtect, goal->transform.Position(), Delivered};
}

}  // namespace

// The order matters, because a mode can fit more than one question and the first answer wins. A
// game for the rivals' gate falls through to the later questions when that gate isn't found.
Duty Duty::Now(const Ref<SceneObject>& prey) {
    if (!ModeNow().hasGates)
        return HuntRivals();
    if (ModeNow().isForRivalGate)
        // Not to its middle: the nearest ground to that may lie behind the gate, which is a longer way.
        if (const Ref<SceneObject> gate = BaseInFlagGame(false))
            return {Kind::Destroy, gate, PlaceBefore(*gate)->transform.Position(), BeforeIt};
    if (const auto mode = MatchMode::Played<BasesMode>())
        return OfGates(*mode);
    if (const auto mode = MatchMode::Played<GameControllerSurvival>())
        return OfSurvival(*mode);
    if (const auto mode = MatchMode::Played<GameControllerProtect>())
        return OfProtect(*mode, prey);
    if (ModeNow().isAgainstHive)
        return RootOutNests(prey);
    // A closed seal gives a duty without a thing: the kind stays `Defend`, and only the ground
    // position of its ambush counts.
    if (const Ref<DungeonSeal> seal = DungeonSeal::FindClosed())
        return {.place = seal->ambush->colliderTransform->transform.Position().Flat()};
    if (const Ref<EndVolumeController> exit = FindFirst<EndVolumeController>())
        return Reach(*exit->colliderTransform, 0);
    return AtHome();
}

Duty Duty::AtHome() {
    if (ModeNow().IsVersus())
        return Defend(ModeNow().isForRivalGate ? BaseInFlagGame(true) : nullptr);
    const GameControllerBase& hub = *GameControllerBase::instance;
    const Ref<SceneObject> base = hub.MainObjective ? hub.MainObjective : hub.waveManager->target;
    // What the waves go for can be a player. That is no base to guard, so the duty then becomes to
    // hold the present place.
    const Ref<ZelvorActor> actor = ZelvorActor::Of(base);
    return Defend(actor && actor->actorType == ZelvorActor::ActorType::Player ? nullptr : base);
}
