/*
 * Makes new objects in two stages. First a loose tree is built, empty or as a copy, where no scene
 * knows it yet. Then Enter gives it to a scene, places and prepares it while its hooks are held
 * back, and lets the lifecycle refresh it last. During a copy each original's Life points to its
 * copy, which is how references inside the tree can be led over to the new one.
 */
#include "engine/objects/Create.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Game.h"
#include "engine/content/Scenes.h"
#include "engine/objects/Lifecycle.h"
#include "engine/objects/Scene.h"

namespace {

struct Pair {
    const Component* original;
    Component* copy;
};

/// Copies the tree without the values of its components, which may refer to parts that come later.
std::unique_ptr<SceneObject> CopyShape(const SceneObject& original, std::vector<Pair>& components) {
    std::unique_ptr<SceneObject> copy = SceneObject::Loose(original.Name());
    copy->SetTag(original.Tag());
    copy->layer = original.layer;
    copy->SetActive(original.IsActiveSelf());
    const Transform& place = original.transform;
    copy->transform.SetLocalPlace(place.LocalPosition(), place.LocalRotation(), place.LocalScale());
    original.Life()->copy = copy.get();
    for (const Ref<Component>& component : original.Components()) {
        // Added in the original's order, which Counterpart relies on.
        Component& made = copy->Add(component->Class());
        made.SetEnabled(component->IsEnabled());
        component->Life()->copy = &made;
        components.push_back({component.Get(), &made});
    }
    for (const Ref<SceneObject>& child : original.Children())
        copy->AddLoose(CopyShape(*child, components));
    return copy;
}

// Walks the original, not the copy, so it also works after a copy that failed halfway.
void ForgetCopies(const SceneObject& original) {
    original.Life()->copy = nullptr;
    for (const Ref<Component>& component : original.Components())
        component->Life()->copy = nullptr;
    for (const Ref<SceneObject>& child : original.Children())
        ForgetCopies(*child);
}

}  // namespace

/// Keeps the hooks of a new object back while it is prepared.
class Creation {
public:
    explicit Creation(SceneObject& object) : object(object) { object.isWaiting = true; }
    ~Creation() { object.isWaiting = false; }

private:
    SceneObject& object;
};

namespace {

Ref<SceneObject> Enter(std::unique_ptr<SceneObject> object, const Placing& placing) {
    Game& game = *Game::Current();
    SceneObject* const parent = placing.parent.Get();
    if (parent && !parent->GetScene())
        throw std::invalid_argument(parent->Path() + " is a template; nothing can be created below it");
    // A parent decides the scene, even if another one is active.
    Scene& scene = parent ? *parent->GetScene() : game.scenes.Active();
    SceneObject& entered = scene.Take(std::move(object), parent);
    // If placing or preparing throws, the half-made object is destroyed and the caller gets the
    // error. The Creation has ended by then, so isWaiting is false again.
    try {
        const Creation creation(entered);
        if (placing.position)
            entered.transform.SetPosition(*placing.position);
        if (placing.rotation)
            entered.transform.SetRotation(*placing.rotation);
        if (placing.prepare)
            placing.prepare(entered);
    } catch (...) {
        entered.Destroy();
        throw;
    }
    // Must come after the block above: the Creation is gone, and position, rotation and prepare
    // have been applied, so the hooks find the object complete.
    game.lifecycle.Refresh(entered);
    return entered;
}

}  // namespace

std::unique_ptr<SceneObject> CopyLoose(const SceneObject& original) {
    if (!original.Exists())
        throw std::invalid_argument(original.Path() + " is destroyed and can't be copied");
    // Clears the copy pointers on every way out, also when copying throws. Left set, they would
    // make a later copy refer to objects of this one.
    struct Forgetting {
        const SceneObject& original;
        ~Forgetting() { ForgetCopies(original); }
    } const forgetting{original};
    std::vector<Pair> components;
    std::unique_ptr<SceneObject> copy = CopyShape(original, components);
    // Only now, with the whole tree built, can fields be copied: a component at the top may refer
    // to one on a child, whose copy doesn't exist before CopyShape has returned.
    for (const auto& [from, to] : components)
        to->Class().CopyFields(to->Whole(), from->Whole());
    return copy;
}

Ref<SceneObject> Create(const SceneObject& original, const Placing& placing) {
    std::unique_ptr<SceneObject> copy = CopyLoose(original);
    // Only the top is renamed, children keep their names. A copy of "Gate(Clone)" becomes
    // "Gate(Clone)(Clone)".
    copy->SetName(original.Name() + "(Clone)");
    return Enter(std::move(copy), placing);
}

Ref<SceneObject> CreateEmpty(std::string name, const Placing& placing) {
    return Enter(SceneObject::Loose(std::move(name)), placing);
}

Component& Counterpart(const Component& original, const SceneObject& copy) {
    const auto components = original.object.Components();
    const auto place = std::ranges::find(components, &original, [](const auto& one) { return one.Get(); });
    // Matches by position alone: the third component of the original gives at(2) on the copy. If
    // the copy has fewer, at() throws.
    return *copy.Components().at(static_cast<std::size_t>(place - components.begin()));
}
