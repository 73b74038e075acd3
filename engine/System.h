#pragma once

/// A part of the engine that works in every frame: physics, sound, the room connection. It joins the game in
/// which it is made, for as long as it lives. A frame calls these in their order here, with the hooks of the
/// components between them.
class System {
public:
    System();
    virtual ~System();
    System(const System&) = delete;

    /// Messages of other players, input and tracked poses come in.
    virtual void Receive() {}
    /// After the physics-step hooks; contacts come after it.
    virtual void StepPhysics() {}
    /// After frame hooks, delayed calls and routines.
    virtual void Animate() {}
    /// Poses once more, as fresh as they can be, before limbs follow them.
    virtual void ReadPoses() {}
    virtual void SolveLimbs() {}
    /// After the late hooks: sound, layout, drawing.
    virtual void Present() {}
    /// The last of all: messages to other players go out.
    virtual void Send() {}
};
