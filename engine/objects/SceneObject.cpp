/*
 * Keeps the tree of objects and their components in order, and passes on what follows from a
 * change. Objects with a scene report names, tags and new components to the index, and changes of
 * activity to the lifecycle, which runs the hooks; objects of templates have no scene and skip
 * both. An object stands either in its parent's list of children or in its scene's roots, and
 * Siblings picks the right one. Changes to that place go through Detach, a new parent or scene,
 * and a new entry in Siblings, in this order.
 */
#include "engine/objects/SceneObject.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Game.h"
#include "engine/content/Scenes.h"
#include "engine/log/Log.h"
#include "engine/objects/Contain.h"
#include "engine/objects/Index.h"
#include "engine/objects/Lifecycle.h"
#include "engine/objects/Scene.h"
#include "engine/time/Delays.h"

namespace {

/// The object for which a component is being made.
thread_local SceneObject* receiving = nullptr;

/// What is left of a scale below another one; a parent without any extent leaves it as it is.
float Share(float size, float above) { return above == 0 ? size : size / above; }

}  // namespace

void SceneObject::Describe(ClassOf<SceneObject>& it) {
    it.Method("SetActive", &SceneObject::SetActive);
    it.Method("Destroy", &SceneObject::Destroy);
    it.Method("DestroyAfter", &SceneObject::DestroyAfter);
}

std::unique_ptr<SceneObject> SceneObject::Loose(std::string name) {
    return std::unique_ptr<SceneObject>(new SceneObject(std::move(name)));
}

SceneObject& SceneObject::AddLoose(std::unique_ptr<SceneObject> child) {
    child->parent = this;
    children.push_back(child.get());
    return *child.release();
}

// The lists hold plain pointers but own what they point to. Deleting a child frees all below it in
// turn.
SceneObject::~SceneObject() {
    for (const Component* component : components)
        delete component;
    for (const SceneObject* child : children)
        delete child;
}

SceneObject& SceneObject::Receiving() {
    if (!receiving)
        throw std::logic_error("a component can only be made by SceneObject::Add");
    return *receiving;
}

// The address of the index tells games apart. An object without a scene passes in whichever game
// is current.
Game& SceneObject::OwnGame() const {
    Game* const current = Game::Current();
    if (!current || (scene && &scene->index != &current->index))
        throw std::logic_error(Path() + " is in another game than the current one; go there by Game::Do");
    return *current;
}

void SceneObject::SetName(std::string newName) {
    // Asked before the change, so that in the wrong game it throws and the old name stays.
    Index& index = OwnGame().index;
    name = std::move(newName);
    if (scene)
        index.Update(*this);
}

void SceneObject::SetTag(std::string newTag) {
    Index& index = OwnGame().index;
    tag = std::move(newTag);
    if (scene)
        index.Update(*this);
}

std::string SceneObject::Path() const { return (parent ? parent->Path() : "") + "/" + name; }

void SceneObject::SetActive(bool active) {
    if (activeSelf == active)
        return;
    Lifecycle& lifecycle = OwnGame().lifecycle;
    activeSelf = active;
    // Below an inactive parent only the switch is remembered, as nothing changes for the hooks
    // until the parent comes on.
    if (scene && (!parent || parent->IsActive()))
        lifecycle.Refresh(*this);
}

void SceneObject::Destroy() { OwnGame().lifecycle.Destroy(*this); }

void SceneObject::DestroyAfter(float seconds) {
    OwnGame().delays.Add(*this, seconds, -1, MethodKey::Of(&SceneObject::Destroy), [this] { Destroy(); });
}

Ref<SceneObject> SceneObject::Root() {
    SceneObject* top = this;
    while (top->parent)
        top = top->parent;
    return top;
}

void SceneObject::SetParent(Ref<SceneObject> newParent, Keep keep) {
    if (!Exists())
        return;
    // All checks come before the first change, so a refused move leaves the object where it was.
    SceneObject* const target = newParent.Get();
    for (const SceneObject* above = target; above; above = above->parent)
        if (above == this)
            throw std::invalid_argument(Path() + " can't go below itself");
    if (!target && !scene)
        throw std::invalid_argument(Path() + " belongs to a template and can't stand alone");
    // Compares only whether each has a scene; a move between two different scenes is fine.
    if (target && !target->scene != !scene)
        throw std::invalid_argument(Path() + " and " + target->Path() + ": a template and a scene can't share objects");
    if (target == parent)
        return;

    // Read before the object leaves its old parent, on which these values depend.
    const Vector3 position = transform.Position(), size = transform.WorldScale();
    const Quaternion rotation = transform.Rotation();
    Detach();
    parent = target;
    if (target && target->scene)
        MoveTo(*target->scene);
    Siblings().push_back(this);
    transform.Changed();
    if (keep == Keep::World) {
        transform.SetPlace(position, rotation);
        const Vector3 above = target ? target->transform.WorldScale() : Vector3::One;
        // Undoes the new parent's scale: a size of 2 below a scale of 4 becomes 0.5. Where the
        // parent's scale is 0 there is nothing to divide by, and the size stays 2.
        transform.SetLocalScale({Share(size.x, above.x), Share(size.y, above.y), Share(size.z, above.z)});
    }
    // The new parent may be active where the old one was not, or the other way round.
    if (scene)
        OwnGame().lifecycle.Refresh(*this);
}

