/*
 * Thins a beam as gates are captured. The first frame notes each line's width as its full one;
 * OnFrame then moves the shared strength towards Fed and scales the widths by it.
 */
#include "game/match/modes/objects/GateBeam.h"

#include <algorithm>

#include "engine/effects/WorldLine.h"
#include "engine/objects/SceneObject.h"
#include "game/actors/ZelvorActor.h"
#include "game/match/modes/BasesMode.h"

void GateBeam::OnFirstFrame() {
    for (const Ref<WorldLine>& line : object.GetAllBelow<WorldLine>())
        strands.push_back({line, line->startWidth});
}

void GateBeam::OnFrame() {
    constexpr float SecondsToGoOut = 4;
    const float aim = Fed();
    if (strength == aim)
        return;
    const float step = FrameTime() / SecondsToGoOut;
    // Clamping lands exactly on the aim, which lets the comparison above end the work. From 1 to 0
    // takes 4 seconds.
    strength = std::clamp(aim, strength - step, strength + step);
    for (const auto& [line, width] : strands)
        line->startWidth = line->endWidth = width * strength;
}

float GateBeam::Fed() {
    const Ref<BasesMode> mode = MatchMode::Played<BasesMode>();
    if (!mode)
        return 1;
    const int gates = static_cast<int>(mode->stages.size());
    int uncaptured = 0;
    for (int gate = 0; gate < gates; ++gate)
        uncaptured += mode->OwnerOf(gate) == ZelvorActor::NoTeam;
    // The players begin with one of them.
    return std::min(static_cast<float>(uncaptured) / static_cast<float>(std::max(gates - 1, 1)), 1.0f);
}
