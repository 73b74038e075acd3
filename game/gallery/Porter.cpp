/*
 * A single routine, started on the first frame, fetches crates for ever. It picks the nearest one
 * without a porter, claims it, walks there, takes it along as a child of its own object, destroys
 * it at the store and raises `Delivered`. Both walks go through `WalkTo`, which moves the object a
 * little each frame and ends once the goal is within arm's length.
 */
#include "game/gallery/Porter.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/objects/Find.h"

namespace {

constexpr float ArmLength = 1.2f;
constexpr Vector3 InItsArms{0, 0.9f, 0.9f};

}  // namespace

void Porter::Describe(ClassOf<Porter>& it) {
    it.Field("store", &Porter::store);
    it.Field("speed", &Porter::speed);
    it.Field("turningSpeed", &Porter::turningSpeed);
    it.Event("Delivered", &Porter::Delivered);
}

void Porter::OnFirstFrame() {
    Start(Work());
}

Routine Porter::Work() {
    while (true) {
        const Ref<Crate> crate = NearestFreeCrate();
        if (!crate) {
            co_await Seconds(0.5f);
            continue;
        }
        // Claimed before the walk, so that `NearestFreeCrate` of another porter skips this crate
        // while this one is still on its way.
        crate->porter = *this;
        co_await WalkTo(crate->transform.Position());
        crate->object.SetParent(object);
        // Set after the change of parent, since the place counts from the porter; the crate keeps
        // the local scale it has by then.
        crate->transform.SetLocalPlace(InItsArms, Quaternion::Identity, crate->transform.LocalScale());
        co_await WalkTo(store->transform.Position());
        crate->object.Destroy();
        Delivered.Raise();
    }
}

Routine Porter::WalkTo(Vector3 goal) {
    while (true) {
        const Vector3 way = (goal - transform.Position()).Flat();
        if (way.Length() <= ArmLength) {
            object.Get<Animator>()->Set("Speed", 0.0f);
            co_return;
        }
        const Quaternion wanted = Quaternion::Look(way);
        // At 240 degrees a second, a frame of 0.02 seconds allows a turn of 4.8 degrees.
        transform.SetRotation(TurnToward(transform.Rotation(), wanted, turningSpeed * FrameTime()));
        // Who still has to turn walks slowly, and so never circles around the goal.
        const float pace = speed * std::max(0.0f, Dot(transform.Forward(), way.Normalized()));
        transform.SetPosition(transform.Position() + transform.Forward() * (pace * FrameTime()));
        object.Get<Animator>()->Set("Speed", pace);
        co_await NextFrame();
    }
}

Ref<Crate> Porter::NearestFreeCrate() const {
    std::vector<Ref<Crate>> crates = FindAll<Crate>();
    std::erase_if(crates, [](const Ref<Crate>& crate) { return bool(crate->porter); });
    const auto distance = [this](const Ref<Crate>& crate) {
        return Distance(crate->transform.Position(), transform.Position());
    };
    const auto nearest = std::ranges::min_element(crates, {}, distance);
    // Without a free crate the search ends at `end()`, which mustn't be dereferenced; the null
    // makes `Work` wait half a second and look again.
    return nearest == crates.end() ? nullptr : *nearest;
}
