/*
 * Setters store local values and mark the transform and all below it as outdated; getters compute
 * the world values when asked, bringing the parents up to date first. World setters convert to
 * local values and go through the local setters, which reject what isn't finite. Watches hear of
 * the first change after each update.
 */
#include "engine/objects/Transform.h"

#include <stdexcept>
#include <utility>

#include "engine/objects/SceneObject.h"

namespace {

void Check(bool finite, const char* what) {
    if (!finite)
        throw std::invalid_argument(std::string("a ") + what + " must be finite");
}

// One NaN or infinite part is enough to make the sum of squares NaN or infinite.
bool IsFinite(Quaternion rotation) {
    return std::isfinite(Dot(rotation, rotation));
}

}  // namespace

const Transform* Transform::Parent() const {
    return object.parent ? &object.parent->transform : nullptr;
}

Quaternion Transform::Rotation() const {
    Update();
    return worldRotation;
}

const Matrix& Transform::World() const {
    Update();
    return world;
}

std::uint32_t Transform::Version() const {
    Update();
    return version;
}

Vector3 Transform::WorldScale() const {
    const Transform* parent = Parent();
    return parent ? parent->WorldScale().Scaled(scale) : scale;
}

void Transform::SetPosition(Vector3 place) {
    const Transform* parent = Parent();
    SetLocalPosition(parent ? parent->PointToLocal(place) : place);
}

void Transform::SetRotation(Quaternion turn) {
    const Transform* parent = Parent();
    // World rotation is the parent's times the local one, so the parent's inverse has to stand on
    // the left.
    SetLocalRotation(parent ? parent->Rotation().Inverse() * turn : turn);
}

void Transform::SetPlace(Vector3 place, Quaternion turn) {
    SetPosition(place);
    SetRotation(turn);
}

void Transform::SetLocalPosition(Vector3 place) {
    Check(place.IsFinite(), "position");
    position = place;
    Changed();
}

void Transform::SetLocalRotation(Quaternion turn) {
    Check(IsFinite(turn), "rotation");
    rotation = turn.Normalized();
    Changed();
}

void Transform::SetLocalScale(Vector3 size) {
    Check(size.IsFinite(), "scale");
    scale = size;
    Changed();
}

void Transform::SetLocalPlace(Vector3 place, Quaternion turn, Vector3 size) {
    SetLocalPosition(place);
    SetLocalRotation(turn);
    SetLocalScale(size);
}

void Transform::LookAt(Vector3 point, Vector3 up) {
    if (!IsNear(point, Position()))
        SetRotation(Quaternion::Look(point - Position(), up));
}

void Transform::Turn(Vector3 degrees) {
    SetLocalRotation(rotation * Quaternion::Euler(degrees));
}

void Transform::TurnInWorld(float degrees, Vector3 axis) {
    SetRotation(Quaternion::AngleAxis(degrees, axis) * Rotation());
}

void Transform::TurnAround(Vector3 point, Vector3 axis, float degrees) {
    const Quaternion turn = Quaternion::AngleAxis(degrees, axis);
    // Both arguments are worked out before SetPlace changes anything. Half a turn about the y axis
    // through the origin takes x = 2 to x = -2.
    SetPlace(point + turn * (Position() - point), turn * Rotation());
}

// Stopping at an outdated transform saves walking the tree again for each of several changes.
// `isListed` keeps a watch from being listed twice.
void Transform::Changed() {
    if (outdated)
        return;
    outdated = true;
    for (TransformWatch* watch = watches; watch; watch = watch->next)
        if (!std::exchange(watch->isListed, true))
            watch->moved.push_back(watch);
    for (SceneObject* child : object.children)
        child->transform.Changed();
}

// Asking the parent first keeps the rule that nothing up to date lies below something outdated.
// Several changes between two questions raise `version` just once.
void Transform::Update() const {
    if (!outdated)
        return;
    const Matrix local = Matrix::Place(position, rotation, scale);
    if (const Transform* parent = Parent()) {
        world = parent->World() * local;
        worldRotation = parent->Rotation() * rotation;
    } else {
        world = local;
        worldRotation = rotation;
    }
    outdated = false;
    ++version;
}

TransformWatch::TransformWatch(Component& follower, std::vector<TransformWatch*>& moved)
    : follower(follower), moved(moved), next(std::exchange(follower.transform.watches, this)) {
    Reset();
}

TransformWatch::~TransformWatch() {
    // `link` points at the pointer to be changed, so the first watch needs no special case.
    TransformWatch** link = &follower.transform.watches;
    while (*link != this)
        link = &(*link)->next;
    *link = next;
    if (isListed)
        std::erase(moved, this);
}

void TransformWatch::Reset() {
    isListed = false;
    // Only a transform that is up to date tells of its next change.
    follower.transform.Update();
}
