/*
 * Marks a deposit for this player while the ghost that bears the sign looks for one. Handiest
 * picks the deposit now and then, and OnLateFrame decides anew in each frame whether the sign
 * shows and moves it there. The owner's copy registers itself as `instance`, through which
 * PlaceToFind hands the same place to other code.
 */
#include "game/command_ui/placement/DepositSign.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/Find.h"
#include "game/actors/LivingActors.h"
#include "game/actors/minerals/MineralDetector.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/actors/visuals/Floating.h"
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

bool IsSeen(Vector3 crystals) {
    constexpr float InView = 38, TheirHeight = 1.5f;
    const Ref<SceneObject> viewer = Viewer();
    return viewer && std::abs(BearingOf(crystals, viewer->transform)) < InView &&
           !IsBehindWalls(crystals + Vector3::Up * TheirHeight);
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
    constexpr float BetweenLooks = 0.5f, OverTheCrystals = 3.5f;
    // The countdown starts at zero, so the first frame searches at once. Later searches wait half
    // a second, since each goes over all deposits and their neighbours.
    if ((secondsToLook -= FrameTime()) <= 0) {
        secondsToLook = BetweenLooks;
        deposit = Handiest();
    }
    const Ref<MineralSource> reached =
        MineralSource::Near(transform.Position(), object.Get<MineralDetector>()->radius);
    // A deposit within the detector's radius hides the sign, unless an extractor already stands
    // there: then it goes on pointing to another.
    const bool isToBeFound = deposit && (!reached || HasExtractor(*reached));
    sign->SetActive(isToBeFound);
    if (isToBeFound)
        sign->transform.SetPosition(deposit->transform.Position() + Vector3::Up * OverTheCrystals);
}

Ref<MineralSource> DepositSign::Handiest() {
    // In metres, so that nobody is sent past the crystals ahead, nor far away for the sake of a glimpse.
    constexpr float OutOfSight = 15;
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    Ref<MineralSource> handiest;
    float least = INFINITY;
    for (const Ref<MineralSource>& source : FindAll<MineralSource>()) {
        if (!rig || source->currentResources <= 0 || HasExtractor(*source))
            continue;
        const Vector3 place = source->transform.Position();
        // A seen deposit 30 m away counts as 30 and an unseen one at 20 m as 35, so the seen one
        // wins; an unseen one at 10 m counts as 25 and would beat both.
        const float effort = Distance(place, rig->transform.Position()) + (IsSeen(place) ? 0 : OutOfSight);
        if (effort < least) {
            least = effort;
            handiest = source;
        }
    }
    return handiest;
}
