/*
 * Decides whether a caster should throw now: on a request, constantly, or by the state of a named
 * input. The pause between two throws is kept by the caller, which asks only once
 * autoTriggerInterval has passed.
 */
#include "game/spares/scenery/DecalCasterOptions.h"

#include <utility>

#include "engine/input/Input.h"
#include "engine/input/KeyState.h"

void DecalCasterOptions::Describe(ClassOf<DecalCasterOptions>& it) {
    it.Field("castingDecal", &DecalCasterOptions::castingDecal);
    it.Field("placementRange", &DecalCasterOptions::placementRange);
    it.Field("distanceFromPlacementPoint", &DecalCasterOptions::distanceFromPlacementPoint);
    it.Field("customInput", &DecalCasterOptions::customInput);
    it.Field("buttonTriggerCondition", &DecalCasterOptions::buttonTriggerCondition);
    it.Field("autoTriggerInterval", &DecalCasterOptions::autoTriggerInterval);
    it.Field("specialAutoTrigger", &DecalCasterOptions::specialAutoTrigger);
    it.Field("parentCastDecalsToCollider", &DecalCasterOptions::parentCastDecalsToCollider);
    it.Field("limitSpawns", &DecalCasterOptions::limitSpawns);
    it.Field("spawnNum", &DecalCasterOptions::spawnNum);
    it.Field("despawnWithTime", &DecalCasterOptions::despawnWithTime);
    it.Field("duration", &DecalCasterOptions::duration);
    it.Field("updateDecalCasterOptions", &DecalCasterOptions::updateDecalCasterOptions);
}

bool DecalCasterOptions::TakeTrigger() {
    // The exchange comes first, so a request is cleared even when constant would have answered
    // anyway.
    if (std::exchange(castingDecal, false) || specialAutoTrigger == SpecialAutoTriggers::constant)
        return true;
    // objectDisabled alone leads to no throw here; the caster handles it when it is switched off.
    if (customInput.empty())
        return false;
    const KeyState& key = input->Get(customInput);
    // With buttonHeld and an interval of 0.5, a held button gives about two throws a second.
    return buttonTriggerCondition == ButtonTrigger::buttonHeld ? key.isHeld
           : buttonTriggerCondition == ButtonTrigger::buttonUp ? key.wentUp
                                                               : key.wentDown;
}
