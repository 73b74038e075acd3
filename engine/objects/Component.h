#pragma once

#include <functional>
#include <string_view>
#include <type_traits>

#include "engine/classes/ClassTable.h"
#include "engine/classes/Invoke.h"
#include "engine/classes/Ref.h"
#include "engine/objects/Replica.h"

class Routine;
class RoutineHandle;
class SceneObject;
class Transform;
template <class T>
class ClassOf;

/// One behaviour of a scene object. Derive a class, give it a `Describe`, and override the hooks it needs;
/// a hook that a class does not override costs nothing.
///
/// A disabled component and an inactive object get no frame, late or physics steps. Direct calls, messages,
/// events and delayed calls still reach them.
class Component : public Referable {
public:
    ~Component() override;

    SceneObject& object;
    Transform& transform;

    const ClassTable& Class() const final { return *table; }
    std::string Path() const final;

    /// The component's own switch; it works only while the object is active too.
    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool on);
    /// Enabled, and the object is active too.
    bool IsOn() const { return on; }

    /// Takes only this component off its object; as for objects, no reference finds it any more.
    void Destroy();

    /// Calls a method once after some seconds of game time, also when the object is inactive by then.
    template <class T, class R>
    void Delay(float seconds, R (T::*method)()) {
        DelayCall(seconds, -1, MethodKey::Of(method), CallTo(method));
    }
    /// Calls a method after `first` seconds and then every `every` seconds.
    template <class T, class R>
    void Repeat(float first, float every, R (T::*method)()) {
        DelayCall(first, every, MethodKey::Of(method), CallTo(method));
    }
    template <class T, class R>
    void CancelDelays(R (T::*method)()) {
        CancelCalls(MethodKey::Of(method));
    }

    /// Runs a routine up to its first wait, and on from there until it ends, or this component is destroyed,
    /// or its object deactivated. On an inactive object it only logs that it can't.
    RoutineHandle Start(Routine routine);
    void StopRoutines();

    /// This player owns the object, by the view on it or the nearest one above. Without any, it is mine.
    bool IsMine() const;
    /// Calls a method that `Describe` names as remote on this object, for some of the room's players. A call
    /// to all has run here when this returns; one that this player may not make is neither sent nor run.
    template <class T, class R, class... P>
    void Call(const Receivers& to, R (T::*method)(P...), std::type_identity_t<P>... arguments) {
        CallRemote(to, MethodKey::Of(method), {Value(arguments)...});
    }

protected:
    Component();

    /// The object is complete; others of the same scene or template may not have been created yet.
    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    /// Of an object that was created for the whole room, with what its creator passed.
    virtual void OnNetworkCreated(const ValueList& /*data*/) {}
    /// Once, before the first step, never inside the call that created this.
    virtual void OnFirstFrame() {}
    virtual void OnPhysicsStep() {}
    virtual void OnFrame() {}
    /// After animation and inverse kinematics, before drawing.
    virtual void OnLateFrame() {}
    virtual void OnDisabled() {}
    /// References to this read none already.
    virtual void OnDestroyed() {}

    /// Seconds of game time that this frame, or this physics step, covers.
    static float FrameTime();

private:
    friend class HookList;
    friend class Index;
    friend class Lifecycle;
    friend class Network;
    friend class Routines;
    friend class SceneObject;
    template <class T>
    friend class ClassOf;

    template <class T>
    static constexpr unsigned HooksOf();

    template <class T, class R>
    std::function<void()> CallTo(R (T::*method)()) {
        return [self = static_cast<T*>(this), method] { Invoke(*self, method); };
    }
    void DelayCall(float first, float every, const MethodKey& key, std::function<void()> call);
    void CancelCalls(const MethodKey& key);
    void CallRemote(const Receivers& to, const MethodKey& key, const ValueList& arguments);

    /// Enabled, on an active object, in a scene, and not about to go.
    bool ShouldBeOn() const;

    const ClassTable* table = nullptr;
    bool enabled = true;
    // What the lifecycle has done with this component so far.
    bool created = false;
    bool isBeingCreated = false;
    bool on = false;
    bool hadFirstFrame = false;
    bool isDying = false;
    /// Grows with every time this is switched on.
    unsigned turn = 0;
    int routines = 0;
    std::size_t indexPlace = 0;
    std::uint64_t number = 0;
};

/// The hooks of frames and steps, as `ClassTable::Hooks` has them.
enum Hook : unsigned { FirstFrameHook = 1, PhysicsStepHook = 2, FrameHook = 4, LateFrameHook = 8 };

// A hook that a class overrides is either declared elsewhere than here or, being private there, can't be
// named from here. Both mean the same.
template <class T>
constexpr unsigned Component::HooksOf() {
    using Inherited = void (Component::*)();
    unsigned hooks = FirstFrameHook | PhysicsStepHook | FrameHook | LateFrameHook;
    if constexpr (requires { requires std::is_same_v<decltype(&T::OnFirstFrame), Inherited>; })
        hooks &= ~FirstFrameHook;
    if constexpr (requires { requires std::is_same_v<decltype(&T::OnPhysicsStep), Inherited>; })
        hooks &= ~PhysicsStepHook;
    if constexpr (requires { requires std::is_same_v<decltype(&T::OnFrame), Inherited>; })
        hooks &= ~FrameHook;
    if constexpr (requires { requires std::is_same_v<decltype(&T::OnLateFrame), Inherited>; })
        hooks &= ~LateFrameHook;
    return hooks;
}
