#pragma once

#include <string>
#include <vector>

/// What a script can ask about the game, in its words: {"health"}, {"count", "Turret"}.
class FactQuestion {
public:
    /// Throws when there is no such fact, or it needs other words.
    explicit FactQuestion(const std::vector<std::string>& words);

    /// A number or a name; yes and no are 1 and 0. "none" where the scene has nothing of that kind.
    std::string Answer() const { return ask(about); }
    const std::string& Words() const { return text; }

    /// How each fact is asked for: "count THING".
    static std::vector<std::string> Forms();

private:
    std::string (*ask)(const std::string& about);
    std::string about, text;
};

/// A question and what its answer should be: `health > 0`, `scene is Desert`. Without that it should be yes.
class FactCondition {
public:
    /// Throws as `FactQuestion` does.
    explicit FactCondition(const std::vector<std::string>& words);

    bool Holds() const;
    /// "health is 0".
    std::string HowItStands() const { return question.Words() + " is " + question.Answer(); }

private:
    std::string relation = ">", wanted = "0";
    FactQuestion question;
};
