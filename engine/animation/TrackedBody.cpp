#include "engine/animation/TrackedBody.h"

#include <algorithm>

#include "engine/maths/Numbers.h"

namespace {

/// How far the head turns before the trunk follows, in degrees.
constexpr float FreeTurn = 35;
/// How much of the rest the trunk makes up for in a second.
constexpr float TurnPace = 0.7f;
/// How far the back leans when the head is down on the floor, and at most.
constexpr float LeanWhenDown = 80;
constexpr float MostLean = 50;
/// Feet stand below a place between hips (0) and head (1): there a leaning body has its weight.
constexpr float Balance = 0.35f;
/// How far the hips of a body of 1.8 m give way for long steps, in metres.
constexpr float MostSunk = 0.08f;
constexpr float SinkPace = 0.5f;  // metres a second

/// Where a head faces over the ground, also when it looks straight up or down.
float HeadingOf(Quaternion turn) {
    const Vector3 forward = turn.Forward();
    const Vector3 ahead = (forward - turn.Up() * forward.y).Flat();
    return std::atan2(ahead.x, ahead.z) * ToDegrees;
}

}  // namespace

void TrackedBody::Describe(ClassOf<TrackedBody>& it) {
    it.Inherits<Solver>();
    it.Field("hipsBone", &TrackedBody::hipsBone);
    it.Field("spineBones", &TrackedBody::spineBones);
    it.Field("headBone", &TrackedBody::headBone);
    it.Field("leftArm", &TrackedBody::leftArm);
    it.Field("rightArm", &TrackedBody::rightArm);
    it.Field("leftLeg", &TrackedBody::leftLeg);
    it.Field("rightLeg", &TrackedBody::rightLeg);
    it.Field("eyes", &TrackedBody::eyes);
    it.Field("head", &TrackedBody::head);
    it.Field("leftHand", &TrackedBody::leftHand);
    it.Field("rightHand", &TrackedBody::rightHand);
    it.Field("hips", &TrackedBody::hips);
    it.Field("ground", &TrackedBody::ground);
    it.Field("armLength", &TrackedBody::armLength);
    it.Field("detail", &TrackedBody::detail);
    it.Method("Calibrate", &TrackedBody::Calibrate);
    it.Method("Reset", &TrackedBody::Reset);
}

std::array<TrackedBody::Side, 2> TrackedBody::Sides() const {
    return {{{leftArm, leftLeg, leftHand, -1}, {rightArm, rightLeg, rightHand, 1}}};
}

const Bone& TrackedBody::BoneCalled(const std::string& name) const {
    return Bones().Model().bones[static_cast<std::size_t>(Bones().Find(name))];
}

Vector3 TrackedBody::MadeEnd(const LimbEnd& end) const {
    return BoneCalled(end.bone).made.Point(end.tip);
}

Vector3 TrackedBody::HeadPlace() const {
    return head->transform.Position() - head->transform.Rotation() * (eyes * Scale());
}

float TrackedBody::FloorBelow(Vector3 place) const {
    const float floor = Bones().transform.Position().y;
    const float reach = 0.5f * Scale();
    const auto found = ground ? ground->Below({place.x, floor + reach, place.z}, 2 * reach) : std::nullopt;
    return found ? found->point.y : floor;
}

void TrackedBody::Calibrate() {
    if (!head)
        return;
    Transform& body = Bones().transform;
    const float tall = body.PointToLocal(head->transform.Position()).y;
    const float made = BoneCalled(headBone).made.origin.y + eyes.y;
    // Nobody is that small or tall: a headset that lies on a table, or a player on the floor.
    if (tall > made * 0.5f && tall < made * 1.6f)
        body.SetLocalScale(body.LocalScale() * (tall / made));

    armLength = 1;
    if (leftHand && rightHand) {
        const Limb left(Bones(), leftArm), right(Bones(), rightArm);
        const float shoulders = Distance(Bones().Position(left.Upper()), Bones().Position(right.Upper()));
        const float span = Distance(leftHand->transform.Position(), rightHand->transform.Position());
        const float longer = (span - shoulders) / (left.Length() + right.Length());
        if (longer > 0.75f && longer < 1.35f)
            armLength = longer;
    }
    Reset();
}

void TrackedBody::Solve() {
    if (!head)
        return;
    TurnAfterHead();
    PlaceTrunk();
    if (detail < 1)
        StandOnLegs();
    for (const Side& side : Sides())
        if (side.hand)
            ReachWithArm(side);
    isReset = false;
}

void TrackedBody::TurnAfterHead() {
    const float facing = HeadingOf(head->transform.Rotation());
    const float turned = isReset ? 0 : ::Repeat(facing - heading + 180, 360) - 180;
    const float free = std::clamp(turned, -FreeTurn, FreeTurn);
    heading = facing - free * std::max(0.0f, 1 - TurnPace * FrameTime());
}

