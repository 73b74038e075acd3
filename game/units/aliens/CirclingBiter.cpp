/*
 * Counts the damage events of its unit while the target is a structure, and on every fourth sends
 * the unit round that structure through its evasion state.
 */
#include "game/units/aliens/CirclingBiter.h"

#include "game/foundation/utilities/Dice.h"
#include "game/units/TalvecAIBehaviors.h"

void CirclingBiter::OnCreated() {
    unit = object.Get<TalvecAISystem>();
    unit->OnDoDamageEvent.Add(*this, &CirclingBiter::CountBite);
}

void CirclingBiter::CountBite() {
    constexpr int BitesFromOneSide = 4;
    constexpr float LongestFlight = 5;
    const Ref<ZelvorActor> target = unit->GetCurrentTargetActor();
    // The count comes last in the test, so bites at other targets neither raise nor reset it.
    if (!IsMine() || !target || target->actorType != ZelvorActor::ActorType::Structure ||
        ++bites < BitesFromOneSide)
        return;
    bites = 0;
    // By chance, since a cliff may keep it from one of the sides.
    const Vector3 middle = target->transform.Position();
    // Turned by 180 degrees, a unit 4 east of the middle goes to 4 west of it, at the same
    // distance and height.
    const Quaternion turn = Quaternion::Euler(0, dice->Float(90, 270), 0);
    unit->TalvecBehaviorsComponent->EvasionState(middle + turn * (transform.Position() - middle),
                                                 LongestFlight);
}
