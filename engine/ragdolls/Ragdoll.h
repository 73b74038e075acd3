#pragma once

#include <string>
#include <vector>

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"

class Animator;
class Joint;
class RigidBody;
class Skeleton;
class Solver;

/// Lets the body of a `Skeleton` on its object, or below, collapse as physics has it. Until then it costs
/// nothing.
class Ragdoll : public Component {
public:
    static void Describe(ClassOf<Ragdoll>& it);

    /// Those that become solid; the others stay as they are on them. Without any, all that carry others.
    std::vector<std::string> bones;
    /// Those of them that bend back as knees do, and no other way. All others swing a little to every side.
    std::vector<std::string> knees;
    float mass = 80;
    /// Half of the width of a limb beside its length.
    float thickness = 0.2f;
    /// No solid bone is thinner, as a radius in metres: a head has no length to go by.
    float thinnest = 0.03f;

    /// Animator and solvers end, and the solid bones are bodies that can be pushed, until they have come to
    /// rest.
    void Fall();
    /// Makes them bones again.
    void Rise();
    bool HasFallen() const { return hasFallen; }
    std::vector<Ref<RigidBody>> Bodies() const;

private:
    struct Part;

    std::vector<Part> Parts(Skeleton& skeleton) const;
    void Build(Skeleton& skeleton, const std::vector<Part>& parts);
    static Ref<Joint> AddKnee(Skeleton& skeleton, const Part& shin, const Part& thigh);
    void ComeToRest();

    bool hasFallen = false;
    std::vector<Ref<Component>> added;
    std::vector<Ref<SceneObject>> shapes;
    std::vector<Ref<Component>> switchedOff;
};