void TrackedBody::PlaceTrunk() {
    Skeleton& skeleton = Bones();
    const Bone& madeHips = BoneCalled(hipsBone);
    const Bone& madeHead = BoneCalled(headBone);
    const int hipsNumber = skeleton.Find(hipsBone), headNumber = skeleton.Find(headBone);
    const Vector3 place = HeadPlace();
    const Vector3 back = (madeHead.made.origin - madeHips.made.origin) * Scale();
    const float standing = madeHead.made.origin.y * Scale();
    const float down = 1 - (place.y - FloorBelow(place)) / standing;
    Quaternion lean =
        Facing() * Quaternion::AngleAxis(std::clamp(down * LeanWhenDown, 0.0f, MostLean), Vector3::Right);
    Vector3 hipsPlace = place - lean * back;
    if (hips) {
        hipsPlace = hips->transform.Position();
        lean = Quaternion::FromTo(Vector3::Up, place - hipsPlace) * Facing();
    }
    skeleton.SetPosition(hipsNumber, hipsPlace);
    skeleton.SetRotation(hipsNumber, lean * madeHips.madeTurn);

    // Each bone of the back turns a little more toward where the head faces.
    const float toHead = ::Repeat(HeadingOf(head->transform.Rotation()) - heading + 180, 360) - 180;
    for (std::size_t i = 0; i < spineBones.size() && detail < 2; i++) {
        const float share = static_cast<float>(i + 1) / static_cast<float>(spineBones.size() + 1);
        skeleton.SetRotation(
            skeleton.Find(spineBones[i]),
            Quaternion::AngleAxis(toHead * share, Vector3::Up) * lean * BoneCalled(spineBones[i]).madeTurn);
    }
    if (!hips)
        skeleton.SetPosition(hipsNumber, hipsPlace + place - skeleton.Position(headNumber));
    skeleton.SetPosition(headNumber, place);
    skeleton.SetRotation(headNumber, head->transform.Rotation() * madeHead.madeTurn);
}

void TrackedBody::ReachWithArm(const Side& side) {
    Skeleton& skeleton = Bones();
    const LimbEnd end{side.arm.bone, side.arm.tip * armLength};
    for (const int bone : {Limb(skeleton, end).Lower(), Limb(skeleton, end).EndBone()})
        if (bone >= 0) {
            BonePlace longer = skeleton.Local(bone);
            longer.position *= armLength;
            skeleton.SetLocal(bone, longer);
        }

    // Elbows point back in the model, and hang down and out in use.
    Limb arm(skeleton, end, -Vector3::Forward);
    const Transform& target = side.hand->transform;
    arm.Reach(target.Position(), Facing() * Vector3{side.sign * 0.5f, -1, -0.6f});
    if (arm.EndBone() < 0)
        return;
    const Bone& hand = skeleton.Model().bones[static_cast<std::size_t>(arm.EndBone())];
    const Bone& lower = skeleton.Model().bones[static_cast<std::size_t>(arm.Lower())];
    const Vector3 fingers = hand.made.origin - lower.made.origin;
    const bool hangs = std::abs(fingers.Normalized().y) > 0.8f;
    const Quaternion made = Quaternion::Look(fingers, hangs ? Vector3::Right * side.sign : Vector3::Up);
    skeleton.SetRotation(arm.EndBone(), target.Rotation() * made.Inverse() * hand.madeTurn);
}

void TrackedBody::StandOnLegs() {
    Skeleton& skeleton = Bones();
    const Vector3 hipsPlace = skeleton.Position(skeleton.Find(hipsBone));
    const Vector3 middle = Blend(hipsPlace, skeleton.Position(skeleton.Find(headBone)), Balance);
    const Vector3 madeHips = BoneCalled(hipsBone).made.origin;
    std::array<Vector3, 2> rest;
    for (std::size_t i = 0; i < rest.size(); i++) {
        const Vector3 made = MadeEnd(Sides()[i].leg);
        rest[i] = middle + Facing() * ((made - madeHips).Flat() * Scale());
        rest[i].y = FloorBelow(rest[i]) + made.y * Scale();
    }
    if (isReset)
        steps.Reset(rest, heading);
    steps.Follow(rest, heading, Scale(), FrameTime());

    Sink();
    for (std::size_t i = 0; i < rest.size(); i++) {
        const Steps::Foot& foot = steps[i];
        const Quaternion turn = Quaternion::AngleAxis(foot.heading, Vector3::Up);
        Limb leg(skeleton, Sides()[i].leg, Vector3::Forward);
        leg.Reach(foot.place + Vector3::Up * foot.height, turn * Vector3::Forward);
        if (leg.EndBone() >= 0)
            skeleton.SetRotation(
                leg.EndBone(),
                turn * skeleton.Model().bones[static_cast<std::size_t>(leg.EndBone())].madeTurn);
    }
}

void TrackedBody::Sink() {
    if (hips)
        return;
    Skeleton& skeleton = Bones();
    float missing = 0;
    for (std::size_t i = 0; i < 2; i++) {
        const Limb leg(skeleton, Sides()[i].leg);
        const Vector3 way = skeleton.Position(leg.Upper()) - steps[i].place;
        const float far = way.Flat().Length(), length = leg.Length();
        if (!steps[i].IsStepping() && far < length)
            missing = std::max(missing, way.y - std::sqrt(length * length - far * far));
    }
    const float wanted = std::min(missing, MostSunk * Scale()),
                most = isReset ? MostSunk : SinkPace * FrameTime();
    sunk += std::clamp(wanted - sunk, -most, most);
    const int hipsNumber = skeleton.Find(hipsBone);
    skeleton.SetPosition(hipsNumber, skeleton.Position(hipsNumber) - Vector3::Up * sunk);
    // The head stays where it is, so the back becomes a little longer.
    std::vector<std::string> above = spineBones;
    above.push_back(headBone);
    for (const std::string& name : above) {
        const int bone = skeleton.Find(name);
        const float share = sunk / static_cast<float>(above.size());
        skeleton.SetPosition(bone, skeleton.Position(bone) + Vector3::Up * share);
    }
}
