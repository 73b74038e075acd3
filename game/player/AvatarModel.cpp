/*
 * Puts an avatar's head and hands where their targets are, once when these are assigned and again
 * in each late frame. `FindTemplate` and `Paint` serve whoever dresses a character.
 */
#include "game/player/AvatarModel.h"

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/content/Templates.h"
#include "engine/scenery/Model.h"

namespace {

void Follow(SceneObject& part, Ref<SceneObject> target) {
    // Without a target the part stays where it was.
    if (target)
        part.transform.SetPlace(target->transform.Position(), target->transform.Rotation());
}

}  // namespace

void AvatarModel::Describe(ClassOf<AvatarModel>& it) {
    it.Field("head", &AvatarModel::head);
    it.Field("leftHand", &AvatarModel::leftHand);
    it.Field("rightHand", &AvatarModel::rightHand);
    it.Field("shade", &AvatarModel::shade);
}

Ref<SceneObject> AvatarModel::FindTemplate(const std::string& name) {
    // An unknown name ends here, before `Template` is asked for it.
    if (!Game::Current()->content.Templates().contains(name))
        return {};
    const Ref<SceneObject> original = Template(name);
    return original && original->Get<AvatarModel>() ? original : nullptr;
}

void AvatarModel::AssignIKTargets(Ref<SceneObject> centerEyeProxy, Ref<SceneObject> leftHandProxy,
                                  Ref<SceneObject> rightHandProxy) {
    headTarget = centerEyeProxy;
    leftTarget = leftHandProxy;
    rightTarget = rightHandProxy;
    FollowTargets();
}

void AvatarModel::Paint(Colour accent) const {
    // Hidden parts are painted too, so they have the right colour once they show. An accent of 0.8
    // becomes 0.6 with the usual shade, and painting again doesn't darken it further.
    for (const Ref<Model>& model : object.GetAllBelow<Model>(Inactive::Include))
        model->accent = accent * shade;
}

void AvatarModel::FollowTargets() const {
    Follow(*head, headTarget);
    Follow(*leftHand, leftTarget);
    Follow(*rightHand, rightTarget);
}
