#include "game/match/LeftAlone.h"

#include <algorithm>
#include <set>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/match/MatchMemory.h"
#include "game/multiplayer/replication/Properties.h"

namespace {

constexpr float SecondsToComeBack = 60;

/// None while there are two, or while somebody who comes has no side yet. Who was cut off has none either:
/// they play on alone, and win nothing.
std::optional<int> OnlySide() {
    std::set<std::optional<int>> sides;
    for (const auto& [number, player] : network->Room().Players())
        sides.insert(PlayerKeys::Team.Of(player));
    // What the room says of them any guest may write.
    for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>(Inactive::Include))
        if (character->isBot)
            sides.insert(character->teamId);
    return sides.size() == 1 ? *sides.begin() : std::nullopt;
}

}  // namespace

std::optional<LeftAlone> LeftAlone::Find() {
    if (!GameControllerBase::IsRunning() || !AppSettings::instance->IsPlayingInVersusMode())
        return {};
    const std::optional<int> side = OnlySide();
    const Ref<MatchMemory> memory = GameControllerBase::instance->object.Get<MatchMemory>();
    const std::optional<float> leftAt = side && memory ? memory->WhenRivalsLeft(*side) : std::nullopt;
    if (!leftAt)
        return {};
    return LeftAlone{
        *side, std::max(*leftAt + SecondsToComeBack - GameControllerBase::instance->gameDuration, 0.0f)};
}
