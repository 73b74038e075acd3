/*
 * Looks at the pad in each frame, and at the start of a press writes a PNG under a free name and
 * plays a click.
 */
#include "game/effects/screens/ScrenshootCamera.h"

#include <utility>

#include "engine/Game.h"
#include "engine/data/DataFolder.h"
#include "engine/log/Log.h"
#include "engine/scenery/GameScreen.h"
#include "engine/sound/Sounds.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/CoreUtils.h"
#include "game/interaction/VRInput.h"

void ScrenshootCamera::Describe(ClassOf<ScrenshootCamera>& it) {
    it.Field("clickSound", &ScrenshootCamera::clickSound);
}

void ScrenshootCamera::OnFrame() {
    const bool isPressed = AppSettings::instance->ScreenShotsEnabled && object.Get<VRInput>()->PadPressed();
    // The exchange gives back whether the last frame was without a press, and stores the same for
    // this one. So a pad held for 50 frames takes one picture, in the first of them.
    if (std::exchange(shootEnabled, !isPressed) && isPressed)
        Shoot();
}

void ScrenshootCamera::Shoot() const {
    DataFolder& files = Game::Current()->files;
    const auto name = [](int number) { return "keltars-shoot" + std::to_string(number) + ".png"; };
    int counter = 0;
    // Takes the lowest free number, so no picture is overwritten: with 0 and 1 there, it is 2.
    while (files.Exists(name(counter)))
        ++counter;
    files.Write(name(counter),
                CoreUtils::TakeScreenShot(2 * gameScreen->width, 2 * gameScreen->height).ToPng());
    LogInfo("Screenshot!");
    sounds->PlayAt(clickSound, transform.Position());
}
