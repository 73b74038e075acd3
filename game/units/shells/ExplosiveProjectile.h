#pragma once

#include "engine/objects/SceneObject.h"

class ZelvorActor;

/// A lobbed shell that the room shares, and that can be shot down. Every copy flies the same arc, nose first,
/// with the velocity that is its creation data. The master says when it bursts; the owner's copy hurts.
class ExplosiveProjectile : public Component {
public:
    static void Describe(ClassOf<ExplosiveProjectile>& it);

    // Set by the template.
    /// At the centre. It falls to nothing at the blast radius, but only those within the other are hit.
    float damage = 200;
    float blastRadius = 10, activationRadius = 3;
    /// Templates.
    Ref<SceneObject> explosionPrefab, explosionDecalPrefab;

    /// The unit that has fired it.
    Ref<SceneObject> instigator;
    bool isArmed = true;

protected:
    /// On the owner's peer, for each actor that the blast reaches.
    virtual void Affect(ZelvorActor& actor);

private:
    void OnNetworkCreated(const ValueList& data) override;
    void OnFrame() override;

    void OnDamage();
    void ExplodeBase();
    void Explode();
    void ShowBlast() const;

    Vector3 velocity;
    float age = 0;
    /// A copy waits there for the master's word.
    bool hasLanded = false;
};
