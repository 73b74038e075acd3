#include "game/command_ui/placement/SpawnBlockedController.h"

#include "engine/objects/SceneObject.h"
#include "game/actors/ZelvorCharacter.h"

void SpawnBlockedController::Describe(ClassOf<SpawnBlockedController>& it) {
    it.Field("decal", &SpawnBlockedController::decal);
    it.Field("team", &SpawnBlockedController::team);
    it.Field("neutral", &SpawnBlockedController::neutral);
}

bool SpawnBlockedController::IsForeign() const {
    const Ref<ZelvorCharacter> player = ZelvorCharacter::Local();
    return neutral || !player || player->teamId != team;
}

void SpawnBlockedController::Hover() {
    if (decal)
        decal->SetActive(true);
}

void SpawnBlockedController::UnHover() {
    if (decal)
        decal->SetActive(false);
}
