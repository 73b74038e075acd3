#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

/// When a `CreateDecalMesh` that is a caster throws a decal, and how long that stays.
struct DecalCasterOptions {
    static void Describe(ClassOf<DecalCasterOptions>& it);

    enum class ButtonTrigger { buttonHeld, buttonUp, buttonDown };
    enum class SpecialAutoTriggers { none, constant, objectDisabled };

    /// One is asked for.
    bool castingDecal = false;
    float placementRange = 300, distanceFromPlacementPoint = 4;
    /// An action of `content/input.json`; may be empty.
    std::string customInput;
    ButtonTrigger buttonTriggerCondition = ButtonTrigger::buttonHeld;
    /// The fewest seconds between two.
    float autoTriggerInterval = 0.5f;
    SpecialAutoTriggers specialAutoTrigger = SpecialAutoTriggers::none;
    bool parentCastDecalsToCollider = true;
    /// With `spawnNum` of them out, the oldest is taken again.
    bool limitSpawns = false;
    int spawnNum = 10;
    bool despawnWithTime = false;
    float duration = 30;
    /// Those of the pool take over later changes of the caster.
    bool updateDecalCasterOptions = false;

    /// Whether one is due in this frame; a request is served by asking.
    bool TakeTrigger();
};
