/*
 * Gives an avatar its body: builds it from a template, puts the chosen skins on, ties it to the
 * tracked head and hands and hands it to the avatar's VisualStatus. LoadModel runs that whole path
 * and returns the model. The rest are small helpers for the set-ups of players and bots.
 */
#include "game/multiplayer/avatars/AvatarSetupBase.h"

#include "engine/network/NetworkAnimator.h"
#include "engine/objects/Create.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/WorldPlayerUI.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/avatar/AvatarModel.h"
#include "game/player/avatar/AvatarSkinController.h"
#include "game/player/avatar/LocomotionAvatarController.h"
#include "game/player/avatar/VisualStatus.h"

void AvatarSetupBase::Describe(ClassOf<AvatarSetupBase>& it) {
    it.Field("head", &AvatarSetupBase::head);
    it.Field("leftHand", &AvatarSetupBase::leftHand);
    it.Field("rightHand", &AvatarSetupBase::rightHand);
    it.Field("ui", &AvatarSetupBase::ui);
    it.Field("defaultModel", &AvatarSetupBase::defaultModel);
    // The set-ups reach the character through Character(), so it comes first.
    it.RunsAfter<ZelvorCharacter>();
}

Ref<AvatarModel> AvatarSetupBase::LoadModel(const Looks& looks, SceneObject& parent) const {
    // The name may be anything another player wrote, so a failed search falls back to the default
    // template.
    const Ref<SceneObject> chosen = AvatarModel::FindTemplate(looks.model);
    const Ref<SceneObject> body = Create(chosen ? *chosen : *defaultModel, {.parent = parent});
    // Clears whatever place and scale the template had, so that the body sits exactly on its
    // parent.
    body->transform.SetLocalPlace({}, {}, Vector3::One);
    if (const Ref<AvatarSkinController> skins = body->Get<AvatarSkinController>()) {
        skins->SetHeadSkin(looks.head);
        skins->SetBodyMaterialSkin(looks.body);
    }
    ShareAnimation(*body);
    body->Get<LocomotionAvatarController>()->TeleportCompleted();

    const Ref<AvatarModel> model = body->Get<AvatarModel>();
    model->AssignIKTargets(head, leftHand, rightHand);
    object.Get<VisualStatus>()->Wear(*body);
    return model;
}

// A body without such an animator adds nothing to what the view observes.
void AvatarSetupBase::ShareAnimation(const SceneObject& body) const {
    if (const Ref<NetworkAnimator> animation = body.Get<NetworkAnimator>())
        object.Get<NetworkView>()->observed.push_back(animation);
}

ZelvorCharacter& AvatarSetupBase::Character() const {
    return *object.Get<ZelvorCharacter>();
}

bool AvatarSetupBase::IsInProgress() {
    return AppSettings::instance->gameState == GameState::GameInProgress;
}
