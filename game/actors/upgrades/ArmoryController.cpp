/*
 * Runs the local player's research and decides which records the panel lists. BuyResearch checks
 * and pays, StartResearch notes the choice, and the routine RunResearch counts the seconds until
 * Complete reports the id to AskMatch. The listing asks AskMatch anew each time, so it follows
 * what has been researched without any state of its own. OnFrame registers the armory, turns the
 * antenna while research advances and keeps the rack filled.
 */
#include "game/actors/upgrades/ArmoryController.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "game/actors/AskMatch.h"
#include "game/actors/upgrades/Research.h"
#include "game/actors/visuals/ActorHealthBar.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/weapons/carrying/WeaponNetManager.h"

namespace {

using ResearchRecord = ArmoryController::UpgradesData;

constexpr const char* SwitcherGrenade = "MK2AlliesSwitcher";

/// Nobody is to pay for research whose fruit the content lacks.
bool IsOfUse(int id) {
    // An id other than these three needs no template and passes.
    const char* needed = id == Research::CannonTower         ? "BunkerTower"
                         : id == Research::TeamSwitchGrenade ? SwitcherGrenade
                         : id == Research::MechCockpit       ? "Mech"
                                                             : nullptr;
    return !needed || Game::Current()->content.Templates().contains(needed);
}

bool IsResearched(int id) {
    return std::ranges::count(AskMatch::Researched(), id) > 0;
}

bool IsSuperseded(const ResearchRecord& record) {
    // A researched record gives way as soon as it has a next level; -1 in first place means there
    // is none, so the last level stays listed. A record that is not researched gives way only to a
    // greater level that is.
    if (IsResearched(record.id))
        return !record.greaterLevels.empty() && record.greaterLevels.front() != -1;
    return std::ranges::any_of(record.greaterLevels, IsResearched);
}

bool IsListed(const ResearchRecord& record) {
    if (!IsOfUse(record.id))
        return false;
    // A negative group is listed whether researched or not. Group 0 skips the test of earlier
    // research and goes straight to IsSuperseded.
    if (record.groupIndex < 0)
        return true;
    if (record.groupIndex > 0)
        for (const int before : record.prevUpgradesRequired) {
            // Lists the record at once, without asking IsSuperseded. Otherwise, with 2 and 3
            // required, it stays hidden until both are researched, or it is itself.
            if (before == -1)
                return true;
            if (!IsResearched(before) && !IsResearched(record.id))
                return false;
        }
    return !IsSuperseded(record);
}

}  // namespace

void ArmoryController::Describe(ClassOf<ArmoryController>& it) {
    it.Inherits<ZelvorStructure>();
    it.Field("antenna", &ArmoryController::antenna);
    it.Field("spawnTransform", &ArmoryController::spawnTransform);
    it.Field("rack", &ArmoryController::rack);
    it.Field("gunPart", &ArmoryController::gunPart);
}

void ArmoryController::OnFrame() {
    constexpr float DegreesASecond = 15;
    // Again and again, since sides are told after the building, and may change before the start.
    AskMatch::NoteArmory(object, structureActive && IsOnLocalTeam());
    if (researching && !rests && antenna)
        antenna->transform.TurnInWorld(DegreesASecond * FrameTime(), Vector3::Up);
    if (structureActive && IsMine() && !IsDead)
        FillRack();
}

void ArmoryController::FillRack() {
    constexpr float OnTheRack = 0.5f;
    const Transform& place = rack->transform;
    // The number of players is read at each call, so somebody who joins later adds a part. The
    // distance keeps a second part from being laid onto one that still lies there.
    if (partsLaidOut >= network->Room().Players().size() ||
        (laidOut && Distance(laidOut->transform.Position(), place.Position()) < OnTheRack))
        return;
    ++partsLaidOut;
    laidOut = network->Create(gunPart->Name(), place.Position(), place.Rotation());
}

std::vector<ResearchRecord> ArmoryController::ListedResearch() {
    std::vector<ResearchRecord> listed;
    std::ranges::copy_if(AppSettings::instance->armoryUpgradesConfig.armoryUpgrades,
                         std::back_inserter(listed), IsListed);
    return listed;
}

bool ArmoryController::MayResearch(const UpgradesData& upgrade) const {
    const bool isTime =
        AppSettings::instance->gameState == GameState::GameInProgress || !PlaceRules::Here().needsStart;
    return isTime && !IsDead && !researching &&
           (upgrade.id == Research::TeamSwitchGrenade || !IsResearched(upgrade.id));
}

bool ArmoryController::BuyResearch(const UpgradesData& upgrade) {
    // Paying comes last, so a request that is turned down costs nothing. StartResearch asks
    // MayResearch again for callers that reach it directly.
    if (!MayResearch(upgrade) || !AskMatch::Pay(float(upgrade.cost)))
        return false;
    StartResearch(upgrade);
    return true;
}

void ArmoryController::StartResearch(const UpgradesData& upgrade) {
    if (!MayResearch(upgrade))
        return;
    // Set before the routine starts, so that MayResearch turns down a second request from here on.
    researching = true;
    currentUpgrade = upgrade;
    researchCost = upgrade.time;
    Start(RunResearch());
}

Routine ArmoryController::RunResearch() {
    const Ref<ActorHealthBar> bar = object.GetBelow<ActorHealthBar>(Inactive::Include);
    // One pass a second. A resting pass waits but does not count: a time of 30 with 5 resting
    // passes takes 35. Death ends the loop early, and a time of 0 goes straight to the end.
    for (progress = 0; progress < researchCost && !IsDead;) {
        rests = ModeNow().LeavesBasesBehind() && !AskMatch::HaveWavesBegun();
        currentResearch = LocalizationManager::GetText(rests ? "WorkPaused" : "RESEARCHING:") +
                          LocalizationManager::GetText(currentUpgrade.name);
        if (!rests)
            ++progress;
        bar->ShowProgress(float(progress) / float(researchCost));
        co_await Seconds(1);
    }
    // Cleared before Complete, so whoever reacts to the finished research finds the armory free
    // for the next one. A dead armory is cleared as well, but completes nothing.
    progress = 0;
    researching = false;
    bar->ShowProgress(std::nullopt);
    if (!IsDead)
        Complete();
}

void ArmoryController::Complete() {
    // A copy: research started from within one of the calls below would overwrite currentUpgrade.
    const UpgradesData done = currentUpgrade;
    AskMatch::CompleteResearch(done.id, done.groupIndex > 0 ? done.prevUpgradesRequired : std::vector<int>(),
                               done.cost, done.name);
    if (SoundManager::instance)
        SoundManager::instance->PlayResearchCompleted();
    if (const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance; rig && rig->HUD)
        rig->HUD->ShowGotPowerUp(LocalizationManager::GetText("Research Complete"));
    if (done.id != Research::TeamSwitchGrenade)
        return;
    const Vector3 place = spawnTransform->transform.Position();
    network->Create(SwitcherGrenade, place, Quaternion())->Get<WeaponNetManager>()->FloatTo(place);
}
