#pragma once

#include <string>

#include "engine/panels/Button.h"
#include "engine/panels/Graphic.h"
#include "engine/panels/Text.h"

/// A window that opens over everything else, also over others that are open, with a title and a sentence.
/// Fill it before it opens.
class Dialog : public Graphic {
public:
    static void Describe(ClassOf<Dialog>& it);

    /// What the Escape key presses. Without one the player has to choose.
    Ref<Button> safeAnswer;
    /// The panels beside it wait for the answer, too, if they are below `QuestionsFirst`.
    bool isQuestion = false;

    void SetTitle(std::string text) { title->SetText(std::move(text)); }
    void SetText(std::string words) { text->SetText(std::move(words)); }
    void Open();
    /// Takes no input from now on, and is gone a moment later.
    void Close();
    bool IsOpen() const { return object.IsActive() && !isClosing; }

    void Prepare(Painter& painter, const Box& box) override;

private:
    Routine Vanish();

    Ref<Text> title;
    Ref<Text> text;
    bool isClosing = false;
    double changed = 0;
};
