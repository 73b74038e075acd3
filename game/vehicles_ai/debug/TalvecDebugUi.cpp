/*
 * Hangs a tag over a unit's head in god mode and writes its target and destination there in each
 * frame.
 */
#include "game/vehicles_ai/debug/TalvecDebugUi.h"

#include "engine/objects/Create.h"
#include "engine/panels/Text.h"
#include "engine/paths/Agent.h"
#include "engine/text/NumberText.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/vehicles_ai/unit_ai/TalvecAISystem.h"

void TalvecDebugUi::Describe(ClassOf<TalvecDebugUi>& it) {
    it.Field("debugCanvas", &TalvecDebugUi::debugCanvas);
}

void TalvecDebugUi::OnFirstFrame() {
    constexpr float AboveTheHead = 1.2f;
    // Switching off also keeps OnFrame from running, which needs the two texts that are found
    // below.
    if (!AppSettings::instance || !AppSettings::instance->GodMode)
        return SetEnabled(false);
    const Ref<SceneObject> tag =
        Create(*debugCanvas, {.parent = object.Get<TalvecAISystem>()->HeadTransform});
    tag->transform.SetLocalPosition(Vector3::Up * AboveTheHead);
    // The order within the template counts: the first text shows the target, the second the
    // destination. With fewer than two, at() throws.
    const std::vector<Ref<Text>> texts = tag->GetAllBelow<Text>();
    targetTxt = texts.at(0);
    destinationTxt = texts.at(1);
}

void TalvecDebugUi::OnFrame() {
    const TalvecAISystem& unit = *object.Get<TalvecAISystem>();
    const Vector3 goal = unit.m_NavMeshAgent->Destination();
    targetTxt->SetPlainText(unit.CurrentTarget ? unit.CurrentTarget->Name() : "null");
    // One decimal each, as in (1.5, 0.0, -20.0).
    destinationTxt->SetPlainText("(" + Fixed(goal.x, 1) + ", " + Fixed(goal.y, 1) + ", " + Fixed(goal.z, 1) +
                                 ")");
}
