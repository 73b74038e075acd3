#include "game/match/ArmyLimit.h"

#include <algorithm>
#include <map>
#include <vector>

#include "engine/network/Network.h"
#include "engine/rooms/Views.h"
#include "game/actors/LivingActors.h"
#include "game/actors/MayCaller.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/match/GameControllerBase.h"
#include "game/units/TalvecAISystem.h"

namespace {

bool IsUnit(const ZelvorActor& actor) {
    using enum ZelvorActor::ActorType;
    return actor.actorType == Bot || actor.actorType == Vehicle;
}

/// Turrets, bunkers and towers, also when they have been upgraded. Walls and mines take none.
bool IsStructureWithSupply(const ZelvorActor& actor) {
    if (actor.actorType != ZelvorActor::ActorType::Structure)
        return false;
    const StructureData* row =
        AppSettings::instance->structuresConfig.FindByName(std::string(NameOf(actor.actorNameId)));
    return row && row->supply > 0;
}

int MakerOf(const ZelvorActor& work) {
    return work.firstMaker != 0 ? work.firstMaker : CreatorOf(work.id);
}

/// Its maker has gone, and their side looks after it.
bool IsLeftBehind(const ZelvorActor& work) {
    const bool isOfBot = work.talvecRef && work.talvecRef->ownerBotId >= 0;
    return !isOfBot && MayCaller::IsForPlayers(work.teamId);
}

/// All works of one kind, of which each guest has made at most so many.
class Muster {
public:
    explicit Muster(int most) : most(most) {}

    /// Its owner doesn't matter: anybody can give their works to others, who would have too many then.
    void Add(const Ref<ZelvorActor>& work) {
        const int maker = MakerOf(*work);
        // What a master creates is for the room, and whoever came before this one may have been the master.
        if (maker <= network->Room().Master())
            return;
        if (network->Room().FindPlayer(maker)) {
            if (++counts[maker] > most)
                network->Destroy(work->object);
        } else if (IsLeftBehind(*work)) {
            leftBehind[maker].push_back(work);
            ++left;
        }
    }

    /// A whole room may leave its works behind. If that is too much, who has left the most loses first.
    void DismissLeft() {
        for (; left > 2 * most; --left) {
            const auto size = [](const auto& entry) { return entry.second.size(); };
            std::vector<Ref<ZelvorActor>>& largest = std::ranges::max_element(leftBehind, {}, size)->second;
            network->Destroy(largest.back()->object);
            largest.pop_back();
        }
    }

private:
    const int most;
    std::map<int, int> counts;
    std::map<int, std::vector<Ref<ZelvorActor>>> leftBehind;
    int left = 0;
};

}  // namespace

void DismissSurplusWorks() {
    // The smallest take one supply each. Units also come in crates, and take none.
    constexpr int MostGifts = 50;
    const int supply = 2 * static_cast<int>(GameControllerBase::instance->GetMaxSupply(false));
    Muster units(supply + MostGifts), structures(supply);
    for (const Ref<ZelvorActor>& actor : livingActors->All())
        if (IsUnit(*actor))
            units.Add(actor);
        else if (IsStructureWithSupply(*actor))
            structures.Add(actor);
    units.DismissLeft();
    structures.DismissLeft();
}
