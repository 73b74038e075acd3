#pragma once

#include <string>
#include <vector>

#include "engine/classes/ClassOf.h"
#include "engine/content/Asset.h"

/// What a model does and when, as its file says it: states that play clips, what leads from one to the next,
/// and what the clips call on the way. `engine/animation/README.md` shows one.
struct Moves {
    /// Something the game tells the model by name. A trigger is a switch that the transition it causes sets
    /// back.
    struct Parameter {
        enum class Kind { Float, Int, Bool, Trigger };

        std::string name;
        Kind kind = Kind::Float;
        float value = 0;

        static void Describe(ClassOf<Parameter>& it);
    };

    struct State {
        std::string name;
        std::string clip;  // without one, the layers below show through
        bool loops = false;
        float speed = 1;      // below 0 it plays backwards
        std::string speedBy;  // a parameter that is multiplied with it

        static void Describe(ClassOf<State>& it);
    };

    struct Transition {
        std::string from;  // any other state when not given
        std::string to;
        float seconds = 0.15f;          // how long one blends into the other
        float after = 0;                // how much of the clip must have been played; 1 is all, 2 twice
        std::vector<std::string> when;  // all of these; without any, at the end of the clip

        static void Describe(ClassOf<Transition>& it);
    };

    struct Layer {
        std::vector<std::string> bones;  // moves only these and all below them; everything without any
        std::vector<State> states;       // starts with the first
        std::vector<Transition> transitions;

        static void Describe(ClassOf<Layer>& it);
    };

    /// A constant for a call, of any kind.
    struct Constant {
        Value value;
    };

    struct ClipEvent {
        std::string clip;
        float at = 0;  // seconds
        std::string call;
        Constant value;

        static void Describe(ClassOf<ClipEvent>& it);
    };

    std::vector<Parameter> parameters;
    std::vector<Layer> layers;
    std::vector<ClipEvent> events;
    std::string travels;  // the bone that carries the model along in its clips

    static void Describe(ClassOf<Moves>& it);
};

template <>
struct TypeFor<Moves::Constant> : SimpleType<Moves::Constant> {};

struct MovesKind {
    static constexpr const char* Folder = "models";
    static constexpr const char* Ending = ".moves.json";
};
/// The moves of a model, in a file beside it: "brute" is models/brute.moves.json.
struct MovesAsset : Asset<MovesKind> {};

/// Whatever is wrong in the file is reported as the field that names it is read.
template <>
struct TypeFor<MovesAsset> : TypeFor<Asset<MovesKind>> {
    void Read(void* value, const Json& json, Reader& reader) const override;
};

/// Reads a file of moves and reports what is wrong with it.
Moves ReadMoves(const MovesAsset& asset, Reader& reader);
