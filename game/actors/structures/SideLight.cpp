/*
 * Chooses between the two lights anew in every frame, so a change of team or mode shows without
 * any event.
 */
#include "game/actors/structures/SideLight.h"

#include "game/actors/ZelvorStructure.h"
#include "game/foundation/settings/AppSettings.h"

void SideLight::OnFrame() {
    const Ref<ZelvorStructure> structure = object.GetAbove<ZelvorStructure>();
    const bool isRivals =
        AppSettings::instance->IsPlayingInVersusMode() && structure && !structure->IsOnLocalTeam();
    own->SetActive(!isRivals);
    rival->SetActive(isRivals);
}
