#include "game/actors/hive/NestStage.h"

#include "engine/animation/Animator.h"
#include "game/actors/hive/AlienSpawner.h"

void NestStage::Describe(ClassOf<NestStage>& it) {
    it.Method("Spawn", &NestStage::Spawn);
    it.Method("SetAnimFalse", &NestStage::SetAnimFalse);
}

void NestStage::Spawn() {
    object.GetAbove<AlienSpawner>()->Spawn();
}

void NestStage::SetAnimFalse() {
    object.Get<Animator>()->Set("Spawn", false);
}
