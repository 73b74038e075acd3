#include "engine/input/Actions.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/classes/Enumeration.h"

Actions::Actions(const Json& json, std::vector<std::string>& problems) {
    if (!json.is_object()) {
        problems.push_back("it must be an object with an entry for each action");
        return;
    }
    for (const auto& [name, keys] : json.items()) {
        Action& action = actions[name];
        if (!keys.is_object()) {
            problems.push_back(name + " must be an object such as { \"Space\": 1 }");
            continue;
        }
        for (const auto& [keyName, share] : keys.items()) {
            int key = 0;
            if (!EnumerationOf<Key>().Find(keyName, key))
                problems.push_back(name + ": there is no key \"" + keyName + "\"");
            else if (!share.is_number())
                problems.push_back(name + ": " + keyName + " needs a number, such as 1");
            else {
                action.bindings.push_back({Key(key), share.get<float>()});
                byKey[std::size_t(key)].push_back(&action);
            }
        }
    }
}

const KeyState& Actions::Get(std::string_view name) const {
    const auto found = actions.find(name);
    if (found == actions.end())
        throw std::invalid_argument("No keys are set for the action \"" + std::string(name) +
                                    "\". Add it to input.json.");
    return found->second.state;
}

void Actions::BeginFrame() {
    for (auto& [name, action] : actions)
        action.state.BeginFrame();
}

void Actions::Follow(Key key, const Keys& keys) {
    for (Action* action : byKey[std::size_t(key)]) {
        float sum = 0;
        for (const Binding& binding : action->bindings)
            sum += keys[std::size_t(binding.key)].value * binding.share;
        action->state.Set(std::clamp(sum, -1.0f, 1.0f));
    }
}
