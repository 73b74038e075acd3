/*
 * Names the fields of a set of moves and loads them from JSON, with exceptions turned into
 * reports. When a field that refers to moves is read, their file is opened on the spot and linked
 * with the model of the same name, so that mistakes show up there. The result of that is thrown
 * away: MachineOf reads the file again when it builds a machine for use.
 */
#include "engine/animation/Moves.h"

#include <nlohmann/json.hpp>

#include "engine/Game.h"
#include "engine/animation/StateMachine.h"
#include "engine/content/Content.h"
#include "engine/models/ModelAsset.h"
#include "engine/objects/BoundCall.h"

void Moves::Parameter::Describe(ClassOf<Parameter>& it) {
    it.Field("name", &Parameter::name);
    it.Field("kind", &Parameter::kind);
    it.Field("value", &Parameter::value);
}

void Moves::State::Describe(ClassOf<State>& it) {
    it.Field("name", &State::name);
    it.Field("clip", &State::clip);
    it.Field("loops", &State::loops);
    it.Field("speed", &State::speed);
    it.Field("speedBy", &State::speedBy);
}

void Moves::Transition::Describe(ClassOf<Transition>& it) {
    it.Field("from", &Transition::from);
    it.Field("to", &Transition::to);
    it.Field("seconds", &Transition::seconds);
    it.Field("after", &Transition::after);
    it.Field("when", &Transition::when);
}

void Moves::Layer::Describe(ClassOf<Layer>& it) {
    it.Field("bones", &Layer::bones);
    it.Field("states", &Layer::states);
    it.Field("transitions", &Layer::transitions);
}

void Moves::ClipEvent::Describe(ClassOf<ClipEvent>& it) {
    it.Field("clip", &ClipEvent::clip);
    it.Field("at", &ClipEvent::at);
    it.Field("call", &ClipEvent::call);
    it.Field("value", &ClipEvent::value);
}

void Moves::Describe(ClassOf<Moves>& it) {
    it.Field("parameters", &Moves::parameters);
    it.Field("layers", &Moves::layers);
    it.Field("events", &Moves::events);
    it.Field("travels", &Moves::travels);
}

template <>
std::string SimpleType<Moves::Constant>::Name() const {
    return "constant";
}
template <>
void SimpleType<Moves::Constant>::Read(void* value, const Json& json, Reader& reader) const {
    // The kind of the value comes from the JSON itself, since a constant declares none.
    static_cast<Moves::Constant*>(value)->value = ValueFrom(json, reader);
}
template <>
void SimpleType<Moves::Constant>::Write(const void*, Json&, const Writing&) const {
    throw std::logic_error("moves are only read");
}

Moves ReadMoves(const MovesAsset& asset, Reader& reader) {
    Moves moves;
    try {
        const Json json = Content::Read(Game::Current()->content.PathOf(asset.File()));
        TypeOf<Moves>().Read(&moves, json, reader);
    } catch (const std::exception& error) {
        // An exception ends the reading but not the caller: what was filled in before it is
        // returned, which is empty moves if the file could not be parsed.
        reader.Report(error.what());
    }
    return moves;
}

void TypeFor<MovesAsset>::Read(void* value, const Json& json, Reader& reader) const {
    // The base has to come first, as everything below works with the name it fills in.
    TypeFor<Asset<MovesKind>>::Read(value, json, reader);
    const MovesAsset& asset = *static_cast<const MovesAsset*>(value);
    // Moves called "brute" are tried on the model "brute".
    const ModelAsset model{asset.name};
    if (asset.IsNone() || !reader.HasFile(asset.File()))
        return;
    const Reader::Inside inside(reader, asset.File());
    const Moves moves = ReadMoves(asset, reader);
    // Other models may share these moves, but the one of that name must be able to do them.
    if (reader.HasFile(model.File()))
        StateMachine(moves, *RigOf(model), reader);
}
