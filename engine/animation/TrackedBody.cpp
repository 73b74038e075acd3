#include "engine/animation/TrackedBody.h"

#include <algorithm>

#include "engine/maths/Numbers.h"

namespace {

/// How far the head turns before the trunk follows, in degrees.
constexpr float FreeTurn = 35;
/// How far the back leans when the head is down on the floor, and at most.
constexpr float LeanWhenDown = 80;
constexpr float MostLean = 50;
/// Feet stand below a place between hips (0) and head (1): there a leaning body has its weight.
constexpr float Balance = 0.35f;
/// How far the hips of a body of 1.8 m give way for long steps, in metres.
constexpr float MostSunk = 0.08f;
constexpr float SinkPace = 0.5f;  // metres a second
/// What carries a body often hovers a little: a capsule on a slope, an agent on coarse ways. Up to so many
/// metres the body comes down to the ground, and beyond that less and less.
constexpr float MostGap = 0.15f;
/// The chest turns so far for each metre that one hand is ahead of the other, and at most.
constexpr float ChestTurnByReach = 110;
constexpr float MostChestTurn = 32;
/// How far a collar bone swings after an arm that is stretched out.
constexpr float MostShrug = 20;
/// What is added to an arm goes mostly to its upper half, which its owner hardly sees.
constexpr float UpperShare = 0.75f;
/// So much of a hand's twist is the forearm's; a wrist that took it all would look wrung.
constexpr float ForearmTwist = 0.75f;
/// So much of the legs' turn is the hips'.
constexpr float HipsTurn = 0.6f;
/// A back bends from below to above: so much of its lean is the hips'.
constexpr float HipsLean = 0.6f;
constexpr float MostTilt = 16;
/// Between these shares of its height that the head has come down, a walk becomes one in a crouch: then feet
/// and back keep only so much of what was animated.
constexpr float UprightTo = 0.06f, CrouchedFrom = 0.26f;
constexpr float CrouchedLift = 0.35f, CrouchedSway = 0.6f, CrouchedStride = 0.6f;
/// Of a body at ease, the left foot and the right one: metres ahead, and degrees to the right.
constexpr std::array<float, 2> EasyStep{0.1f, -0.09f}, EasyToes{-4, 17};

/// Where a head faces over the ground, also when it looks straight up or down.
float HeadingOf(Quaternion turn) {
    const Vector3 forward = turn.Forward();
    const Vector3 ahead = (forward - turn.Up() * forward.y).Flat();
    return std::atan2(ahead.x, ahead.z) * ToDegrees;
}

}  // namespace

void TrackedBody::Arm::Describe(ClassOf<Arm>& it) {
    it.Field("length", &Arm::length);
    it.Field("wrist", &Arm::wrist);
    it.Field("elbowGoal", &Arm::elbowGoal);
    it.Field("weight", &Arm::weight);
}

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
    it.Field("left", &TrackedBody::left);
    it.Field("right", &TrackedBody::right);
    it.Field("headWeight", &TrackedBody::headWeight);
    it.Field("stepping", &TrackedBody::stepping);
    it.Field("drive", &TrackedBody::drive);
    it.Field("dip", &TrackedBody::dip);
    it.Field("ease", &TrackedBody::ease);
    it.Field("stance", &TrackedBody::stance);
    it.Field("legTurn", &TrackedBody::legTurn);
    it.Field("turnPace", &TrackedBody::turnPace);
    it.Field("nodsOnTheSpot", &TrackedBody::nodsOnTheSpot);
    it.Field("drawsBack", &TrackedBody::drawsBack);
    it.Field("detail", &TrackedBody::detail);
    it.Method("Calibrate", &TrackedBody::Calibrate);
    it.Method("Reset", &TrackedBody::Reset);
}

float TrackedBody::StrideShare() const {
    return Blend(1.0f, CrouchedStride, crouch);
}

std::array<TrackedBody::Side, 2> TrackedBody::Sides() const {
    return {{{leftArm, leftLeg, leftHand, left, -1}, {rightArm, rightLeg, rightHand, right, 1}}};
}

