#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/classes/Enumeration.h"

/// Values in the player's preferences, in the forms that all parts of the game agree on: yes and no as 1 and
/// 0, enumerations by name, lists as one text with "," after each entry.
///
///     settings.turnMode = TurnMode::Smooth;
///     Saved::Write(AppSettings::turnModePrefKey, settings.turnMode);
class Saved {
public:
    static bool Has(std::string_view key);

    // A missing key leaves the value as it is.
    static void Read(std::string_view key, bool& value);
    static void Read(std::string_view key, int& value);
    static void Read(std::string_view key, float& value);
    static void Read(std::string_view key, std::string& value);
    static void Read(std::string_view key, std::vector<std::string>& list);
    /// Entries that are no whole numbers are skipped.
    static void Read(std::string_view key, std::vector<int>& list);
    /// An unknown name reads as the first value. The log tells after the label whether it was known.
    template <class E>
    requires std::is_enum_v<E>
    static void Read(std::string_view key, E& value, const std::string& label) {
        if (Has(key))
            value = static_cast<E>(ReadName(key, EnumerationOf<E>(), label));
    }

    static void Write(std::string_view key, bool value);
    static void Write(std::string_view key, int value);
    static void Write(std::string_view key, float value);
    static void Write(std::string_view key, const std::string& value);
    static void Write(std::string_view key, const char* value) { Write(key, std::string(value)); }
    static void Write(std::string_view key, const std::vector<std::string>& list);
    static void Write(std::string_view key, const std::vector<int>& list);
    template <class E>
    requires std::is_enum_v<E>
    static void Write(std::string_view key, E value) { Write(key, std::string(NameOf(value))); }

private:
    static int ReadName(std::string_view key, const Enumeration& enumeration, const std::string& label);
};
