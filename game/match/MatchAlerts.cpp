/*
 * Steps through the alerts, one for each call of `GetCurrentAlertText`, while the other readers
 * stay at the present one. Attacks are kept apart from them, one entry per actor.
 */
#include "game/match/MatchAlerts.h"

#include "engine/Game.h"
#include "game/actors/ZelvorActor.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/GameControllerBase.h"
#include "game/match/strategist/Overmind.h"

const MatchAlerts::Alert* MatchAlerts::PresentAlert() const {
    // The list can shrink between two calls, so a position past its end counts as none.
    return currentAlert > 0 && currentAlert <= activeAlerts.size() ? &activeAlerts[currentAlert - 1]
                                                                   : nullptr;
}

std::string MatchAlerts::NestsLeft(int count) {
    return std::to_string(count) +
           LocalizationManager::GetText(count == 1 ? " nest remaining" : " nests remaining");
}

std::string MatchAlerts::GetCurrentAlertText() {
    // Three alerts give 1, 2, 3 and 1 again. An empty list gives 1 too, which `PresentAlert` turns
    // down.
    currentAlert = currentAlert >= activeAlerts.size() ? 1 : currentAlert + 1;
    return PresentAlertText();
}

std::string MatchAlerts::PresentAlertText() const {
    // Against the hive the alerts don't matter: the count is that of the hive itself.
    if (const Ref<Overmind> hive = Overmind::instance; ModeNow().isAgainstHive)
        return hive ? NestsLeft(hive->countL1Spawners + hive->countL2Spawners) : "Data not found";
    const Alert* alert = PresentAlert();
    if (!alert)
        return "";
    if (alert->type == Alert::AlertType::Base)
        return alert->alertText;
    return NestsLeft(GameControllerBase::instance->waveManager->pendingSpawners);
}

std::string MatchAlerts::GetCurrentAlertIcon() const {
    const Alert* alert = PresentAlert();
    const bool hasBegun = AppSettings::instance->gameState != GameState::WaitingToStart;
    return hasBegun && alert && alert->type == Alert::AlertType::Spawner ? "alien" : "";
}

void MatchAlerts::AddAttackAlert(ZelvorActor& actor, float time, Vector3 position) {
    // A known actor keeps its first entry, position included, and only the time moves on.
    activeAttackAlerts.try_emplace(actor.id, AttackAlert{actor, time, position}).first->second.time = time;
}

bool MatchAlerts::WasAttacked(const ZelvorActor& actor) const {
    constexpr float Seconds = 5;
    const auto alert = activeAttackAlerts.find(actor.id);
    // An attack at 100 counts until just before 105.
    return alert != activeAttackAlerts.end() &&
           float(Game::Current()->clock.Now()) - alert->second.time < Seconds;
}
