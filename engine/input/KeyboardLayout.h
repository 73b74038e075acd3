#pragma once

#include <array>
#include <string>

#include "engine/input/Key.h"

/// What stands on the keys of the player's keyboard. The game knows keys by their places, Q being the
/// first letter on each; but players read what is printed on theirs, and shortcuts go by the letter.
class KeyboardLayout {
public:
    KeyboardLayout();

    /// What a key is called on it, in capitals: the French Q says "A". Keys other than letters stay as they
    /// are.
    std::string LabelsIn(const std::string& text) const;
    /// The key that types this letter; on a keyboard without Latin letters, the one at its usual place.
    Key That(Key types) const;

    /// For sources: the letter or sign that a key types by itself.
    void Set(Key place, char32_t sign);

private:
    /// Some layouts have letters where others have signs.
    std::array<std::string, int(Key::Slash) + 1> labels;
};
