/*
 * Makes settings out of pointers to fields, so that a row reads and writes the stored value itself
 * and needs no copy of it. Choosing goes through Keep, which stores and perhaps saves the value,
 * and then runs the effect, which can thus read the new value from Store().
 */
#pragma once

#include <algorithm>
#include <cmath>

#include "game/command_ui/settings/Settings.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/player/ZelvorPlayerController.h"

/// The kinds of rows that sheets are made of. Without a key a choice lasts for this run only.
namespace SettingRows {

using S = AppSettings;
using Effect = std::function<void()>;

inline S& Store() {
    return *S::instance;
}

inline ZelvorPlayerController& OwnRig() {
    return *ZelvorPlayerController::instance;
}

template <class T, class Owner>
void Keep(T Owner::*field, const char* key, T value) {
    Store().*field = value;
    if (key)
        Saved::Write(key, value);
}

template <class T, class Owner>
Setting Choice(std::string title, T Owner::*field, const char* key,
               std::vector<std::pair<std::string, T>> choices, Effect effect = {}) {
    // Float choices count as a scale, for which ShowRow sets the selector's turns to false.
    Setting setting{.title = std::move(title), .isScale = std::is_same_v<T, float>};
    for (const auto& choice : choices)
        setting.choices.push_back(choice.first);
    // A value between two choices shows as the nearer one.
    setting.chosen = [=] {
        // With choices 2, 4, 6 and 8, a stored 5 is 1 away from both 4 and 6; the earlier one
        // wins, so index 1 is shown.
        const auto miss = [&](const auto& choice) {
            return std::abs(float(choice.second) - float(Store().*field));
        };
        return int(std::ranges::min_element(choices, {}, miss) - choices.begin());
    };
    setting.choose = [=](int index) {
        Keep(field, key, choices.at(index).second);
        if (effect)
            effect();
    };
    return setting;
}

template <class Owner>
Setting Flag(std::string title, bool Owner::*field, const char* key, Effect effect = {}) {
    Setting setting =
        Choice<bool>(std::move(title), field, key, {{"", false}, {"", true}}, std::move(effect));
    // Only the shown names go; the closures hold their own list, where index 0 is false and 1 is
    // true. Without names ShowRow makes a switch.
    setting.choices.clear();
    return setting;
}

inline Setting Action(std::string title, Effect press) {
    return {.title = std::move(title), .press = std::move(press)};
}

}  // namespace SettingRows