Vector3 TrackedBody::MadeEnd(const LimbEnd& end) const {
    return BoneCalled(end.bone).made.Point(end.tip);
}

Vector3 TrackedBody::HeadPlace() const {
    const Transform& place = head->transform;
    const Quaternion ahead = Quaternion::AngleAxis(HeadingOf(place.Rotation()), Vector3::Up);
    const float down = std::max(0.0f, -place.Forward().y);
    const Vector3 way =
        (nodsOnTheSpot ? ahead : place.Rotation()) * eyes + ahead.Forward() * (drawsBack * down * down);
    return place.Position() - way * Scale();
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

    left.length = right.length = 1;
    if (leftHand && rightHand) {
        const Limb one(Bones(), leftArm), other(Bones(), rightArm);
        const float shoulders = Distance(Bones().Position(one.Upper()), Bones().Position(other.Upper()));
        const float span = Distance(leftHand->transform.Position(), rightHand->transform.Position());
        const float longer = (span - shoulders) / (one.Length() + other.Length());
        if (longer > 0.75f && longer < 1.35f)
            left.length = right.length = longer;
    }
    Reset();
}

void TrackedBody::Solve() {
    if (!head)
        return;
    const Animated animated = ReadAnimated();
    TurnAfterHead();
    PlaceTrunk(animated);
    if (detail < 1)
        StandOnLegs(animated);
    else
        steps = {};  // or the feet would come hurrying after when they are wanted again
    for (const Side& side : Sides())
        if (side.hand && side.fit.weight > 0)
            ReachWithArm(side);
    isReset = false;
}

TrackedBody::Animated TrackedBody::ReadAnimated() const {
    Animated animated{BoneCalled(hipsBone).made.origin, BoneCalled(headBone).made.origin};
    if (stepping >= 1 && ease <= 0)
        return animated;
    Skeleton& skeleton = Bones();
    const Quaternion fromWorld = skeleton.transform.Rotation().Inverse();
    const auto turned = [&](const std::string& name) {
        const int bone = skeleton.Find(name);
        return fromWorld * skeleton.Rotation(bone) * Made(bone).madeTurn.Inverse();
    };
    animated.trunk.push_back(turned(hipsBone));
    for (const std::string& bone : spineBones)
        animated.trunk.push_back(turned(bone));
    const Matrix toModel = skeleton.transform.World().Inverse();
    animated.hips = toModel.Point(skeleton.Position(skeleton.Find(hipsBone)));
    animated.head = toModel.Point(skeleton.Position(skeleton.Find(headBone)));
    for (const Side& side : Sides()) {
        const Limb leg(skeleton, side.leg);
        BonePlace& foot = animated.feet[side.Number()];
        foot.position = toModel.Point(leg.End());
        if (leg.EndBone() >= 0)
            foot.rotation = fromWorld * skeleton.Rotation(leg.EndBone());
    }
    return animated;
}

void TrackedBody::TurnAfterHead() {
    const float facing = HeadingOf(head->transform.Rotation());
    const float turned = isReset ? 0 : ::Repeat(facing - heading + 180, 360) - 180;
    const float free = std::clamp(turned, -FreeTurn, FreeTurn);
    heading = facing - free * std::max(0.0f, 1 - turnPace * FrameTime());
}

float TrackedBody::ChestTurn() const {
    if (!leftHand || !rightHand)
        return 0;
    const float ahead =
        Dot(leftHand->transform.Position() - rightHand->transform.Position(), Facing().Forward()) / Scale();
    return std::clamp(ahead * ChestTurnByReach, -MostChestTurn, MostChestTurn);
}

Quaternion TrackedBody::Tilt() const {
    constexpr float Gravity = 9.8f;
    return TurnToward({}, Quaternion::FromTo(Vector3::Up, Vector3::Up * Gravity + drive.Flat()), MostTilt);
}

