#include "game/actors/rewards/DropshipCaller.h"

#include "game/actors/rewards/Dropship.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"

void DropshipCaller::Describe(ClassOf<DropshipCaller>& it) {
    it.Field("dropShip", &DropshipCaller::dropShip);
    it.Field("eagle", &DropshipCaller::eagle);
    it.Field("dropShipSpawnPoint", &DropshipCaller::dropShipSpawnPoint);
    it.Field("eagleSpawnPoint", &DropshipCaller::eagleSpawnPoint);
    it.Field("dropshipDropPoints", &DropshipCaller::dropshipDropPoints);
    it.Field("eagleDropPoints", &DropshipCaller::eagleDropPoints);
}

void DropshipCaller::OnCreated() {
    WaveManager& director = *object.Get<WaveManager>();
    director.DropShipDue.Add(*this, &DropshipCaller::CallDropShip);
    director.EagleDue.Add(*this, &DropshipCaller::CallEagle);
}

void DropshipCaller::CallDropShip() {
    const auto& points = AppSettings::instance->gameType == GameType::Protect
                             ? object.Get<GameControllerBase>()->DropshipPoints
                             : dropshipDropPoints;
    if (dropShip && dropShipSpawnPoint && !points.empty())
        Dropship::Send(*dropShip, dropShipSpawnPoint->transform.Position(), dice->Pick(points)->transform.Position(), false);
}

void DropshipCaller::CallEagle() {
    if (!eagleDropPoints.empty())
        CallEagleTo(dice->Pick(eagleDropPoints)->transform.Position());
}

void DropshipCaller::CallEagleTo(Vector3 target) {
    if (eagle && eagleSpawnPoint)
        Dropship::Send(*eagle, eagleSpawnPoint->transform.Position(), target, true);
}
