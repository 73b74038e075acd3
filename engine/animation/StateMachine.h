#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Moves.h"
#include "engine/models/ModelAsset.h"

/// The moves of one model, with all names looked up. All that move alike share it.
class StateMachine {
public:
    struct Event {
        float at = 0;
        std::string call;
        Value value;
    };

    struct State {
        std::string name;
        const Clip* clip = nullptr;  // may be missing
        bool loops = false;
        float speed = 1;
        int speedBy = -1;           // a parameter
        std::vector<Event> events;  // in the order of their times

        float Seconds() const { return clip ? clip->seconds : 0; }
    };

    struct Condition {
        enum class Test { IsSet, IsNotSet, Above, Below, Equal, Other };

        int parameter = 0;
        Test test = Test::IsSet;
        float value = 0;

        bool IsMet(const std::vector<float>& parameters) const;
    };

    struct Transition {
        int from = -1;  // any other state
        int to = 0;
        float seconds = 0;
        float after = 0;
        std::vector<Condition> when;
    };

    struct Layer {
        /// Whether it moves a bone; empty when it moves all.
        std::vector<char> mask;
        std::vector<State> states;
        std::vector<Transition> transitions;
    };

    /// What doesn't fit the model or itself is reported and left out.
    StateMachine(const Moves& moves, const Rig& rig, Reader& reader);

    std::vector<Moves::Parameter> parameters;
    /// At least one. Clips that no state of the first one is called like are states of it too.
    std::vector<Layer> layers;
    int travellingBone = -1;

    /// -1 when there is none.
    int FindParameter(std::string_view name) const;

private:
    Layer LinkLayer(const Moves& moves, const Moves::Layer& layer, const Rig& rig, Reader& reader) const;
    State LinkState(const Moves& moves, const Moves::State& state, const Rig& rig, Reader& reader) const;
    Transition LinkTransition(const Moves::Transition& transition, const Layer& layer, Reader& reader) const;
    Condition LinkCondition(std::string_view text, Reader& reader) const;
    int ParameterCalled(const std::string& name, Reader& reader) const;
};

/// The machine for a model, made once in a game. Without moves it only has the model's clips as states.
std::shared_ptr<const StateMachine> MachineOf(const MovesAsset& moves, const ModelAsset& model);
