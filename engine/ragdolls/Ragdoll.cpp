/*
 * Swaps an animated skeleton for jointed physics bodies and back. Fall picks the solid bones with
 * Parts, switches off what animates them, and has Build give each a capsule, a body and a joint to
 * the solid bone above. ComeToRest then runs repeatedly until it can freeze the bodies. What was
 * added and what was switched off is kept in three lists, from which Rise undoes it all, so
 * anything new that Build creates has to go into one of them.
 */
#include "engine/ragdolls/Ragdoll.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/animation/Solver.h"
#include "engine/objects/Create.h"
#include "engine/physics/BallJoint.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/HingeJoint.h"
#include "engine/physics/RigidBody.h"

namespace {

// Counts only while no bones are named; it sorts out those too small to matter.
constexpr float SmallestRadius = 0.03f;
// Limbs that swing on for ever look like rubber.
constexpr float Drag = 0.1f;
constexpr float TurnDrag = 0.6f;
// Joints under load never rest quite by themselves. After a while the body goes stiff, and once it hardly
// moves it is left to lie, which also spares the work.
constexpr float StiffAfter = 2.5f;
constexpr float StiffDrag = 0.98f;
constexpr float Calm = 0.4f;  // metres a second

// A bone without a length has no direction to give, so its joint keeps the axis it came with.
Ref<Joint> AddSocket(SceneObject& limb, Vector3 tip) {
    const Ref<BallJoint> joint = limb.Add<BallJoint>();
    if (tip != Vector3::Zero)
        joint->axis = tip;
    return joint;
}

}  // namespace

/// A bone that becomes solid.
struct Ragdoll::Part {
    int bone;
    // An index into the list of parts, not a bone's number.
    int above;    // the next solid one; -1 for the first
    Vector3 tip;  // where its capsule ends, in its own space
    float radius;

    /// Not by volume: heavy parts on light ones never come to rest.
    float Share() const { return std::cbrt(radius * radius * (tip.Length() + radius)); }
};

// The fields are read when Fall builds the limbs, so a change while the body lies shows only at
// the next Fall.
void Ragdoll::Describe(ClassOf<Ragdoll>& it) {
    it.Field("bones", &Ragdoll::bones);
    it.Field("knees", &Ragdoll::knees);
    it.Field("mass", &Ragdoll::mass);
    it.Field("thickness", &Ragdoll::thickness);
    it.Field("thinnest", &Ragdoll::thinnest);
    it.Method("Fall", &Ragdoll::Fall);
    it.Method("Rise", &Ragdoll::Rise);
}

void Ragdoll::Fall() {
    if (hasFallen)
        return;
    const Ref<Skeleton> skeleton = object.GetBelow<Skeleton>(Inactive::Include);
    if (!skeleton)
        throw std::runtime_error("it needs a Skeleton on its object or below");
    // Comes before the first change, so that an exception in here leaves the creature as it was.
    const std::vector<Part> parts = Parts(*skeleton);
    for (const Ref<Animator>& animator : object.GetAllBelow<Animator>(Inactive::Include))
        switchedOff.push_back(animator);
    for (const Ref<Solver>& solver : object.GetAllBelow<Solver>(Inactive::Include))
        switchedOff.push_back(solver);
    // What was off already is forgotten, or Rise would switch it on.
    std::erase_if(switchedOff, [](const Ref<Component>& component) { return !component->IsEnabled(); });
    for (const Ref<Component>& component : switchedOff)
        component->SetEnabled(false);
    hasFallen = true;
    skeleton->KeepPose();
    Build(*skeleton, parts);
    // First after 2.5 seconds, then every half second, until ComeToRest or Rise cancels it.
    Repeat(StiffAfter, 0.5f, &Ragdoll::ComeToRest);
}

void Ragdoll::ComeToRest() {
    const std::vector<Ref<RigidBody>> bodies = Bodies();
    for (const Ref<RigidBody>& body : bodies)
        body->drag = body->turnDrag = StiffDrag;
    // One body that moves faster than this keeps all of them going until the next try; freezing
    // some early would leave the others hanging from them.
    if (std::ranges::any_of(bodies, [](const auto& body) { return body->Velocity().Length() > Calm; }))
        return;
    for (const Ref<RigidBody>& body : bodies)
        body->SetKinematic(true);
    CancelDelays(&Ragdoll::ComeToRest);
}

std::vector<Ref<RigidBody>> Ragdoll::Bodies() const {
    std::vector<Ref<RigidBody>> bodies;
    // The list holds joints as well, and entries whose component has been destroyed are passed
    // over.
    for (const Ref<Component>& component : added)
        if (const Ref<RigidBody> body = component ? Cast<RigidBody>(*component) : nullptr)
            bodies.push_back(body);
    return bodies;
}

