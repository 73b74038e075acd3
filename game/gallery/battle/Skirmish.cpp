/*
 * Keeps each troop at its planned count. Every frame the dead are cleared from `ranks`, and the
 * master recruits one unit for the first troop that is short; bred troops are filled through
 * `Bear` instead. `Recruit` creates the unit on the network and has everyone `Enlist` it, while
 * players who come later learn of living units through `Welcome` and `EnrolVeteran`. A troop is
 * known by its index in `troops`, which is also its index in `ranks`, so the order must be the
 * same on all machines.
 */
#include "game/gallery/battle/Skirmish.h"

#include <algorithm>

#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/panels/Selector.h"
#include "engine/paths/Paths.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/foundation/utilities/Dice.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/units/TalvecAIEventsManager.h"

namespace {

// Asks the template, so the answer is there before any unit of the troop has been created.
bool IsOfTheAliens(const Skirmish::Troop& troop) {
    return Template(troop.unit)->Get<TalvecAISystem>()->teamId == ZelvorActor::AlienTeam;
}

}  // namespace

void Skirmish::Troop::Describe(ClassOf<Troop>& it) {
    it.Field("unit", &Troop::unit);
    it.Field("count", &Troop::count);
    it.Field("start", &Troop::start);
    it.Field("goal", &Troop::goal);
    it.Field("isBred", &Troop::isBred);
}

void Skirmish::Describe(ClassOf<Skirmish>& it) {
    it.Field("troops", &Skirmish::troops);
    it.Field("spread", &Skirmish::spread);
    it.Field("choice", &Skirmish::choice);
    it.Remote("Enlist", &Skirmish::Enlist, From::Master);
    it.Remote("EnrolVeteran", &Skirmish::EnrolVeteran, From::Master);
}

void Skirmish::Resize(int units) {
    constexpr float UnitsOnAMetre = 6.5f;
    // As bred troops are listed last, dropping them leaves the indexes of the others unchanged.
    std::erase_if(troops, [](const Troop& troop) { return troop.isBred; });
    int planned = 0;
    for (const Troop& troop : troops)
        planned += troop.count;
    // Adding half of `planned` rounds to the nearest: for 20 units, counts of 3 and 5 become 8 and
    // 13. The sum may thus miss `units` a little.
    for (Troop& troop : troops)
        troop.count = std::max((troop.count * units + planned / 2) / planned, 1);
    spread = {std::max(static_cast<float>(units) / UnitsOnAMetre, spread.x), 0, 8};
}

void Skirmish::OnFirstFrame() {
    // Remembered, so that `OnDestroyed` disconnects only from a room that was opened here.
    hasOpenedRoom = network->Room().Visit() == 0;
    if (hasOpenedRoom)
        network->PlayOffline();
    network->PlayerInScene.Add(*this, &Skirmish::Welcome);
    if (choice)
        OfferChoice();
}

void Skirmish::OnDestroyed() {
    if (hasOpenedRoom)
        network->Disconnect();
}

// ---- One kind, or all

void Skirmish::OfferChoice() {
    // The title for all must stay first, since the handler below takes index 0 for it.
    std::vector<std::string> titles{"Every alien"};
    for (const Troop& troop : troops)
        if (IsOfTheAliens(troop))
            AddOnce(titles, troop.unit);
    choice->SetTitles(titles);
    choice->Changed.Add(*this, [this](int index) { Choose(index == 0 ? "" : choice->TitleOf(index)); });
}

// Only removes what is no longer wanted, and only units that belong to this machine. The entries
// are left to `OnFrame`, so that `ranks` doesn't change under the loop, and `Lacking` then asks
// for the chosen kind alone.
void Skirmish::Choose(const std::string& alien) {
    chosenAlien = alien;
    for (std::size_t troop = 0; troop < troops.size(); ++troop)
        for (const Ref<TalvecAISystem>& unit : ranks[troop])
            if (unit && unit->IsMine() && !IsWanted(troops[troop]))
                network->Destroy(unit->object);
}

// The choice narrows down the aliens; troops of the other side are wanted whatever is chosen.
bool Skirmish::IsWanted(const Troop& troop) const {
    return chosenAlien.empty() || troop.unit == chosenAlien || !IsOfTheAliens(troop);
}

