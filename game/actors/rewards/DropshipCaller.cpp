/*
 * Decides where crate ships and bombers go when the wave manager calls for them. A crate goes to a
 * point near the weakest player, or to open ground beside them if no point is near. A bomber needs
 * a crowd of aliens, and `CallEagle` asks again each second until there is one. Both ways end in
 * `Dropship::Send`, which takes a start and a point to pass over.
 */
#include "game/actors/rewards/DropshipCaller.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/paths/Agent.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/rewards/Dropship.h"
#include "game/actors/rewards/OpenPlace.h"
#include "game/foundation/settings/AppSettings.h"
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
        // An alien that walks at 2 metres a second counts as standing 6 metres further on. One
        // without an agent counts where it is.
        sum += alien->transform.Position() + (agent ? agent->Velocity() * SecondsToFall : Vector3());
    }
    return sum / float(aliens.size());
}

/// The weakest player on their feet; of equals, any.
Ref<ZelvorCharacter> WhoNeedsItMost() {
    std::vector<Ref<ZelvorCharacter>> players;
    for (const Ref<ZelvorActor>& actor : livingActors->All())
        if (const Ref<ZelvorCharacter> character = actor->object.Get<ZelvorCharacter>();
            character && !character->isBot)
            players.push_back(character);
    if (players.empty())
        return nullptr;
    // The search below returns the first of equals, so without the shuffle the order of the list
    // would decide between players of equal health.
    dice->Shuffle(players);
    return *std::ranges::min_element(players, {}, [](const auto& player) { return player->HealthShare(); });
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
    // The object must carry a `WaveManager`, since it is used here at once.
    WaveManager& director = *object.Get<WaveManager>();
    director.DropShipDue.Add(*this, &DropshipCaller::CallDropShip);
    director.EagleDue.Add(*this, &DropshipCaller::CallEagle);
}

const std::vector<Ref<SceneObject>>& DropshipCaller::CratePoints() const {
    // The stage's points replace the level's own and are not added to them. They are read anew at
    // each call, so a change of stage counts from the next ship on.
    const std::vector<Ref<SceneObject>>& ofStage = object.Get<GameControllerBase>()->DropshipPoints;
    return ofStage.empty() ? dropshipDropPoints : ofStage;
}

bool DropshipCaller::BringsCrates() const {
    return dropShip && dropShipSpawnPoint && !CratePoints().empty();
}

std::vector<Ref<SceneObject>> DropshipCaller::CratePointsNear(Vector3 place) const {
    std::vector<Ref<SceneObject>> near = CratePoints();
    std::erase_if(near, [&](const Ref<SceneObject>& point) {
        return Distance(point->transform.Position(), place) > CrateReach;
    });
    return near;
}

std::optional<Vector3> DropshipCaller::OpenPlaceFor(Vector3 feet) const {
    if (AppSettings::instance->IsPlayingInVersusMode())
        return {};
    return OpenPlaceNear(feet, dropShipSpawnPoint->transform.Position().y);
}

bool DropshipCaller::BringsCratesNear(Vector3 place) const {
    // `BringsCrates` has to come first, because `OpenPlaceFor` reads the height of the spawn point
    // that it checks.
    return BringsCrates() && (!CratePointsNear(place).empty() || OpenPlaceFor(place));
}

Vector3 DropshipCaller::ChooseCratePoint() const {
    // In versus mode nobody is favoured: without a player, the draw is among all points.
    const Ref<ZelvorCharacter> player =
        AppSettings::instance->IsPlayingInVersusMode() ? nullptr : WhoNeedsItMost();
    const Vector3 feet = player ? player->transform.Position() : Vector3();
    // Without a player this list is never empty, as `CallDropShip` has asked `BringsCrates`
    // before. What follows is therefore only for a player whom no point is near.
    if (const auto near = player ? CratePointsNear(feet) : CratePoints(); !near.empty())
        return dice->Pick(near)->transform.Position();
    const std::optional<Vector3> place = OpenPlaceFor(feet);
    return place ? PointBefore(*place) : dice->Pick(CratePoints())->transform.Position();
}

Vector3 DropshipCaller::PointBefore(Vector3 place) const {
    const Vector3 way = place - dropShipSpawnPoint->transform.Position();
    // The crate comes down short of the point, so the point is moved on along the flight. With the
    // spawn at x = 0 and the place at x = 100, the ship is sent over x = 117.
    return place + way.Flat().Normalized() * Dropship::CrateLandsBefore;
}

void DropshipCaller::CallDropShip() {
    if (BringsCrates())
        Dropship::Send(*dropShip, dropShipSpawnPoint->transform.Position(), ChooseCratePoint(), false);
}

void DropshipCaller::CallDropShipTo(Vector3 feet) {
    if (const std::optional<Vector3> place = OpenPlaceFor(feet))
        Dropship::Send(*dropShip, dropShipSpawnPoint->transform.Position(), PointBefore(*place), false);
}

void DropshipCaller::CallEagle() {
    constexpr float Watch = 1;
    // A new order replaces a waiting one; otherwise each would keep its own chain of retries and
    // send its own bomber.
    CancelDelays(&DropshipCaller::CallEagle);
    // Tested again at each retry, so the waiting also ends when the match does or when this peer
    // is no longer the master.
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
    const Ref<SceneObject> start = eagleSpawnPoint ? eagleSpawnPoint : dropShipSpawnPoint;
    if (eagle && start)
        Dropship::Send(*eagle, start->transform.Position(), target, true);
}
