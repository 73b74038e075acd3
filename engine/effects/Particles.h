#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/effects/EffectEnding.h"
#include "engine/effects/ParticleContacts.h"
#include "engine/objects/Event.h"

/// A source of sparks, smoke or flames, which shoots them along its forward axis. They move in game time,
/// drawn or not, and alike in every run. An effect of several kinds has the others on children: playing,
/// stopping and clearing reach all below.
class Particles : public Component, public ParticleSettings {
public:
    static void Describe(ClassOf<Particles>& it);

    bool playsWhenEnabled = true;
    EffectEnding ending = EffectEnding::Stay;
    /// With a seed it plays alike each time and for every player; with 0 each time is another.
    int seed = 0;
    /// Those for `Entered`, 32 at most; triggers will do, and places may be empty.
    std::vector<Ref<Collider>> watched;
    /// The height in the world from which `softFloor` counts, for a source that doesn't stand on the ground.
    std::optional<float> floor;

    /// The last one is gone, here and below, and no more will come.
    Event<> Ended;
    /// Some have hit an object on the layers that they meet.
    Event<const ParticleTouch&> Touched;
    Event<const ParticleEntry&> Entered;

    /// Begins a round. Those that are alive stay, and a loop that runs goes on as it is.
    void Play();
    /// No more are born; the others live their lives.
    void Stop();
    /// Takes all away at once.
    void Clear();
    /// So many more, now, of this kind alone.
    void Emit(int count);

    /// Whether more will be born, here or below.
    bool IsEmitting() const;
    /// The same, or some are still alive.
    bool IsPlaying() const;

    std::span<const Particle> Alive() const { return alive; }
    /// From the space that they are in to the world.
    Matrix ToWorld() const { return space == Space::Local ? transform.World() : Matrix(); }

private:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateFrame() override;

    void Begin();
    void Reseed();
    void Advance(float seconds);
    void Move(std::span<Particle> some, float seconds, ParticleContacts& contacts) const;
    /// More will be born, or some are alive: of this kind alone.
    bool PlaysItself() const { return isEmitting || !alive.empty(); }
    /// As `IsPlaying`, for each frame.
    bool GoesOn();
    void EmitDue(float seconds, ParticleContacts& contacts);
    /// One more, from where the source stood at some moment. False when there is no room for it.
    bool Bear(Vector3 origin);
    void Tell(const ParticleContacts& contacts);
    /// The scale of the object, for what is given in the world's metres.
    float Scale() const;

    std::vector<Particle> alive;
    /// The one below that still played when they were last looked through.
    Ref<Particles> lasting;
    Random random{0};
    LayerMask layers = 0;
    bool isEmitting = false;
    /// It has begun, and `Ended` is still to come.
    bool isRunning = false;
    /// It hasn't had a frame since it began: whoever made it may still move it.
    bool isFresh = false;
    float time = 0;  // into the round
    float owed = 0;  // the part of a particle that is due
    Vector3 lastOrigin;
};