std::vector<Ragdoll::Part> Ragdoll::Parts(Skeleton& skeleton) const {
    const std::vector<Bone>& all = skeleton.Model().bones;
    std::vector<std::vector<Vector3>> carried(all.size());
    for (std::size_t i = 0; i < all.size(); i++)
        if (all[i].parent >= 0)
            carried[static_cast<std::size_t>(all[i].parent)].push_back(
                skeleton.Local(static_cast<int>(i)).position);
    for (const std::string& name : bones)
        skeleton.Find(name);

    std::vector<Part> parts;
    std::vector<int> solid(all.size(), -1);  // the part that each bone belongs to
    // Relies on parents standing before their children in the model: the entry of a parent must be
    // final when a child reads it.
    for (std::size_t i = 0; i < all.size(); i++) {
        const int above = all[i].parent < 0 ? -1 : solid[static_cast<std::size_t>(all[i].parent)];
        // A bone that isn't solid hands on the part above it. With a solid pelvis, part 0, and a
        // skipped bone between it and the thigh, the thigh still gets 0 as its part above.
        solid[i] = above;
        // It ends amid what it carries, and is as wide as that lies apart.
        Vector3 tip;
        for (const Vector3 place : carried[i])
            tip += place / static_cast<float>(carried[i].size());
        float spread = 0;
        for (const Vector3 place : carried[i])
            spread = std::max(spread, Distance(place, tip));
        // Children at (0.2, 0.4, 0) and (-0.2, 0.4, 0) give a tip at (0, 0.4, 0) and a spread of
        // 0.2. With a thickness of 0.2 the radius is the larger of 0.08 and 0.1.
        const float radius = std::max(tip.Length() * thickness, spread / 2);
        // Tested before thinnest is applied. A bone that carries nothing has a radius of 0 here,
        // so it becomes solid only if it is named.
        if (bones.empty() ? radius < SmallestRadius : !std::ranges::count(bones, all[i].name))
            continue;
        solid[i] = static_cast<int>(parts.size());
        parts.push_back({static_cast<int>(i), above, tip, std::max(radius, thinnest)});
    }
    return parts;
}

void Ragdoll::Build(Skeleton& skeleton, const std::vector<Part>& parts) {
    float shares = 0;
    for (const Part& part : parts)
        shares += part.Share();
    std::vector<Ref<CapsuleCollider>> colliders;
    std::vector<Ref<RigidBody>> bodies;
    for (const Part& part : parts) {
        const Ref<SceneObject> bone = skeleton.Object(part.bone);
        // An object of its own, so the capsule can lie along the limb without turning the bone.
        const Ref<SceneObject> shape = CreateEmpty("Limb", {.parent = bone});
        shape->layer = bone->layer;
        shape->transform.SetLocalPlace(part.tip / 2, Quaternion::FromTo(Vector3::Up, part.tip), Vector3::One);
        const Ref<CapsuleCollider> collider = shape->Add<CapsuleCollider>();
        collider->SetRadius(part.radius);
        collider->SetHeight(part.tip.Length() + part.radius);
        // Limbs overlap where they meet, and would be thrown apart.
        for (const Ref<CapsuleCollider>& other : colliders)
            collider->Ignore(*other);
        // Added only after the loop, so it doesn't meet itself there, and every pair of limbs is
        // covered once.
        colliders.push_back(collider);
        shapes.push_back(shape);

        const Ref<RigidBody> body = bone->Add<RigidBody>();
        // Radii of 0.1 and 0.05 with tips 0.4 away have shares of about 0.171 and 0.104, so a mass
        // of 80 splits into about 50 and 30. By volume it would be 65 and 15.
        body->SetMass(mass * part.Share() / shares);
        body->drag = Drag;
        body->turnDrag = TurnDrag;
        // Grows in step with parts, so that part.above finds the right body. The one above is
        // there already, since Parts lists it earlier.
        bodies.push_back(body);
        added.push_back(body);
        if (part.above < 0)
            continue;
        const auto above = static_cast<std::size_t>(part.above);
        const bool isKnee =
            std::ranges::count(knees, skeleton.Model().bones[std::size_t(part.bone)].name) > 0;
        const Ref<Joint> joint = isKnee ? AddKnee(skeleton, part, parts[above]) : AddSocket(*bone, part.tip);
        joint->other = bodies[above];
        added.push_back(joint);
    }
}

Ref<Joint> Ragdoll::AddKnee(Skeleton& skeleton, const Part& shin, const Part& thigh) {
    // Further, and a shin would stay up when the body lies face down.
    constexpr float Folded = 90;
    const Ref<HingeJoint> knee = skeleton.Object(shin.bone)->Add<HingeJoint>();
    knee->axis = skeleton.Model().bones[std::size_t(shin.bone)].madeTurn.Inverse() * Vector3::Right;
    const Quaternion turn = skeleton.Rotation(shin.bone);
    const float bent =
        SignedAngle(skeleton.Rotation(thigh.bone) * thigh.tip, turn * shin.tip, turn * knee->axis);
    // The limits count from the pose at the fall. A knee bent by 30 degrees may go from -30 to 60;
    // one bent by 100 gets -100 to 0. Zero stays within them, so the joint doesn't start with a
    // jerk.
    knee->lowest = std::min(-bent, 0.0f);
    knee->highest = std::max(Folded - bent, 0.0f);
    return knee;
}

// Does no harm without a fall, as the lists are empty then. The animation comes back last, when no
// body is left to pull at the same bones.
void Ragdoll::Rise() {
    CancelDelays(&Ragdoll::ComeToRest);
    for (const Ref<Component>& component : added)
        if (component)
            component->Destroy();
    for (const Ref<SceneObject>& shape : shapes)
        if (shape)
            shape->Destroy();
    for (const Ref<Component>& component : switchedOff)
        if (component)
            component->SetEnabled(true);
    added.clear();
    shapes.clear();
    switchedOff.clear();
    hasFallen = false;
}
