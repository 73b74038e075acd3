/*
 * Tells the avatar when a pointer enters or leaves the button on its object: entering selects the
 * slot at index, and leaving clears the selection while the button is active.
 */
#include "game/menu/loadout/HoverUIDetector.h"

#include "engine/panels/Button.h"
#include "game/menu/loadout/LoadoutAvatarController.h"

void HoverUIDetector::Describe(ClassOf<HoverUIDetector>& it) {
    it.Field("avatar", &HoverUIDetector::avatar);
    it.Field("index", &HoverUIDetector::index);
}

void HoverUIDetector::OnCreated() {
    Button& button = *object.Get<Button>();
    button.Entered.Add(*this, [this] { avatar->SelectPosition(index); });
    // A press hides the button, and its slot stays chosen.
    button.Left.Add(*this, [this] {
        if (object.IsActive())
            avatar->UnHoverAllSlots();
    });
}
