/*
 * Passes on the events of a nest's clips: a birth plays its sound and makes the nest above breed,
 * and another event clears the flag that starts the clip.
 */
#include "game/actors/hive/NestStage.h"

#include "engine/animation/Animator.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/hive/AlienSpawner.h"

void NestStage::Describe(ClassOf<NestStage>& it) {
    it.Field("birthSound", &NestStage::birthSound);
    it.Method("Spawn", &NestStage::Spawn);
    it.Method("SetAnimFalse", &NestStage::SetAnimFalse);
}

void NestStage::Spawn() {
    object.Get<SoundSource>()->PlayOnce(birthSound);
    object.GetAbove<AlienSpawner>()->Spawn();
}

void NestStage::SetAnimFalse() {
    object.Get<Animator>()->Set("Spawn", false);
}