// ---- Recruits

void Skirmish::OnFrame() {
    // Done on every machine, not just the master's, so that whoever becomes master next has lists
    // to go by.
    for (std::vector<Ref<TalvecAISystem>>& rank : ranks)
        std::erase_if(rank, [](const Ref<TalvecAISystem>& unit) { return !unit || unit->IsDead; });
    // One a frame, so that no frame is held up.
    if (const std::optional<std::size_t> troop = Lacking(false); troop && network->Room().IsMaster())
        Recruit(*troop, Near(troops[*troop].start));
}

// Asks anew which troop is short, because the gap may have been filled since the nest began to
// give birth.
void Skirmish::Bear(Vector3 place) {
    if (const std::optional<std::size_t> troop = Lacking(true))
        Recruit(*troop, place);
}

// The first troop in the list that is short wins, so earlier troops are full before later ones get
// any.
std::optional<std::size_t> Skirmish::Lacking(bool isBred) const {
    for (std::size_t troop = 0; troop < troops.size(); ++troop)
        if (troops[troop].isBred == isBred && std::ssize(ranks[troop]) < troops[troop].count &&
            IsWanted(troops[troop]))
            return troop;
    return std::nullopt;
}

void Skirmish::Recruit(std::size_t troop, Vector3 place) {
    constexpr float Within = 10;
    const Troop& plan = troops[troop];
    // Both ends are moved to the nearest point on the paths. If either has none within 10, no unit
    // is made, and a later frame tries again with other random places.
    const std::optional<Vector3> start = Paths::instance->NearestPoint(place, Within);
    const std::optional<Vector3> goal = Paths::instance->NearestPoint(Near(plan.goal), Within);
    if (!start || !goal)
        return;
    const Ref<SceneObject> unit =
        network->Create(plan.unit, *start, Quaternion::Look((*goal - *start).Flat()), OwnedBy::Room);
    Call(To::All, &Skirmish::Enlist, unit->Get<TalvecAISystem>()->id, static_cast<int>(troop), *goal);
    if (const Ref<ControllableActor> orders = unit->Get<ControllableActor>()) {
        orders->speaks = false;
        orders->AttackEnemyBase(*goal);
    }
}

// The arguments come over the network and are checked before use. A unit with an implausible goal
// still joins its rank, but isn't sent anywhere.
void Skirmish::Enlist(int unitId, int troop, Vector3 goal) {
    const Ref<TalvecAISystem> unit = Enrol(unitId, troop);
    if (!unit || !IsPlausible(goal))
        return;
    unit->StartingMovementState = unit->CurrentMovementState = UnitTuning::MovementState::Run;
    unit->TalvecEventsManagerComponent->SetDestinationPosition(goal);
}

Ref<TalvecAISystem> Skirmish::Enrol(int unitId, int troop) {
    const Ref<ZelvorActor> actor = ZelvorActor::Find(unitId);
    if (!actor || !actor->talvecRef || troop < 0 || troop >= std::ssize(ranks))
        return nullptr;
    // A unit may be announced twice, by `Enlist` and by `Welcome`, and must count once, or
    // `Lacking` would take the troop for fuller than it is.
    AddOnce(ranks[static_cast<std::size_t>(troop)], actor->talvecRef);
    actor->talvecRef->activeBeforeStart = true;
    return actor->talvecRef;
}

// Tells the newcomer alone, and without goals, as these units have been sent off already.
void Skirmish::Welcome(int player) {
    for (int troop = 0; troop < std::ssize(ranks) && network->Room().IsMaster(); ++troop)
        for (const Ref<TalvecAISystem>& unit : ranks[static_cast<std::size_t>(troop)])
            if (unit)
                Call(Receivers::Player(player), &Skirmish::EnrolVeteran, unit->id, troop);
}

// With the default spread a point shifts by up to 12 along the object's x axis and up to 4 along
// its z axis, before it is turned into world space.
Vector3 Skirmish::Near(Vector3 point) const {
    const Vector3 anywhere{dice->Float(-1, 1), 0, dice->Float(-1, 1)};
    return transform.PointToWorld(point + anywhere.Scaled(spread));
}
