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
    constexpr float SecondsToRaise = 0.25f;
    const TalvecAISystem& unit = *talvecComponent;
    const bool aims = unit.HasAim && unit.CurrentTarget;
    if (aims)
        aimComponent->target = unit.TargetTalvec ? unit.TargetTalvec->HitPointTransform : unit.CurrentTarget;
    aimComponent->weight = Clamp01(aimComponent->weight + (aims ? 1 : -1) * FrameTime() / SecondsToRaise);
    aimComponent->SetEnabled(aimComponent->weight > 0 && (!model || model->IsSeen()));
}
