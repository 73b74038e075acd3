#pragma once

#include <string>
#include <vector>

#include "engine/maths/Colour.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

class ActorHealthBar;
class ZelvorActor;

/// How the unit, structure or alien on its object is doing, as the eye sees it: health bar, damage, markers,
/// skins and death. It listens to the actor, and every peer runs it for itself. Whatever part a template
/// leaves out is skipped.
class ActorVisualStatus : public Component {
public:
    static void Describe(ClassOf<ActorVisualStatus>& it);

    enum class VisualState { Alive, Dead, Shot };

    // ---- Set by the template

    /// A child made from "Health bar".
    Ref<SceneObject> healthBarObject;
    /// Shows the points for the kill.
    Ref<SceneObject> combatText;
    /// The body: the models at and below it are outlined, painted and dissolved.
    Ref<SceneObject> mesh;
    /// Smoke or sparks, shown from this share of health down.
    Ref<SceneObject> damagedGO;
    float damageVisualPercent = 0.4f;
    /// The accent that it has as a rival's.
    Colour alternativeAccent{1.0f, 0.3f, 0.04f};
    /// The template of the marks above who is stunned or has changed sides.
    Ref<SceneObject> corruptedVisualizator;
    /// The template of what plays on a stunned body.
    Ref<SceneObject> stunEffect;

    // At its death.
    /// Templates: what appears at `dieEffectTransform`, or at its foot, and what stays on the ground.
    Ref<SceneObject> dieEffect, explosionDecalPrefab;
    Ref<SceneObject> dieEffectTransform;
    /// Of a machine: what its paint turns into while its lamps go out; white leaves all as it is.
    Colour soot;
    /// Switches `actor` off.
    bool HideBodyOnDeath = false;
    Ref<SceneObject> actor;
    /// This copy takes itself away, whatever the room does.
    bool DespawnOnDeath = false;
    bool disableColliderOnDeath = false;
    /// Its rigid body falls, on the collider of `deadCollider`.
    bool RagdollOnDeath = false;
    Ref<SceneObject> deadCollider;
    /// `mesh` burns away, or else these parts.
    bool hasDissolve = false;
    std::vector<Ref<SceneObject>> meshesToDissolve;
    float secondsToStartDissolving = 0.7f;
    Sound dissolveSoundEffect;
    /// All its colliders go while it dissolves.
    bool isRagdoll = false;

    // ---- In the match

    VisualState actorState = VisualState::Alive;
    bool isLocked = false;
    /// Raised by what switches its side.
    Event<> unitCorrupted, unitBackToNormal;

    /// Shows the bar for some seconds, unless the player has switched that off.
    void UpdateHealthBarParams();
    /// For pointing and selecting: the bar stays until it is told to go.
    void ShowHealthBar(bool show);
    /// Gives the actor this health, rounded. For calls that do so on all peers.
    void SetHealth(float health);
    // The bar swells for a moment.
    void HighLightSelected();
    void HighLightTarget();
    /// Red, as the target under the pointer.
    void SetTargetLocked(bool newLocked);

    void AddCorruptedVisualizator();
    void RemoveCorruptedVisualizator();
    /// The caller destroys it when the stun is over. None without a template.
    Ref<SceneObject> AddStuntVisualizator();
    /// What plays on its body meanwhile. The same holds for it.
    Ref<SceneObject> AddStunEffect();

    void SetAlternativeSkin();
    /// Broader, and in dark plate.
    void SetArmour();

    /// From now on it takes up none of this player's supply.
    void ReturnSupply() const;

    void OnDeath();
    /// For what stands as a ruin first.
    void StartDissolve();
    void SetVisualState(VisualState newState);

private:
    void OnCreated() override;

    void ShowHealth();
    void OnRestoreHealth();
    void OnRespawn();
    void ShowKillPoints() const;
    void ShowDeath();
    void BurnOut();
    void MakeItRagdollOnDeath();
    void DisableRagdollColliders();
    Ref<SceneObject> AddMarker(Colour colour);

    Ref<ZelvorActor> myActor;
    Ref<ActorHealthBar> bar;
    Ref<SceneObject> corruptedVisualizatorInstance;
    bool notifiedAttacks = false;
};
