/*
 * Finds the pose of a rig at a given time and looks up its parts by name. Sampling turns the time
 * into two neighbouring keys and a share, then blends the rows of the clip's flat arrays that
 * belong to them. Those rows have one entry per moving bone or per shape, so the sizes of the
 * arrays, keyCount and the spans passed in must agree.
 */
#include "engine/models/Rig.h"

#include <algorithm>

#include "engine/maths/Numbers.h"

namespace {

/// A time of a clip as the key before it and the share of the way to the next.
struct KeyPlace {
    std::size_t key = 0, next = 0;
    float share = 0;

    KeyPlace(const Clip& clip, float time) {
        // A clip with a single key or no length stays at key 0, which also avoids dividing by
        // zero.
        if (clip.keyCount < 2 || clip.seconds <= 0)
            return;
        // With 3 keys over 1 s, 0.25 s gives 0.5: key 0, next 1, share 0.5. Times outside the clip
        // stop at its ends.
        const float at = Clamp01(time / clip.seconds) * static_cast<float>(clip.keyCount - 1);
        key = static_cast<std::size_t>(at);
        // At the very end key is already the last one, so next must not run past it.
        next = std::min(key + 1, static_cast<std::size_t>(clip.keyCount - 1));
        share = at - static_cast<float>(key);
    }
};

int PlaceIn(const auto& list, std::string_view name, auto nameOf) {
    // The first of several equal names wins.
    const auto found = std::ranges::find(list, name, nameOf);
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

}  // namespace

BonePlace Blend(const BonePlace& a, const BonePlace& b, float share) {
    return {a.position + (b.position - a.position) * share, Blend(a.rotation, b.rotation, share),
            a.scale + (b.scale - a.scale) * share};
}

void Clip::Sample(float time, std::span<BonePlace> pose, std::span<float> weights) const {
    const KeyPlace at(*this, time);
    // Bones that do not move keep their first place, so the pose needs room for all bones of the
    // rig.
    std::ranges::copy(first, pose.begin());
    const BonePlace* const a = places.data() + at.key * moving.size();
    const BonePlace* const b = places.data() + at.next * moving.size();
    for (std::size_t i = 0; i < moving.size(); i++)
        pose[static_cast<std::size_t>(moving[i])] = Blend(a[i], b[i], at.share);
    // The length of weights is also the length of a row, so it must be the rig's number of shapes
    // or be zero. Without moving shapes the weights are left as they were.
    for (std::size_t i = 0; i < weights.size() && !shapes.empty(); i++)
        weights[i] =
            ::Blend(shapes[at.key * weights.size() + i], shapes[at.next * weights.size() + i], at.share);
}

BonePlace Clip::PlaceOf(int bone, float time) const {
    const auto found = std::ranges::find(moving, bone);
    // A bone that never moves has no entry in places; a number outside the rig throws here.
    if (found == moving.end())
        return first.at(static_cast<std::size_t>(bone));
    const KeyPlace at(*this, time);
    const auto place = static_cast<std::size_t>(found - moving.begin());
    return Blend(places[at.key * moving.size() + place], places[at.next * moving.size() + place], at.share);
}

int Rig::FindBone(std::string_view name) const {
    return PlaceIn(bones, name, &Bone::name);
}

int Rig::FindShape(std::string_view name) const {
    return PlaceIn(shapes, name, std::identity());
}

// The pointer leads into clips, so it lasts only as long as that list is unchanged.
const Clip* Rig::FindClip(std::string_view name) const {
    const auto found = std::ranges::find(clips, name, &Clip::name);
    return found == clips.end() ? nullptr : &*found;
}
