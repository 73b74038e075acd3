/*
 * Settles where a shot will end when it is fired, and whom it harms when it gets there. Fire takes
 * the nearest of a raider, something solid and Reach, and lets the Tracer fly to that point. Land
 * then measures anew from where the raiders are by that time, so a foreseen hit can still miss.
 */
#include "game/gallery/look/Shot.h"

#include "engine/effects/Tracer.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "game/gallery/look/Floor.h"
#include "game/gallery/look/Raider.h"

namespace {

constexpr float Reach = 160;

/// How far along a way the first raider is met.
float WayToRaider(Vector3 from, Vector3 direction, float speed) {
    float nearest = Reach;
    for (const Ref<Raider>& raider : FindAll<Raider>()) {
        // Where the heart will be once the shot has flown as far as the raider is now.
        const Vector3 heart = raider->HeartIn(Distance(from, raider->HeartIn(0)) / speed);
        const float along = Dot(heart - from, direction);
        // Ends half a radius before the point nearest the heart: 30 metres along, with a radius of
        // 2, becomes 29.
        if (raider->IsAlive() && along > 0 && Distance(from + direction * along, heart) < raider->Radius())
            nearest = std::min(nearest, along - raider->Radius() / 2);
    }
    return nearest;
}

}  // namespace

void Shot::Describe(ClassOf<Shot>& it) {
    it.Field("damage", &Shot::damage);
    it.Field("blast", &Shot::blast);
    it.Field("hit", &Shot::hit);
    it.Field("miss", &Shot::miss);
    it.Field("mark", &Shot::mark);
}

void Shot::Fire(const SceneObject& kind, Vector3 from, Vector3 at) {
    const Ref<Shot> shot = Create(kind, {.position = from})->Get<Shot>();
    Tracer& tracer = *shot->object.Get<Tracer>();
    const Vector3 direction = (at - from).Normalized();
    // A shot without damage passes raiders by and looks for solid things alone.
    const float way = shot->damage > 0 ? WayToRaider(from, direction, tracer.speed) : Reach;
    const std::optional<Hit> solid = physics->Ray(from, direction, way);
    tracer.FlyTo(solid ? solid->point : from + direction * way);
    // What meets nothing within Reach never lands, and so leaves neither effect nor mark.
    if (solid || way < Reach)
        tracer.Arrived.Add(*shot, &Shot::Land);
}

void Shot::Land() {
    const Vector3 place = transform.Position();
    bool hasHit = false;
    for (const Ref<Raider>& raider : FindAll<Raider>())
        if (damage > 0 && Distance(place, raider->HeartIn(0)) < blast + raider->Radius() * 1.2f) {
            // A body not yet destroyed counts as a hit too, though Hurt does nothing to it.
            raider->Hurt(damage);
            hasHit = true;
        }
    if (hasHit && hit)
        Create(*hit, {.position = place, .rotation = Quaternion::Look(-transform.Forward())});
    else if (miss)
        Create(*miss, {.position = place});
    if (mark)
        LeaveMark(*mark, place, mark->transform.LocalScale().x);
}
