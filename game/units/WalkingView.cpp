#include "game/units/WalkingView.h"

#include "game/actors/ZelvorCharacter.h"

void WalkingView::OnFrame() {
    // Whoever plays in a headset is never quite still.
    constexpr float Step = 2;
    const Transform& eyes = object.Get<ZelvorCharacter>()->Avatar->transform;
    if ((eyes.Position() - lastStep).Flat().Length() > Step) {
        lastStep = eyes.Position();
        untilHeStands = SecondsToStop;
    }
    if (untilHeStands <= 0)
        return;
    untilHeStands -= FrameTime();
    ahead = eyes.Forward().Flat().Normalized();
}
