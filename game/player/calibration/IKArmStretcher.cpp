/*
 * Each frame turns the reach beyond armLength into a factor for the length of that arm.
 */
#include "game/player/calibration/IKArmStretcher.h"

#include <algorithm>

#include "engine/animation/TrackedBody.h"

void IKArmStretcher::Describe(ClassOf<IKArmStretcher>& it) {
    it.Field("armLength", &IKArmStretcher::armLength);
    it.Field("stretchMultiplier", &IKArmStretcher::stretchMultiplier);
    it.Field("mostStretch", &IKArmStretcher::mostStretch);
}

void IKArmStretcher::OnFrame() {
    TrackedBody& body = *object.Get<TrackedBody>();
    for (const bool isLeft : {true, false}) {
        // With the defaults a reach of 0.7 gives 1 + 0.2 * 1.5 = 1.3; from about 1.03 the limit of
        // 1.8 holds.
        const float beyond = body.ArmReach(isLeft) - armLength;
        (isLeft ? body.left : body.right).length =
            beyond > 0 ? std::min(1 + beyond * stretchMultiplier, mostStretch) : 1;
    }
}
