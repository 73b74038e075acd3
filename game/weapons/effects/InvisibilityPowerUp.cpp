/*
 * Hides a character for powerUpsTimer seconds. BecameInvisible and BecameVisible both work through
 * Show, which sets the flags here and on the character, the avatar's tag and the status plate
 * together. The component is used up by one run, since BecameVisible removes it.
 */
#include "game/weapons/effects/InvisibilityPowerUp.h"

#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/avatar/AvatarVisualStatus.h"
#include "game/weapons/AskPlayer.h"

void InvisibilityPowerUp::Describe(ClassOf<InvisibilityPowerUp>& it) {
    it.Field("tag", &InvisibilityPowerUp::tag);
    it.Method("BecameInvisible", &InvisibilityPowerUp::BecameInvisible);
    it.Method("BecameVisible", &InvisibilityPowerUp::BecameVisible);
}

void InvisibilityPowerUp::BecameInvisible() {
    // Earlier ones are removed without BecameVisible, so the character doesn't show for a moment
    // in between, and the time starts again in full.
    for (const Ref<InvisibilityPowerUp>& earlier : object.GetAll<InvisibilityPowerUp>())
        if (earlier.Get() != this)
            earlier->Destroy();
    Show(false);
    Delay(AppSettings::instance->powerUpsTimer, &InvisibilityPowerUp::BecameVisible);
    // Every peer runs this, but only the player who is hidden reads the message.
    if (object.Get<ZelvorCharacter>() == ZelvorCharacter::Local())
        AskPlayer::ShowPowerUp(LocalizationManager::GetText("Invisible!"));
}

void InvisibilityPowerUp::BecameVisible() {
    Show(true);
    Destroy();
}

void InvisibilityPowerUp::Show(bool isSeen) {
    const Ref<ZelvorCharacter> character = object.Get<ZelvorCharacter>();
    character->isInvisible = isInvisible = !isSeen;
    // While hidden, the avatar can't be found by its usual tag.
    character->Avatar->SetTag(isSeen ? tag : "Untagged");
    // A plate that is switched off is looked for too, so that it has the right look when it comes
    // on again.
    const Ref<VisualStatus> plate = object.GetBelow<VisualStatus>(Inactive::Include);
    // A dead character's plate is left alone, as the end of the effect would otherwise show it as
    // alive. The flags and the tag change all the same.
    if (plate && plate->Looks() && !character->IsDead)
        plate->Looks()->SetVisualState(isSeen ? VisualStatus::VisualState::Alive
                                              : VisualStatus::VisualState::Invisible);
}
