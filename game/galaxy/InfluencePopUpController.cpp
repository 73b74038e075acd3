#include "game/galaxy/InfluencePopUpController.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/text/Utf8.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/galaxy/GalaxyGameController.h"

namespace {

constexpr float SecondsToResult = 2;

}  // namespace

void InfluencePopUpController::Describe(ClassOf<InfluencePopUpController>& it) {
    it.Field("planetName", &InfluencePopUpController::planetName);
    it.Field("totalInfluence", &InfluencePopUpController::totalInfluence);
    it.Field("result", &InfluencePopUpController::result);
    it.Field("keltarInfluence", &InfluencePopUpController::keltarInfluence);
    it.Field("fillSpeed", &InfluencePopUpController::fillSpeed);
}

void InfluencePopUpController::Prepare(int earned) {
    const GalaxyPlanet& planet = *GalaxyGameController::PlayedPlanet();
    isResting = !GalaxyGameController::instance->config.IsAtFront(planet);
    currentShare = planet.Share();
    targetShare = isResting ? currentShare
                            : static_cast<float>(planet.InfluenceOf(GalaxyPlanet::Keltars) + earned) /
                                  static_cast<float>(planet.controlledWith);
    planetName->SetText(UpperCase(LocalizationManager::GetText(planet.name)));
    totalInfluence->SetText("+" + LocalizationManager::GetNumber(earned));
    result->SetText("");
    keltarInfluence->SetValue(currentShare);
    keltarInfluence->object.SetActive(planet.IsHeld() || !isResting);
}

void InfluencePopUpController::OnEnabled() {
    if (planetName)
        Delay(SecondsToResult, &InfluencePopUpController::ShowResult);
}

void InfluencePopUpController::ShowResult() {
    const char* key = targetShare >= 1 ? "Conquered" : isResting ? "GalaxyBehindFront" : "Contested";
    result->SetText(LocalizationManager::GetText(key));
}

void InfluencePopUpController::OnFrame() {
    currentShare = std::min(targetShare, currentShare + fillSpeed * Game::Current()->clock.RealFrameTime());
    keltarInfluence->SetValue(currentShare);
}
