#include "game/actors/visuals/ActorVisualStatus.h"

// TODO all
void ActorVisualStatus::Describe(ClassOf<ActorVisualStatus>& it) {
    it.Field("healthBarObject", &ActorVisualStatus::healthBarObject);
    it.Field("combatText", &ActorVisualStatus::combatText);
    it.Field("mesh", &ActorVisualStatus::mesh);
    it.Field("damagedGO", &ActorVisualStatus::damagedGO);
    it.Field("damageVisualPercent", &ActorVisualStatus::damageVisualPercent);
    it.Field("alternativeAccent", &ActorVisualStatus::alternativeAccent);
    it.Field("corruptedVisualizator", &ActorVisualStatus::corruptedVisualizator);
    it.Field("dieEffect", &ActorVisualStatus::dieEffect);
    it.Field("explosionDecalPrefab", &ActorVisualStatus::explosionDecalPrefab);
    it.Field("dieEffectTransform", &ActorVisualStatus::dieEffectTransform);
    it.Field("HideBodyOnDeath", &ActorVisualStatus::HideBodyOnDeath);
    it.Field("actor", &ActorVisualStatus::actor);
    it.Field("DespawnOnDeath", &ActorVisualStatus::DespawnOnDeath);
    it.Field("disableColliderOnDeath", &ActorVisualStatus::disableColliderOnDeath);
    it.Field("RagdollOnDeath", &ActorVisualStatus::RagdollOnDeath);
    it.Field("deadCollider", &ActorVisualStatus::deadCollider);
    it.Field("hasDissolve", &ActorVisualStatus::hasDissolve);
    it.Field("meshesToDissolve", &ActorVisualStatus::meshesToDissolve);
    it.Field("secondsToStartDissolving", &ActorVisualStatus::secondsToStartDissolving);
    it.Field("dissolveSoundEffect", &ActorVisualStatus::dissolveSoundEffect);
    it.Field("isRagdoll", &ActorVisualStatus::isRagdoll);
    it.Event("unitCorrupted", &ActorVisualStatus::unitCorrupted);
    it.Event("unitBackToNormal", &ActorVisualStatus::unitBackToNormal);
}
void ActorVisualStatus::OnCreated() {}
void ActorVisualStatus::UpdateHealthBarParams() {}
void ActorVisualStatus::ShowHealthBar(bool) {}
void ActorVisualStatus::SetHealth(float) {}
void ActorVisualStatus::HighLightSelected() {}
void ActorVisualStatus::HighLightTarget() {}
void ActorVisualStatus::SetTargetLocked(bool) {}
void ActorVisualStatus::AddCorruptedVisualizator() {}
void ActorVisualStatus::RemoveCorruptedVisualizator() {}
Ref<SceneObject> ActorVisualStatus::AddStuntVisualizator() {
    return {};
}
void ActorVisualStatus::SetAlternativeSkin() {}
void ActorVisualStatus::SetArmour() {}
void ActorVisualStatus::OnDeath() {}
void ActorVisualStatus::SetVisualState(VisualState) {}
