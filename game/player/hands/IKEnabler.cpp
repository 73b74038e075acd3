/*
 * Rations limb solvers: in its first frame each component claims one of two slots per game, or
 * switches its solvers off at once. A slot's owner goes on checking the frame rate until it is too
 * low.
 */
#include "game/player/hands/IKEnabler.h"

#include <array>

#include "engine/PerGame.h"
#include "engine/animation/Solver.h"
#include "game/foundation/settings/AppSettings.h"

namespace {

PerGame<std::array<Ref<IKEnabler>, 2>> limbSolverSlots;

}  // namespace

void IKEnabler::Describe(ClassOf<IKEnabler>& it) {
    it.Field("iKs", &IKEnabler::iKs);
    it.Field("counter", &IKEnabler::counter);
}

void IKEnabler::OnFirstFrame() {
    constexpr float SecondsBetweenChecks = 5;
    const auto free =
        std::ranges::find_if(*limbSolverSlots, [](const Ref<IKEnabler>& slot) { return !slot; });
    if (free == limbSolverSlots->end())
        return SwitchOff();
    *free = *this;
    // Must precede the first check, which may cancel the repetition; started afterwards, it would
    // run on.
    Repeat(counter, SecondsBetweenChecks, &IKEnabler::CheckFrameRate);
    CheckFrameRate();
}

void IKEnabler::CheckFrameRate() {
    constexpr int TooSlow = 64;
    if (AppSettings::instance && AppSettings::instance->FPSCounter() <= TooSlow)
        SwitchOff();
}

void IKEnabler::SwitchOff() {
    CancelDelays(&IKEnabler::CheckFrameRate);
    for (const Ref<Solver>& solver : iKs)
        solver->SetEnabled(false);
}
