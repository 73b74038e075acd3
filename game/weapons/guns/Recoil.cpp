#include "game/weapons/guns/Recoil.h"

#include <algorithm>
#include <cmath>

namespace {

/// After a longer pause a new string of shots begins. More than three a second are one.
constexpr float LongestPauseInString = 1 / 3.0f;
// A wrist gives only so far, however long the string.
constexpr float WildestString = 3;
constexpr float FarthestBack = 0.05f;
/// Of the way to where a single shot would throw it, for each second since the last one. The whole gun would
/// else swing to and fro before the eyes, many times a second, which can make people ill.
constexpr float ShareOfQuickShot = 0.55f;
/// For the same reason a string leaves a gun up until it is over.
constexpr float SecondsToCalmAString = 0.7f;

}  // namespace

void RecoilSettings::Describe(ClassOf<RecoilSettings>& it) {
    it.Field("recoilKick", &RecoilSettings::recoilKick);
    it.Field("angularRecoilKick", &RecoilSettings::angularRecoilKick);
    it.Field("recoilRecovery", &RecoilSettings::recoilRecovery);
    it.Field("angularRecoilMultiStep", &RecoilSettings::angularRecoilMultiStep);
}

void Recoil::Kick(const RecoilSettings& settings, float roll) {
    const bool isQuick = sinceShot <= LongestPauseInString;
    if (!isQuick)
        stringFactor = 1;
    const Vector3 way = Quaternion::Euler(0, 0, roll) * Vector3::Up;
    const Vector2 thrown = Vector2{way.x, way.y} * (settings.angularRecoilKick * 10 * stringFactor);
    const float pushed = std::min(settings.recoilKick * 0.01f, FarthestBack);
    const float share = isQuick ? ShareOfQuickShot * sinceShot : 1;
    // A new string may begin while the gun is still up from the last one, and never throws it down.
    if (isQuick || thrown.Length() > climb.Length())
        climb = climb + (thrown - climb) * share;
    back = std::max(back, back + (pushed - back) * share);
    stringFactor = std::min(stringFactor + settings.angularRecoilMultiStep, WildestString);
    recovery = isQuick ? std::max(settings.recoilRecovery, SecondsToCalmAString) : settings.recoilRecovery;
    sinceShot = 0;
}

void Recoil::Recover(float seconds) {
    // The hand pulls ever harder, and so hardly between quick shots. Less than a hundredth is left when the
    // time is up.
    const auto pulled = [&](float since) { return 5 * std::pow(since / recovery, 3.0f); };
    const float before = sinceShot;
    sinceShot += seconds;
    const float left = recovery > 0 ? std::exp(pulled(before) - pulled(sinceShot)) : 0;
    climb = climb * left;
    back *= left;
}
