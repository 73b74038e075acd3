#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

class Text;

/// Types a text in the player's language, letter by letter, from its first frame on. In another language it
/// stands there at once.
class TextWritter : public Component {
public:
    static void Describe(ClassOf<TextWritter>& it);

    /// The key of a text.
    std::string text;
    Ref<Text> textField;
    /// Seconds for a letter; blanks take none.
    float writeSpeed = 0.1f;

private:
    void OnFirstFrame() override;
    Routine Write(std::u32string letters);

    RoutineHandle writing;
};
