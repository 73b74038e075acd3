/*
 * Turns the points where Bullet finds things touching into beginnings, continuations and ends for
 * the components that listen. After a step, Update gathers the touching pairs into a map, ends
 * those it didn't see this time and then tells both sides of what remains, while Part ends the
 * touches of one collider at once. Who has been told is kept for each side of a touch, and it
 * decides between beginning and continuation as well as who hears of the end. Listeners may change
 * the map while they are being told, so it is searched again after a call.
 */
#include "engine/physics/Contacts.h"

#include <btBulletCollisionCommon.h>

#include <algorithm>
#include <utility>

#include "engine/objects/Contain.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Simulation.h"

namespace {

/// Solid things that rest on each other tremble by less than this; it doesn't part them.
constexpr float Slack = 0.01f;

// Asked again right before a call, because an earlier listener may have destroyed or switched off
// this one.
bool IsListener(const Ref<Component>& component) {
    return component && component->IsOn() && Cast<ContactListener>(*component);
}

using Call = void (ContactListener::*)(const Contact&);

// The cast isn't checked here, so the component must have passed IsListener just before.
void Tell(const Ref<Component>& component, Call call, const Contact& contact) {
    ContactListener& listener = *Cast<ContactListener>(*component);
    Contain(*component, "hearing of a contact", [&] { (listener.*call)(contact); });
}

}  // namespace

bool Contacts::HasListener(const SceneObject& object) {
    // In a crowd everybody is asked in every step, and hardly anybody listens: most listeners of units are
    // off.
    if (std::exchange(listenersMade, ContactListener::made) != ContactListener::made)
        listeners.clear();
    // An object without listeners keeps an empty list, which spares searching its components again
    // until the lists are cleared.
    const auto [found, isNew] = listeners.try_emplace(object.Number());
    if (isNew)
        for (const Ref<Component>& component : object.Components())
            if (Cast<ContactListener>(*component))
                found->second.push_back(component);
    // Switching a listener on or off makes no new one and so clears nothing, which is why that is
    // asked afresh.
    return std::ranges::any_of(found->second, IsListener);
}

void Contacts::Update(const Simulation& simulation) {
    const unsigned step = simulation.StepCount();
    simulation.ForTouching([&](Collider& first, Collider& second, const btPersistentManifold& contact) {
        // A pair passed over here gets no new step number, so a touch it already had is ended
        // below.
        if (!first.IsHeard(step) && !second.IsHeard(step))
            return;
        const bool isTrigger = first.isTrigger || second.isTrigger;
        // Bullet may name a pair in either order. Colliders 7 and 3 become the key (3, 7) with
        // isTurned set, the same as 3 and 7.
        const bool isTurned = first.number > second.number;
        Collider &a = isTurned ? second : first, &b = isTurned ? first : second;
        const Key key(a.number, b.number, isTrigger);
        // A known solid touch outlasts a gap of 0.005, but a new one doesn't begin at that
        // distance unless there is an impulse.
        const float reach = isTrigger || !touches.contains(key) ? 0 : Slack;
        std::vector<ContactPoint> points;
        Vector3 impulse;
        for (int i = 0; i < contact.getNumContacts(); ++i) {
            const btManifoldPoint& point = contact.getContactPoint(i);
            if (point.getDistance() > reach && point.getAppliedImpulse() <= 0)
                continue;
            // The flip keeps normals, and the impulse summed from them, pointing towards a
            // whichever way round the pair came.
            const Vector3 normal = FromBullet(point.m_normalWorldOnB) * (isTurned ? -1 : 1);
            points.push_back({FromBullet(point.getPositionWorldOnB()), normal});
            impulse += normal * point.getAppliedImpulse();
        }
        if (points.empty())
            return;
        // This makes the entry at the first touch. Later on the old one is filled again and its
        // told lists stay, so listeners hear of a continuation.
        Touch& touch = touches[key];
        touch.isTrigger = isTrigger;
        touch.step = step;
        touch.colliders = {&a, &b};
        touch.owners = {a.Owner(), b.Owner()};
        touch.points = isTrigger ? std::vector<ContactPoint>() : std::move(points);
        touch.impulse = impulse;
    });

    // Ends are told before beginnings. A solid that turns into a trigger has a new key, so it is
    // first left and then met.
    EndWhere([step](const Touch& touch) { return touch.step != step; });
    // Listeners may end touches, so each is looked up again.
    std::vector<Key> lasting;
    for (const auto& [key, touch] : touches)
        lasting.push_back(key);
    for (const Key& key : lasting)
        for (const std::size_t side : {0, 1})
            TellOfTouch(key, side);
}

