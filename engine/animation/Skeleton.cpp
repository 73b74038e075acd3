/*
 * Keeps the pose of a model as places relative to parent bones, and derives world places, mesh
 * matrices and bone objects from it. The pose is brought up to date on demand: readers and writers
 * go through Update, which takes either a waiting animator's pose or the changes made to bone
 * objects. Matrices are cached for the first so many bones, and a change to one bone drops the
 * cache from there on. Solve runs the solvers on top and remembers the pose before and after them,
 * so that their work does not add up from frame to frame.
 */
#include "engine/animation/Skeleton.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/animation/Animation.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Solver.h"
#include "engine/objects/Contain.h"
#include "engine/objects/Create.h"

namespace {

BonePlace PlaceOf(const Transform& transform) {
    return {transform.LocalPosition(), transform.LocalRotation(), transform.LocalScale()};
}

}  // namespace

void Skeleton::Describe(ClassOf<Skeleton>& it) {
    it.Field("model", &Skeleton::model);
}

void Skeleton::OnCreated() {
    animation->skeletons.push_back(*this);
    ++animation->skeletonsMade;
}

void Skeleton::OnDestroyed() {
    std::erase(animation->skeletons, nullptr);
}

void Skeleton::Load() {
    if (rig)
        return;
    if (model.IsNone())
        throw std::runtime_error("it needs a model");
    rig = RigOf(model);
    for (const Bone& bone : rig->bones)
        pose.push_back(bone.rest);
    shapes.resize(rig->shapes.size());
    places.resize(pose.size());
    // Copies have objects for some bones, and scenes may give them.
    for (std::size_t i = 0; i < pose.size(); i++) {
        const int bone = static_cast<int>(i), parent = rig->bones[i].parent;
        // Without an object for the parent, this bone can't have one either, and ParentOf would
        // have nothing to return. Going up through the numbers also keeps objects sorted by bone,
        // which FindObject needs.
        if (parent >= 0 && !FindObject(parent))
            continue;
        if (const Ref<SceneObject> object = ParentOf(bone).FindChild(rig->bones[i].name)) {
            objects.push_back({bone, object});
            // The object is put where the bone rests, whatever place it had before.
            MoveObject(objects.back());
        }
    }
}

const Rig& Skeleton::Model() {
    Load();
    return *rig;
}

int Skeleton::Find(std::string_view bone) {
    const int number = Model().FindBone(bone);
    if (number < 0)
        throw std::invalid_argument("the model " + model.name + " has no bone " + std::string(bone));
    return number;
}

const BonePlace& Skeleton::Local(int bone) {
    Update();
    return pose.at(static_cast<std::size_t>(bone));
}

void Skeleton::SetLocal(int bone, const BonePlace& place) {
    // Changes still waiting are taken over first, or the next Update would write them over this
    // one.
    Update();
    pose.at(static_cast<std::size_t>(bone)) = place;
    Changed(bone);
    if (const BoneObject* entry = FindObject(bone); entry && Follows(*entry))
        MoveObject(*entry);
}

Vector3 Skeleton::Position(int bone) {
    Update();
    return transform.PointToWorld(Place(bone).origin);
}

Quaternion Skeleton::Rotation(int bone) {
    Update();
    Quaternion rotation;
    // Goes from the bone up to the root and puts each parent's rotation in front, leaving scales
    // out.
    for (int at = bone; at >= 0; at = rig->bones[static_cast<std::size_t>(at)].parent)
        rotation = pose.at(static_cast<std::size_t>(at)).rotation * rotation;
    return transform.Rotation() * rotation;
}

void Skeleton::SetPosition(int bone, Vector3 position) {
    BonePlace place = Local(bone);
    const int parent = rig->bones[static_cast<std::size_t>(bone)].parent;
    place.position = transform.PointToLocal(position);
    // From the space of this object into that of the parent bone, which is what the pose holds.
    if (parent >= 0)
        place.position = Place(parent).Inverse().Point(place.position);
    SetLocal(bone, place);
}

void Skeleton::SetRotation(int bone, Quaternion rotation) {
    BonePlace place = Local(bone);
    const int parent = rig->bones[static_cast<std::size_t>(bone)].parent;
    place.rotation = (parent < 0 ? transform.Rotation() : Rotation(parent)).Inverse() * rotation;
    SetLocal(bone, place);
}

Ref<SceneObject> Skeleton::Object(int bone) {
    Update();
    if (BoneObject* known = FindObject(bone)) {
        if (Follows(*known))
            return known->object;
        // An object that was hung elsewhere no longer stands for the bone. It is only forgotten
        // here, and a new one takes its place.
        objects.erase(objects.begin() + (known - objects.data()));
    }
    const Bone& made = rig->bones.at(static_cast<std::size_t>(bone));
    if (!object.GetScene())
        throw std::logic_error("bones of a template can't be objects");
    // This may add objects for the parents and so shift the list, which is why the place for the
    // new entry is looked up only afterwards.
    const Ref<SceneObject> parent = made.parent < 0 ? Ref<SceneObject>(object) : Object(made.parent);
    const auto prepare = [&](SceneObject& created) { created.layer = object.layer; };
    const BoneObject entry{bone, CreateEmpty(made.name, {.parent = parent, .prepare = prepare})};
    MoveObject(entry);
    objects.insert(std::ranges::upper_bound(objects, bone, {}, &BoneObject::bone), entry);
    return entry.object;
}

