#include "game/match/ArmyLimit.h"

#include <map>

#include "engine/network/Network.h"
#include "engine/rooms/Views.h"
#include "game/actors/LivingActors.h"
#include "game/actors/MayCaller.h"
#include "game/match/GameControllerBase.h"
#include "game/units/TalvecAISystem.h"

namespace {

bool IsUnit(const ZelvorActor& actor) {
    using enum ZelvorActor::ActorType;
    return actor.actorType == Bot || actor.actorType == Vehicle;
}

/// Has gone, and their side looks after the unit. What masters create for the room is none of these.
bool IsLeftBehind(const ZelvorActor& unit) {
    const bool isOfBot = unit.talvecRef && unit.talvecRef->ownerBotId >= 0;
    return unit.ownerId == 0 && CreatorOf(unit.id) != network->Room().Master() && !isOfBot &&
           MayCaller::IsForPlayers(unit.teamId);
}

}  // namespace

void DismissSurplusUnits() {
    // The smallest units take one supply each. Others come in crates, and take none.
    constexpr int MostGifts = 50;
    const int army = 2 * static_cast<int>(GameControllerBase::instance->GetMaxSupply(false)) + MostGifts;
    constexpr int Nobody = 0;
    std::map<int, int> counts;
    for (const Ref<ZelvorActor>& actor : livingActors->All()) {
        const bool isGuests = actor->ownerId != Nobody && actor->ownerId != network->Room().Master();
        if (!IsUnit(*actor) || !(isGuests || IsLeftBehind(*actor)))
            continue;
        // A whole room may leave its armies behind.
        if (++counts[actor->ownerId] > (isGuests ? army : 2 * army))
            network->Destroy(actor->object);
    }
}
