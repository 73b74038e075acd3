/*
 * Slides the belt bones by the way that the hull has covered since the last frame, starting from
 * the rest places read in OnFirstFrame.
 */
#include "game/units/tanks/TrackBelts.h"

#include <cmath>
#include <utility>

void TrackBelts::Belt::Describe(ClassOf<Belt>& it) {
    it.Field("bone", &Belt::bone);
    it.Field("plate", &Belt::plate);
}

void TrackBelts::Describe(ClassOf<TrackBelts>& it) {
    it.Field("skeleton", &TrackBelts::skeleton);
    it.Field("belts", &TrackBelts::belts);
}

void TrackBelts::OnFirstFrame() {
    lastPosition = transform.Position();
    for (const Belt& belt : belts) {
        const int bone = skeleton->Find(belt.bone);
        runs.push_back({bone, skeleton->Local(bone), belt.plate});
    }
}

void TrackBelts::OnLateFrame() {
    const Vector3 here = transform.Position(), way = here - std::exchange(lastPosition, here);
    // Only the way along the nose counts, and it is negative in reverse. Dividing by the scale
    // gives metres of the model, like the plates.
    const float driven = Dot(way, transform.Forward()) / skeleton->transform.WorldScale().z;
    if (driven == 0)
        return;
    share += driven / runs.front().plate.Length();
    // Keeps the share from 0 up to 1 in reverse too: -0.2 becomes 0.8.
    share -= std::floor(share);
    for (const Run& run : runs) {
        BonePlace place = run.rest;
        // Half a plate to either side, so that none leaves the belt at its corners.
        place.position += run.plate * (share - 0.5f);
        skeleton->SetLocal(run.bone, place);
    }
}
