/*
 * Swings an object about its first place, or flies it to `targetPos` until it is within 0.1 m and
 * the target is dropped. `speed` serves both: as radians a second, and as the pace of flight.
 */
#include "game/effects/animators/MoveThisObject.h"

#include "game/foundation/settings/AppSettings.h"

void MoveThisObject::Describe(ClassOf<MoveThisObject>& it) {
    it.Inherits<Swing>();
    it.Field("targetPos", &MoveThisObject::targetPos);
}

void MoveThisObject::OnFrame() {
    if (!targetPos)
        return transform.SetPosition(tempPos + Vector3::Right * Swung());
    const Vector3 target = targetPos->transform.Position();
    transform.SetPosition(
        MoveToward(transform.Position(), target, speed * AppSettings::FullFrameRate * FrameTime()));
    if (Distance(transform.Position(), target) < 0.1f)
        targetPos = nullptr;
}
