/*
 * Fills an influence bar for the planet just played and then puts the outcome into words. Prepare
 * takes the numbers from the galaxy and picks the text key. OnEnabled then starts two delays, one
 * that lets the bar grow and one that shows the text. It does nothing while outcome is empty, so
 * Prepare has to come before the object is enabled. HearOfWar and TakeBack may replace the target
 * and the key at any moment after that.
 */
#include "game/galaxy/InfluencePopUpController.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/text/Utf8.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/galaxy/GalaxyGameController.h"

namespace {

// For the service to count the match, and to what is said in the end.
constexpr float SecondsToGrow = 1, SecondsToResult = 2;

}  // namespace

void InfluencePopUpController::Describe(ClassOf<InfluencePopUpController>& it) {
    it.Field("planetName", &InfluencePopUpController::planetName);
    it.Field("totalInfluence", &InfluencePopUpController::totalInfluence);
    it.Field("result", &InfluencePopUpController::result);
    it.Field("keltarInfluence", &InfluencePopUpController::keltarInfluence);
    it.Field("fillSpeed", &InfluencePopUpController::fillSpeed);
}

void InfluencePopUpController::Prepare(int earned) {
    const GalaxyGameController& galaxy = *GalaxyGameController::instance;
    const GalaxyPlanet& planet = *GalaxyGameController::PlayedPlanet();
    const bool isAtFront = galaxy.config.IsAtFront(planet), isMoving = galaxy.IsLive() && isAtFront;
    currentShare = planet.Share();
    // With 60 points of influence, 15 earned and 100 needed, the target is 0.75. Without the casts
    // the division of whole numbers would give 0.
    targetShare = isMoving ? static_cast<float>(planet.InfluenceOf(GalaxyPlanet::Keltars) + earned) /
                                 static_cast<float>(planet.controlledWith)
                           : currentShare;
    // The first match wins, so a planet that is held already is not called conquered once more.
    outcome = !galaxy.IsLive()   ? "GalaxyNoConnection"
              : planet.IsHeld()  ? "GalaxyHeld"
              : targetShare >= 1 ? "Conquered"
              : isAtFront        ? "Contested"
                                 : "GalaxyBehindFront";
    planetName->SetText(UpperCase(LocalizationManager::GetText(planet.name)));
    totalInfluence->SetText("+" + LocalizationManager::GetNumber(earned));
    result->SetText("");
    keltarInfluence->SetValue(currentShare);
    keltarInfluence->SetRest(planet.HasAliens() ? "alien" : "well");
    keltarInfluence->object.SetActive(planet.IsHeld() || isMoving);
    GalaxyGameController::instance->Asked.Add(*this, &InfluencePopUpController::HearOfWar);
}

void InfluencePopUpController::TakeBack() {
    if (outcome.empty())
        return;
    outcome = "MatchWasRefused";
    totalInfluence->SetText("0");
    const GalaxyPlanet* planet = GalaxyGameController::PlayedPlanet();
    // With both shares equal OnFrame has nothing left to add, and the bar stands still.
    currentShare = targetShare = planet ? planet->Share() : 0;
    // The text stays empty until ShowResult has run. Before that a new key is enough, since the
    // delayed call reads it.
    if (!result->Get().empty())
        ShowResult();
}

void InfluencePopUpController::OnEnabled() {
    if (outcome.empty())
        return;
    Delay(SecondsToGrow, &InfluencePopUpController::Grow);
    Delay(SecondsToResult, &InfluencePopUpController::ShowResult);
}

void InfluencePopUpController::Grow() {
    isGrowing = true;
}

// Whoever joins the war makes its planets dearer, and not each win counts there.
void InfluencePopUpController::HearOfWar() {
    const GalaxyGameController& galaxy = *GalaxyGameController::instance;
    const GalaxyPlanet* planet = GalaxyGameController::PlayedPlanet();
    // After a refusal the key is neither of these, so a late answer can't undo it.
    const bool couldMove = outcome == "Contested" || outcome == "Conquered";
    if (!planet || !galaxy.IsLive() || !couldMove)
        return;
    isGrowing = true;
    targetShare = planet->Share();
    outcome = planet->IsHeld() ? "Conquered" : "Contested";
    if (!result->Get().empty())
        ShowResult();
}

void InfluencePopUpController::ShowResult() {
    result->SetText(LocalizationManager::GetText(outcome));
}

void InfluencePopUpController::OnFrame() {
    // The smaller value ends the growth exactly at the target. It also lowers the bar at once if
    // the target has dropped: from 0.6 to 0.5 in one frame.
    if (isGrowing)
        currentShare =
            std::min(targetShare, currentShare + fillSpeed * Game::Current()->clock.RealFrameTime());
    keltarInfluence->SetValue(currentShare);
}
