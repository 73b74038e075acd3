/*
 * Decides, whenever an effect is enabled, whether it may flare up or has to stay dull. `OnEnabled`
 * asks `MayFlare` once and sets particles, glow and light by the answer. `MayFlare` compares the
 * flare with those in `seen`, which all effects of a game share, and enters it there if it is let
 * through.
 */
#include "game/weapons/effects/CalmFlash.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/PerGame.h"
#include "engine/effects/Particles.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/weapons/AskPlayer.h"

namespace {

/// As seen from the eyes.
struct Flare {
    Vector3 direction;
    /// In metres at a distance of one.
    float width = 0;
    double time = 0;
};
PerGame<std::vector<Flare>> seen;

}  // namespace

void CalmFlash::Describe(ClassOf<CalmFlash>& it) {
    it.Field("flares", &CalmFlash::flares);
    it.Field("fires", &CalmFlash::fires);
    it.Field("light", &CalmFlash::light);
    it.Field("width", &CalmFlash::width);
    it.Field("pause", &CalmFlash::pause);
}

void CalmFlash::OnEnabled() {
    constexpr float DullShare = 0.1f;
    const bool flaresUp = MayFlare();
    // Taken only once: on a second enabling the glow may already be dulled, and a tenth of a tenth
    // would be left.
    if (fullGlows.empty())
        for (const Ref<Particles>& fire : fires)
            fullGlows.push_back(fire->glow);
    for (std::size_t i = 0; i < fires.size(); ++i)
        fires[i]->glow = flaresUp ? fullGlows[i] : fullGlows[i] * DullShare;
    for (const Ref<Particles>& flare : flares)
        flare->most = flaresUp ? ParticleSettings().most : 0;
    if (light)
        light->SetActive(flaresUp);
}

bool CalmFlash::MayFlare() const {
    // A quarter of ten degrees is as wide as a twelfth of the way there.
    constexpr float Small = 1 / 12.0f, Beside = 20, DegreesAMetre = 57;
    constexpr float LongestPause = 2;
    const Ref<SceneObject> eyes = AskPlayer::Eyes();
    if (!eyes || IsOwnGun())
        return true;
    const Vector3 way = transform.Position() - eyes->transform.Position();
    // The width shrinks with distance: 0.6 m seen from 6 m gives 0.1, which counts, and from 9 m
    // 0.067, which is small. The floor of 0.1 m avoids dividing by zero.
    const Flare flare{way.Normalized(), width * transform.WorldScale().x / std::max(way.Length(), 0.1f),
                      Game::Current()->clock.Now()};
    if (flare.width < Small)
        return true;
    // A `pause` beyond this limit would have no further effect, as older flares are forgotten.
    std::erase_if(*seen, [&](const Flare& other) { return flare.time - other.time >= LongestPause; });
    if (std::ranges::any_of(*seen, [&](const Flare& other) {
            // Widths of 0.2 and 0.4 give 20 + 0.2 * 57 = 31.4 degrees between the centres.
            const float reach = Beside + std::max(flare.width, other.width) / 2 * DegreesAMetre;
            // After a flare of 0.1, one of 0.25 passes, since 0.1 is not above 0.125.
            return flare.time - other.time < pause && other.width > flare.width / 2 &&
                   Angle(other.direction, flare.direction) < reach;
        }))
        return false;
    seen->push_back(flare);
    return true;
}

bool CalmFlash::IsOwnGun() const {
    const Ref<VRInteractableItem> gun = object.GetAbove<VRInteractableItem>();
    return gun && AskPlayer::Owns(gun->heldBy);
}
