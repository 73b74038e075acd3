#pragma once

#include <optional>
#include <string>

#include "engine/panels/Control.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Paragraph.h"
#include "engine/panels/Tint.h"

/// A line of text that the player can write. Pressing it begins that; what is typed then goes here.
class TextField : public Control {
public:
    static void Describe(ClassOf<TextField>& it);

    /// A number takes all that is typed, and shows a warning while it is none: to leave out a wrong comma
    /// would make another number. A code takes digits, points and hyphens only.
    enum class Kind { Words, Number, WholeNumber, Code, Password };
    Kind kind = Kind::Words;

    /// After every key.
    Event<std::string> Changed;
    /// The player is done with it. Escape has put back what was there before.
    Event<std::string> Ended;
    Event<> Begun;
    /// Enter has ended it.
    Event<> Confirmed;

    const std::string& Get() const { return text; }
    /// The player has written something else than was there.
    bool IsChanged() const { return text != given; }
    /// What is written, as `ReadTyped` has it, or `ReadTypedWhole` for whole numbers.
    std::optional<float> Number() const;
    /// No event is raised.
    void SetText(std::string text);
    /// Shown while it is empty. With a colour it stands out, for a text that is missing.
    void SetHint(std::string hint, const Tint& colour = {});
    const std::string& Hint() const { return hint; }

    /// At the caret, as far as the field takes it.
    void Type(std::string_view typed);
    bool Press(PanelKey key) override;

    // For `Typing`.
    void Begin();
    void End();

    Vector2 Wanted(float width) override;
    void Draw(Painter& painter, const Box& box) override;
    void Press(Vector2 point) override;

private:
    void OnDisabled() override;
    std::u32string Characters() const;
    void Change(const std::u32string& characters, std::size_t caret);
    Paragraph Shown() const;

    std::string text;
    /// What was there before the player wrote.
    std::string given;
    std::string hint;
    Tint hintColour;
    int longest = 100;
    /// A press that begins the editing chooses the whole text, as suits names, which are mostly replaced.
    bool choosesAll = false;
    bool isEdited = false;
    /// In characters.
    std::size_t caret = 0;
    /// What is typed next takes the place of the whole text.
    bool isAllChosen = false;
    /// How far the text is moved, so that the caret can be seen.
    float moved = 0;
};
