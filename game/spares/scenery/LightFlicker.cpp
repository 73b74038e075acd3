/*
 * Each frame rolls against 9 times the frame's length: at 90 frames a second, a chance of 0.1 to
 * switch the lamp over.
 */
#include "game/spares/scenery/LightFlicker.h"

#include "engine/scenery/Lamp.h"
#include "game/foundation/utilities/Dice.h"

void LightFlicker::OnFrame() {
    constexpr float TimesASecond = 9;
    if (dice->Float() >= TimesASecond * FrameTime())
        return;
    Lamp& lamp = *object.Get<Lamp>();
    lamp.SetEnabled(!lamp.IsEnabled());
}
