/*
 * Compares the stage and wave of a Protect match each frame with how far its own steps have come,
 * and catches up on whatever is left. Two counters start at -1 and follow the stage: one when it
 * is entered, the other once its waves are under way, when scenery is cleared. In the last stage a
 * further pair follows the waves and the groups already sent off, and steers the wave manager's
 * targets. Since the steps come from comparing and not from events, someone who joins late runs
 * through the same ones in their first frames. Only the end of a stage is heard as an event.
 */
#include "game/match/modes/SnowRescueController.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/rewards/LandedDropship.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

// Scenes may leave entries empty, and those are passed over.
void ShowEach(const std::vector<Ref<SceneObject>>& objects, bool isShown) {
    for (const Ref<SceneObject>& object : objects)
        if (object)
            object->SetActive(isShown);
}

}  // namespace

void SnowRescueController::Describe(ClassOf<SnowRescueController>& it) {
    using Self = SnowRescueController;
    // The order matters, as OnFrame reads the stage from that controller.
    it.RunsAfter<GameControllerProtect>();
    it.Field("lowerHeightLimits", &Self::lowerHeightLimits);
    it.Field("baseBeacons", &Self::baseBeacons);
    it.Field("dropship", &Self::dropship);
    it.Field("wind", &Self::wind);
    it.Field("hideOnStage0", &Self::hideOnStage0);
    it.Field("hideOnStage1", &Self::hideOnStage1);
    it.Field("hideOnStage2", &Self::hideOnStage2);
    it.Field("hideOnStage3", &Self::hideOnStage3);
    it.Field("stage4Targets", &Self::stage4Targets);
    it.Field("stage4Dropships", &Self::stage4Dropships);
    it.Field("leftShelter", &Self::leftShelter);
}

void SnowRescueController::OnFirstFrame() {
    protect = MatchMode::Played<GameControllerProtect>();
    // In other modes the component switches itself off, which OnFrame needs, as it uses protect
    // without asking whether it is there.
    if (!protect)
        return SetEnabled(false);
    GameControllerBase::instance->StageEnded.Add(*this, &SnowRescueController::OnStageEnded);
    Delay(2, &SnowRescueController::OpenDropShipDoor);
}

// The wind is started from here, one second after the door and so about three after the first
// frame. If the ship is absent or inactive, neither happens.
void SnowRescueController::OpenDropShipDoor() {
    if (!dropship || !dropship->object.IsActive())
        return;
    dropship->OpenDoor();
    Delay(1, &SnowRescueController::PlayWind);
}

void SnowRescueController::PlayWind() {
    if (wind)
        wind->Play();
}

void SnowRescueController::OnStageEnded() {
    constexpr int Fatal = 100000;
    constexpr float Force = 100;
    const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
    // Strikes only actors that have a talvecRef and are on another team than the local player, who
    // is named as the attacker. Without a local character nothing is hurt.
    for (const Ref<ZelvorActor>& actor : livingActors->All())
        if (me && actor && actor->talvecRef && actor->teamId != me->teamId)
            actor->TakeDamage(Fatal, DamageType::Explosive, Force, me->object, me->object);
}

void SnowRescueController::OnFrame() {
    const int stage = protect->currentLevel;
    // enteredStage starts at -1, so stage 0 is entered in the first frame as well.
    if (std::exchange(enteredStage, stage) != stage)
        EnterStage(stage);
    using enum WaveManager::Spawnstate;
    const WaveManager::Spawnstate state = GameControllerBase::instance->waveManager->state;
    const bool isFought = !protect->waitingForPlayers && state != WaitingToStart && state != GameStarting;
    // Until the waves of a stage have begun, it is left out by the subtraction. Someone who joins
    // in stage 2 clears 0 and 1 at once while the players wait, and 2 as soon as it is fought.
    while (foughtStage < stage - !isFought)
        HideScenery(++foughtStage);
    FollowArrival();
    if (protect->IsLastStage() && foughtStage == stage)
        FollowRescue();
}