void SceneObject::MoveToFirst() {
    if (!Exists() || (!parent && !scene))
        return;
    std::vector<SceneObject*>& siblings = Siblings();
    const auto place = std::ranges::find(siblings, this);
    // The others keep their order: moving C to the front of A, B, C gives C, A, B.
    std::rotate(siblings.begin(), place, place + 1);
}

void SceneObject::Persist() {
    if (!Exists())
        return;
    if (!scene)
        throw std::invalid_argument(Path() + " belongs to a template and can't stand alone");
    if (parent)
        SetParent({});
    // Must come before MoveTo, because Siblings finds the list to leave through the old scene.
    Detach();
    MoveTo(OwnGame().scenes.Persistent());
    Siblings().push_back(this);
}

Ref<SceneObject> SceneObject::FindChild(std::string_view path) const {
    // For "Head/Barrel" this is 4, and the rest after the slash is searched below the child Head.
    // Without a slash it is the whole length. If one Head has no Barrel, the loop goes on to the
    // next child of that name.
    const std::size_t end = std::min(path.find('/'), path.size());
    for (SceneObject* child : children) {
        if (child->name != path.substr(0, end))
            continue;
        if (end == path.size())
            return child;
        if (Ref<SceneObject> found = child->FindChild(path.substr(end + 1)))
            return found;
    }
    return {};
}

Component& SceneObject::Add(const ClassTable& table) {
    if (!table.Make)
        throw std::invalid_argument("a " + table.Name() + " can't be made; it is only there to be built upon");
    // The constructor finds its object through this variable. The former value is put back, also
    // after an exception, because a constructor may itself add components elsewhere.
    SceneObject* const before = std::exchange(receiving, this);
    std::unique_ptr<Referable> made;
    try {
        made.reset(table.Make());
    } catch (...) {
        receiving = before;
        throw;
    }
    receiving = before;
    Component& component = dynamic_cast<Component&>(*made.release());
    component.table = &table;
    components.push_back(&component);
    // The component is already in the object's list and enters the index before Refresh, so its
    // OnCreated can find it by either way.
    if (scene) {
        OwnGame().index.Add(component);
        OwnGame().lifecycle.Refresh(component);
    }
    return component;
}

int SceneObject::Send(std::string_view method, const Value& argument) {
    int count = 0;
    // The list as it is now: a method may add or remove components.
    for (const Ref<Component>& component : Components()) {
        if (!component || !component->Class().HasMethod(method))
            continue;
        // A method that takes the argument is preferred; failing that, one without arguments is
        // called and the argument is dropped.
        std::span<const Value> given(&argument, argument.IsNone() ? 0 : 1);
        const Method* found = component->Class().FindMethod(method, given);
        if (!found)
            found = component->Class().FindMethod(method, given = {});
        if (!found) {
            LogError(component->Path() + ": " + std::string(method) + " can't take a " + argument.KindName());
            continue;
        }
        // Counted before the call, so a method that fails inside still counts.
        ++count;
        Contain(*component, found->name.c_str(), [&] { found->Call(component->Whole(), given); });
    }
    return count;
}

int SceneObject::Broadcast(std::string_view method, const Value& argument) {
    int count = Send(method, argument);
    // The children are listed after Send, so those its methods added are reached too; those
    // destroyed along the way read none and are skipped.
    for (const Ref<SceneObject>& child : Children())
        if (child)
            count += child->Broadcast(method, argument);
    return count;
}

// Needs a parent or a scene; a loose object at the top has neither, so callers rule that out
// first.
std::vector<SceneObject*>& SceneObject::Siblings() { return parent ? parent->children : scene->roots; }

// The scene stays set: with the parent gone, Siblings then means the roots of that scene.
void SceneObject::Detach() {
    if (parent || scene)
        std::erase(Siblings(), this);
    parent = nullptr;
}

// The index needs no word of this, since its entries don't hold the scene.
void SceneObject::MoveTo(Scene& other) {
    scene = &other;
    for (SceneObject* child : children)
        child->MoveTo(other);
}

// An object's own components come before those of its children, depth first. Among equal ranks
// this is the order in which hooks run.
void SceneObject::CollectComponents(std::vector<Component*>& all) const {
    all.insert(all.end(), components.begin(), components.end());
    for (const SceneObject* child : children)
        child->CollectComponents(all);
}