float Skeleton::Shape(std::string_view shape) {
    Update();
    const int number = rig->FindShape(shape);
    return number < 0 ? 0 : shapes[static_cast<std::size_t>(number)];
}

void Skeleton::SetShape(std::string_view shape, float weight) {
    Update();
    if (const int number = rig->FindShape(shape); number >= 0)
        shapes[static_cast<std::size_t>(number)] = weight;
}

std::vector<Matrix> Skeleton::MeshPlaces() {
    Update();
    std::vector<Matrix> result;
    result.reserve(pose.size());
    for (const Bone& bone : rig->bones) {
        Matrix place = Place(static_cast<int>(result.size()));
        // The size goes between the bone's place and toBone, so the mesh grows around the bone
        // itself. The cached place stays as it is, and with it the bones below.
        if (const float size = sizes.empty() ? 1 : sizes[result.size()]; size != 1)
            place = place * Matrix::Place({}, {}, Vector3::One * size);
        result.push_back(place * bone.toBone);
    }
    return result;
}

void Skeleton::Enlarge(int bone, float times) {
    Load();
    // The list is made only once some bone differs from 1.
    if (sizes.empty() && times == 1)
        return;
    sizes.resize(rig->bones.size(), 1);
    sizes.at(static_cast<std::size_t>(bone)) = times;
}

std::span<const float> Skeleton::Shapes() {
    Update();
    return shapes;
}

void Skeleton::Update() {
    Load();
    // The animator is taken out before it poses, so a call that comes back here doesn't pose a
    // second time. Its pose replaces everything, including what was done to objects since the last
    // update.
    if (const Ref<Animator> animator = std::exchange(waiting, {})) {
        animator->Pose(pose, shapes);
        Changed(0);
        for (const BoneObject& entry : objects)
            if (Follows(entry))
                MoveObject(entry);
        return;
    }
    for (const BoneObject& entry : objects) {
        if (!Follows(entry))
            continue;
        const BonePlace place = PlaceOf(entry.object->transform);
        // Only an object that was really moved changes its bone; otherwise every update would
        // throw away the cached matrices.
        if (place == pose[static_cast<std::size_t>(entry.bone)])
            continue;
        pose[static_cast<std::size_t>(entry.bone)] = place;
        Changed(entry.bone);
    }
}

void Skeleton::PoseBy(Animator& animator) {
    waiting = animator;
    if (!objects.empty())
        Update();
}

Skeleton::BoneObject* Skeleton::FindObject(int bone) {
    const auto found = std::ranges::lower_bound(objects, bone, {}, &BoneObject::bone);
    return found == objects.end() || found->bone != bone ? nullptr : &*found;
}

SceneObject& Skeleton::ParentOf(int bone) {
    const int parent = rig->bones[static_cast<std::size_t>(bone)].parent;
    return parent < 0 ? object : *FindObject(parent)->object;
}

bool Skeleton::Follows(const BoneObject& entry) {
    if (!entry.object)
        return false;
    const int parent = rig->bones[static_cast<std::size_t>(entry.bone)].parent;
    const BoneObject* above = parent < 0 ? nullptr : FindObject(parent);
    // The object must still hang on its parent bone's object, or on the skeleton's own for a root
    // bone.
    return entry.object->Parent().Get() == (above ? above->object.Get() : &object);
}

void Skeleton::MoveObject(const BoneObject& entry) {
    const BonePlace& place = pose[static_cast<std::size_t>(entry.bone)];
    Transform& moved = entry.object->transform;
    moved.SetLocalPlace(place.position, place.rotation, place.scale);
    // The object rounds the rotation; what it holds is what `Update` compares with.
    pose[static_cast<std::size_t>(entry.bone)].rotation = moved.LocalRotation();
}

const Matrix& Skeleton::Place(int bone) {
    const auto wanted = static_cast<std::size_t>(bone);
    // Works only because parents have lower numbers than their children. After a change to bone 4,
    // asking for bone 6 computes 4, 5 and 6 again, while asking for bone 3 computes nothing.
    for (; placed <= wanted; placed++) {
        const Matrix local = pose.at(placed).ToMatrix();
        const int parent = rig->bones[placed].parent;
        places[placed] = parent < 0 ? local : places[static_cast<std::size_t>(parent)] * local;
    }
    return places[wanted];
}

void Skeleton::Solve() {
    Update();
    // A bone that still stands as the solvers left it goes back to where they found it. If they
    // turned one from 10 to 30 degrees and nobody touched it, they start from 10 again; if it was
    // set to 12 in between, it stays at 12. After KeepPose the list is empty and nothing goes
    // back.
    for (std::size_t i = 0; i < solved.size(); i++)
        if (pose[i] == solved[i] && pose[i] != unsolved[i])
            SetLocal(static_cast<int>(i), unsolved[i]);
    unsolved = pose;
    // Goes through a copy, since a step may create a solver and thereby change the list.
    for (const Ref<Solver>& solver : std::vector(solvers))
        if (solver && solver->IsOn())
            Contain(*solver, "solving its limbs", [&] { solver->Step(); });
    // Takes in what was done to bone objects during the steps, so that it counts as solved too.
    Update();
    solved = pose;
}
