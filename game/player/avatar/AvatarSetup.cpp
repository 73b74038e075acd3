/*
 * Replaces the figure's body by the one named in the settings and dresses it. An unknown avatar
 * name falls back to "Soldier", whose template must exist, since the result is used unchecked.
 */
#include "game/player/avatar/AvatarSetup.h"

#include "engine/objects/Create.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/avatar/AvatarSkinController.h"

Ref<AvatarSkinController> AvatarSetup::WearTheChosen() {
    const AppSettings& settings = *AppSettings::instance;
    if (model)
        model->object.Destroy();
    const Ref<SceneObject> chosen = AvatarModel::FindTemplate(settings.AvatarPrefabName);
    SceneObject& body =
        *Create(*(chosen ? chosen : AvatarModel::FindTemplate("Soldier")), {.parent = object});
    body.transform.SetLocalPlace({}, {}, Vector3::One);
    model = body.Get<AvatarModel>();
    // OnFirstFrame served only the model that was there then, so a new one gets its targets here.
    model->AssignIKTargets(centerEyeProxy, leftHandProxy, rightHandProxy);
    const Ref<AvatarSkinController> skins = body.Get<AvatarSkinController>();
    skins->SetHeadSkin(settings.AvatarHeadSkinName);
    skins->SetBodyMaterialSkin(settings.AvatarBodySkinName);
    return skins;
}
