#include "game/player/flat/KeyHints.h"

#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/multitool/Selection.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

void KeyHints::Describe(ClassOf<KeyHints>& it) {
    it.Field("all", &KeyHints::all);
    it.Field("fighting", &KeyHints::fighting);
    it.Field("placing", &KeyHints::placing);
    it.Field("fromAbove", &KeyHints::fromAbove);
    it.Field("ordering", &KeyHints::ordering);
}

void KeyHints::OnLateFrame() {
    const Ref<SceneObject> wanted = Wanted();
    for (const Ref<SceneObject>& list : {all, fighting, placing, fromAbove, ordering})
        list->SetActive(list == wanted);
}

Ref<SceneObject> KeyHints::Wanted() const {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const FPSController& controller = *object.GetAbove<FPSController>();
    if (!GameControllerBase::instance || !rig.myCharacter || controller.hasUIinFront)
        return nullptr;
    if (rig.IsPlacing())
        return placing;
    if (controller.IsFromAbove())
        return Selection::Units().empty() ? fromAbove : ordering;
    if (rig.contextualUIOpen)
        return rig.contextualUIController->gamePanel->IsActive() ? all : nullptr;
    if (rig.IsDead() || rig.isOnVehicle)
        return nullptr;
    return AppSettings::instance->gameState == GameState::WaitingToStart ? all : fighting;
}
