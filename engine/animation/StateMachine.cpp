/*
 * Links moves with the rig of a model: names of states, parameters, clips and bones become indices
 * and pointers, so that playing needs no search by name. Parameters come first, then the layers
 * with their states, then the transitions, which refer to both. Problems go to the reader and
 * linking carries on with what is usable. MachineOf keeps one finished machine for each pair of
 * moves and model and logs its problems when it is built.
 */
#include "engine/animation/StateMachine.h"

#include <algorithm>
#include <charconv>
#include <map>

#include "engine/PerGame.h"
#include "engine/log/Log.h"

namespace {

using Condition = StateMachine::Condition;

// The first entry of that name, or -1.
int PlaceOf(const auto& list, std::string_view name) {
    const auto found =
        std::ranges::find(list, name, [](const auto& entry) -> std::string_view { return entry.name; });
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

/// The given bones and all below them.
std::vector<char> MaskOf(const std::vector<std::string>& names, const Rig& rig, Reader& reader) {
    if (names.empty())
        return {};
    std::vector<char> mask;
    // One pass is enough because parents come before their children. With "spine" given, the bones
    // hips, spine and head in a row get 0, 1 and 1. An empty mask stands for the whole model.
    for (const Bone& bone : rig.bones)
        mask.push_back(std::ranges::count(names, bone.name) ||
                       (bone.parent >= 0 && mask[static_cast<std::size_t>(bone.parent)]));
    for (const std::string& name : names)
        if (rig.FindBone(name) < 0)
            reader.Report("the model has no bone " + name);
    return mask;
}

}  // namespace

bool StateMachine::Condition::IsMet(const std::vector<float>& parameters) const {
    // The index has no check here: LinkLayer drops a transition whose parameter was not found, so
    // -1 doesn't get this far.
    const float now = parameters[static_cast<std::size_t>(parameter)];
    switch (test) {
        case Test::IsSet:
            return now != 0;
        case Test::IsNotSet:
            return now == 0;
        case Test::Above:
            return now > value;
        case Test::Below:
            return now < value;
        case Test::Equal:
            // Compares exactly, which suits whole numbers better than measured ones.
            return now == value;
        case Test::Other:
            return now != value;
    }
    return false;
}

// The states point to clips of the rig, so the rig must outlive the machine.
StateMachine::StateMachine(const Moves& moves, const Rig& rig, Reader& reader)
    : parameters(moves.parameters) {
    for (const Moves::Layer& layer : moves.layers)
        layers.push_back(LinkLayer(moves, layer, rig, reader));
    // A model without layers still gets one, whose first state plays nothing. The clips below are
    // added behind it.
    if (layers.empty())
        layers.emplace_back().states.emplace_back();
    // Every clip can be played by its own name, even if no state was written for it. It is the
    // state's name that counts: a clip "run" played by a state "Running" still gets a state "run".
    // They come last so that indices already linked stay right, and too late for a written
    // transition to name them.
    for (const Clip& clip : rig.clips)
        if (PlaceOf(layers[0].states, clip.name) < 0)
            layers[0].states.push_back(LinkState(moves, {.name = clip.name, .clip = clip.name}, rig, reader));
    // Reported here once for each event, since LinkState passes over the same events silently for
    // every state.
    for (const Moves::ClipEvent& event : moves.events)
        if (const Clip* clip = rig.FindClip(event.clip); !clip || event.at < 0 || event.at > clip->seconds)
            reader.Report(event.call + " would never be called: the model has no clip " + event.clip +
                          " of that length");
    if (!moves.travels.empty()) {
        travellingBone = rig.FindBone(moves.travels);
        if (travellingBone < 0)
            reader.Report("the model has no bone " + moves.travels);
    }
}

StateMachine::Layer StateMachine::LinkLayer(const Moves& moves, const Moves::Layer& layer, const Rig& rig,
                                            Reader& reader) const {
    Layer linked{MaskOf(layer.bones, rig, reader), {}, {}};
    for (const Moves::State& state : layer.states)
        linked.states.push_back(LinkState(moves, state, rig, reader));
    if (linked.states.empty()) {
        reader.Report("a layer needs states");
        linked.states.emplace_back();
    }
    for (const Moves::Transition& transition : layer.transitions) {
        const Reader::Inside inside(reader, "transition to " + transition.to);
        // A transition that adds any problem is left out as a whole, so those kept have a valid
        // target and valid parameters.
        const std::size_t problems = reader.Problems().size();
        Transition made = LinkTransition(transition, linked, reader);
        if (reader.Problems().size() == problems)
            linked.transitions.push_back(std::move(made));
    }
    return linked;
}

StateMachine::State StateMachine::LinkState(const Moves& moves, const Moves::State& state, const Rig& rig,
                                            Reader& reader) const {
    const Reader::Inside inside(reader, "state " + state.name);
    // A speedBy of -1 means that no parameter changes the speed.
    State linked{state.name, rig.FindClip(state.clip), state.loops, state.speed, -1, {}};
    if (!state.clip.empty() && !linked.clip)
        reader.Report("the model has no clip " + state.clip);
    if (!state.speedBy.empty())
        linked.speedBy = ParameterCalled(state.speedBy, reader);
    if (linked.clip)
        for (const Moves::ClipEvent& event : moves.events)
            if (event.clip == state.clip && event.at >= 0 && event.at <= linked.Seconds())
                linked.events.push_back({event.at, event.call, event.value.value});
    // Playhead walks through the events by index and relies on this order. Events at the same time
    // stay as they are in the file.
    std::ranges::stable_sort(linked.events, {}, &Event::at);
    return linked;
}

StateMachine::Transition StateMachine::LinkTransition(const Moves::Transition& transition, const Layer& layer,
                                                      Reader& reader) const {
    // A from of -1 stands for any state, so a name that isn't found must be reported below to keep
    // the two apart.
    Transition linked{-1, PlaceOf(layer.states, transition.to), transition.seconds, transition.after, {}};
    if (linked.to < 0)
        reader.Report("there is no such state");
    if (!transition.from.empty()) {
        linked.from = PlaceOf(layer.states, transition.from);
        if (linked.from < 0)
            reader.Report("there is no state " + transition.from + " to come from");
    }
    for (const std::string& text : transition.when)
        linked.when.push_back(LinkCondition(text, reader));
    // Without this, a transition that asks for nothing would be free to go at once instead of at
    // the end of the clip.
    if (linked.when.empty() && linked.after <= 0)
        linked.after = 1;
    return linked;
}

/// "Speed > 0.5", "Jumping" or "not Jumping". Names may hold blanks.
StateMachine::Condition StateMachine::LinkCondition(std::string_view text, Reader& reader) const {
    using Test = Condition::Test;
    // The blanks belong to the signs: "Speed>0.5" is taken for the name of a parameter. They also
    // keep " = " from being found within " != ".
    constexpr std::pair<std::string_view, Test> signs[] = {
        {" > ", Test::Above}, {" < ", Test::Below}, {" = ", Test::Equal}, {" != ", Test::Other}};
    for (const auto& [sign, test] : signs) {
        const std::size_t place = text.find(sign);
        if (place == text.npos)
            continue;
        // For "Speed > 0.5" the sign is found at 5, which leaves "Speed" before it and "0.5"
        // behind it.
        Condition condition{ParameterCalled(std::string(text.substr(0, place)), reader), test, 0};
        const std::string_view number = text.substr(place + sign.size());
        const char* const end = number.data() + number.size();
        // The number must reach to the end of the text, so "0.5x" is reported although its
        // beginning could be read.
        if (const auto read = std::from_chars(number.data(), end, condition.value);
            read.ec != std::errc() || read.ptr != end)
            reader.Report(std::string(text) + ": " + std::string(number) + " is no number");
        return condition;
    }
    constexpr std::string_view Not = "not ";
    // Cuts off four characters, which makes "Jumping" of "not Jumping". A parameter whose own name
    // begins that way can't be asked for by name alone.
    if (text.starts_with(Not))
        return {ParameterCalled(std::string(text.substr(Not.size())), reader), Test::IsNotSet, 0};
    return {ParameterCalled(std::string(text), reader), Test::IsSet, 0};
}

int StateMachine::ParameterCalled(const std::string& name, Reader& reader) const {
    const int place = FindParameter(name);
    if (place < 0)
        reader.Report("there is no parameter " + name);
    return place;
}

int StateMachine::FindParameter(std::string_view name) const {
    return PlaceOf(parameters, name);
}

namespace {

PerGame<std::map<std::pair<std::string, std::string>, std::shared_ptr<const StateMachine>>> machines;

}  // namespace

std::shared_ptr<const StateMachine> MachineOf(const MovesAsset& asset, const ModelAsset& model) {
    // Both names make the key, since the same moves link differently with another model. The entry
    // stays null if building throws, so the next call tries again.
    std::shared_ptr<const StateMachine>& machine = (*machines)[{asset.name, model.name}];
    if (!machine) {
        Reader reader(Reader::Unknown::Report);
        // Without moves the machine consists of the model's clips, each as a state, behind an
        // empty first one.
        const Moves moves = asset.IsNone() ? Moves() : ReadMoves(asset, reader);
        machine = std::make_shared<StateMachine>(moves, *RigOf(model), reader);
        for (const std::string& problem : reader.Problems())
            LogError(asset.File() + " for " + model.File() + ": " + problem);
    }
    return machine;
}
