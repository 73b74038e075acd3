/*
 * Turns the purse's minerals into health, and units or structures back into minerals. Repair and
 * Recycle ask their own CanRepair or CanRecycle and quietly do nothing when refused; the versions
 * for a selection ask too, because they count what was done to limit the effects. An actor is
 * treated as a structure if it has that component, else as a unit. Cost and value are fixed before
 * the actor is healed or taken away.
 */
#include "game/command_ui/multitool/Upkeep.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "game/actors/AskLessons.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/command_ui/multitool/Selection.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/weapons/effects/FireBurn.h"

namespace Upkeep {

namespace {

/// Weaker devices show the effect on so many of a selection.
constexpr int FewEffects = 3;

// The index counts from 0, so 0, 1 and 2 show it on a weaker device and 3 no longer does.
bool ShowsEffect(int index) {
    return index < FewEffects || AppSettings::instance->deviceType == AppSettings::DeviceType::PC;
}

// The amount isn't looked at: an empty purse passes too. What counts is a game controller with a
// wave manager, which also lets Repair and Recycle use the controller without a test.
bool HasMinerals() {
    return GameControllerBase::instance && GameControllerBase::instance->waveManager;
}

}  // namespace

float RepairCost(ZelvorActor& actor) {
    if (const auto structure = actor.object.Get<ZelvorStructure>())
        return structure->CalculateRepairCost();
    const auto unit = actor.object.Get<ControllableActor>();
    return unit ? unit->CalculateRepairCost() : 0;
}

float RecycleValue(ZelvorActor& actor) {
    if (const auto structure = actor.object.Get<ZelvorStructure>())
        return structure->CalculateRecycleValue();
    const auto unit = actor.object.Get<ControllableActor>();
    return unit ? unit->CalculateRecycleValue() : 0;
}

// Neither damage nor price is asked here, so unhurt actors pass; RepairSelection sorts those out
// itself.
bool CanRepair(ZelvorActor& actor) {
    const auto unit = actor.object.Get<ControllableActor>();
    return HasMinerals() && ZelvorPlayerController::instance->repairEnabled && actor.IsOnLocalTeam() &&
           (!unit || unit->reparable);
}

bool CanRecycle(ZelvorActor& actor) {
    const auto unit = actor.object.Get<ControllableActor>();
    return HasMinerals() && actor.ownerId == network->Room().Me().number && actor.ownerBotId <= 0 &&
           actor.actorType != ZelvorActor::ActorType::Player && (!unit || unit->recyclable);
}

void Repair(ZelvorActor& actor, bool showEffect) {
    if (!CanRepair(actor))
        return;
    GameControllerBase& hub = *GameControllerBase::instance;
    const float cost = std::max(RepairCost(actor), 0.0f), price = AppSettings::instance->repairCost;
    // Fractions of a point are dropped: a cost of 50 at a price of 4 heals 12. A price of 0 can't
    // be divided by, so then all damage is healed.
    const int healed = price > 0 ? int(cost / price) : actor.StartingHealth - actor.CurrentHealth;
    // This is the new total and not the gain: 40 left and 12 healed give 52.
    const float health = float(actor.CurrentHealth + healed);
    // First, since one's own bot rises at once.
    AskLessons::NoteDone(actor.object);
    if (const auto structure = actor.object.Get<ZelvorStructure>()) {
        structure->AddHPBase(health, showEffect);
        if (structure->structureType == ZelvorStructure::StructureType::CommandCenter)
            hub.Stats.RepairedWarpGate = true;
    } else if (const auto unit = actor.object.Get<ControllableActor>()) {
        unit->AddHPBase(health, showEffect);
    }
    // Ends when no fire is found any more, so a destroyed one must drop out of the search at once.
    while (const Ref<FireBurn> fire = actor.object.GetBelow<FireBurn>())
        fire->object.Destroy();
    hub.purse.minerals -= cost;
    hub.Stats.RepairedArmy = true;
    hub.Stats.AddRepairPoints(cost);
    SoundManager::instance->PlayRespawn();
}

void Recycle(ZelvorActor& actor, bool showEffect) {
    if (!CanRecycle(actor))
        return;
    GameControllerBase& hub = *GameControllerBase::instance;
    const float value = RecycleValue(actor);
    hub.purse.minerals += value;
    // Or building and recycling the same thing again and again would beat all fighting.
    if (AppSettings::instance->IsPlayingInVersusMode())
        hub.Stats.TakeBackStructureCreate(actor.object.Name());
    else
        hub.Stats.AddRecyclePoints(value);
    float& supply = ZelvorPlayerController::instance->currentSupply;
    supply = std::max(supply - actor.actorSupply, 0.0f);
    SoundManager::instance->PlayRespawn();
    // Last, because the name and the supply above are still read from the actor.
    if (const auto structure = actor.object.Get<ZelvorStructure>())
        structure->Recycle(showEffect);
    else if (const auto unit = actor.object.Get<ControllableActor>())
        unit->Recycle(showEffect);
}

void RepairSelection() {
    int repaired = 0;
    for (const Ref<ZelvorActor>& actor : Selection::Members()) {
        if (actor->IsDead || actor->CurrentHealth >= actor->StartingHealth || !CanRepair(*actor))
            continue;
        const AppSettings& settings = *AppSettings::instance;
        // Asked anew for each actor, as each repair costs minerals. One health point must be
        // affordable: at a price of 5, 4 left ends the round and 5 goes on. Those already repaired
        // stay so.
        if (!settings.UnlimitedResources &&
            GameControllerBase::instance->availableResources() < settings.repairCost) {
            SoundManager::instance->PlayVoice("NoMinerals");
            return;
        }
        Repair(*actor, ShowsEffect(repaired++));
    }
}

bool RecycleSelection() {
    int recycled = 0;
    for (const Ref<ZelvorActor>& actor : Selection::Members())
        if (CanRecycle(*actor))
            Recycle(*actor, ShowsEffect(recycled++));
    return recycled > 0;
}

}  // namespace Upkeep
