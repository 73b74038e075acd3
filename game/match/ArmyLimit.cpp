#include "game/match/ArmyLimit.h"

#include <algorithm>
#include <map>
#include <vector>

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

/// Has gone, and their side looks after the unit. What the master creates for the room is none of these.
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
    std::map<int, std::vector<Ref<ZelvorActor>>> leftBehind;
    int left = 0;
    for (const Ref<ZelvorActor>& actor : livingActors->All()) {
        if (!IsUnit(*actor))
            continue;
        if (actor->ownerId != Nobody && actor->ownerId != network->Room().Master()) {
            if (++counts[actor->ownerId] > army)
                network->Destroy(actor->object);
        } else if (IsLeftBehind(*actor)) {
            leftBehind[CreatorOf(actor->id)].push_back(actor);
            ++left;
        }
    }
    // A whole room may leave its armies behind. If that is too much, who has left the most loses first.
    for (; left > 2 * army; --left) {
        const auto size = [](const auto& entry) { return entry.second.size(); };
        std::vector<Ref<ZelvorActor>>& largest = std::ranges::max_element(leftBehind, {}, size)->second;
        network->Destroy(largest.back()->object);
        largest.pop_back();
    }
}
