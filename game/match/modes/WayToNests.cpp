#include "game/match/modes/WayToNests.h"

#include <algorithm>

#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorStructure.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/units/Targets.h"
#include "game/vehicles/ZelvorVehicle.h"
#include "game/world/WorldBuilder.h"

namespace {

/// With so many turrets around it, a base stands for minutes without its players. Each match begins with the
/// minerals for them.
bool HoldsAlone(Vector3 base) {
    constexpr int EnoughTurrets = 2;
    constexpr float Yard = 35;
    const auto guardsIt = [](const Ref<ZelvorActor>& actor) {
        const auto structure = actor->object.Get<ZelvorStructure>();
        return structure && structure->IsOnLocalTeam() &&
               structure->structureType == ZelvorStructure::StructureType::Turret;
    };
    const auto* const rules = WorldBuilder::RulesOfMap(false);
    const bool canBuild =
        (!rules || rules->AllowsUnit("Turret")) &&
        ZelvorPlayerController::instance->currentSupply < GameControllerBase::instance->GetMaxSupply(false);
    return !canBuild || std::ranges::count_if(livingActors->Within(base, Yard), guardsIt) >= EnoughTurrets;
}

}  // namespace

bool IsAtHome(Vector3 base) {
    constexpr float AtHome = 50;
    return Distance(ZelvorPlayerController::instance->transform.Position(), base) < AtHome;
}

std::optional<MatchMode::Errand> FortifyFirst(Vector3 base) {
    if (!IsAtHome(base) || HoldsAlone(base))
        return {};
    return MatchMode::Errand{base, LocalizationManager::GetText("TurretsFirst"), true};
}

std::optional<MatchMode::Errand> RideTo(Vector3 nest) {
    constexpr float AtHand = 25, WorthARide = 40;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Vector3 feet = rig.transform.Position();
    if (rig.isOnVehicle || Distance(feet, nest) < WorthARide)
        return {};
    for (const Ref<ZelvorActor>& actor : livingActors->Within(feet, AtHand)) {
        const Ref<ZelvorVehicle> ride = Cast<ZelvorVehicle>(*actor);
        if (!ride || ride->vehicleType == ZelvorVehicle::VehicleType::Mech || !IsDeserted(*ride))
            continue;
        const bool flies = ride->vehicleType == ZelvorVehicle::VehicleType::DropShip;
        return MatchMode::Errand{ride->transform.Position(),
                                 LocalizationManager::GetText(flies ? "FlyToNests" : "DriveToNests"), true};
    }
    return {};
}
