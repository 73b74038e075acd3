#include "game/menu/PanelsAhead.h"

#include <utility>

#include "game/menu/DefaultSettingsPanel.h"
#include "game/player/flat/FPSController.h"

void PanelsAhead::OnFrame() {
    const Ref<FPSController> flat = *FPSController::active;
    if (!flat)
        return;
    const bool mayPress = DefaultSettingsPanel::IsNeeded() || AreInReach();
    // Others set it too, such as a message that comes over everything.
    if (std::exchange(isMouseFree, mayPress) != mayPress)
        flat->SetUIinFront(mayPress);
}

bool PanelsAhead::AreInReach() const {
    // The panels stand in a bow around this object. Some steps back, one no longer wants to press them. The
    // view has to turn further away than back, so that it doesn't flicker between the two.
    constexpr float Reach = 1.8f, TurnedAway = 60, TurnedBack = 35;
    const Transform& eyes = (*FPSController::active)->playerCamera->transform;
    return Distance(eyes.Position().Flat(), transform.Position().Flat()) < Reach &&
           Angle(eyes.Forward().Flat(), transform.Forward().Flat()) < (isMouseFree ? TurnedAway : TurnedBack);
}
