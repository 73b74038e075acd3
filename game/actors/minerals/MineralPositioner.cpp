/*
 * Moves the object on its first frame to the position and rotation listed for the current
 * difficulty, if there is one.
 */
#include "game/actors/minerals/MineralPositioner.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/FindIn.h"

void MineralPositioner::OnFirstFrame() {
    if (const DifficultPositioner* entry =
            FindIn(difficultPositions, &DifficultPositioner::difficulty, AppSettings::instance->difficulty))
        transform.SetPlace(entry->transform->transform.Position(), entry->transform->transform.Rotation());
}
