/*
 * Changes an avatar's head model and the colour of its "Plate" paint by names looked up in the
 * template's lists. The first of each is put on at creation, and later calls replace them
 * independently of each other.
 */
#include "game/player/avatar/AvatarSkinController.h"

#include "engine/scenery/Model.h"
#include "game/foundation/utilities/FindIn.h"

void AvatarSkinController::Head::Describe(ClassOf<Head>& it) {
    it.Field("name", &Head::name);
    it.Field("model", &Head::model);
}

void AvatarSkinController::Skin::Describe(ClassOf<Skin>& it) {
    it.Field("name", &Skin::name);
    it.Field("plate", &Skin::plate);
}

void AvatarSkinController::Describe(ClassOf<AvatarSkinController>& it) {
    it.Field("avatarHeads", &AvatarSkinController::avatarHeads);
    it.Field("bodySkins", &AvatarSkinController::bodySkins);
    it.Field("head", &AvatarSkinController::head);
    it.Method("SetHeadSkin", &AvatarSkinController::SetHeadSkin);
    it.Method("SetBodyMaterialSkin", &AvatarSkinController::SetBodyMaterialSkin);
}

void AvatarSkinController::OnCreated() {
    // at() throws on an empty list, so a template needs at least one head and one skin.
    SetHeadSkin(avatarHeads.at(0).name);
    SetBodyMaterialSkin(bodySkins.at(0).name);
}

void AvatarSkinController::SetHeadSkin(const std::string& name) {
    // The lookup goes by the entry's name, while the model's `name` receives the asset to show.
    if (const Head* chosen = FindIn(avatarHeads, &Head::name, name))
        head->name = chosen->model;
}

void AvatarSkinController::SetBodyMaterialSkin(const std::string& name) {
    const Skin* chosen = FindIn(bodySkins, &Skin::name, name);
    if (!chosen)
        return;
    head->SetColour("colour", chosen->plate, "Plate");
    for (const Ref<Model>& part : object.GetAll<Model>())
        part->SetColour("colour", chosen->plate, "Plate");
}
