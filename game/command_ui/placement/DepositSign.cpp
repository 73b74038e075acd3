#include "game/command_ui/placement/DepositSign.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/Find.h"
#include "game/actors/LivingActors.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/tutorials/Lessons.h"

namespace {

bool HasExtractor(const MineralSource& deposit) {
    constexpr float Beside = 3;
    return std::ranges::any_of(livingActors->Within(deposit.transform.Position(), Beside),
                               [](const Ref<ZelvorActor>& actor) {
                                   return actor->actorNameId == ZelvorActor::ActorNameId::Extractor;
                               });
}

}  // namespace

std::optional<Vector3> DepositSign::PlaceToFind() {
    return instance && instance->sign->IsActiveSelf() ? std::optional(instance->deposit->transform.Position())
                                                      : std::nullopt;
}

void DepositSign::OnFirstFrame() {
    // Lessons mark what they ask for themselves.
    if (IsMine() && !Lessons::instance)
        instance = *this;
    else
        SetEnabled(false);
}

void DepositSign::OnLateFrame() {
    constexpr float BetweenLooks = 0.5f, OverTheCrystals = 3.5f, Arrived = 2.5f;
    if ((secondsToLook -= FrameTime()) <= 0) {
        secondsToLook = BetweenLooks;
        deposit = Nearest();
    }
    const bool isToBeFound =
        deposit && Distance(deposit->transform.Position(), transform.Position()) > Arrived;
    sign->SetActive(isToBeFound);
    if (isToBeFound)
        sign->transform.SetPosition(deposit->transform.Position() + Vector3::Up * OverTheCrystals);
}

Ref<MineralSource> DepositSign::Nearest() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    Ref<MineralSource> nearest;
    float least = INFINITY;
    for (const Ref<MineralSource>& source : FindAll<MineralSource>()) {
        const float distance =
            rig ? Distance(source->transform.Position(), rig->transform.Position()) : INFINITY;
        if (distance < least && source->currentResources > 0 && !HasExtractor(*source)) {
            least = distance;
            nearest = source;
        }
    }
    return nearest;
}
