/*
 * Merges the footsteps of a large swarm into one rustling sound. Four times a second Listen sorts
 * the walking swarm units by distance to the ears, marks the nearest eight and sums up the rest as
 * a wanted volume and place. OnFrame then glides the sound towards both.
 */
#include "game/vehicles_ai/unit_ai/SwarmSteps.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/Find.h"
#include "engine/sound/Ears.h"
#include "engine/sound/SoundSource.h"
#include "game/vehicles_ai/unit_ai/FootStepSoundController.h"

void SwarmSteps::OnFirstFrame() {
    constexpr float Interval = 0.25f;
    rustle = object.Get<SoundSource>();
    rustle->volume = 0;
    Repeat(Interval, Interval, &SwarmSteps::Listen);
}

void SwarmSteps::OnFrame() {
    constexpr float SecondsToSwell = 1;
    const float step = FrameTime() / SecondsToSwell;
    // Changes by at most one step, so silence to full takes a second. The last step lands exactly
    // on the wanted volume, which is why the comparison with 0 below works.
    rustle->volume += std::clamp(wantedVolume - rustle->volume, -step, step);
    transform.SetPosition(transform.Position() + (middle - transform.Position()) * std::min(2 * step, 1.0f));
    if (rustle->volume == 0)
        rustle->Stop();
    else if (!rustle->IsPlaying())
        rustle->Play();
}

void SwarmSteps::Listen() {
    constexpr std::size_t MostNear = 8;
    constexpr float FullSwarm = 30;
    const Ref<Ears> ears = FindFirst<Ears>();
    if (!ears)
        return;
    const auto distance = [&](const Ref<FootStepSoundController>& unit) {
        return Distance(unit->transform.Position(), ears->transform.Position());
    };
    std::vector<Ref<FootStepSoundController>> walkers = FindAll<FootStepSoundController>();
    std::erase_if(walkers, [](const auto& unit) { return !unit->isOfSwarm || !unit->IsWalking(); });
    std::ranges::sort(walkers, {}, distance);

    // The nearest are heard most, so the rustle is rather where they are.
    Vector3 sum;
    float weights = 0;
    for (std::size_t i = 0; i < walkers.size(); ++i) {
        walkers[i]->isNear = i < MostNear;
        if (i < MostNear)
            continue;
        // Distances below a metre count as one, which avoids a division by zero.
        const float weight = 1 / std::max(distance(walkers[i]), 1.0f);
        sum += walkers[i]->transform.Position() * weight;
        weights += weight;
    }
    // The smaller number is subtracted, as an unsigned size would wrap below eight walkers.
    const auto others = static_cast<float>(walkers.size() - std::min(walkers.size(), MostNear));
    // With 38 walkers 30 are left over, which gives full volume; 7.5 would give half.
    wantedVolume = std::min(std::sqrt(others / FullSwarm), 1.0f);
    if (weights > 0)
        middle = sum / weights;
}
