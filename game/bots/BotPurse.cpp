/*
 * Earns minerals for a bot and spends them on units. The master adds income in each frame and buys
 * when a timer runs out; others, such as the supremacy behaviour, can buy through SpawnNewUnit as
 * well. All purchases pass the checks there, so callers may ask for what the bot can't afford.
 * About once a second, and soon after a purchase, the balance goes to the other peers. A new unit
 * gets its side and owner on each peer through SpawnUnitNetwork.
 */
#include "game/bots/BotPurse.h"

#include <algorithm>

#include "engine/maths/Vector.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/objects/Find.h"
#include "engine/paths/Paths.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/ZelvorStructure.h"
#include "game/bots/BotController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/units/TalvecAISystem.h"
#include "game/world/WorldBuilder.h"

void BotPurse::Describe(ClassOf<BotPurse>& it) {
    it.Field("possibleSpawnUnits", &BotPurse::possibleSpawnUnits);
    it.Field("maxStructuresToCreate", &BotPurse::maxStructuresToCreate);
    it.Field("minCreateStructuresTimer", &BotPurse::minCreateStructuresTimer);
    it.Field("maxCreateStructuresTimer", &BotPurse::maxCreateStructuresTimer);
    it.Remote("SetBotResources", &BotPurse::SetBotResources, From::Master);
    it.Remote("SpawnUnitNetwork", &BotPurse::SpawnUnitNetwork, From::Master);
}

void BotPurse::OnFirstFrame() {
    currentStructuresTimer = SecondsToNextUnit();
    // Other peers start without this sum and learn the balance from the master's first message.
    if (const Ref<GameControllerBase> hub = GameControllerBase::instance; hub && hub->waveManager && IsMine())
        botCurrentResources = hub->purse.minerals;
}

// Without sides each unit is everybody else's enemy, and fewer of them are enough.
float BotPurse::SecondsToNextUnit() const {
    constexpr float WithoutSides = 2;
    return dice->Float(minCreateStructuresTimer, maxCreateStructuresTimer) *
           (AppSettings::instance->IsPlayingInTeams() ? 1 : WithoutSides);
}

void BotPurse::OnFrame() {
    if (!IsMine() || !GameControllerBase::IsRunning())
        return;
    Earn();
    // The skill's income speeds up the timer: at 2, a wait of 20 seconds is over in 10.
    if ((currentStructuresTimer -= FrameTime() * object.Get<BotController>()->Skill().income) > 0)
        return;
    // The timer starts again before anything is bought. A turn that comes while the bot is dead,
    // or that draws a unit too dear for it, is lost and not made up.
    currentStructuresTimer = SecondsToNextUnit();
    std::vector<std::string> allowed = possibleSpawnUnits;
    std::erase_if(allowed, [&](const std::string& name) { return !MayBuy(name); });
    if (!allowed.empty() && !object.Get<ZelvorCharacter>()->IsDead)
        SpawnNewUnit(dice->Pick(allowed));
}

void BotPurse::Earn() {
    const MatchPurse& rules = GameControllerBase::instance->purse;
    if (!rules.isShared && rules.HasIncomeLeft(resourcesGiven)) {
        const float usual = FrameTime() * rules.income;
        botCurrentResources += usual * object.Get<BotController>()->Skill().income;
        // What counts against the limit is the usual income, not what the bot got. With 2 minerals
        // a second and a skill income of 1.5 it gains 3 but books 2, so a better skill earns more
        // without running out sooner.
        resourcesGiven += usual;
    }
    if ((updateResourcesTimer -= FrameTime()) > 0)
        return;
    updateResourcesTimer = 1;
    // Both sums are sent, so that a peer which takes over as master goes on with the same balance
    // and the same limit.
    Call(To::Others, &BotPurse::SetBotResources, botCurrentResources, resourcesGiven);
    BotKeys::Resources.Write(object.Get<ZelvorCharacter>()->BotID, botCurrentResources);
}

void BotPurse::SetBotResources(float resources, float given) {
    botCurrentResources = resources;
    resourcesGiven = given;
}

bool BotPurse::MayBuy(const std::string& structure) const {
    const auto* rules = WorldBuilder::RulesOfMap(false);
    // Without rules of the map, the template's list alone decides. With them, a unit has to pass
    // both.
    return std::ranges::count(possibleSpawnUnits, structure) > 0 && (!rules || rules->AllowsUnit(structure));
}

void BotPurse::SpawnNewUnit(const std::string& structure) {
    const AppSettings& settings = *AppSettings::instance;
    const StructureData* row = settings.structuresConfig.FindByName(structure);
    // This counts the units of all bots, not just those of this one, so maxStructuresToCreate is a
    // limit that they share.
    const auto bought = std::ranges::count_if(
        livingActors->All(), [](const Ref<ZelvorActor>& actor) { return actor->ownerBotId >= 0; });
    // The row is tested first, since the price is read from it. An unknown name ends here without
    // a purchase.
    if (!row || !MayBuy(structure) || botCurrentResources < float(row->cost) ||
        bought >= maxStructuresToCreate)
        return;
    const Vector3 behind = transform.Position() - transform.Forward() * 2;
    // If there is no ground to walk on behind the bot, the unit appears where the bot stands.
    const Vector3 place = Paths::instance->NearestPoint(behind, 2).value_or(transform.Position());
    const Ref<SceneObject> unit = network->Create(row->prefab, place, Quaternion::Identity, OwnedBy::Room);
    if (!unit)
        return;
    // Or the droid that guards a bot before the rivals' gate would bring it down alone.
    for (const auto& [kind, liking] : object.Get<BotController>()->botTalvec->targetValues)
        ZelvorActor::Of(unit)->targetValues[kind] = liking;
    // The bot pays only now that the unit exists, so a creation that failed has cost it nothing.
    if (!settings.UnlimitedResources)
        botCurrentResources -= float(row->cost);
    // This makes the next frame send the new balance instead of waiting for the second to end.
    updateResourcesTimer = 0;
    network->Create("MaterializeSFX", place, Quaternion::Identity);
    const ZelvorCharacter& buyer = *object.Get<ZelvorCharacter>();
    // As a player's, or those would win every deathmatch by what they build.
    BotKeys::Score.Write(buyer.BotID, BotKeys::Score.Of(buyer.BotID).value_or(0) + row->cost);
    // The master gets the call as well, so side and owner are set in one place for all peers.
    Call(To::All, &BotPurse::SpawnUnitNetwork, unit->Get<NetworkView>()->id, buyer.teamId, buyer.id);
}

void BotPurse::SpawnUnitNetwork(int viewId, int teamId, int ownerId) {
    const Ref<ZelvorActor> unit = ZelvorActor::Find(viewId);
    // A peer that doesn't find the unit, perhaps because it is gone already, skips the rest.
    if (!unit)
        return;
    unit->teamId = teamId;
    unit->ownerBotId = ownerId;
    // Side and owner are both set before the event, so that whoever listens finds the new values.
    unit->TeamChanged.Raise();
    if (const Ref<ZelvorStructure> structure = unit->object.Get<ZelvorStructure>())
        structure->ActivateStructure();
    unit->SoundArrival();
}
