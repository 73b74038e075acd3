#include "game/weapons/explosives/RadialExplosion.h"

#include "engine/physics/RigidBody.h"
#include "engine/scenery/Model.h"
#include "engine/time/Tween.h"
#include "game/foundation/utilities/Dice.h"
#include "game/weapons/WeaponLayers.h"

namespace {

constexpr float SecondsBeforeBlast = 0.1f, SecondsLying = 2, SecondsDissolving = 1.2f;
constexpr float BlastLift = 0.5f;
constexpr Vector3 UpwardKick{0, 5, 0};

}  // namespace

void RadialExplosion::Describe(ClassOf<RadialExplosion>& it) {
    it.Field("radius", &RadialExplosion::radius);
    it.Field("power", &RadialExplosion::power);
}

void RadialExplosion::PaintLike(const Model& whole) {
    for (const Ref<Model>& piece : object.GetAllBelow<Model>(Inactive::Include)) {
        piece->accent = whole.accent;
        piece->SetColour("colour", whole.Wears("Body").colour, "Body");
    }
}

void RadialExplosion::OnFirstFrame() {
    Delay(SecondsBeforeBlast, &RadialExplosion::Explode);
}

void RadialExplosion::Explode() {
    const Vector3 centre = explodePos == Vector3::Zero ? transform.Position() : explodePos;
    for (const Ref<RigidBody>& piece : object.GetAllBelow<RigidBody>(Inactive::Include)) {
        if (piece->object.layer != WeaponLayers::Debris)
            continue;
        piece->object.SetActive(true);
        piece->SetKinematic(false);
        piece->AddExplosion(power, centre, radius, BlastLift, Push::Impulse);
        piece->AddForce(UpwardKick, Push::Impulse);
        piece->SetTurnVelocity(dice->InSphere() * 12);
    }
    Delay(SecondsLying, &RadialExplosion::StartDissolve);
}

void RadialExplosion::StartDissolve() {
    StartTween(*this, "Dissolve", SecondsDissolving, [parts = object.GetAllBelow<Drawn>()](float progress) {
        for (const Ref<Drawn>& part : parts)
            if (part)
                part->SetFloat("dissolve", progress);
    });
    object.DestroyAfter(SecondsDissolving);
}