void TrackedBody::PlaceTrunk(const Animated& animated) {
    Skeleton& skeleton = Bones();
    const int hipsNumber = skeleton.Find(hipsBone), headNumber = skeleton.Find(headBone);
    const Bone& madeHips = Made(hipsNumber);
    const Bone& madeHead = Made(headNumber);
    const Vector3 back = (madeHead.made.origin - madeHips.made.origin) * Scale();
    Vector3 place = HeadPlace();
    const float floor = FloorBelow(place), gap = skeleton.transform.Position().y - floor;
    place.y -= std::max(0.0f, MostGap - std::abs(gap - MostGap)) + dip * (1 - headWeight) * Scale();
    const float down = 1 - (place.y - floor) / (madeHead.made.origin.y * Scale());
    crouch = Clamp01((down - UprightTo) / (CrouchedFrom - UprightTo));
    const float bob = (animated.head.y - madeHead.made.origin.y) * (1 - crouch);
    place.y += bob * Scale() * (1 - headWeight);

    const Quaternion tilt = Tilt();
    const float lean = std::clamp(down * LeanWhenDown, 0.0f, MostLean);
    const auto leaning = [&](float share) {
        return tilt * Facing() * Quaternion::AngleAxis(lean * share, Vector3::Right);
    };
    const auto swaying = [&](std::size_t bone) {
        return animated.trunk.empty()
                   ? Quaternion()
                   : Blend(Quaternion(), animated.trunk[bone],
                           std::max(1 - stepping, ease) * Blend(1.0f, CrouchedSway, crouch));
    };
    poise = (leaning(1) * back).Flat() * (Balance * crouch);
    const Quaternion legs = Quaternion::AngleAxis(legTurn * HipsTurn * (1 - stepping), Vector3::Up);
    if (hips) {
        const Quaternion upright =
            Quaternion::FromTo(Vector3::Up, place - hips->transform.Position()) * Facing();
        skeleton.SetPosition(hipsNumber, hips->transform.Position());
        skeleton.SetRotation(hipsNumber, legs * upright * madeHips.madeTurn);
    } else {
        skeleton.SetPosition(hipsNumber, place - leaning(1) * back);
        skeleton.SetRotation(hipsNumber, legs * leaning(HipsLean) * swaying(0) * madeHips.madeTurn);
    }

    // Each bone of the back turns a little more toward where the head faces and the hands reach.
    const float toHead = ::Repeat(HeadingOf(head->transform.Rotation()) - heading + 180, 360) - 180;
    const auto count = static_cast<float>(spineBones.size());
    const float turnOfEach = toHead / (count + 1) + ChestTurn() / count;
    for (std::size_t i = 0; i < spineBones.size() && detail < 2; i++) {
        const int bone = skeleton.Find(spineBones[i]);
        const float along = float(i + 1) / count;
        skeleton.SetRotation(bone, leaning(Blend(HipsLean, 1.0f, along)) *
                                       Quaternion::AngleAxis(turnOfEach * float(i + 1), Vector3::Up) *
                                       swaying(i + 1) * Made(bone).madeTurn);
    }
    if (!hips)
        skeleton.SetPosition(hipsNumber,
                             skeleton.Position(hipsNumber) + place - skeleton.Position(headNumber));
    skeleton.SetPosition(headNumber, place);
    skeleton.SetRotation(headNumber, head->transform.Rotation() * madeHead.madeTurn);
}

void TrackedBody::ReachWithArm(const Side& side) {
    const Transform& target = side.hand->transform;
    Vector3 goal = target.Position() + target.Rotation() * (side.fit.wrist.Position(side.sign) * Scale());
    const Quaternion turn = target.Rotation() * side.fit.wrist.Rotation(side.sign);

    // Elbows point back in the model.
    Limb arm(Bones(), Lengthen(side), -Vector3::Forward);
    const Quaternion swung = arm.EndBone() >= 0 ? Bones().Rotation(arm.EndBone()) : Quaternion();
    goal = Blend(arm.End(), goal, side.fit.weight);
    Shrug(arm, goal);
    const Vector3 shoulder = Bones().Position(arm.Upper());
    reaches[side.Number()] = Distance(shoulder, goal) / Scale();
    arm.Reach(goal, side.fit.elbowGoal
                        ? side.fit.elbowGoal->transform.Position() - shoulder
                        : Facing() * Vector3{side.sign * 0.5f, -1, -0.5f} - turn.Forward() * 0.6f);
    if (arm.EndBone() < 0)
        return;
    TurnHand(side, arm, turn);
    if (side.fit.weight < 1)
        Bones().SetRotation(arm.EndBone(), Slerp(swung, Bones().Rotation(arm.EndBone()), side.fit.weight));
}

