/*
 * Keeps a turret on a raider and fires at it in bursts. OnFrame replaces a target that is gone or
 * dead and hands the aim point to the TurretAim, while the Fight routine rests, waits for the
 * turret to come round and calls Fire. Both set target through Choose, so it may change or go
 * empty during any wait in Fight, which is why the burst asks for it again before each shot.
 */
#include "game/gallery/look/Sentry.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/animation/TurretAim.h"
#include "engine/effects/Tracer.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/sound/SoundSource.h"
#include "game/gallery/look/Raider.h"
#include "game/gallery/look/Shot.h"
#include "game/gallery/look/ShowDice.h"

void Sentry::Describe(ClassOf<Sentry>& it) {
    it.Field("muzzles", &Sentry::muzzles);
    it.Field("flash", &Sentry::flash);
    it.Field("shot", &Sentry::shot);
    it.Field("flashScale", &Sentry::flashScale);
    it.Field("range", &Sentry::range);
    it.Field("arc", &Sentry::arc);
    it.Field("scatter", &Sentry::scatter);
    it.Field("aimsLow", &Sentry::aimsLow);
    it.Field("burst", &Sentry::burst);
    it.Field("shotEvery", &Sentry::shotEvery);
    it.Field("rest", &Sentry::rest);
    it.Field("kicked", &Sentry::kicked);
    it.Field("kick", &Sentry::kick);
}

void Sentry::OnFrame() {
    // A living target is kept here even if it walks out of range or arc; Fight chooses afresh once
    // a round.
    if (!target || !target->IsAlive())
        target = Choose();
    if (target)
        object.Get<TurretAim>()->point = AimPoint();
    if (const Ref<Animator> animator = object.GetBelow<Animator>())
        animator->Set("Aiming", bool(target));
    // Falling off by an exponential gives the same course at any frame rate; half the push is gone
    // after about 0.08 seconds.
    pushed *= std::exp(-9 * FrameTime());
    if (kicked)
        kicked->transform.SetLocalPosition({0, 0, -pushed});
}

Routine Sentry::Fight() {
    constexpr float LongestAiming = 2;
    const Ref<TurretAim> aim = object.Get<TurretAim>();
    // The first wait lies between nothing and the shortest rest, so that sentries do not open fire
    // all at once.
    for (float wait = rest.low * showDice->Float();; wait = rest.Draw(*showDice)) {
        // Chosen before the rest, so that the turret can use that time to turn.
        target = Choose();
        co_await Seconds(wait);
        // Gives up after two seconds on a target it cannot come round to; the burst below is then
        // skipped and another is chosen.
        for (float spent = 0; spent < LongestAiming && !aim->IsAimed(3); spent += FrameTime())
            co_await NextFrame();
        for (int left = burst; left > 0 && target && aim->IsAimed(5); --left) {
            Fire();
            co_await Seconds(shotEvery);
        }
    }
}

/// One that is near its goal, but not always the nearest, so that the fire spreads over the field.
Ref<Raider> Sentry::Choose() const {
    Ref<Raider> best;
    float least = INFINITY;
    for (const Ref<Raider>& raider : FindAll<Raider>()) {
        const Vector3 way = (raider->transform.Position() - transform.Position()).Flat();
        if (!raider->IsAlive() || way.Length() < range.low || way.Length() > range.high ||
            Angle(way, transform.Forward().Flat()) > arc || (aimsLow && raider->altitude > 0))
            continue;
        // One with 20 metres left that draws 25 costs 45 and loses to one with 40 left that draws
        // 3.
        if (const float cost = raider->WayLeft() + showDice->Float(0, 30); cost < least) {
            least = cost;
            best = raider;
        }
    }
    return best;
}

Vector3 Sentry::AimPoint() const {
    const Vector3 now = target->HeartIn(0);
    // Leads the target by the shot's time of flight: over 50 metres at 100 metres a second, by
    // half a second. There must be a target when this is called.
    const Vector3 then = target->HeartIn(Distance(now, transform.Position()) / shot->Get<Tracer>()->speed);
    return aimsLow ? then - (now - target->transform.Position()) : then;
}

void Sentry::Fire() {
    Skeleton& skeleton = *object.GetBelow<Skeleton>();
    const Ref<SceneObject> muzzle =
        skeleton.Object(skeleton.Find(muzzles.at(fired++ % std::max<std::size_t>(muzzles.size(), 1))));
    const Vector3 from = muzzle->transform.Position();
    // A small angle in radians times the distance is the width of the miss: 1.5 degrees over 40
    // metres gives up to about 1 metre.
    const Vector3 at = AimPoint() + showDice->InSphere() * Distance(from, AimPoint()) * scatter * ToRadians;
    Create(*flash, {.parent = muzzle, .position = from, .rotation = Quaternion::Look(at - from)})
        ->transform.SetLocalScale(Vector3::One * flashScale);
    Shot::Fire(*shot, from, at);

    pushed = kick;
    if (const Ref<Animator> animator = object.GetBelow<Animator>())
        animator->Trigger("Shoot");
    SoundSource& voice = *object.Get<SoundSource>();
    voice.PlayOnce(voice.Clip());
}
