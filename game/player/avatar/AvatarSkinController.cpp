#include "game/player/avatar/AvatarSkinController.h"

#include <algorithm>

void AvatarSkinController::Describe(ClassOf<AvatarSkinController>& it) {
    it.Field("heads", &AvatarSkinController::heads);
    it.Field("bodies", &AvatarSkinController::bodies);
}

void AvatarSkinController::ShowOnly(const std::vector<Ref<SceneObject>>& skins, const std::string& name) {
    const auto isWanted = [&](const Ref<SceneObject>& skin) { return skin->Name() == name; };
    if (std::ranges::none_of(skins, isWanted))
        return;
    for (const Ref<SceneObject>& skin : skins)
        skin->SetActive(isWanted(skin));
}
