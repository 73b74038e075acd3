/*
 * Opens and closes a window with a short movement. `Open` and `Close` only switch states and note
 * the time in `changed`; `Prepare` turns the time since then into size, opacity and input for the
 * element. A closing window stays active until `Vanish` has waited, so that its fading can still
 * be drawn.
 */
#include "engine/panels/Dialog.h"

#include "engine/Game.h"
#include "engine/maths/Ease.h"
#include "engine/maths/Numbers.h"
#include "engine/time/Routine.h"

void Dialog::Describe(ClassOf<Dialog>& it) {
    it.Field("title", &Dialog::title);
    it.Field("text", &Dialog::text);
    it.Field("safeAnswer", &Dialog::safeAnswer);
    it.Field("isQuestion", &Dialog::isQuestion);
    it.Method("SetTitle", &Dialog::SetTitle);
    it.Method("SetText", &Dialog::SetText);
    it.Method("Open", &Dialog::Open);
    it.Method("Close", &Dialog::Close);
}

void Dialog::Open() {
    if (IsOpen())
        return;
    // A window opened again while it closes would otherwise be hidden by the waiting `Vanish`.
    StopRoutines();
    isClosing = false;
    changed = Game::Current()->clock.RealNow();
    object.Get<Box>()->raisedAt = changed;
    object.SetActive(true);
    Touch();
}

void Dialog::Close() {
    if (!IsOpen())
        return;
    isClosing = true;
    changed = Game::Current()->clock.RealNow();
    Start(Vanish());
    Touch();
}

Routine Dialog::Vanish() {
    co_await RealSeconds(Panels::Current().theme.motion.close);
    object.SetActive(false);
    isClosing = false;
}

void Dialog::Prepare(Painter& painter, const Box&) {
    constexpr float SmallestScale = 0.94f;
    const Theme::Motion& motion = painter.theme.motion;
    const float passed = static_cast<float>(Game::Current()->clock.RealNow() - changed);
    // Closing runs evenly: after a quarter of `motion.close`, `share` is 0.75 and the scale 0.985.
    const float share = isClosing ? 1 - passed / motion.close : Eased(Ease::Out, passed / motion.open);
    if (isClosing || share < 1)
        painter.KeepMoving();
    const float scale = Blend(SmallestScale, 1, share);
    painter.ground.alpha *= Clamp01(share);
    painter.ground.takesInput &= !isClosing;
    painter.ground.place = painter.ground.place * Matrix::Place({}, {}, {scale, scale, 1});
}