LimbEnd TrackedBody::Lengthen(const Side& side) const {
    Skeleton& skeleton = Bones();
    const Limb arm(skeleton, side.arm);
    // The mesh above the bone has to reach it still.
    const auto lengthen = [&](int bone, float factor) {
        BonePlace place = skeleton.Local(bone);
        skeleton.Enlarge(Made(bone).parent, factor);
        if (factor == 1)
            return;
        place.position *= factor;
        skeleton.SetLocal(bone, place);
    };
    if (side.fit.length == 1) {
        lengthen(arm.Lower(), 1);
        if (arm.EndBone() >= 0)
            lengthen(arm.EndBone(), 1);
        return side.arm;
    }
    const float whole = arm.Length(), added = whole * (side.fit.length - 1);
    const float upper = Distance(skeleton.Position(arm.Upper()), skeleton.Position(arm.Lower()));
    const float lowerFactor = 1 + added * (1 - UpperShare) / (whole - upper);
    lengthen(arm.Lower(), 1 + added * UpperShare / upper);
    if (arm.EndBone() >= 0)
        lengthen(arm.EndBone(), lowerFactor);
    return {side.arm.bone, side.arm.tip * lowerFactor};
}

void TrackedBody::Shrug(const Limb& arm, Vector3 goal) const {
    const int collar = Made(arm.Upper()).parent;
    if (collar < 0 || Made(collar).name == hipsBone || std::ranges::count(spineBones, Made(collar).name))
        return;
    Skeleton& skeleton = Bones();
    const Vector3 root = skeleton.Position(collar), shoulder = skeleton.Position(arm.Upper());
    // An arm that hangs pulls nothing along.
    const Vector3 way = goal - shoulder;
    const Vector3 pull{way.x, std::max(way.y, 0.0f), way.z};
    const float strain = Clamp01(2 * pull.Length() / arm.Length() - 1);
    skeleton.SetRotation(collar,
                         TurnToward({}, Quaternion::FromTo(shoulder - root, pull), MostShrug * strain) *
                             skeleton.Rotation(collar));
}

void TrackedBody::TurnHand(const Side& side, const Limb& arm, Quaternion turn) {
    Skeleton& skeleton = Bones();
    const Bone& hand = Made(arm.EndBone());
    const Bone& lower = Made(arm.Lower());
    std::optional<Quaternion>& made = madeHands[side.Number()];
    // Hands without fingers count as made in line with the arm, thumbs forward.
    if (!made)
        made = Fingers::MadeHand(skeleton.Model(), side.sign)
                   .value_or(Quaternion::Look(hand.made.origin - lower.made.origin, Vector3::Forward));
    const Quaternion wanted = turn * made->Inverse() * hand.madeTurn;

    const Quaternion forearm = skeleton.Rotation(arm.Lower());
    const Vector3 along = (arm.End() - skeleton.Position(arm.Lower())).Normalized();
    const Quaternion change = wanted * (forearm * lower.madeTurn.Inverse() * hand.madeTurn).Inverse();
    const float twist =
        2 * std::atan2(Dot(Vector3{change.x, change.y, change.z}, along), change.w) * ToDegrees;
    skeleton.SetRotation(
        arm.Lower(),
        Quaternion::AngleAxis((::Repeat(twist + 180, 360) - 180) * ForearmTwist, along) * forearm);
    skeleton.SetRotation(arm.EndBone(), wanted);
}

