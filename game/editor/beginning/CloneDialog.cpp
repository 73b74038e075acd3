/*
 * `Ask` sets up the scene's one dialog with title, callback and mode. Pressing `confirm` closes
 * it, then hands the chosen mode to the callback.
 */
#include "game/editor/beginning/CloneDialog.h"

#include "engine/objects/Find.h"
#include "engine/panels/Paragraph.h"
#include "game/editor/beginning/ModeChoice.h"

void CloneDialog::Describe(ClassOf<CloneDialog>& it) {
    it.Field("mode", &CloneDialog::mode);
    it.Field("confirm", &CloneDialog::confirm);
}

void CloneDialog::OnCreated() {
    confirm->Pressed.Add(*this, [this] {
        object.Get<Dialog>()->Close();
        chosen(mode->Chosen());
    });
}

void CloneDialog::Ask(const std::string& title, GameType now, std::function<void(GameType)> whenChosen) {
    // Inactive objects are searched too, as the dialog may be closed.
    CloneDialog& question = *FindFirst<CloneDialog>(Inactive::Include);
    question.chosen = std::move(whenChosen);
    Dialog& dialog = *question.object.Get<Dialog>();
    dialog.SetTitle(WithoutTags(title));
    dialog.Open();
    question.mode->Choose(now);
}
