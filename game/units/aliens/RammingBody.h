#pragma once

#include <vector>

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Contact.h"

class TalvecAISystem;
class ZelvorActor;

/// Hands an alien's body from its agent to physics and back, for a leap or a roll. Meanwhile its mind rests,
/// and it hurts whom it runs into: each once, and only through the owner's copy.
///
/// Templates leave it disabled. It is on only on the way, since listening to contacts is dear.
class RammingBody : public Component, public ContactListener {
public:
    static void Describe(ClassOf<RammingBody>&) {}

    /// While it touches what it can stand on, with the place.
    Event<Vector3> TouchedGround;

    /// `turns` says about which axes it may tumble.
    void Launch(Vector3 impulse, Vector3 turns, int damage);
    /// Stands on the ways nearest to the point, facing as it did. False, and it goes on, when there are none
    /// within so many metres.
    bool Settle(Vector3 point, float within);
    /// Since it was launched.
    float Seconds() const { return seconds; }

    Vector3 Velocity() const;
    /// For a copy, which has met other things on its way than the owner's body.
    void Follow(Vector3 place, Vector3 velocity);
    /// For a copy whose owner has landed there.
    void ComeDownAt(Vector3 place);

private:
    void OnFrame() override { seconds += FrameTime(); }
    void OnTouch(const Contact& contact) override;
    void OnTouching(const Contact& contact) override;
    void OnEnter(const Contact& contact) override;

    /// Where one sees it.
    Vector3 Middle() const;
    void PutAt(Vector3 place);
    void Strike(SceneObject& part);
    void FallOn();

    Ref<TalvecAISystem> unit;
    std::vector<Ref<ZelvorActor>> struck;
    std::vector<Ref<Collider>> solids;
    Quaternion heading;
    int damage = 0;
    float seconds = 0;
};