void TrackedBody::StandOnLegs(const Animated& animated) {
    Skeleton& skeleton = Bones();
    const Vector3 hipsPlace = skeleton.Position(skeleton.Find(hipsBone));
    const Vector3 middle = Blend(hipsPlace, skeleton.Position(skeleton.Find(headBone)), Balance);
    const Vector3 madeHips = BoneCalled(hipsBone).made.origin;
    const float standing = heading + ChestTurn() * HipsTurn;
    std::array<Vector3, 2> rest;
    for (std::size_t i = 0; i < rest.size(); i++) {
        const Vector3 made = MadeEnd(Sides()[i].leg);
        rest[i] = middle +
                  Quaternion::AngleAxis(standing, Vector3::Up) *
                      (((made - madeHips).Scaled({stance, 0, 1}) + Vector3::Forward * (EasyStep[i] * ease)) *
                       Scale());
        rest[i].y = skeleton.transform.Position().y;
        if (stepping <= 0)
            continue;
        // A foot that stands feels the ground where it is.
        const bool stands = !isReset && !steps[i].IsStepping() && Distance(steps[i].place, rest[i]) < Scale();
        rest[i].y = FloorBelow(stands ? steps[i].place : rest[i]) + made.y * Scale();
    }
    if (isReset || stepping <= 0)
        steps.Reset(rest, standing);
    steps.Follow(rest, standing, Scale(), FrameTime());

    Sink(animated);
    for (const Side& side : Sides()) {
        const Steps::Foot& step = steps[side.Number()];
        Limb leg(skeleton, side.leg, Vector3::Forward);
        Quaternion toes = Quaternion::AngleAxis(step.heading + EasyToes[side.Number()] * ease, Vector3::Up);
        BonePlace foot{step.place + Vector3::Up * step.height,
                       toes * Made(leg.EndBone() >= 0 ? leg.EndBone() : leg.Lower()).madeTurn};
        if (stepping < 1) {
            foot = Blend(AnimatedFoot(side, animated, hipsPlace), foot, stepping);
            toes = Blend(Facing() * Quaternion::AngleAxis(legTurn, Vector3::Up), toes, stepping);
        }
        // Knees that bend far make way for the belly.
        leg.Reach(foot.position, toes * Vector3{side.sign * 0.15f, 0, 1});
        if (leg.EndBone() >= 0)
            skeleton.SetRotation(leg.EndBone(), foot.rotation);
    }
}

BonePlace TrackedBody::AnimatedFoot(const Side& side, const Animated& animated, Vector3 hipsPlace) const {
    const Quaternion walking = Facing() * Quaternion::AngleAxis(legTurn, Vector3::Up);
    const BonePlace& clip = animated.feet[side.Number()];
    const Limb leg(Bones(), side.leg);
    const float standing = MadeEnd(side.leg).y, lift = Blend(1.0f, CrouchedLift, crouch) * (1 - legStretch);
    const Vector3 stretched = (MadeEnd(side.leg) - BoneCalled(hipsBone).made.origin).Flat() -
                              Vector3::Forward * (side.sign * stretchedStride);
    const Vector3 beside =
        Blend((clip.position - animated.hips).Flat() * StrideShare(), stretched, legStretch);
    Vector3 place = hipsPlace + poise + walking * (beside * Scale());
    place.y = FloorBelow(place) + Blend(standing, clip.position.y, lift) * Scale();
    const Quaternion flat = Made(leg.EndBone() >= 0 ? leg.EndBone() : leg.Lower()).madeTurn;
    return {place, walking * Blend(flat, clip.rotation, lift)};
}

void TrackedBody::Sink(const Animated& animated) {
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
    // A head that is held doesn't come down with the body.
    const float drop = (BoneCalled(headBone).made.origin.y - animated.head.y) * (1 - crouch) + dip;
    const float held = std::max(0.0f, drop * Scale() * headWeight);
    const float wanted = std::min(Blend(held, std::max(missing, held), stepping), MostSunk * Scale()),
                most = isReset ? MostSunk : SinkPace * FrameTime();
    sunk += std::clamp(wanted - sunk, -most, most);
    if (sunk == 0)
        return;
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
