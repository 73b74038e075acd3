/*
 * Turns changes of activity into hook calls on components, and takes destroyed things apart in two
 * stages. The public Refresh calls gather components into one list, which is switched off, created
 * and switched on in three passes. Whoever comes on waits for its first frame and joins the lists
 * of repeated hooks after that. Destroy unlinks things and ends their life at once but keeps their
 * memory, which FreeDestroyed releases after the destroy hooks. Hooks may call back into this
 * class, so state is set before a hook runs and looked at again after it.
 */
#include "engine/objects/Lifecycle.h"

#include <algorithm>
#include <stdexcept>

#include "engine/objects/Contain.h"
#include "engine/objects/Index.h"
#include "engine/objects/Scene.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routines.h"

namespace {

bool IsInPlay(const SceneObject& object) { return object.GetScene() && object.IsActive(); }

int Rank(const Component* component) { return component->Class().Rank(); }

// The sort is stable, so components of equal rank keep the order in which they came.
void SortByRank(std::vector<Component*>& all) {
    if (!std::ranges::is_sorted(all, {}, Rank))
        std::ranges::stable_sort(all, {}, Rank);
}

}  // namespace

Lifecycle::Lifecycle(Index& index, Routines& routines) : index(index), routines(routines) {}

Lifecycle::~Lifecycle() = default;

void Lifecycle::Refresh(std::span<SceneObject* const> tops) {
    std::vector<Component*> all;
    for (const SceneObject* top : tops)
        top->CollectComponents(all);
    Refresh(all);
}

void Lifecycle::Refresh(SceneObject& top) {
    SceneObject* const tops[] = {&top};
    Refresh(tops);
}

void Lifecycle::Refresh(Component& component) {
    std::vector<Component*> all{&component};
    Refresh(all);
}

void Lifecycle::Refresh(std::vector<Component*>& all) {
    // Every hook may change what the others' objects are, so each is judged right before its own.
    SortByRank(all);
    for (Component* component : all)
        if (!component->ShouldBeOn())
            SwitchOff(*component);
    for (Component* component : all)
        if (!component->created && component->Exists() && IsInPlay(component->object)) {
            // Both are set before the hook: a Refresh from inside OnCreated then neither runs it
            // again nor switches the component on before it has returned. The last pass below does
            // that afterwards.
            component->created = component->isBeingCreated = true;
            Contain(*component, "OnCreated", [&] { component->OnCreated(); });
            component->isBeingCreated = false;
        }
    for (Component* component : all)
        if (component->created && !component->isBeingCreated && component->ShouldBeOn())
            SwitchOn(*component);
}

// Routines end only if the component or its object is gone, dying or out of play. One that is
// merely disabled on an active object keeps them.
void Lifecycle::SwitchOff(Component& component) {
    if (component.on) {
        component.on = false;
        Contain(component, "OnDisabled", [&] { component.OnDisabled(); });
    }
    if (!component.Exists() || component.isDying || !IsInPlay(component.object))
        routines.StopAllOf(component);
}

void Lifecycle::SwitchOn(Component& component) {
    if (component.on)
        return;
    component.on = true;
    // OnEnabled may switch the component off and on again. The inner call then raises turn from 1
    // to 2 and joins it; the outer call still holds 1 and leaves it at that, so it isn't listed
    // twice.
    const unsigned turn = ++component.turn;
    Contain(component, "OnEnabled", [&] { component.OnEnabled(); });
    if (component.on && component.turn == turn)
        Join(component);
}

void Lifecycle::Join(Component& component) {
    const unsigned hooks = component.Class().Hooks();
    if (!component.hadFirstFrame) {
        if (hooks != 0)
            waitingForFirstFrame.push_back(&component);
        return;
    }
    if (hooks & PhysicsStepHook)
        (component.Class().RunsWhilePaused() ? realPhysicsStep : physicsStep).Add(component);
    if (hooks & FrameHook)
        frame.Add(component);
    if (hooks & LateFrameHook)
        lateFrame.Add(component);
}

void Lifecycle::RunFirstFrames() {
    std::vector<Component*> due;
    // Whoever comes on during these hooks lands in the emptied list and waits for the next call.
    due.swap(waitingForFirstFrame);
    SortByRank(due);
    for (Component* component : due) {
        // Whoever is off again comes back when switched on; then it may even be in here twice.
        if (!component->on || component->hadFirstFrame)
            continue;
        // Set before the hook, so that a component switched off and on inside it joins the
        // repeated hooks instead of waiting for a second first frame.
        component->hadFirstFrame = true;
        const unsigned turn = component->turn;
        Contain(*component, "OnFirstFrame", [&] { component->OnFirstFrame(); });
        if (component->on && component->turn == turn)
            Join(*component);
    }
}

void Lifecycle::Destroy(SceneObject& top) {
    if (!top.Exists() || top.isDying)
        return;
    if (!top.scene && !top.parent)
        throw std::invalid_argument(top.Path() + " is a template, which can't be destroyed");
    // This alone makes IsActive false for the object and all below it, so the Refresh switches
    // them all off while references to them can still be read.
    top.isDying = true;
    Refresh(top);
    if (!top.Exists())
        return;  // a hook destroyed something above
    // It keeps its parent: a method that still runs may ask where it is.
    std::erase(top.Siblings(), &top);
    // Must follow the erase: for an object without a parent, Siblings goes through the scene,
    // which Bury clears.
    Bury(top);
    objects.emplace_back(&top);
}

void Lifecycle::Destroy(Component& component) {
    if (!component.Exists() || component.isDying)
        return;
    component.isDying = true;
    Refresh(component);
    if (!component.Exists())
        return;
    index.Remove(component);
    // Otherwise the object's destructor would delete the component as well.
    std::erase(component.object.components, &component);
    component.EndLife();
    components.emplace_back(&component);
}

// The lists of children and components stay filled: FreeDestroyed still collects from them, and
// the destructor frees by them.
void Lifecycle::Bury(SceneObject& top) {
    for (Component* component : top.components) {
        index.Remove(*component);
        component->EndLife();
    }
    for (SceneObject* child : top.children)
        Bury(*child);
    index.Remove(top);
    top.scene = nullptr;
    top.EndLife();
}

void Lifecycle::FreeDestroyed() {
    if (!HasDestroyed())
        return;
    // Taken out first, so that whatever the destroy hooks destroy goes into fresh lists. The
    // memory is freed when these locals end, after the clean-up at the bottom; componentsNow goes
    // before objectsNow.
    const auto objectsNow = std::exchange(objects, {});
    const auto componentsNow = std::exchange(components, {});
    std::vector<Component*> all;
    for (const auto& component : componentsNow)
        all.push_back(component.get());
    for (const auto& object : objectsNow)
        object->CollectComponents(all);
    // What was never in play had no OnCreated and gets no OnDestroyed either.
    for (Component* component : all)
        if (component->created)
            Contain(*component, "OnDestroyed", [&] { component->OnDestroyed(); });

    // Nothing may look at their memory from here on.
    routines.EndOrphans();
    // Living components that are off go too; SwitchOn queues them again.
    std::erase_if(waitingForFirstFrame, [](const Component* component) { return !component->on; });
    for (HookList* list : {&physicsStep, &realPhysicsStep, &frame, &lateFrame})
        list->DropSwitchedOff();
}
