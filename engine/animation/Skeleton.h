#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "engine/models/ModelAsset.h"
#include "engine/objects/SceneObject.h"

class Animator;
class Solver;

/// The moving parts of a model. Bones are numbers, in the order of the model's `Rig`, and cost next to
/// nothing; `Object` makes one a scene object, for what is to hang on it or look at it. Either can be moved:
/// the other, the bones below and the mesh follow at once.
///
/// An `Animator` poses all bones in each frame, then limbs are solved, then late hooks have the last word.
class Skeleton : public Component {
public:
    static void Describe(ClassOf<Skeleton>& it);

    ModelAsset model;

    const Rig& Model();
    /// The number of a bone. Throws when there is none of this name.
    int Find(std::string_view bone);

    /// Below its parent bone.
    const BonePlace& Local(int bone);
    void SetLocal(int bone, const BonePlace& place);

    // In the world.
    Vector3 Position(int bone);
    Quaternion Rotation(int bone);
    void SetPosition(int bone, Vector3 position);
    void SetRotation(int bone, Quaternion rotation);

    /// What the solvers have last made of it stays when they are switched off.
    void KeepPose() { solved.clear(); }

    /// The bone as an object, which moves with it. Its parents become objects too.
    Ref<SceneObject> Object(int bone);

    /// How much of a blend shape is shown, from 0 to 1; unknown ones are ignored.
    float Shape(std::string_view shape);
    void SetShape(std::string_view shape, float weight);

    /// Draws the part of the mesh that goes with this bone so many times as large, also as thick. The bones
    /// below it stay where they are.
    void Enlarge(int bone, float times);

    // For drawing.
    /// Where the bones have carried the mesh, each its own part, in the space of this object.
    std::vector<Matrix> MeshPlaces();
    std::span<const float> Shapes();

private:
    friend class Animation;
    friend class Animator;
    friend class Solver;

    struct BoneObject {
        int bone;
        Ref<SceneObject> object;
    };

    void OnCreated() override;
    void OnFirstFrame() override { Load(); }
    void OnDestroyed() override;

    /// Reads the model when it is first needed.
    void Load();
    /// Takes over what an animator has in store, or what was done to the objects of bones.
    void Update();
    /// Poses all bones anew, when somebody asks or has objects that must follow.
    void PoseBy(Animator& animator);

    BoneObject* FindObject(int bone);
    SceneObject& ParentOf(int bone);
    /// Whether the object still is where its bone belongs.
    bool Follows(const BoneObject& entry);
    void MoveObject(const BoneObject& entry);
    const Matrix& Place(int bone);
    void Changed(int bone) { placed = std::min(placed, static_cast<std::size_t>(bone)); }

    /// Limbs start from the same pose each time, also when nothing else moves them.
    void Solve();

    std::shared_ptr<const Rig> rig;
    std::vector<BonePlace> pose;
    std::vector<float> shapes;
    /// In the space of this object, up to date for the first so many bones.
    std::vector<Matrix> places;
    std::size_t placed = 0;
    /// How large each bone's part of the mesh is; empty while all are as they were made.
    std::vector<float> sizes;
    std::vector<BoneObject> objects;  // parents first
    Ref<Animator> waiting;

    std::vector<Ref<Solver>> solvers;  // in the order in which they work
    std::vector<BonePlace> unsolved, solved;
};
