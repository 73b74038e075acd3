#pragma once

#include <optional>

#include "engine/objects/Event.h"
#include "engine/sound/Sound.h"
#include "game/actors/turrets/Sockets.h"

/// A mounted gun: flash, sound and shot, from one barrel after the other. Every peer fires its own copy, and
/// the shots of the owner's hurt. It sounds through the `SoundSource` on its object.
class TurretEffectsController : public Sockets {
public:
    static void Describe(ClassOf<TurretEffectsController>& it);

    enum class EffectType { Vulcan, SoloGun };

    struct Gun {
        /// Seconds between shots.
        float interval = 1;
        /// They leave together, and are seen as one shot.
        int bullets = 1;
        /// Degrees by which a shot may stray.
        float scatter = 0;
        /// Templates; the shot has a `TurretShot`.
        Ref<SceneObject> flash, shot;
        Sound sound;
        float volume = 1;

        static void Describe(ClassOf<Gun>& it);
    };

    EffectType effectType = EffectType::SoloGun;
    Gun rapidFire, singleShot;
    /// Of one shot.
    int damage = 10;
    float range = 120;
    /// Its shots also hurt what is near the place they hit.
    bool isProjectileExplosive = false;
    /// `Fire` lets one single shot go, from the current socket, and leaves the change of barrels to the
    /// caller.
    bool manualFire = false;
    /// Who is credited with the shots, and what they come from. Either is this object while it is none.
    Ref<SceneObject> shooter, turret;
    /// Whether the shots of this copy hurt, where that is not for the owner to decide.
    std::optional<bool> hurts;
    /// Shots that are due wait, as while the barrels swing around.
    bool holdsFire = false;

    /// At every shot.
    Event<> Fired;

    /// Until `Stop`. Stopping and starting again brings no shot sooner.
    void Fire();
    void Stop() { isFiring = false; }
    bool IsFiring() const { return isFiring; }

private:
    void OnLateFrame() override;

    const Gun& CurrentGun() const { return effectType == EffectType::Vulcan ? rapidFire : singleShot; }
    void FireOnce();

    bool isFiring = false;
    /// Seconds until the next shot may leave.
    float wait = 0;
};
