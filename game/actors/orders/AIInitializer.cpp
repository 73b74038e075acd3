/*
 * Copies the unit's kind and target values to its actor. The flag makes a second call do nothing,
 * so later changes to the actor survive.
 */
#include "game/actors/orders/AIInitializer.h"

#include <utility>

void AIInitializer::Describe(ClassOf<AIInitializer>& it) {
    it.Field("nameId", &AIInitializer::nameId);
    it.Field("targetValues", &AIInitializer::targetValues);
}

void AIInitializer::Apply() {
    if (std::exchange(isApplied, true))
        return;
    ZelvorActor& actor = *object.Get<ZelvorActor>();
    actor.actorNameId = nameId;
    actor.targetValues = targetValues;
}
