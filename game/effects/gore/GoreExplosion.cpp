/*
 * Runs a burst as a timed routine. Die starts it, unless one is still running; the body is hidden,
 * the blast shown, the organs thrown and the splat laid, all before the first wait. After 4.7
 * seconds a second routine fades the organs while the first waits 2 more to end the blast. A burst
 * thus lasts 6.7 seconds, and only then can Die start another.
 */
#include "game/effects/gore/GoreExplosion.h"

#include "engine/maths/Quaternion.h"
#include "engine/maths/Vector.h"
#include "engine/physics/Layers.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/Drawn.h"
#include "game/foundation/utilities/Dice.h"

void GoreExplosion::Describe(ClassOf<GoreExplosion>& it) {
    it.Field("showIntestines", &GoreExplosion::showIntestines);
    it.Field("showSplat", &GoreExplosion::showSplat);
    it.Field("intestinesA", &GoreExplosion::intestinesA);
    it.Field("intestinesARig", &GoreExplosion::intestinesARig);
    it.Field("intestinesBRig", &GoreExplosion::intestinesBRig);
    it.Field("heart", &GoreExplosion::heart);
    it.Field("ground", &GoreExplosion::ground);
    it.Field("explodeFX", &GoreExplosion::explodeFX);
    it.Field("man", &GoreExplosion::man);
    it.Field("diesAtOnce", &GoreExplosion::diesAtOnce);
    it.Method("Die", &GoreExplosion::Die);
}

void GoreExplosion::OnFirstFrame() {
    if (diesAtOnce)
        Die();
}

void GoreExplosion::Die() {
    if (burst.IsDone())
        burst = Start(Explosion());
}

Routine GoreExplosion::Explosion() {
    if (man)
        man->SetActive(false);
    explodeFX->SetActive(true);
    if (showIntestines)
        ThrowOrgans();
    LaySplat();
    co_await Seconds(4.7f);
    // Not awaited: the fade takes about 0.3 seconds and runs within the 2 seconds that follow.
    if (showIntestines)
        Start(RemoveDynamicObjects());
    co_await Seconds(2);
    explodeFX->SetActive(false);
}

void GoreExplosion::ThrowOrgans() const {
    // Draws whole numbers anew for each axis. As the push is an impulse, a heavier organ gains
    // less speed from the same numbers.
    const auto toss = [](RigidBody& organ, int aside, int lowest, int highest) {
        organ.AddForce(
            {float(dice->Int(0, aside)), float(dice->Int(lowest, highest)), float(dice->Int(0, aside))},
            Push::Impulse);
    };
    intestinesA->SetActive(true);
    toss(*intestinesARig, 10, 25, 50);
    toss(*intestinesBRig, 10, 50, 75);
    toss(*heart, 5, 10, 20);
}

void GoreExplosion::LaySplat() const {
    ground->SetActive(showSplat);
    Transform& splat = ground->transform;
    // Starts 0.2 above the splat, so that ground level with it is still hit, and ends 0.8 below
    // it.
    const auto hit = physics->Ray(splat.Position() + Vector3::Up * 0.2f, -Vector3::Up, 1,
                                  LayersNamed({"Default", "Ground"}), Triggers::Skip);
    if (showSplat && hit)
        splat.SetRotation(Quaternion::FromTo(splat.Up(), hit->normal) * splat.Rotation());
}

Routine GoreExplosion::RemoveDynamicObjects() {
    constexpr float FadeSeconds = 0.3f;
    // Goes by time and not by frames: one of 0.03 seconds adds 0.1. The value stays below 1 in the
    // loop, so the organs are switched off after it.
    for (float gone = 0; gone < 1; gone += FrameTime() / FadeSeconds) {
        for (const Ref<Drawn>& organ : intestinesA->GetAllBelow<Drawn>())
            organ->SetFloat("dissolve", gone);
        co_await NextFrame();
    }
    intestinesA->SetActive(false);
}
