/*
 * Moves values between typed variables and the preferences of the current game. Plain reads pass
 * the variable's present value to the store as the fallback, so a caller sets its defaults first
 * and reads over them. Lists travel as one text, joined by the writers here and taken apart again
 * by SplitList, while enumerations go through ReadName.
 */
#include "game/foundation/settings/Saved.h"

#include "engine/Game.h"
#include "engine/data/Preferences.h"
#include "engine/text/NumberText.h"
#include "engine/text/Strings.h"

namespace {

Preferences& Store() {
    return Game::Current()->preferences;
}

}  // namespace

bool Saved::Has(std::string_view key) {
    return Store().Has(key);
}

void Saved::Read(std::string_view key, bool& value) {
    // The present value goes in as 1 or 0, and whatever number other than 0 comes back counts as
    // true.
    value = Store().GetInt(key, value) != 0;
}

void Saved::Read(std::string_view key, int& value) {
    value = Store().GetInt(key, value);
}

void Saved::Read(std::string_view key, float& value) {
    value = Store().GetFloat(key, value);
}

void Saved::Read(std::string_view key, std::string& value) {
    value = Store().GetText(key, value);
}

void Saved::Read(std::string_view key, std::vector<std::string>& list) {
    if (Has(key))
        list = SplitList(Store().GetText(key));
}

void Saved::Read(std::string_view key, std::vector<int>& list) {
    if (!Has(key))
        return;
    // Emptied only once the key is known to exist: a missing key keeps the caller's list, but a
    // saved text without a single number leaves it empty.
    list.clear();
    for (const std::string& entry : SplitList(Store().GetText(key))) {
        if (const std::optional<int> number = ReadInt(entry))
            list.push_back(*number);
        else
            LogWarning("\"" + entry + "\" in the saved list " + std::string(key) +
                       " is no number and is skipped");
    }
}

int Saved::ReadName(std::string_view key, const Enumeration& enumeration, const std::string& label) {
    int value = 0;
    // The number in `value` is used only when Find reports a match.
    const bool isKnown = enumeration.Find(Store().GetText(key), value);
    LogInfo(label + (isKnown ? "True" : "False"));
    return isKnown ? value : enumeration.First();
}

void Saved::Write(std::string_view key, bool value) {
    Store().SetInt(key, value ? 1 : 0);
}

void Saved::Write(std::string_view key, int value) {
    Store().SetInt(key, value);
}

void Saved::Write(std::string_view key, float value) {
    Store().SetFloat(key, value);
}

void Saved::Write(std::string_view key, const std::string& value) {
    Store().SetText(key, value);
}

void Saved::Write(std::string_view key, const std::vector<std::string>& list) {
    std::string text;
    // The entries "a" and "b" become "a,b,", with a comma after the last one too.
    for (const std::string& entry : list)
        text += entry + ",";
    Write(key, text);
}

void Saved::Write(std::string_view key, const std::vector<int>& list) {
    std::string text;
    for (const int entry : list)
        text += std::to_string(entry) + ",";
    Write(key, text);
}
