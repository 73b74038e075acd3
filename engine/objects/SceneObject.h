#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/classes/ClassOf.h"
#include "engine/objects/Cast.h"
#include "engine/objects/Component.h"
#include "engine/objects/Transform.h"

class Game;
class Scene;

/// Whether a search also looks at inactive objects.
enum class Inactive { Skip, Include };

/// A thing in a scene: a name, a place, children, and components that make it what it is.
///
/// Objects come into being through `Create` (Create.h), scenes and templates. What a template holds are
/// objects too: they can be read and changed, but their hooks never run.
class SceneObject : public Referable {
public:
    Transform transform;
    /// 0 to 31; what the numbers mean stands in the table of layers.
    int layer = 0;
    /// The same for all players in a room; 0 for what each of them has alone.
    int sharedNumber = 0;

    const std::string& Name() const { return name; }
    void SetName(std::string name);
    /// A word for a group of objects; empty for most.
    const std::string& Tag() const { return tag; }
    void SetTag(std::string tag);
    /// "/Base/Gate/Left door", for messages and look-ups.
    std::string Path() const override;

    /// The object's own switch. It works only while all objects above are active too.
    void SetActive(bool active);
    bool IsActiveSelf() const { return activeSelf; }
    bool IsActive() const { return activeSelf && !isWaiting && !isDying && (!parent || parent->IsActive()); }
    /// Its disable hooks run because it is being destroyed, or it is gone.
    bool IsDying() const { return isDying; }

    /// From this call on every reference reads none and no search finds it, nor anything below it.
    void Destroy();
    void DestroyAfter(float seconds);

    Ref<SceneObject> Parent() const { return parent; }
    Ref<SceneObject> Root();
    /// Keeps the place in the world, or takes over the local place as if it had been below the new parent.
    enum class Keep { World, Local };
    void SetParent(Ref<SceneObject> parent, Keep keep = Keep::World);
    void MoveToFirst();
    /// Lets it live on when its scene ends. Whatever has a parent leaves it for that.
    void Persist();
    std::size_t ChildCount() const { return children.size(); }
    Ref<SceneObject> Child(std::size_t index) const { return children.at(index); }
    /// The children as they are now; the list stays as it is while they come and go.
    std::vector<Ref<SceneObject>> Children() const { return {children.begin(), children.end()}; }
    /// A child by name, or one further down by path: "Head/Barrel". Inactive ones are found too.
    Ref<SceneObject> FindChild(std::string_view path) const;

    // Components, by class, base class or interface. The object itself always counts.
    template <class T>
    Ref<T> Add() {
        return Cast<T>(Add(TableOf<T>()));
    }
    template <class T>
    Ref<T> Get() const {
        for (Component* component : components)
            if (Ref<T> found = Cast<T>(*component))
                return found;
        return {};
    }
    template <class T>
    std::vector<Ref<T>> GetAll() const {
        std::vector<Ref<T>> found;
        Collect(found);
        return found;
    }
    /// On this object or the nearest one above that has it.
    template <class T>
    Ref<T> GetAbove(Inactive inactive = Inactive::Skip) const {
        for (const SceneObject* at = this; at; at = at->parent)
            if (at == this || at->activeSelf || inactive == Inactive::Include)
                if (Ref<T> found = at->Get<T>())
                    return found;
        return {};
    }
    /// On this object or the first one below, depth first.
    template <class T>
    Ref<T> GetBelow(Inactive inactive = Inactive::Skip) const {
        if (Ref<T> found = Get<T>())
            return found;
        for (const SceneObject* child : children)
            if (child->activeSelf || inactive == Inactive::Include)
                if (Ref<T> found = child->GetBelow<T>(inactive))
                    return found;
        return {};
    }
    template <class T>
    std::vector<Ref<T>> GetAllBelow(Inactive inactive = Inactive::Skip) const {
        std::vector<Ref<T>> found;
        CollectBelow(found, inactive);
        return found;
    }
    Component& Add(const ClassTable& table);
    std::vector<Ref<Component>> Components() const { return {components.begin(), components.end()}; }

    /// Calls the method of this name on every component that has one for this argument; returns how many had.
    int Send(std::string_view method, const Value& argument = {});
    /// The same for this object and all below it.
    int Broadcast(std::string_view method, const Value& argument = {});

    /// The scene it belongs to; none for objects of templates.
    Scene* GetScene() const { return scene; }
    /// Grows from object to object in the order of their creation.
    std::uint64_t Number() const { return number; }

    const ClassTable& Class() const override { return TableOf<SceneObject>(); }
    static void Describe(ClassOf<SceneObject>& it);

    /// One outside of all scenes, as templates are made of.
    static std::unique_ptr<SceneObject> Loose(std::string name);
    SceneObject& AddLoose(std::unique_ptr<SceneObject> child);
    ~SceneObject() override;

private:
    friend class Index;
    friend class Lifecycle;
    friend class Scene;
    friend class Transform;

    explicit SceneObject(std::string name) : transform(*this), name(std::move(name)) {}

    /// The object whose new component is being constructed.
    static SceneObject& Receiving();
    friend class Component;
    friend class Creation;
    /// The game it is in, which has to be the current one.
    Game& OwnGame() const;

    std::vector<SceneObject*>& Siblings();
    /// Leaves the lists of its parent or scene.
    void Detach();
    void MoveTo(Scene& other);
    void CollectComponents(std::vector<Component*>& all) const;

    template <class T>
    void Collect(std::vector<Ref<T>>& found) const {
        for (Component* component : components)
            if (Ref<T> match = Cast<T>(*component))
                found.push_back(match);
    }
    template <class T>
    void CollectBelow(std::vector<Ref<T>>& found, Inactive inactive) const {
        Collect(found);
        for (const SceneObject* child : children)
            if (child->activeSelf || inactive == Inactive::Include)
                child->CollectBelow(found, inactive);
    }

    std::string name;
    std::string tag;
    bool activeSelf = true;
    /// Its hooks wait until whoever creates it has set what they need.
    bool isWaiting = false;
    bool isDying = false;
    SceneObject* parent = nullptr;
    std::vector<SceneObject*> children;
    std::vector<Component*> components;
    Scene* scene = nullptr;
    std::uint64_t number = 0;
    std::size_t indexPlace = 0;
};
