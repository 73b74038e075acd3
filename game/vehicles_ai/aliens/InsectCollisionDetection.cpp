#include "game/vehicles_ai/aliens/InsectCollisionDetection.h"

#include <algorithm>

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/foundation/utilities/Dice.h"
#include "game/vehicles_ai/unit_ai/TalvecAISystem.h"

void InsectCollisionDetection::OnFirstFrame() {
    // Asking now and then is far cheaper than listening to the contacts of a swarm in every physics step.
    constexpr float Every = 0.3f;
    talvecSystem = object.Get<TalvecAISystem>();
    Repeat(dice->Float(0, Every), Every, &InsectCollisionDetection::Probe);
}

void InsectCollisionDetection::Probe() {
    constexpr int GroundLayer = 12;
    constexpr float Around = 3, Lift = 3;
    // From the ground up, or it would lose the gate by rising over it.
    const auto met = physics->InCapsule(transform.Position(), talvecSystem->flyingRoot->transform.Position(),
                                        Around, ~LayerBit(GroundLayer));
    const bool isNow =
        std::ranges::any_of(met, [](const Ref<Collider>& one) { return one->object.Tag() == "Gate"; });
    if (std::exchange(isAtGate, isNow) == isNow)
        return;
    talvecSystem->PreferredAttackHeight += isNow ? Lift : -Lift;
    talvecSystem->PreferredFlightHeight += isNow ? Lift : -Lift;
}
