/*
 * Looks for one purchase that betters what already stands and still leaves a reserve of minerals.
 * `Improvement::Near` tries research first, which isn't bound to the place, and then the turrets
 * within the radius. It buys nothing, and only names the thing and the button to press.
 */
#include "game/scripted/Improvements.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "game/actors/LivingActors.h"
#include "game/actors/upgrades/ArmoryController.h"
#include "game/actors/upgrades/UpgradeController.h"
#include "game/match/GameControllerBase.h"

namespace {

/// Stays in the pocket for a new gun or a repair.
constexpr float Reserve = 400;

// With the reserve of 400, a cost of 300 needs 700 in the pocket. A match has to be running.
bool CanSpare(float cost) {
    return GameControllerBase::instance->availableResources() >= cost + Reserve;
}

/// That by which all guns shoot harder, or all things last longer.
std::optional<Improvement> NextResearch() {
    // Takes the first that fits in the listed order, not the cheapest.
    for (const Ref<ArmoryController>& armory : FindAll<ArmoryController>())
        for (const ArmoryUpgradeData& research : ArmoryController::ListedResearch())
            if (research.multiplier > 0 && armory->IsOnLocalTeam() && armory->MayResearch(research) &&
                CanSpare(static_cast<float>(research.cost)))
                return Improvement{armory->object, research.name};
    return {};
}

}  // namespace

std::optional<Improvement> Improvement::Near(Vector3 base, float radius) {
    if (std::optional<Improvement> research = NextResearch())
        return research;
    for (const Ref<ZelvorActor>& actor : livingActors->Within(base, radius)) {
        const Ref<UpgradeController> upgrades = actor->object.Get<UpgradeController>();
        if (!upgrades || upgrades->isUpgrading || actor->actorNameId != ZelvorActor::ActorNameId::Turret ||
            !actor->IsOnLocalTeam())
            continue;
        // The upgrade is searched by its identifier, but the result carries its text, as that is
        // what the button shows.
        const UpgradeController::UpgradeData* offer = upgrades->SearchUpgrade("FasterFireRateL1");
        if (offer && CanSpare(offer->cost))
            return Improvement{actor->object, offer->text};
    }
    return {};
}
