/*
 * Fades a look-at solver in while the unit aims and out when it stops, and switches the solver off
 * at weight 0 or out of sight.
 */
#include "game/actors/orders/AimAtTarget.h"

#include "engine/animation/LookAt.h"
#include "engine/maths/Numbers.h"
#include "engine/scenery/Drawn.h"
#include "game/units/TalvecAISystem.h"

void AimAtTarget::Describe(ClassOf<AimAtTarget>& it) {
    it.Field("aimComponent", &AimAtTarget::aimComponent);
}

void AimAtTarget::OnFirstFrame() {
    talvecComponent = object.Get<TalvecAISystem>();
    model = aimComponent->object.Get<Drawn>();
    aimComponent->weight = 0;
    aimComponent->SetEnabled(false);
}

void AimAtTarget::OnFrame() {
    // It is up before the first shot; how fast it then turns is the solver's business.
    constexpr float SecondsToRaise = 0.08f, SecondsToLower = 0.3f;
    const TalvecAISystem& unit = *talvecComponent;
    const bool aims = unit.HasAim && unit.CurrentTarget;
    if (aims)
        aimComponent->target = unit.TargetTalvec ? unit.TargetTalvec->HitPointTransform : unit.CurrentTarget;
    // Frames of 0.02 seconds raise it in four steps of 0.25 and lower it in fifteen. The old
    // target stays set meanwhile, so the gun sinks smoothly.
    aimComponent->weight =
        Clamp01(aimComponent->weight + (aims ? FrameTime() / SecondsToRaise : -FrameTime() / SecondsToLower));
    aimComponent->SetEnabled(aimComponent->weight > 0 && (!model || model->IsSeen()));
}
