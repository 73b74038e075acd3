/*
 * Passes what actors report to the running match and answers their questions from it. Nothing is
 * stored here: the match is looked up afresh through `Hub`, its waves through `Waves`, and where
 * these are missing the functions do nothing or give a neutral answer. Minerals come in through
 * `Deliver`, which feeds both this player's stock by `Find` and the tally per owner by `NoteFind`,
 * and go out through `Pay`. Research changes one list in the match, and its event tells listeners
 * to read that list again.
 */
#include "game/actors/AskMatch.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/strategist/Overmind.h"
#include "game/units/MatchForUnits.h"

namespace AskMatch {
namespace {

// Null without a match, so callers test it first.
GameControllerBase* Hub() {
    return Ref<GameControllerBase>(GameControllerBase::instance).Get();
}

// Null also when a match has no waves. A result that isn't null proves that there is a match,
// which is why `Pay` and `Find` use `Hub()` without another test.
WaveManager* Waves() {
    return Hub() ? Hub()->waveManager.Get() : nullptr;
}

}  // namespace

void NoteAttack(ZelvorActor& victim) {
    if (Hub())
        Hub()->AddAttackAlert(victim, float(Game::Current()->clock.Now()), victim.transform.Position());
}

bool IsGivenUp(const ZelvorActor& gate) {
    // In an escort the gates count, though no wave goes for them.
    return IsLeftBehind(gate.object) && !GameControllerProtect::Escort();
}

void NoteLoss(const ZelvorActor& actor) {
    if (Hub())
        Hub()->AddDestruction(actor);
}

void NoteCharacter() {
    if (Hub())
        Hub()->UpdatePlayerList();
}

void NoteCharactersDeath() {
    if (Overmind::instance)
        Overmind::instance->PlayerDied();
}

void DropKillReward(const ZelvorCharacter& fallen) {
    const WaveManager* waves = Waves();
    // With a probability of 0.25 the roll has to exceed 0.75. The test for an empty list has to
    // come before `front()`.
    if (waves && !waves->rewards.empty() && dice->Float() > 1 - waves->probOfKillReward)
        network->Create(waves->rewards.front()->Name(), fallen.transform.Position() + Vector3::Up,
                        Quaternion(), OwnedBy::Room);
}

void EnterGate(ZelvorActor& gate) {
    if (Hub())
        Hub()->warpGates.push_back(gate);
}

void SetUpStructure(const ZelvorActor& structure, int team) {
    if (Hub())
        Hub()->SetStructureParameters(team, structure.id);
}

bool IsGentle() {
    const AppSettings::Difficulty difficulty = AppSettings::instance->difficulty;
    return difficulty == AppSettings::Difficulty::Easy || difficulty == AppSettings::Difficulty::Normal;
}

bool IsBeforeStart() {
    return Hub() && PlaceRules::Here().needsStart &&
           AppSettings::instance->gameState == GameState::WaitingToStart;
}

bool HaveWavesBegun() {
    return !Waves() || Waves()->state != WaveManager::Spawnstate::WaitingToStart;
}

// ---- Minerals

float AvailableMinerals() {
    return Hub() ? Hub()->availableResources() : 0;
}

bool Pay(float minerals) {
    // Comes first, so nothing is taken from the purse and no match is needed.
    if (AppSettings::instance->UnlimitedResources)
        return true;
    // The exact price is enough: with 50 minerals a price of 50 is paid. Without waves nothing can
    // be bought.
    if (!Waves() || AvailableMinerals() < minerals) {
        if (SoundManager::instance)
            SoundManager::instance->PlayVoice("NoMinerals");
        return false;
    }
    Hub()->purse.minerals -= minerals;
    return true;
}

bool MinesForMe(const ZelvorActor& extractor) {
    // `IsMine` alone doesn't do: with an `ownerBotId` of 0 or more the extractor is a bot's.
    const bool isOwn = extractor.IsMine() && extractor.ownerBotId < 0;
    return isOwn || (Hub() && Hub()->SquadModeActive());
}

void Deliver(int minerals, const ZelvorActor& extractor) {
    if (MinesForMe(extractor))
        Find(minerals);
    // Apart from the stock above: when players share and one's extractor brings 50, each of them
    // finds 50, but only its owner's tally grows. A bot's extractor isn't tallied.
    if (extractor.ownerBotId < 0)
        NoteFind(extractor, minerals);
}

void Find(int minerals) {
    if (!Waves())
        return;
    Waves()->AddResources(minerals);
    Hub()->Stats.AddGatheredResources(minerals);
}

void NoteFind(const ZelvorActor& finder, int minerals) {
    if (Hub())
        Hub()->found.Note(finder.ownerId, minerals);
}

// ---- Rewards

void AnnounceDropship() {
    if (Waves())
        Waves()->DropshipRewardEvent.Raise();
}

bool IsWeaponAllowed(const std::string& id) {
    return !Hub() || Hub()->IsWeaponAllowed(id);
}

int LastLootKind() {
    return Hub() ? Hub()->lastRewardIndex : -1;
}

void NoteLootKind(int kind) {
    if (Hub())
        Hub()->lastRewardIndex = kind;
}

void RecoverArtifact(int type, int researchPoints) {
    // These go into the player's progress for good.
    constexpr int MostPoints = 100;
    // A later artifact replaces the earlier one. 250 points count as 100, and -5 as 0.
    if (Hub())
        Hub()->recoveredArtifact = {true, std::max(type, 0), std::clamp(researchPoints, 0, MostPoints)};
}

// ---- Research

void NoteArmory(SceneObject& armory, bool isOwn) {
    if (!Hub())
        return;
    Ref<SceneObject>& known = Hub()->armory;
    // The first own armory stays known until it is gone or reported as no longer own. Another
    // side's armory clears nothing unless it is the very one that is known.
    if (isOwn && !known)
        known = armory;
    else if (!isOwn && known.Get() == &armory)
        known = nullptr;
}

std::vector<int> Researched() {
    return Hub() ? Hub()->armoryAppliedUpgrades : std::vector<int>();
}

void CompleteResearch(int id, const std::vector<int>& replaced, int cost, const std::string& name) {
    if (!Hub())
        return;
    std::vector<int>& researched = Hub()->armoryAppliedUpgrades;
    // Erased before it is added, so an id is never in the list twice. From {3, 7}, completing 8 in
    // place of 7 leaves {3, 8}.
    std::erase(researched, id);
    for (const int lower : replaced)
        std::erase(researched, lower);
    researched.push_back(id);
    Hub()->Stats.AddUpgrade(float(cost), name);
    // Raised last, so that listeners who ask for `Researched` already find the new id.
    Hub()->ResearchCompleted.Raise();
}

void ListenToResearch(Referable& listener, std::function<void()> call) {
    // Bound to the present match. Without one the call is dropped and not kept for later.
    if (Hub())
        Hub()->ResearchCompleted.Add(listener, std::move(call));
}

}  // namespace AskMatch
