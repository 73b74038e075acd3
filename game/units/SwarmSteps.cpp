/*
 * Four times a second the swarm's units are sorted by their distance from the listener. The
 * nearest are marked to step aloud, and the others that walk are summed up into one place and one
 * loudness. Each frame then lets the shared sound glide towards these two values.
 */
#include "game/units/SwarmSteps.h"

#include <algorithm>
#include <cmath>

#include "engine/Game.h"
#include "engine/objects/Find.h"
#include "engine/sound/Ears.h"
#include "engine/sound/SoundSource.h"
#include "game/units/FootStepSoundController.h"

void SwarmSteps::OnFirstFrame() {
    constexpr float Interval = 0.25f;
    rustle = object.Get<SoundSource>();
    rustle->volume = 0;
    Repeat(Interval, Interval, &SwarmSteps::Listen);
}

void SwarmSteps::OnFrame() {
    constexpr float SecondsToSwell = 1;
    const Clock& clock = Game::Current()->clock;
    const float step = clock.RealFrameTime() / SecondsToSwell;
    // Unheard, it is at once where the next swarm is.
    const float share = rustle->volume == 0 ? 1 : std::min(2 * step, 1.0f);
    // A pause fades the rustle out. That works because the step is counted in real time, which
    // goes on meanwhile.
    const float wanted = clock.scale == 0 ? 0 : wantedVolume;
    // The last step is just the remainder, so silence is reached exactly and the comparisons with
    // 0 hold.
    rustle->volume += std::clamp(wanted - rustle->volume, -step, step);
    transform.SetPosition(transform.Position() + (middle - transform.Position()) * share);
    if (rustle->volume == 0)
        rustle->Stop();
    else if (!rustle->IsPlaying())
        rustle->Play();
}

void SwarmSteps::Listen() {
    constexpr std::size_t MostNear = 8;
    constexpr float Near = 15, FullSwarm = 30;
    const Ref<Ears> ears = FindFirst<Ears>();
    if (!ears)
        return;
    const auto distance = [&](const Ref<FootStepSoundController>& unit) {
        return Distance(unit->transform.Position(), ears->transform.Position());
    };
    std::vector<Ref<FootStepSoundController>> swarm = FindAll<FootStepSoundController>();
    std::erase_if(swarm, [](const auto& unit) { return !unit->isOfSwarm; });
    std::ranges::sort(swarm, {}, distance);

    // The nearest are heard most, so the rustle is rather where they are.
    Vector3 sum;
    float weights = 0, count = 0;
    for (std::size_t i = 0; i < swarm.size(); ++i) {
        const FootStepSoundController& unit = *swarm[i];
        // Set for the whole swarm each time, so a unit that falls behind loses the mark again.
        swarm[i]->isNear = i < MostNear && distance(swarm[i]) < Near;
        if (unit.isNear || !unit.IsWalking())
            continue;
        const float weight = 1 / std::max(distance(swarm[i]), 1.0f);
        sum += unit.transform.Position() * weight;
        weights += weight;
        ++count;
    }
    // Thirty walkers give full volume, and 7 or 8 already about half.
    wantedVolume = std::min(std::sqrt(count / FullSwarm), 1.0f);
    if (weights > 0)
        middle = sum / weights;
}