void SnowRescueController::EnterStage(int stage) {
    GameControllerBase& hub = *GameControllerBase::instance;
    // If the list is shorter than the number of stages, the last limit that was set stays.
    if (stage < std::ssize(lowerHeightLimits))
        hub.lowerHeightLimit = lowerHeightLimits[stage];
    const bool isLast = protect->IsLastStage();
    ShowEach(stage4Targets, isLast);
    for (const Ref<LandedDropship>& ship : stage4Dropships)
        if (ship)
            ship->object.SetActive(isLast);
    // Outside the last stage the list is emptied. It is set before the listeners are refreshed.
    hub.waveManager->secondaryTargets = isLast ? stage4Targets : std::vector<Ref<SceneObject>>();
    hub.waveManager->RefreshTargetListeners();
}

void SnowRescueController::HideScenery(int stage) const {
    const std::vector<Ref<SceneObject>>* scenery[] = {&hideOnStage0, &hideOnStage1, &hideOnStage2,
                                                      &hideOnStage3};
    if (stage < std::ssize(scenery))
        ShowEach(*scenery[stage], false);
    // A stage takes its own beacon, and the last one all that follow too. With 5 stages and 7
    // beacons, stage 2 hides only beacon 2, while stage 4 hides 4, 5 and 6.
    for (int index = stage; index < std::ssize(baseBeacons); ++index)
        if (baseBeacons[index] && (index == stage || stage == protect->CountStages() - 1))
            baseBeacons[index]->SetActive(false);
}

void SnowRescueController::FollowArrival() {
    constexpr float AtTheShip = 20;
    constexpr int ShelteredFrom = 2;
    const Vector3 feet = ZelvorPlayerController::instance->transform.Position();
    if (dropship && foughtStage >= 0 && Distance(feet, dropship->transform.Position()) > AtTheShip)
        dropship->object.SetActive(false);
    // The size is tested before entry 1 is read. The wind stops only from stage 2 on, and only
    // once this player is below the limit of stage 1.
    if (wind && wind->IsPlaying() && enteredStage >= ShelteredFrom && lowerHeightLimits.size() > 1 &&
        feet.y < lowerHeightLimits[1])
        wind->Stop();
}

void SnowRescueController::FollowRescue() {
    GameControllerBase& hub = *GameControllerBase::instance;
    WaveManager& director = *hub.waveManager;
    const int groups = static_cast<int>(stage4Targets.size());
    // Has to be read before the next line raises the index. It is false only as long as this peer
    // has not yet followed a wave of the last stage, so ships that left before are not shown
    // leaving.
    const bool isSeen = stage4WavesIndex >= 0;
    stage4WavesIndex = std::max(stage4WavesIndex, director.currentWaveIndex);

    const bool isWon = AppSettings::instance->gameState == GameState::GameEnded && hub.LastGameWon;
    // The first wave goes for the base, so groups leave one wave later. With 3 groups, an index of
    // 1 sends none, 2 sends one, and 3 or more sends two. The last group goes only when the match
    // is won.
    for (const int gone = isWon ? groups : std::min(stage4WavesIndex - 1, groups - 1); rescued < gone;
         ++rescued)
        SendDropShipBackToSpace(rescued, isSeen);
    // The count is compared before the entry is read, which keeps the index in range and also
    // covers an empty list. An unchanged target is not set again in every frame.
    if (stage4WavesIndex == 0 || rescued == groups || director.target == stage4Targets[rescued])
        return;
    // The groups still waiting behind the present one: with one of three gone, group 1 is the
    // objective and group 2 is secondary.
    director.secondaryTargets.assign(stage4Targets.begin() + rescued + 1, stage4Targets.end());
    hub.MainObjective = stage4Targets[rescued];
    director.SetWavesTarget(hub.MainObjective);
}

void SnowRescueController::SendDropShipBackToSpace(int index, bool isSeen) const {
    if (const Ref<SceneObject> group = stage4Targets[index]) {
        group->SetActive(false);
        if (leftShelter)
            Create(*leftShelter,
                   {.position = group->transform.Position(), .rotation = group->transform.Rotation()});
    }
    // There may be fewer ships than groups; a group without one just disappears.
    const Ref<LandedDropship> ship = index < std::ssize(stage4Dropships) ? stage4Dropships[index] : nullptr;
    if (!ship)
        return;
    // For a newcomer it has left long ago.
    ship->object.SetActive(isSeen);
    ship->goBackToSpace = true;
    ship->BackToSpace();
}
