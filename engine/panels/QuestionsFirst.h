#pragma once

#include "engine/objects/SceneObject.h"

/// For panels side by side, of which one has the dialogs of all. While a question is open there, the others
/// wait: all at and below this object whose `Canvas` has a `Group`.
class QuestionsFirst : public Component {
public:
    static void Describe(ClassOf<QuestionsFirst>& it);

    /// The panel that has them.
    Ref<SceneObject> dialogs;

private:
    void OnFrame() override;

    bool isAnswerDue = false;
};
