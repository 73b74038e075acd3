#pragma once

#include "engine/objects/SceneObject.h"

class ZelvorActor;

/// What a mine, a bug or a grenade carries, as a part of its class.
struct Charge {
    static void Describe(ClassOf<Charge>& it);

    /// It hurts within the first, less and less toward the second.
    float activationRadius = 3, blastRadius = 10;
    /// At its centre.
    float damage = 200;
    float force = 1000;
    // Templates; may be none.
    Ref<SceneObject> explosionPrefab, explosionDecalPrefab;

    /// It has not blown up on this peer.
    bool isArmed = true;

    /// To where distances count: the actors' feet, or a player's head and a flyer's body, and then armour
    /// counts too.
    enum class Aim { AtFeet, AtBodies };

    /// Each actor in reach once, but for the carrier and those behind a shield. Only one peer may call it.
    void HurtAround(ZelvorActor& carrier, Ref<SceneObject> instigator, Aim aim) const;
    void ShowExplosion(Vector3 place) const;
};