// Touches hold plain pointers to their colliders, so this has to run before the collider is gone.
void Contacts::Part(const Collider& collider) {
    EndWhere([&](const Touch& touch) {
        return std::ranges::find(touch.colliders, &collider) != touch.colliders.end();
    });
}

void Contacts::EndWhere(const std::function<bool(const Touch&)>& isOver) {
    // All are over before anybody hears of it.
    std::vector<Touch> over;
    for (auto at = touches.begin(); at != touches.end();) {
        if (isOver(at->second)) {
            over.push_back(std::move(at->second));
            // Erasing makes this iterator useless, so the loop goes on with the one it returns.
            at = touches.erase(at);
        } else {
            ++at;
        }
    }
    for (const Touch& touch : over)
        TellOfEnd(touch);
}

void Contacts::TellOfTouch(Key key, std::size_t side) {
    const auto found = touches.find(key);
    if (found == touches.end())
        return;
    const Contact contact = SeenFrom(found->second, side);
    const bool isTrigger = found->second.isTrigger;
    std::vector<Ref<Component>> hearers = contact.own.object.Components();
    // The collider may sit below its owner, whose components then hear of it too. Where both are
    // one object they would be told twice.
    if (const Ref<SceneObject> owner = found->second.owners[side];
        owner && owner.Get() != &contact.own.object)
        std::ranges::copy(owner->Components(), std::back_inserter(hearers));
    for (const Ref<Component>& component : hearers) {
        // An earlier hearer may have ended this touch, and then the others hear no more of it.
        const auto touch = touches.find(key);
        if (touch == touches.end())
            return;
        if (!IsListener(component))
            continue;
        std::vector<Ref<Component>>& told = touch->second.told[side];
        // A listener switched on in the middle of a touch isn't in the list yet, so it gets the
        // beginning first.
        const bool isNew = std::ranges::find(told, component) == told.end();
        // Noted before the call, so that a listener that ends the touch right there still hears of
        // the end.
        if (isNew)
            told.push_back(component);
        if (isTrigger)
            Tell(component, isNew ? &ContactListener::OnEnter : &ContactListener::OnStay, contact);
        else
            Tell(component, isNew ? &ContactListener::OnTouch : &ContactListener::OnTouching, contact);
    }
}

void Contacts::TellOfEnd(const Touch& touch) {
    for (const std::size_t side : {0, 1}) {
        Contact contact = SeenFrom(touch, side);
        contact.points.clear();
        contact.impulse = {};
        for (const Ref<Component>& component : touch.told[side])
            if (IsListener(component))
                Tell(component, touch.isTrigger ? &ContactListener::OnLeave : &ContactListener::OnPart,
                     contact);
    }
}

// Normals and impulse are stored as side 0 sees them. An impulse of (0, 16, 0) becomes (0, -16, 0)
// for side 1.
Contact Contacts::SeenFrom(const Touch& touch, std::size_t side) {
    const float sign = side == 0 ? 1.0f : -1.0f;
    Contact contact{*touch.colliders[side], *touch.colliders[1 - side], touch.owners[1 - side], touch.points,
                    touch.impulse * sign};
    for (ContactPoint& point : contact.points)
        point.normal *= sign;
    return contact;
}
