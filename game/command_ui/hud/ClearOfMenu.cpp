/*
 * Lifts a group of words, and the box above them, just far enough to clear the hand menu as the
 * viewer sees it. Each late frame works out the lift wanted, glides toward it and sets the place
 * in coarse steps.
 */
#include "game/command_ui/hud/ClearOfMenu.h"

#include <algorithm>
#include <cmath>

#include "engine/panels/Box.h"
#include "engine/panels/Canvas.h"
#include "game/actors/visuals/Floating.h"
#include "game/command_ui/hud/ClearOfSigns.h"
#include "game/command_ui/hud/SeenPlate.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/menu/MenuPlacement.h"

void ClearOfMenu::Describe(ClassOf<ClearOfMenu>& it) {
    it.Field("above", &ClearOfMenu::above);
    // Strips that ClearOfSigns moves in this frame have moved before the words are measured here.
    it.RunsAfter<ClearOfSigns>();
}

void ClearOfMenu::OnLateFrame() {
    // Each new place has the whole canvas drawn anew, and no hand is ever still.
    constexpr float GlideRate = 8, Step = 16;
    const Canvas& view = *object.GetAbove<Canvas>();
    const float wanted = view.onScreen ? 0 : LiftWanted(view);
    lift += (wanted - lift) * (1 - std::exp(-GlideRate * Game::Current()->clock.RealFrameTime()));
    // The lift itself stays unrounded, so small movements add up: 20 gives place 16, and 25 gives
    // 32.
    const Vector2 place{0, std::round(lift / Step) * Step};
    object.Get<Box>()->SetOffset(place);
    above->SetOffset(place);
}

float ClearOfMenu::LiftWanted(const Canvas& view) const {
    constexpr float Farthest = 900;
    const Ref<SceneObject> viewer = Viewer();
    const Ref<ContextualUIController> menu = ContextualUIController::instance;
    if (!viewer || !menu || !menu->canvas->IsActive())
        return 0;
    const SeenPlate hidden(*menu->object.Get<MenuPlacement>()->frame, viewer->transform);
    // How large one canvas unit looks from the viewer, which turns seen heights into canvas units
    // and back.
    const float unit =
        view.transform.WorldScale().x / Distance(view.transform.Position(), viewer->transform.Position());
    float highest = 0;
    for (const Ref<SceneObject>& line : object.Children()) {
        if (!line->IsActive())
            continue;
        SeenPlate words(*line->Get<Box>(), viewer->transform);
        // Takes out the present lift, so the words are measured at their usual place. Otherwise a
        // lift that works would make itself seem needless and the words would sink back.
        words.middle.y -= object.Get<Box>()->Offset().y * unit;
        highest = std::max(highest, words.LiftOver(hidden));
    }
    return std::min(highest / unit, Farthest);
}
