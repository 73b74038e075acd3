#pragma once

#include "engine/objects/SceneObject.h"
#include "game/weapons/guns/ShotRay.h"

class VRGunHandler;

/// An arrow, or anything else that a weapon sends along an arc. Its object is its tip. It hurts the first
/// thing in its way, and stays stuck there for a while. Each peer flies its own.
///
/// What it hurts, it announces on `VREvent` as "ApplyDamage", with itself and the object.
class VRArrow : public Component {
public:
    static void Describe(ClassOf<VRArrow>& it);

    /// 1 falls like a stone.
    float gravity = 1;
    /// Seconds that it flies at most, and that it stays where it has hit.
    float autoDestroyTime = 15, stuckTime = 10;
    /// The template of what appears where it hits. With a `StuntExplosionController` that stuns.
    Ref<SceneObject> HitSFX;
    /// The template of a bullet's impact, which knows sand from chitin; may be none.
    Ref<SceneObject> impact;
    /// Hidden when it has hit.
    Ref<SceneObject> flightLook;

    bool inFlight = false;

    /// With no damage it is only seen, as on the peers that replay a shot.
    static void Shoot(const SceneObject& original, const VRGunHandler& weapon, Vector3 origin,
                      Vector3 velocity, int damage);

private:
    void OnFrame() override;

    std::optional<Hit> FirstInTheWay() const;
    void Strike(const Hit& hit);

    /// The step that it is about to make.
    ShotRay way;
    Vector3 velocity;
    int damage = 0;
    bool isMine = false;
    Ref<SceneObject> instigator;
};
