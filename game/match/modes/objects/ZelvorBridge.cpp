/*
 * Opens a crossing for TimeToCross seconds and then shuts it by itself. Both Activate methods go
 * through Open, which turns down a press while the crossing is active. OnFrame slides the bridge,
 * counts the time for bars and texts, and calls Close at the end, which makes it ready for the
 * next press.
 */
#include "game/match/modes/objects/ZelvorBridge.h"

#include <cmath>

#include "engine/maths/Numbers.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"
#include "engine/sound/SoundSource.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/match/modes/objects/Doors.h"

void ZelvorBridge::Describe(ClassOf<ZelvorBridge>& it) {
    it.Field("BridgeElement", &ZelvorBridge::BridgeElement);
    it.Field("Direction", &ZelvorBridge::Direction);
    it.Field("reach", &ZelvorBridge::reach);
    it.Field("Door1", &ZelvorBridge::Door1);
    it.Field("Door2", &ZelvorBridge::Door2);
    it.Field("indicationTexts", &ZelvorBridge::indicationTexts);
    it.Field("indicationSliders", &ZelvorBridge::indicationSliders);
    it.Field("TimeToCross", &ZelvorBridge::TimeToCross);
    it.Method("ActivateBridge", &ZelvorBridge::ActivateBridge);
    it.Method("ActivateDoor", &ZelvorBridge::ActivateDoor);
}

void ZelvorBridge::ActivateBridge() {
    if (!Open())
        return;
    isOut = true;
    BridgeElement->Get<SoundSource>()->Play();
}

void ZelvorBridge::ActivateDoor() {
    if (!Open())
        return;
    for (const Ref<Doors>& door : {Door1, Door2})
        if (door)
            door->OpenDoor();
}

bool ZelvorBridge::Open() {
    constexpr float SecondsToRead = 1;
    // The exchange asks and locks in one step. A press at 2 seconds leaves the counter alone and
    // keeps the message until 3, when OnFrame goes on with the number 2.
    if (std::exchange(isActive, true)) {
        Indicate(LocalizationManager::GetText("LOCKED! Wait 5s"));
        lockedUntil = counter + SecondsToRead;
        return false;
    }
    counter = lockedUntil = 0;
    return true;
}

void ZelvorBridge::Close() {
    isActive = isOut = false;
    for (const Ref<Doors>& door : {Door1, Door2})
        if (door)
            door->CloseDoor();
    Indicate(LocalizationManager::GetText("Press Trigger"));
}

void ZelvorBridge::OnFrame() {
    constexpr float SecondsToSlide = 0.6f;
    const float before =
        std::exchange(share, Clamp01(share + (isOut ? 1 : -1) * FrameTime() / SecondsToSlide));
    // Moves by the change in share alone, so the bridge keeps the place that the scene gave it.
    // With doors only, share stays 0 and a missing BridgeElement is never touched.
    if (share != before)
        BridgeElement->transform.SetLocalPosition(BridgeElement->transform.LocalPosition() -
                                                  Vector3{0, 0, float(Direction) * reach * (share - before)});
    if (!isActive)
        return;
    counter += FrameTime();
    for (const Ref<Bar>& slider : indicationSliders)
        slider->SetValue(1 - counter / TimeToCross);
    // Close writes its own text, which a number written afterwards would cover.
    if (counter >= TimeToCross)
        Close();
    else if (counter >= lockedUntil)
        Indicate(LocalizationManager::GetNumber(std::ceil(TimeToCross - counter)));
}

void ZelvorBridge::Indicate(const std::string& text) const {
    for (const Ref<Text>& indication : indicationTexts)
        indication->SetText(text);
}
