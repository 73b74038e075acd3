#include "game/units/LinesOfSight.h"

#include <cmath>

#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/Targets.h"

namespace {

// In metres, to the unit's edge. What is further ahead hides little, and what is further aside nothing.
constexpr float ArmsLength = 1.6f, FarAhead = 5, FarAside = 1.3f;

/// How a player looks over the ground.
struct View {
    explicit View(const SceneObject& head)
        : eyes(head.transform.Position()), ahead(head.transform.Forward().Flat().Normalized()) {}

    bool IsBlockedFrom(Vector3 place, float radius) const {
        const Vector3 offset = (place - eyes).Flat();
        const float depth = Dot(offset, ahead);
        return offset.Length() < ArmsLength + radius ||
               (depth > 0 && depth < FarAhead + radius && std::abs(Dot(offset, Right())) < FarAside + radius);
    }
    Vector3 Right() const { return Cross(Vector3::Up, ahead); }

    Vector3 eyes, ahead;
};

std::optional<View> BlockedView(const TalvecAISystem& unit, Vector3 place) {
    const float radius = unit.m_NavMeshAgent->radius;
    for (const Ref<ZelvorActor>& actor : livingActors->Within(place, FarAhead + radius + 1)) {
        if (actor->actorType != ZelvorActor::ActorType::Player || actor->isInVehicle ||
            IsEnemyOf(unit, *actor))
            continue;
        const Ref<ZelvorCharacter> player = Cast<ZelvorCharacter>(*actor);
        if (!player || player->isBot || player->ownerIsInTactical || !player->Avatar)
            continue;
        if (const View view(*player->Avatar); view.IsBlockedFrom(place, radius))
            return view;
    }
    return {};
}

}  // namespace

bool StandsInTheWay(const TalvecAISystem& unit, Vector3 place) {
    return BlockedView(unit, place).has_value();
}

std::optional<Vector3> PlaceOutOfTheWay(const TalvecAISystem& unit) {
    constexpr float Spare = 0.8f, Apart = 1.2f, Slack = 0.5f;
    const Vector3 here = unit.transform.Position();
    const std::optional<View> view = BlockedView(unit, here);
    if (!view)
        return {};
    const Agent& agent = *unit.m_NavMeshAgent;
    const Vector3 right = view->Right();
    const Vector3 nearerSide = Dot(here - view->eyes, right) < 0 ? -right : right;
    // Several of them are not to crowd one spot.
    const Vector3 back = view->ahead * -(Apart * static_cast<float>(unit.id % 3));
    const float aside = ArmsLength + agent.radius + Spare;
    for (const Vector3 way : {nearerSide * aside + back, nearerSide * -aside + back, view->ahead * -aside}) {
        const Vector3 goal = Vector3{view->eyes.x, here.y, view->eyes.z} + way;
        const auto ground = Paths::instance->NearestPoint(goal, 2, agent.kind);
        if (ground && (*ground - goal).Flat().Length() < Slack &&
            Paths::instance->CanReach(here, *ground, agent.kind))
            return ground;
    }
    return {};
}
