#include "game/units/aliens/InsectCollisionDetection.h"

#include <algorithm>

#include "engine/paths/Agent.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/TalvecAISystem.h"

void InsectCollisionDetection::OnFirstFrame() {
    // Asking now and then is far cheaper than listening to the contacts of a swarm in every physics step.
    constexpr float Every = 0.3f;
    talvecSystem = object.Get<TalvecAISystem>();
    usualHeight = talvecSystem->PreferredFlightHeight;
    Repeat(dice->Float(0, Every), Every, &InsectCollisionDetection::Probe);
}

void InsectCollisionDetection::Probe() {
    constexpr float OverGates = 3;
    float wanted = IsAtGate() ? OverGates : 0;
    // Where nothing above is free, as under a roof, it ducks.
    for (const float height : {wanted, 3.0f, 6.0f, 9.0f, -2.5f})
        if (IsFree(usualHeight + height)) {
            wanted = height;
            break;
        }
    const float more = wanted - std::exchange(lift, wanted);
    talvecSystem->PreferredAttackHeight += more;
    talvecSystem->PreferredFlightHeight += more;
}

bool InsectCollisionDetection::IsAtGate() const {
    constexpr float Around = 3;
    // From the ground up, or it would lose the gate by rising over it.
    const auto met = physics->InCapsule(transform.Position(), talvecSystem->flyingRoot->transform.Position(),
                                        Around, ~LayersNamed({"Ground"}));
    return std::ranges::any_of(met, [](const Ref<Collider>& one) { return one->object.Tag() == "Gate"; });
}

bool InsectCollisionDetection::IsFree(float height) const {
    // It climbs at half its speed, and is as wide as a door.
    constexpr float SecondsAhead = 1.2f, SecondsBehind = 0.3f, Girth = 0.8f;
    const Vector3 here = transform.Position() + Vector3::Up * height,
                  speed = talvecSystem->m_NavMeshAgent->Velocity().Flat();
    const auto met = physics->InCapsule(here - speed * SecondsBehind, here + speed * SecondsAhead, Girth,
                                        LayersForRays, Triggers::Skip);
    return std::ranges::all_of(met, [](const Ref<Collider>& one) {
        const Ref<ZelvorActor> actor = ZelvorActor::Of(one->object);
        return actor && actor->actorType != ZelvorActor::ActorType::Structure;
    });
}
