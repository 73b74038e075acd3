#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/scripted/ScriptedPlayer.h"

/// Steps for the scripted player as a text, one a line; content/scripts/steps.txt explains them.
///
///     press Play                  # from here on it is a comment
///     until scene is Desert
///     mouse: tap E                # only who plays by mouse does this
class Script {
public:
    /// Throws when a line is no step, so that no long run ends at a slip of the pen. Messages call the text
    /// `name`.
    Script(const std::string& text, std::string name);

    /// Throws what a step throws, with its line before it.
    Routine PlayedBy(ScriptedPlayer& player) const { return Play(*this, player); }

    /// How each step is written: "walk THING [METRES]".
    static std::vector<std::string> Forms();

    using Step = std::function<Routine(ScriptedPlayer&)>;

private:
    struct Line {
        int number;
        std::string text;
        std::optional<ScriptedPlayer::Gear> onlyWith;
        /// Only who is asked for terms and settings as the script begins does it.
        bool needsFirstStart = false;
        Step step;
    };

    static Routine Play(Script script, ScriptedPlayer& player);
    std::string Blame(const Line& line, const std::string& problem) const;

    std::string name;
    std::vector<Line> lines;
};
