/*
 * Paints the listed models in the accent colour of the unit's owner, once, at the first frame, and
 * only in versus mode. Without an owner or an assigned colour, the models keep the accent they
 * have.
 */
#include "game/actors/effects/PlayerUnitColorizer.h"

#include "engine/log/Log.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"

void PlayerUnitColorizer::OnFirstFrame() {
    if (!AppSettings::instance->IsPlayingInVersusMode())
        return;
    const Ref<ZelvorCharacter> owner = object.Get<ZelvorActor>()->GetZelvorCharacterOwner();
    const std::optional<Colour> colour = owner ? owner->AssignedColour() : std::nullopt;
    if (!colour) {
        LogInfo("CustomProperties Color is null, auto-assign color");
        return;
    }
    for (const Ref<Model>& model : packs)
        model->accent = *colour;
}
