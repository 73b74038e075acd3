/*
 * Turns and moves the player's figure each frame, fits the slot markers to its body and outlines
 * the selected one. SelectPosition sets editingSlot, and OnFrame reads it to choose between the
 * idle spin and turning that slot toward the camera.
 */
#include "game/menu/loadout/LoadoutAvatarController.h"

#include <algorithm>

#include "engine/maths/Ease.h"
#include "engine/maths/Numbers.h"
#include "engine/maths/Vector.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/Drawn.h"
#include "engine/scenery/Model.h"
#include "game/player/avatar/AvatarSetup.h"

void LoadoutAvatarController::Describe(ClassOf<LoadoutAvatarController>& it) {
    it.Field("markers", &LoadoutAvatarController::markers);
    it.Field("highlight", &LoadoutAvatarController::highlight);
    it.Field("lerpSpeed", &LoadoutAvatarController::lerpSpeed);
    it.Field("aside", &LoadoutAvatarController::aside);
    it.Method("SelectPosition", &LoadoutAvatarController::SelectPosition);
    it.Method("UnHoverAllSlots", &LoadoutAvatarController::UnHoverAllSlots);
}

void LoadoutAvatarController::OnEnabled() {
    // The player may have chosen another body since.
    const Ref<AvatarSetup> figure = object.GetBelow<AvatarSetup>();
    figure->WearTheChosen();
    // Only the difference from the last body is applied. Girth starts at 0, so a first body of 0.3
    // moves the markers out by 0.3, and a later one of 0.25 moves them back by 0.05.
    const float growth = figure->model->girth - girth;
    for (const Ref<SceneObject>& marker : markers)
        marker->transform.SetPosition(marker->transform.Position() + marker->transform.Forward() * growth);
    girth = figure->model->girth;
}

void LoadoutAvatarController::SelectPosition(int id) {
    // An id outside the list, such as the -1 of UnHoverAllSlots, selects none, and the loop below
    // then clears every outline.
    editingSlot = id >= 0 && id < std::ssize(markers) ? markers[id] : nullptr;
    for (const Ref<SceneObject>& marker : markers)
        for (const Ref<Drawn>& part : marker->GetAllBelow<Drawn>())
            part->outline = marker == editingSlot ? highlight : Colour{0, 0, 0, 0};
}

void LoadoutAvatarController::ShowWeapon(int id, const ModelAsset& model, Quaternion turn) const {
    const Ref<Model> look = markers.at(id)->GetBelow<Model>();
    look->name = model;
    look->transform.SetLocalRotation(turn);
}

void LoadoutAvatarController::OnFrame() {
    constexpr float IdleSpin = 15, SecondsAside = 0.35f;
    // Changing direction midway goes on from the present place, without a jump.
    wayAside = Clamp01(wayAside + (isAside ? 1 : -1) * FrameTime() / SecondsAside);
    transform.SetLocalPosition(Blend(home, aside, Eased(Ease::Smooth, wayAside)));
    if (!editingSlot)
        return transform.Turn({0, IdleSpin * FrameTime(), 0});
    const Vector3 toPlayer = (Camera::Main()->transform.Position() - transform.Position()).Flat();
    // The turn is limited to one frame's step and never passes its goal. At 250 degrees a second a
    // frame of 0.02 seconds allows 5: with 90 left it turns 5, with 3 left it turns 3.
    const float left = SignedAngle(editingSlot->transform.Forward().Flat(), toPlayer, Vector3::Up),
                step = lerpSpeed * FrameTime();
    transform.Turn({0, std::clamp(left, -step, step), 0});
}
