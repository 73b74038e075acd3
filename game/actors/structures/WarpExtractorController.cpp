/*
 * Fits a gate's health to the difficulty, enters it in the match, and keeps its panel in the
 * colour of its side. The start of the game and a change of team both lead to `OnGameStarted`,
 * which repeats the fitting and the colouring. The effect and the spoken warning wait for calls
 * from elsewhere.
 */
#include "game/actors/structures/WarpExtractorController.h"

#include "engine/effects/Particles.h"
#include "engine/panels/Picture.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/AskMatch.h"
#include "game/actors/ZelvorStructure.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/match/GameControllerBase.h"

void WarpExtractorController::Describe(ClassOf<WarpExtractorController>& it) {
    it.Field("extractorEffect", &WarpExtractorController::extractorEffect);
    it.Field("uiBackPanel", &WarpExtractorController::uiBackPanel);
    it.Field("baseIndex", &WarpExtractorController::baseIndex);
    it.Method("CallExtractor", &WarpExtractorController::CallExtractor);
}

void WarpExtractorController::OnFirstFrame() {
    gate = object.Get<ZelvorStructure>();
    FitDifficulty();
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    if (!hub)
        return;
    hub->GameStarted.Add(*this, &WarpExtractorController::OnGameStarted);
    gate->TeamChanged.Add(*this, &WarpExtractorController::OnGameStarted);
    AskMatch::EnterGate(*gate);
    // In a match that is already running the start has been raised before this gate could listen,
    // so its work is done here.
    if (GameControllerBase::IsRunning())
        OnGameStarted();
    if (!ModeNow().hasGates)
        object.SetActive(false);
}

void WarpExtractorController::FitDifficulty() {
    const bool isGentle = AskMatch::IsGentle();
    // Acts only when the answer differs from the remembered one, so repeated calls do not pile up.
    // A fifth off undoes a quarter on: 1000 becomes 1250 and then 1000 again. Each change also
    // refills the current health.
    if (std::exchange(isReinforced, isGentle) != isGentle)
        gate->CurrentHealth = gate->StartingHealth +=
            isGentle ? gate->StartingHealth / 4 : -gate->StartingHealth / 5;
}

void WarpExtractorController::OnGameStarted() {
    // The host may have chosen another one since the level was loaded.
    FitDifficulty();
    if (AppSettings::instance->IsPlayingInTeams())
        ChangeTeamColor();
}

void WarpExtractorController::ChangeTeamColor() const {
    const AppSettings& settings = *AppSettings::instance;
    if (gate->teamId == ZelvorActor::NoTeam)
        uiBackPanel->SetColour(Colour{0, 0, 0});
    else
        uiBackPanel->SetColour(gate->IsOnLocalTeam() ? settings.allyColor : settings.enemyColor);
}

void WarpExtractorController::CallExtractor() {
    extractorEffect->Play();
}

void WarpExtractorController::NotifyBaseUnderAttack() const {
    const Ref<SoundManager> sound = SoundManager::instance;
    // With three clips the indices 0 to 2 speak; a gate with any other stays silent.
    if (!sound || baseIndex < 0 || baseIndex >= std::ssize(sound->baseUnderAttackClips))
        return;
    const Sound& clip = sound->baseUnderAttackClips[baseIndex];
    if (sound->MayWarnOf(clip.name))
        sound->Announce(clip, Speech::Urgency::Warning);
}
