#include "game/editor/pages/HandMenuHint.h"

#include "game/editor/MapDraft.h"
#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/player/ZelvorPlayerController.h"

void HandMenuHint::Describe(ClassOf<HandMenuHint>& it) {
    it.Field("sign", &HandMenuHint::sign);
    it.Field("aboutThings", &HandMenuHint::aboutThings);
    it.Field("precisely", &HandMenuHint::precisely);
    it.Field("inPrecision", &HandMenuHint::inPrecision);
}

void HandMenuHint::OnLateFrame() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Ref<LoadingCompositorManager> loading = LoadingCompositorManager::instance;
    wasOpen |= rig.contextualUIOpen;
    wasScaled |= rig.climbingEnabled && rig.transform.LocalScale() != Vector3::One;
    // Else its button does nothing.
    const bool tellsOfLand = !wasScaled && EditorOptions::instance->Now().advancedMode;
    const bool tellsOfThings = !wasOpen && !rig.climbingEnabled;
    sign->SetActive((tellsOfThings || tellsOfLand) && !AppSettings::instance->FPSMode && rig.myCharacter &&
                    !(loading && loading->IsVisible()));
    if (!sign->IsActiveSelf())
        return;
    for (const Ref<SceneObject>& line : aboutThings)
        line->SetActive(tellsOfThings);
    precisely->SetActive(tellsOfLand && !rig.climbingEnabled);
    for (const Ref<SceneObject>& line : inPrecision)
        line->SetActive(tellsOfLand && rig.climbingEnabled);
    constexpr float Below = 0.22f, Before = 0.06f;
    const Transform& table = WorldEditor::instance->table->transform;
    const float edge = MapDraft::instance->Map().terrain.Limits().y * table.WorldScale().x;
    const Vector3 place = table.Position() - Vector3{0, Below, edge + Before};
    sign->transform.SetPlace(place, Quaternion::Look(place - rig.centerEyeAnchor->transform.Position()));
}
