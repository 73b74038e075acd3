#pragma once

#include <functional>
#include <string>
#include <vector>

/// One thing that the player can set. Choosing stores it, saves it if it is saved, and takes effect at once.
struct Setting {
    /// The key of a text.
    std::string title;
    /// Keys of texts, or figures. Without any it is a switch, whose choices are 0 and 1.
    std::vector<std::string> choices;
    std::function<int()> chosen;
    std::function<void(int)> choose;
    /// With this it is a button instead.
    std::function<void()> press;
    /// With these it is a field to type into.
    std::function<std::string()> text;
    std::function<void(const std::string&)> enter;
    /// The key of what the empty field asks for.
    std::string hint;
    bool isNumber = false;
    /// The choices go from little to much.
    bool isScale = false;
    /// The key of a line that explains it; may be empty.
    std::string about;
    /// The key that the line names in place of its "{0}", as an American keyboard calls it.
    std::string key;
    /// What is wrong with what was entered last, in place of that line.
    std::string trouble;
    /// It means nothing at a flat screen.
    bool needsHeadset = false;
};

/// At most five, which fill a page.
struct SettingsSheet {
    std::string title;
    /// An icon, for its tab.
    std::string sign;
    std::vector<Setting> settings;
};

/// All that applies to how the player plays just now.
std::vector<SettingsSheet> SettingsSheets();

/// The few of those that a first start asks for.
std::vector<SettingsSheet> FirstStartSheets();

/// The cheats and switches for makers and testers, which follow those while `GodMode` is on. They last for
/// this run.
std::vector<SettingsSheet> GodSheets();
