/*
 * Hangs debug panels over a unit's head in god mode. A small tag is made on the first frame, and a
 * full panel the first time the unit is selected; after that, selection decides which of the two
 * shows. The tag's texts are rewritten every frame, also while it is hidden.
 */
#include "game/units/debug/TalvecDebugUi.h"

#include "engine/objects/Create.h"
#include "engine/panels/Text.h"
#include "engine/paths/Agent.h"
#include "engine/text/NumberText.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/units/TalvecAISystem.h"

void TalvecDebugUi::Describe(ClassOf<TalvecDebugUi>& it) {
    it.Field("debugCanvas", &TalvecDebugUi::debugCanvas);
    it.Field("fullCanvas", &TalvecDebugUi::fullCanvas);
}

void TalvecDebugUi::OnFirstFrame() {
    // Outside god mode there is no tag, and `OnFrame` would use it unchecked, so the component
    // goes off.
    if (!AppSettings::instance || !AppSettings::instance->GodMode)
        return SetEnabled(false);
    tag = PutUp(*debugCanvas, 1.2f);
    // The order of the texts in the template matters: target first, destination second. With fewer
    // than two, `at` throws.
    const std::vector<Ref<Text>> texts = tag->GetAllBelow<Text>();
    targetTxt = texts.at(0);
    destinationTxt = texts.at(1);
}

Ref<SceneObject> TalvecDebugUi::PutUp(const SceneObject& panel, float aboveHead) const {
    const Ref<SceneObject> made = Create(panel, {.parent = object.Get<TalvecAISystem>()->HeadTransform});
    made->transform.SetLocalPosition(Vector3::Up * aboveHead);
    return made;
}

void TalvecDebugUi::OnFrame() {
    const TalvecAISystem& unit = *object.Get<TalvecAISystem>();
    const Ref<ControllableActor> orders = object.Get<ControllableActor>();
    const bool isSelected = orders && orders->selected;
    // The full panel is made once and then only shown or hidden.
    if (isSelected && !fullPanel)
        fullPanel = PutUp(*fullCanvas, 2);
    tag->SetActive(!isSelected);
    if (fullPanel)
        fullPanel->SetActive(isSelected);
    const Vector3 goal = unit.m_NavMeshAgent->Destination();
    targetTxt->SetPlainText(unit.CurrentTarget ? unit.CurrentTarget->Name() : "null");
    destinationTxt->SetPlainText("(" + Fixed(goal.x, 1) + ", " + Fixed(goal.y, 1) + ", " + Fixed(goal.z, 1) +
                                 ")");
}
