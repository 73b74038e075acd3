/*
 * Moves the choice along the row by hiding one object, showing its neighbour and raising that
 * one's `Pressed`.
 */
#include "game/spares/players/AvatarSelector.h"

#include "engine/panels/Button.h"

void AvatarSelector::Describe(ClassOf<AvatarSelector>& it) {
    it.Field("avatars", &AvatarSelector::avatars);
    it.Field("selected", &AvatarSelector::selected);
    it.Method("NextAvatar", &AvatarSelector::NextAvatar);
    it.Method("PrevAvatar", &AvatarSelector::PrevAvatar);
}

void AvatarSelector::Step(int by) {
    // With two avatars, 1 + 1 is past the end and 0 - 1 before the start. An empty row also ends
    // here.
    if (selected + by < 0 || selected + by >= std::ssize(avatars))
        return;
    avatars.at(selected)->SetActive(false);
    selected += by;
    avatars[selected]->SetActive(true);
    avatars[selected]->Get<Button>()->Pressed.Raise();
}
