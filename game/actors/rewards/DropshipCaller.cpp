#include "game/actors/rewards/DropshipCaller.h"

#include <algorithm>
#include <optional>

#include "engine/network/Network.h"
#include "engine/paths/Agent.h"
#include "game/actors/LivingActors.h"
#include "game/actors/rewards/Dropship.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"

namespace {

/// Where the aliens that crowd around this place will be when a bomb falls; none for fewer, or when anybody
/// else is near.
std::optional<Vector3> CrowdNear(Vector3 place) {
    constexpr float Reach = 15, SecondsToFall = 3;
    constexpr std::size_t Crowd = 4;
    const std::vector<Ref<ZelvorActor>> aliens = livingActors->Within(place, Reach);
    if (aliens.size() < Crowd || !livingActors->OthersWithin(ZelvorActor::AlienTeam, place, Reach).empty())
        return {};
    Vector3 sum;
    for (const Ref<ZelvorActor>& alien : aliens) {
        const Ref<Agent> agent = alien->object.Get<Agent>();
        sum += alien->transform.Position() + (agent ? agent->Velocity() * SecondsToFall : Vector3());
    }
    return sum / float(aliens.size());
}

}  // namespace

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

const std::vector<Ref<SceneObject>>& DropshipCaller::CratePoints() const {
    const std::vector<Ref<SceneObject>>& ofStage = object.Get<GameControllerBase>()->DropshipPoints;
    return ofStage.empty() ? dropshipDropPoints : ofStage;
}

bool DropshipCaller::BringsCrates() const {
    return dropShip && dropShipSpawnPoint && !CratePoints().empty();
}

bool DropshipCaller::BringsCratesNear(Vector3 place, float reach) const {
    return BringsCrates() && std::ranges::any_of(CratePoints(), [&](const Ref<SceneObject>& point) {
               return Distance(point->transform.Position(), place) < reach;
           });
}

void DropshipCaller::CallDropShip() {
    if (BringsCrates())
        Dropship::Send(*dropShip, dropShipSpawnPoint->transform.Position(),
                       dice->Pick(CratePoints())->transform.Position(), false);
}

void DropshipCaller::CallEagle() {
    constexpr float Watch = 1;
    CancelDelays(&DropshipCaller::CallEagle);
    if (eagleDropPoints.empty() || !network->Room().IsMaster() || !GameControllerBase::IsRunning())
        return;
    std::vector<Vector3> crowds;
    for (const Ref<SceneObject>& point : eagleDropPoints)
        if (const std::optional<Vector3> crowd = CrowdNear(point->transform.Position()))
            crowds.push_back(*crowd);
    if (crowds.empty())
        Delay(Watch, &DropshipCaller::CallEagle);
    else
        CallEagleTo(dice->Pick(crowds));
}

void DropshipCaller::CallEagleTo(Vector3 target) {
    if (eagle && eagleSpawnPoint)
        Dropship::Send(*eagle, eagleSpawnPoint->transform.Position(), target, true);
}
