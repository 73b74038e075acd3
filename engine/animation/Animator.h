#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Playhead.h"
#include "engine/objects/Component.h"

class Skeleton;

/// Moves the `Skeleton` on its object, or the first one below, as the model's moves say. The game tells it
/// what goes on by parameters, or names what to play:
///
///     animator->Set("Speed", 2.5f);
///     animator->Trigger("Attack");
///     animator->Play("Death");
///
/// Clips call methods on the components of this object: each event once, at any frame rate, drawn or not.
class Animator : public Component {
public:
    static void Describe(ClassOf<Animator>& it);

    /// Without any, it can still play the model's clips by name.
    MovesAsset moves;
    float speed = 1;
    /// Whether clips that travel take the object along; otherwise they play on the spot.
    bool travels = false;

    /// Other models may lack a parameter, so an unknown one is ignored, and reads as none.
    void Set(std::string_view parameter, const Value& value);
    Value Get(std::string_view parameter);
    /// It stays set until a transition uses it up.
    void Trigger(const std::string& parameter) { Set(parameter, true); }
    void ResetTrigger(const std::string& parameter) { Set(parameter, false); }
    /// All of them, to tell other players.
    const std::vector<Moves::Parameter>& Parameters();
    /// Whether a trigger was set since this was last asked, though a transition may have used it up.
    bool TakeTriggered(std::string_view parameter);

    /// A state or clip by name, from its start or from a share of it on, at once or blended in over some
    /// seconds. Returns false when there is none.
    bool Play(std::string_view name, float share = 0, float blend = 0);
    /// What a layer does now, by name.
    const std::string& State(int layer = 0);

    /// What each frame does.
    void Advance(float seconds);

private:
    friend class Animation;
    friend class Skeleton;

    /// A state that plays; the ones before it are seen as far as it is not yet blended in.
    struct Playing {
        Playhead head;
        float shown = 1;
        float gain = 0;  // a second
    };
    using Layer = std::vector<Playing>;

    void OnEnabled() override;
    void OnFirstFrame() override { Load(); }
    void OnDisabled() override;
    void PlayOnce(const std::string& name) { Play(name); }

    /// Reads the moves when they are first needed.
    void Load();
    float SpeedOf(const StateMachine::State& state) const;
    void Start(Layer& layer, const StateMachine::State& state, float share, float blend);

    void Advance(std::size_t layer, float seconds);
    /// The next thing that happens without time going on; false when there is none.
    bool DoNext(std::size_t layer);
    void Call(const StateMachine::Event& event);
    bool TakeTransition(std::size_t layer);
    bool CanTake(const StateMachine::Transition& transition, std::size_t layer) const;
    /// How much of the clip must have been played for the next transition.
    float NextMark(std::size_t layer) const;
    /// Lets time go on until something happens, and returns how much.
    float Move(std::size_t layer, float seconds);
    void Travel(const Playhead& head, float from, float weight);

    /// For the skeleton.
    void Pose(std::span<BonePlace> pose, std::span<float> shapes);
    void PoseLayer(std::size_t layer, std::span<BonePlace> pose, std::span<float> shapes) const;
    void Sample(const Playhead& head, std::span<BonePlace> pose, std::span<float> shapes) const;

    std::shared_ptr<const StateMachine> machine;
    Ref<Skeleton> skeleton;
    std::vector<float> values;  // of the parameters
    std::vector<bool> wasSet;
    std::vector<Layer> layers;
};
