#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/input/Key.h"
#include "engine/maths/Vector.h"

/// The words of a script's line, taken from the front. Quotes make one word of several, and # begins a
/// comment. Whatever is asked for and not there throws.
class ScriptWords {
public:
    explicit ScriptWords(const std::string& line);

    bool IsEmpty() const { return words.empty(); }
    /// Takes this word if it is the next.
    bool Takes(const std::string& word);

    std::string Word();
    float Number();
    float NumberOr(float otherwise) { return IsEmpty() ? otherwise : Number(); }
    Vector3 Triple();
    /// None, and nothing is taken, when the next word is something else.
    std::optional<Vector3> MaybeTriple();
    Key KeyName();
    Side Hand();
    std::optional<Side> MaybeHand();
    std::vector<std::string> Rest();

private:
    std::vector<std::string> words;
};
