/*
 * Turns a hand pose given in degrees into local rotations of fifteen finger bones, whatever axes
 * the model gave them. The constructor looks up the bones and stores their made directions and
 * turns as seen from the bone of the hand; `Bend` works in that space alone, so the hand may move
 * freely. `Shape` recomputes only for a changed pose, but writes the bones on each call.
 */
#include "engine/animation/Fingers.h"

#include "engine/maths/Numbers.h"

namespace {

constexpr const char* FingerNames[] = {"Thumb", "Index", "Middle", "Ring", "Little"};

std::string OnSide(const std::string& name, float sign) {
    return name + (sign < 0 ? ".L" : ".R");
}

}  // namespace

void FingerPose::Describe(ClassOf<FingerPose>& it) {
    it.Field("curl", &FingerPose::curl);
    it.Field("spread", &FingerPose::spread);
    it.Field("twist", &FingerPose::twist);
}

void WristPlace::Describe(ClassOf<WristPlace>& it) {
    it.Field("position", &WristPlace::position);
    it.Field("turn", &WristPlace::turn);
}

void HandPose::Describe(ClassOf<HandPose>& it) {
    it.Field("wrist", &HandPose::wrist);
    it.Field("thumb", &HandPose::thumb);
    it.Field("index", &HandPose::index);
    it.Field("middle", &HandPose::middle);
    it.Field("ring", &HandPose::ring);
    it.Field("little", &HandPose::little);
}

FingerPose Blend(const FingerPose& a, const FingerPose& b, float share) {
    return {Blend(a.curl, b.curl, share), Blend(a.spread, b.spread, share), Blend(a.twist, b.twist, share)};
}

// The wrist's turn is mixed as Euler angles, not as a quaternion.
HandPose Blend(const HandPose& a, const HandPose& b, float share) {
    return {{Blend(a.wrist.position, b.wrist.position, share), Blend(a.wrist.turn, b.wrist.turn, share)},
            Blend(a.thumb, b.thumb, share),
            Blend(a.index, b.index, share),
            Blend(a.middle, b.middle, share),
            Blend(a.ring, b.ring, share),
            Blend(a.little, b.little, share)};
}

// Forward runs from the wrist to the root of the middle finger, up from the little finger to the
// index finger. The order of the names has to match the order in which `places` is unpacked.
std::optional<Quaternion> Fingers::MadeHand(const Rig& rig, float sign) {
    std::array<Vector3, 4> places;
    Vector3* place = places.data();
    for (const char* name : {"Hand", "Middle1", "Index1", "Little1"}) {
        const int bone = rig.FindBone(OnSide(name, sign));
        if (bone < 0)
            return std::nullopt;
        *place++ = rig.bones[std::size_t(bone)].made.origin;
    }
    const auto& [wrist, middle, index, little] = places;
    return Quaternion::Look(middle - wrist, index - little);
}

Fingers::Fingers(Skeleton& skeleton, float sign) : sign(sign) {
    for (std::size_t i = 0; i < fingers.size(); i++)
        for (std::size_t joint = 0; joint < fingers[i].size(); joint++)
            fingers[i][joint].bone = skeleton.Find(OnSide(FingerNames[i] + std::to_string(joint + 1), sign));

    const auto made = [&](int bone) -> const Bone& { return skeleton.Model().bones[std::size_t(bone)]; };
    const Quaternion handBone = made(skeleton.Find(OnSide("Hand", sign))).madeTurn;
    const Quaternion hand = MadeHand(skeleton.Model(), sign).value();
    inHandBone = handBone.Inverse() * hand;
    for (Finger& finger : fingers)
        for (std::size_t joint = 0; joint < finger.size(); joint++) {
            // Nothing marks the tip, so the last bone is taken to go on as the one before it.
            const std::size_t from = std::min<std::size_t>(joint, 1);
            const Vector3 along =
                made(finger[from + 1].bone).made.origin - made(finger[from].bone).made.origin;
            finger[joint].along = handBone.Inverse() * along;
            finger[joint].made = handBone.Inverse() * made(finger[joint].bone).madeTurn;
        }
}

void Fingers::Bend(Finger& finger, const FingerPose& pose) const {
    // The hands curl opposite ways about the axis toward the thumb: 30 degrees become -30 for a
    // right hand and 30 for a left one.
    const auto curl = [&](float degrees) { return Quaternion::AngleAxis(-sign * degrees, Vector3::Up); };
    // Spread and twist enter at the root alone. Since the turns add up along the finger, the twist
    // there also tilts the axis about which the two outer joints curl.
    const Quaternion turns[] = {curl(pose.curl.x) * Quaternion::Euler(-pose.spread, 0, sign * pose.twist),
                                curl(pose.curl.y), curl(pose.curl.z)};
    Quaternion turn = inHandBone, moved, above;
    for (std::size_t i = 0; i < finger.size(); i++) {
        turn = turn * turns[i];
        // By the shortest way, which wrings nothing.
        moved = Quaternion::FromTo(moved * finger[i].along, turn.Forward()) * moved;
        const Quaternion bone = moved * finger[i].made;
        // Relative to the joint before, and for the root to the bone of the hand, so each bone has
        // to hang directly from the previous one.
        finger[i].local = above.Inverse() * bone;
        above = bone;
    }
}

void Fingers::Shape(Skeleton& skeleton, const HandPose& pose) {
    // `bent` is empty until the first call, which therefore always computes.
    if (bent != pose) {
        bent = pose;
        const FingerPose* poses[] = {&pose.thumb, &pose.index, &pose.middle, &pose.ring, &pose.little};
        for (std::size_t i = 0; i < fingers.size(); i++)
            Bend(fingers[i], *poses[i]);
    }
    const std::vector<Bone>& bones = skeleton.Model().bones;
    // Positions come from the rest, so a pose turns the bones but never stretches a finger.
    for (const Finger& finger : fingers)
        for (const Joint& joint : finger)
            skeleton.SetLocal(joint.bone, {bones[std::size_t(joint.bone)].rest.position, joint.local});
}
