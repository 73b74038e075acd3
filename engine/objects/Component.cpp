/*
 * Passes what a component asks for on to the services of the game that its object belongs to:
 * switching and destruction to the lifecycle, timed calls to the delays, coroutines to the
 * routines. Ownership and remote calls go through a Replica found from the object instead.
 */
#include "engine/objects/Component.h"

#include <stdexcept>

#include "engine/Game.h"
#include "engine/objects/Lifecycle.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Delays.h"
#include "engine/time/Routines.h"

Component::Component() : object(SceneObject::Receiving()), transform(object.transform) {}

Component::~Component() = default;

std::string Component::Path() const { return object.Path() + ":" + table->Name(); }

void Component::SetEnabled(bool on) {
    if (enabled == on)
        return;
    Lifecycle& lifecycle = object.OwnGame().lifecycle;
    enabled = on;
    // Outside a scene only the flag is stored. CopyShape in Create.cpp counts on that: a copy
    // takes over its switches first and is refreshed once it has entered a scene.
    if (object.GetScene())
        lifecycle.Refresh(*this);
}

void Component::Destroy() { object.OwnGame().lifecycle.Destroy(*this); }

bool Component::ShouldBeOn() const {
    return enabled && !isDying && Exists() && object.GetScene() && object.IsActive();
}

void Component::DelayCall(float first, float every, const MethodKey& key, std::function<void()> call) {
    object.OwnGame().delays.Add(*this, first, every, key, std::move(call));
}

void Component::CancelCalls(const MethodKey& key) { object.OwnGame().delays.Cancel(*this, key); }

RoutineHandle Component::Start(Routine routine) {
    return object.OwnGame().routines.Start(*this, std::move(routine));
}

void Component::StopRoutines() { object.OwnGame().routines.StopAllOf(*this); }

bool Component::IsMine() const {
    // Inactive ones count as well, so switching an object off doesn't change whose it is.
    const Ref<Replica> replica = object.GetAbove<Replica>(Inactive::Include);
    return !replica || replica->IsMine();
}

void Component::CallRemote(const Receivers& to, const MethodKey& key, const ValueList& arguments) {
    const Method* method = table->FindMethod(key);
    if (!method || !method->remote)
        throw std::logic_error(table->Name() + " calls a method that its Describe doesn't name as Remote");
    // Unlike IsMine this asks the object itself, not those above it.
    const Ref<Replica> replica = object.Get<Replica>();
    if (!replica)
        throw std::logic_error(object.Path() + " needs a NetworkView to call " + method->name);
    replica->SendCall(to, *method, arguments);
}

float Component::FrameTime() { return Game::Current()->clock.FrameTime(); }
