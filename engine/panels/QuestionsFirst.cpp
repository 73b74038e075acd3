/*
 * Checks in each frame whether a question is open below `dialogs`, and makes the groups of the
 * panels at and below this object unusable while it is.
 */
#include "engine/panels/QuestionsFirst.h"

#include <algorithm>
#include <utility>

#include "engine/panels/Canvas.h"
#include "engine/panels/Dialog.h"
#include "engine/panels/Group.h"

void QuestionsFirst::Describe(ClassOf<QuestionsFirst>& it) {
    it.Field("dialogs", &QuestionsFirst::dialogs);
}

void QuestionsFirst::OnFrame() {
    const bool isOpen = std::ranges::any_of(dialogs->GetAllBelow<Dialog>(), [](const Ref<Dialog>& dialog) {
        return dialog->isQuestion && dialog->IsOpen();
    });
    // Stores the new state and goes on only when it differs, so the groups are not set again in
    // each frame.
    if (std::exchange(isAnswerDue, isOpen) == isOpen)
        return;
    for (const Ref<Canvas>& panel : object.GetAllBelow<Canvas>(Inactive::Include))
        if (const Ref<Group> group = panel->object.Get<Group>())
            group->SetUsable(!isOpen);
}
