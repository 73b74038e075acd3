/*
 * Splits a script's line into words once, in the constructor, and then gives them out from the
 * front. All readers share that one queue, so calls must follow the order of the words. The
 * readers that may find nothing look at the front word first and take it only if it fits, so a
 * caller can try one reading after another.
 */
#include "game/scripted/ScriptWords.h"

#include <iomanip>
#include <sstream>
#include <stdexcept>

#include "engine/classes/Enumeration.h"
#include "engine/text/NumberText.h"
#include "game/scripted/Thing.h"

ScriptWords::ScriptWords(const std::string& line) {
    std::istringstream stream(line);
    // The peek comes before quotes are read, so only a # that begins a bare word ends the line:
    // say "# 1" a#b # rest gives say, # 1 and a#b.
    for (std::string word; (stream >> std::ws).peek() != '#' && stream >> std::quoted(word);)
        words.push_back(word);
}

bool ScriptWords::Takes(const std::string& word) {
    if (IsEmpty() || words.front() != word)
        return false;
    Word();
    return true;
}

std::string ScriptWords::Word() {
    if (IsEmpty())
        throw std::invalid_argument("A word is missing.");
    std::string word = std::move(words.front());
    words.erase(words.begin());
    return word;
}

float ScriptWords::Number() {
    const std::string word = Word();
    if (const std::optional<float> number = ReadFloat(word))
        return *number;
    throw std::invalid_argument("\"" + word + "\" is no number.");
}

Vector3 ScriptWords::Triple() {
    if (const std::optional<Vector3> triple = MaybeTriple())
        return *triple;
    // The failed try has left the word in place for this message; on an empty line Word throws its
    // own instead.
    throw std::invalid_argument("\"" + Word() + "\" is not three numbers such as 0,1.5,2.");
}

std::optional<Vector3> ScriptWords::MaybeTriple() {
    const std::optional<Vector3> triple = IsEmpty() ? std::nullopt : ReadTriple(words.front());
    if (triple)
        Word();
    return triple;
}

Key ScriptWords::KeyName() {
    const std::string word = Word();
    if (int key = 0; EnumerationOf<Key>().Find(word, key))
        return Key(key);
    throw std::invalid_argument("There is no key \"" + word + "\"; engine/input/Key.h names them all.");
}

Side ScriptWords::Hand() {
    if (const std::optional<Side> side = MaybeHand())
        return *side;
    throw std::invalid_argument("\"" + Word() + "\" is neither left nor right.");
}

std::optional<Side> ScriptWords::MaybeHand() {
    if (Takes("left"))
        return Side::Left;
    return Takes("right") ? std::optional(Side::Right) : std::nullopt;
}

std::vector<std::string> ScriptWords::Rest() {
    return std::exchange(words, {});
}
