#include "game/units/LinesOfSight.h"

#include <algorithm>
#include <cmath>

#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Physics.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/Targets.h"
#include "game/units/WalkingView.h"

namespace {

// In metres, to the unit's edge. What is further ahead hides little, and what is further aside nothing.
constexpr float ArmsLength = 1.6f, FarAhead = 5, FarAside = 1.3f;
/// In a fight, also what is further ahead catches the shots of who aims past it.
constexpr float LineOfFire = 10, BesideTheLine = 0.2f;

/// How a player looks over the ground.
struct View {
    bool IsBlockedFrom(Vector3 place, float radius, bool isFighting) const {
        const Vector3 offset = (place - eyes).Flat();
        const float depth = Dot(offset, ahead), aside = std::abs(Dot(offset, Right())) - radius;
        return offset.Length() < ArmsLength + radius ||
               (depth > 0 && depth < FarAhead + radius && aside < FarAside) ||
               (isFighting && depth > 0 && depth < LineOfFire && aside < BesideTheLine);
    }
    Vector3 Right() const { return Cross(Vector3::Up, ahead); }

    Vector3 eyes, ahead;
};

/// The unit itself may not have noticed that enemy yet, and would stand in the way of his shots.
bool SeesEnemyOf(const TalvecAISystem& unit, const View& view) {
    constexpr float InRange = 60, InView = 15;
    const auto isSeen = [&](const Ref<ZelvorActor>& actor) {
        if (!IsEnemyOf(unit, *actor))
            return false;
        const Vector3 way = AimPointOf(*actor) - view.eyes;
        return Angle(way.Flat(), view.ahead) < InView &&
               !physics->Ray(view.eyes, way, way.Length(), LayersNamed({"Ground"}), Triggers::Skip);
    };
    return std::ranges::any_of(livingActors->OthersWithin(unit.teamId, view.eyes, InRange), isSeen);
}

std::optional<View> BlockedView(const TalvecAISystem& unit, Vector3 place) {
    const float radius = unit.m_NavMeshAgent->radius;
    const bool isFighting = unit.IsInCombat();
    const float reach = isFighting ? std::max(LineOfFire, FarAhead + radius) : FarAhead + radius;
    for (const Ref<ZelvorActor>& actor : livingActors->Within(place, reach + 1)) {
        if (actor->actorType != ZelvorActor::ActorType::Player || actor->isInVehicle ||
            IsEnemyOf(unit, *actor))
            continue;
        const Ref<ZelvorCharacter> player = Cast<ZelvorCharacter>(*actor);
        if (!player || player->isBot || player->ownerIsInTactical || !player->Avatar)
            continue;
        const Transform& head = player->Avatar->transform;
        View view{head.Position(), head.Forward().Flat().Normalized()};
        if (!isFighting && !SeesEnemyOf(unit, view))
            view.ahead = player->object.Get<WalkingView>()->ahead;
        if (view.IsBlockedFrom(place, radius, isFighting))
            return view;
    }
    return {};
}

/// If nobody stands there, and the unit gets there without a detour, such as around a wall.
std::optional<Vector3> GroundAt(const TalvecAISystem& unit, Vector3 place) {
    constexpr float Slack = 0.5f, ElbowRoom = 1;
    const Vector3 here = unit.transform.Position();
    const std::string& kind = unit.m_NavMeshAgent->kind;
    const auto ground = Paths::instance->NearestPoint({place.x, here.y, place.z}, 2, kind);
    if (!ground || (*ground - place).Flat().Length() > Slack)
        return {};
    // In a crowd they would push each other around for ever.
    if (std::ranges::any_of(livingActors->Within(*ground, ElbowRoom),
                            [&](const Ref<ZelvorActor>& other) { return other.Get() != &unit; }))
        return {};
    const Path way = Paths::instance->Find(here, *ground, kind);
    const bool isDirect = way.Length() < 2 * Distance(here, *ground) + 1;
    return way.status == PathStatus::Complete && isDirect ? ground : std::nullopt;
}

}  // namespace

bool StandsInTheWay(const TalvecAISystem& unit, Vector3 place) {
    return BlockedView(unit, place).has_value();
}

std::optional<Vector3> PlaceOutOfTheWay(const TalvecAISystem& unit) {
    constexpr float Comfortable = 1.7f, Spare = 0.8f, Apart = 1.2f;
    const Vector3 here = unit.transform.Position();
    const std::optional<View> view = BlockedView(unit, here);
    if (!view)
        return {};
    const Vector3 right = view->Right(), offset = (here - view->eyes).Flat();
    const Vector3 nearerSide = Dot(offset, right) < 0 ? -right : right;
    // In a fight it only steps aside, and goes on shooting from there.
    const Vector3 along = view->ahead * (unit.IsInCombat() ? std::max(Dot(offset, view->ahead), 0.0f) : 0);
    // Several of them are not to crowd one spot.
    const Vector3 back = view->ahead * -(Apart * static_cast<float>(unit.id % 3));
    const float nearest = ArmsLength + unit.m_NavMeshAgent->radius;
    for (const float aside : {nearest + Comfortable, nearest + Spare})
        for (const Vector3 way :
             {nearerSide * aside + along + back, nearerSide * -aside + along + back, view->ahead * -aside})
            if (const auto ground = GroundAt(unit, view->eyes + way))
                return ground;
    // Where the way is narrow it goes ahead, rather than stand before his face.
    const bool isInHisFace = offset.Length() < nearest + Spare;
    return isInHisFace ? GroundAt(unit, view->eyes + view->ahead * (nearest + 2 * Comfortable))
                       : std::nullopt;
}
