#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/classes/Json.h"
#include "engine/input/Key.h"
#include "engine/input/KeyState.h"

/// The things that a player can do, whichever keys do them:
///
///     { "Horizontal": { "A": -1, "D": 1, "LeftStickLeft": -1, "LeftStickRight": 1 }, "Jump": { "Space": 1 }
///     }
class Actions {
public:
    using Keys = std::array<KeyState, KeyCount>;

    Actions() = default;
    /// Leaves out what is wrong, and adds it to the problems.
    Actions(const Json& json, std::vector<std::string>& problems);

    /// Throws when there is no such action.
    const KeyState& Get(std::string_view name) const;

    void BeginFrame();
    /// That key has changed.
    void Follow(Key key, const Keys& keys);

private:
    struct Binding {
        Key key;
        float share;
    };
    struct Action {
        std::vector<Binding> bindings;
        KeyState state;
    };

    std::map<std::string, Action, std::less<>> actions;
    std::array<std::vector<Action*>, KeyCount> byKey;
};
