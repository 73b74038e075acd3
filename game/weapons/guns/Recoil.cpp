#include "game/weapons/guns/Recoil.h"

#include <algorithm>
#include <cmath>

namespace {

/// After a longer pause a new string of shots begins.
constexpr float LongestPauseInString = 0.2f;
// A wrist gives only so far, however long the string.
constexpr float WildestString = 3;
constexpr float FarthestBack = 0.09f;

}  // namespace

void RecoilSettings::Describe(ClassOf<RecoilSettings>& it) {
    it.Field("recoilKick", &RecoilSettings::recoilKick);
    it.Field("angularRecoilKick", &RecoilSettings::angularRecoilKick);
    it.Field("recoilRecovery", &RecoilSettings::recoilRecovery);
    it.Field("angularRecoilMultiStep", &RecoilSettings::angularRecoilMultiStep);
}

void Recoil::Kick(const RecoilSettings& settings, float roll) {
    if (sinceShot > LongestPauseInString)
        stringFactor = 1;
    const Vector3 way = Quaternion::Euler(0, 0, roll) * Vector3::Up;
    climb = climb + Vector2{way.x, way.y} * (settings.angularRecoilKick * 10 * stringFactor);
    back = std::min(back + settings.recoilKick * 0.01f, FarthestBack);
    stringFactor = std::min(stringFactor + settings.angularRecoilMultiStep, WildestString);
    recovery = settings.recoilRecovery;
    sinceShot = 0;
}

void Recoil::Recover(float seconds) {
    // Less than a hundredth is left when the time is up.
    const float left = recovery > 0 ? std::exp(-5 * seconds / recovery) : 0;
    climb = climb * left;
    back *= left * left;
    sinceShot += seconds;
}
