#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/HookList.h"

class Index;
class Routines;
class SceneObject;

/// Runs the hooks of a game's components at the right times, and frees what was destroyed.
class Lifecycle {
public:
    Lifecycle(Index& index, Routines& routines);
    ~Lifecycle();

    /// To be called after a change that decides who is on: runs the hooks that are due on these objects and
    /// all below them. Every OnCreated comes before the first OnEnabled.
    void Refresh(std::span<SceneObject* const> tops);
    void Refresh(SceneObject& top);
    void Refresh(Component& component);

    /// Runs the first-frame hooks that are due. Repeated hooks begin only after it.
    void RunFirstFrames();
    void RunPhysicsStep() { physicsStep.Run(&Component::OnPhysicsStep, "OnPhysicsStep"); }
    /// The physics-step hook of classes that run while the game is paused.
    void RunRealPhysicsStep() { realPhysicsStep.Run(&Component::OnPhysicsStep, "OnPhysicsStep"); }
    void RunFrame() { frame.Run(&Component::OnFrame, "OnFrame"); }
    void RunLateFrame() { lateFrame.Run(&Component::OnLateFrame, "OnLateFrame"); }

    /// Disable hooks run inside this call, then all references read none; `FreeDestroyed` does the rest.
    void Destroy(SceneObject& top);
    void Destroy(Component& component);
    /// Runs the destroy hooks and frees the memory. What these hooks destroy waits for the next call.
    void FreeDestroyed();
    bool HasDestroyed() const { return !objects.empty() || !components.empty(); }

private:
    void Refresh(std::vector<Component*>& all);
    void SwitchOff(Component& component);
    void SwitchOn(Component& component);
    void Join(Component& component);
    void Bury(SceneObject& top);

    Index& index;
    Routines& routines;

    std::vector<Component*> waitingForFirstFrame;
    HookList physicsStep, realPhysicsStep, frame, lateFrame;

    // Destroyed, but their methods may still be running.
    std::vector<std::unique_ptr<SceneObject>> objects;
    std::vector<std::unique_ptr<Component>> components;
};
