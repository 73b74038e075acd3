#pragma once

#include "engine/objects/SceneObject.h"

class ITakeDamage;
class TalvecAISystem;
class ZelvorActor;

// What units need to know of the actors that they meet.

/// What a unit takes as its target when it fights this actor: a character's avatar, or else the actor's
/// object.
Ref<SceneObject> TargetObjectOf(ZelvorActor& actor);
/// The id of the view that it is a part of; 0 for none.
int ViewIdOf(Ref<SceneObject> object);

bool IsWall(const ZelvorActor& actor);
/// A vehicle in which nobody sits.
bool IsDeserted(const ZelvorActor& actor);
/// Whether the unit may fight it: it lives, is on another side, and is a player, a unit, a structure or a
/// vehicle with somebody aboard.
bool IsEnemyOf(const TalvecAISystem& unit, const ZelvorActor& actor);
/// All are but flyers, which those on the ground get at only from nearby.
bool IsLowEnoughFor(const TalvecAISystem& unit, const ZelvorActor& actor);
/// Where a shot at it should go.
Vector3 AimPointOf(ZelvorActor& actor);
/// What a blow at it goes through: its `DamageableComponent`, which may soften it, or else the actor itself.
ITakeDamage& ArmourOf(ZelvorActor& actor);
