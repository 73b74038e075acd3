/*
 * Keeps one printed label for each place up to Slash, A to Z at first, and reads the table both
 * ways: from place to label for display, from letter to place for shortcuts.
 */
#include "engine/input/KeyboardLayout.h"

#include <algorithm>

#include "engine/text/Utf8.h"

KeyboardLayout::KeyboardLayout() {
    for (int key = 0; key <= int(Key::Z); ++key)
        labels[std::size_t(key)] = char('A' + key);
}

std::string KeyboardLayout::LabelsIn(const std::string& text) const {
    // One small letter is enough to mark a word, so "Ctrl" comes back whole while "Z" is looked
    // up.
    const bool isWord = std::ranges::any_of(text, [](char sign) { return sign >= 'a' && sign <= 'z'; });
    if (isWord)
        return text;
    std::string labelled;
    for (const char sign : text)
        labelled += sign >= 'A' && sign <= 'Z' ? labels[std::size_t(sign - 'A')] : std::string(1, sign);
    return labelled;
}

Key KeyboardLayout::That(Key types) const {
    // With "Z" standing at the place of Y, asking for Z gives Y.
    const auto found = std::ranges::find(labels, std::string(1, char('A' + int(types))));
    return found == labels.end() ? types : Key(found - labels.begin());
}

void KeyboardLayout::Set(Key place, char32_t sign) {
    if (place <= Key::Slash && sign > ' ')
        labels[std::size_t(place)] = UpperCase(ToUtf8({&sign, 1}));
}
