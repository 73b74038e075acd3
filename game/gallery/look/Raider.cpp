/*
 * Moves a raider over the ground to its goal while a routine beside it times its attacks. SetOut
 * has to come first, as it gives the goal and heading that Walk and Settle work from and starts
 * Attack. The two sides meet in isAttacking, which halts the walk during a blow. Once Hurt has
 * used up the health, Die takes the place of Attack, and OnFrame goes on settling the body until
 * the object is destroyed.
 */
#include "game/gallery/look/Raider.h"

#include "engine/animation/Animator.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Model.h"
#include "engine/sound/SoundSource.h"
#include "game/gallery/look/Floor.h"
#include "game/gallery/look/Sentry.h"
#include "game/gallery/look/Shot.h"
#include "game/gallery/look/ShowDice.h"

namespace {

constexpr float LyingSeconds = 2.2f, DissolvingSeconds = 1.6f;

}  // namespace

void Raider::Describe(ClassOf<Raider>& it) {
    it.Field("speed", &Raider::speed);
    it.Field("health", &Raider::health);
    it.Field("altitude", &Raider::altitude);
    it.Field("heart", &Raider::heart);
    it.Field("radius", &Raider::radius);
    it.Field("attackEvery", &Raider::attackEvery);
    it.Field("windUp", &Raider::windUp);
    it.Field("cries", &Raider::cries);
    it.Field("spit", &Raider::spit);
    it.Field("splatter", &Raider::splatter);
    it.Field("stain", &Raider::stain);
}

void Raider::SetOut(Vector3 to) {
    goal = to;
    heading = Quaternion::Look((goal - transform.Position()).Flat());
    Settle(1);
    // Or all would walk in step.
    object.Get<Animator>()->Play(altitude > 0 ? "Fly" : "Walk", showDice->Float());
    Start(Attack());
}

void Raider::OnFrame() {
    Walk();
    // A living flyer nears its altitude gently, walkers and the dead settle six times as fast: in
    // a frame of 0.05 s the share is 0.05 against 0.3.
    Settle(IsAlive() && altitude > 0 ? FrameTime() : 6 * FrameTime());
}

void Raider::Walk() {
    const bool walks = IsAlive() && !isAttacking && !IsThere();
    // Kept in a field because HeartIn foretells from it; at zero while the raider stands, it keeps
    // shots from leading too far. A speed of 3 at scale 2 covers 6 metres a second, though the
    // animator is told 3.
    velocity =
        (goal - transform.Position()).Flat().Normalized() * (walks ? speed * transform.LocalScale().x : 0);
    transform.SetPosition(transform.Position() + velocity * FrameTime());
    object.Get<Animator>()->Set("Speed", walks ? speed : 0.0f);
}

void Raider::Settle(float share) {
    const std::optional<Hit> floor = FloorAt(transform.Position());
    if (!floor)
        return;
    const Vector3 up = altitude > 0 ? Vector3::Up : floor->normal;
    const Quaternion standing = Quaternion::FromTo(Vector3::Up, up) * heading;
    const float height = transform.Position().y - floor->point.y;
    // A dead flyer drops by 12 metres a second and stops at the ground; a living one blends toward
    // its altitude.
    const float wanted =
        IsAlive() ? Blend(height, altitude, share) : std::max(height - 12 * FrameTime(), 0.0f);
    transform.SetPlace(floor->point + Vector3::Up * (altitude > 0 ? wanted : 0),
                       Blend(transform.Rotation(), standing, share));
}

Routine Raider::Attack() {
    // The first wait is cut by a second draw, so that raiders made together do not strike
    // together.
    co_await Seconds(attackEvery.Draw(*showDice) * showDice->Float());
    for (;;) {
        if (spit || IsThere()) {
            isAttacking = true;
            object.Get<Animator>()->Trigger("Attack");
            co_await Seconds(windUp);
            const std::vector<Ref<Sentry>> foes = FindAll<Sentry>();
            // Without a template to spit, or with no sentry about, the attack is movement alone.
            if (spit && !foes.empty())
                Shot::Fire(*spit, HeartIn(0),
                           showDice->Pick(foes)->transform.Position() + showDice->InSphere() * 2);
            co_await Seconds(windUp);
            isAttacking = false;
        }
        // At the goal the blows follow closely: with a windUp of 0.6 the three waits make a round
        // of about 1.8 seconds.
        co_await Seconds(IsThere() ? windUp : attackEvery.Draw(*showDice));
    }
}

void Raider::Hurt(float damage) {
    // Several shots may reach a body that still lies there; without this each would start Die
    // again.
    if (!IsAlive())
        return;
    health -= damage;
    if (IsAlive())
        return;
    // Must come before Die is started, or it would stop that too. Attack may be cut off with
    // isAttacking still set, which does no harm since Walk asks for life as well.
    StopRoutines();
    Start(Die());
}

Routine Raider::Die() {
    object.Get<Animator>()->Set("Dead", true);
    if (!cries.empty())
        object.Get<SoundSource>()->PlayOnce(showDice->Pick(cries));
    const Vector3 size = Vector3::One * Radius();
    Create(*splatter, {.position = HeartIn(0), .rotation = Quaternion::Look(Vector3::Up)})
        ->transform.SetLocalScale(size);
    LeaveMark(*stain, transform.Position(), Radius() * 1.5f);

    co_await Seconds(LyingSeconds);
    // Frames of 0.05 s add 0.05 / 1.6, about 0.031, so that it is gone after 32 of them.
    for (float gone = 0; gone < 1; gone += FrameTime() / DissolvingSeconds) {
        object.Get<Model>()->SetFloat("dissolve", gone);
        co_await NextFrame();
    }
    object.Destroy();
}
