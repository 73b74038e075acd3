#include "game/gallery/battle/Skirmish.h"

#include "engine/network/Network.h"
#include "engine/paths/Paths.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/foundation/utilities/Dice.h"
#include "game/vehicles_ai/unit_ai/TalvecAIEventsManager.h"

void Skirmish::Troop::Describe(ClassOf<Troop>& it) {
    it.Field("unit", &Troop::unit);
    it.Field("count", &Troop::count);
    it.Field("start", &Troop::start);
    it.Field("goal", &Troop::goal);
}

void Skirmish::Describe(ClassOf<Skirmish>& it) {
    it.Field("troops", &Skirmish::troops);
    it.Field("spread", &Skirmish::spread);
    it.Field("replacesTheDead", &Skirmish::replacesTheDead);
    it.Remote("Enlist", &Skirmish::Enlist, From::Master);
}

void Skirmish::OnFirstFrame() {
    ranks.resize(troops.size());
    recruited.resize(troops.size());
    hasOpenedRoom = network->Room().Visit() == 0;
    if (hasOpenedRoom)
        network->PlayOffline();
}

void Skirmish::OnDestroyed() {
    if (hasOpenedRoom)
        network->Disconnect();
}

void Skirmish::OnFrame() {
    if (!network->Room().IsMaster())
        return;
    for (std::size_t troop = 0; troop < troops.size(); ++troop) {
        std::erase_if(ranks[troop], [](const Ref<TalvecAISystem>& unit) { return !unit || unit->IsDead; });
        const int strength = replacesTheDead ? static_cast<int>(ranks[troop].size()) : recruited[troop];
        // One a frame, so that no frame is held up.
        if (strength < troops[troop].count && Recruit(static_cast<int>(troop)))
            return;
    }
}

bool Skirmish::Recruit(int troop) {
    constexpr float Within = 10;
    const Troop& plan = troops[static_cast<std::size_t>(troop)];
    const std::optional<Vector3> start = Paths::instance->NearestPoint(Near(plan.start), Within);
    const std::optional<Vector3> goal = Paths::instance->NearestPoint(Near(plan.goal), Within);
    if (!start || !goal)
        return false;
    const Ref<SceneObject> unit = network->Create(plan.unit, *start, Quaternion::Identity, OwnedBy::Room);
    Call(To::All, &Skirmish::Enlist, unit->Get<TalvecAISystem>()->id, troop, *goal);
    if (const Ref<ControllableActor> orders = unit->Get<ControllableActor>()) {
        orders->speaks = false;
        orders->AttackEnemyBase(*goal);
    }
    return true;
}

void Skirmish::Enlist(int unitId, int troop, Vector3 goal) {
    const Ref<ZelvorActor> actor = ZelvorActor::Find(unitId);
    if (!actor || !actor->talvecRef || troop < 0 || troop >= static_cast<int>(ranks.size()))
        return;
    TalvecAISystem& unit = *actor->talvecRef;
    ranks[static_cast<std::size_t>(troop)].push_back(unit);
    ++recruited[static_cast<std::size_t>(troop)];
    unit.activeBeforeStart = true;
    unit.StartingMovementState = unit.CurrentMovementState = UnitTuning::MovementState::Run;
    unit.TalvecEventsManagerComponent->SetDestinationPosition(goal);
}

Vector3 Skirmish::Near(Vector3 point) const {
    const Vector3 anywhere{dice->Float(-1, 1), 0, dice->Float(-1, 1)};
    return transform.PointToWorld(point + anywhere.Scaled(spread));
}
