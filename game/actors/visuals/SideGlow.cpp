/*
 * Colours an effect after the side of its sender. The first change of side gathers pointers to the
 * colours of its lights, with their original values; later changes write through these, so a
 * reused effect can go back to its own colours.
 */
#include "game/actors/visuals/SideGlow.h"

#include "engine/effects/Particles.h"
#include "engine/effects/WorldLine.h"
#include "engine/scenery/Lamp.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"

void SideGlow::FindLights() {
    // Inactive parts are included, so that one switched on later has the right colour too.
    AddShining<Particles>();
    AddShining<WorldLine>();
    for (const Ref<Lamp>& lamp : object.GetAllBelow<Lamp>(Inactive::Include))
        lights.push_back({&lamp->colour, lamp->colour});
}

// Smoke stays grey.
template <class Look>
void SideGlow::AddShining() {
    for (const Ref<Look>& look : object.GetAllBelow<Look>(Inactive::Include))
        if (look->glow > 0)
            lights.push_back({&look->colour, look->colour});
}

void SideGlow::Show(SceneObject& effect, Ref<SceneObject> sender) {
    const Ref<SideGlow> glow = effect.Get<SideGlow>();
    const Ref<ZelvorActor> actor = glow ? ZelvorActor::Of(sender) : nullptr;
    const bool isRivals = actor && ZelvorCharacter::Local() && !actor->IsOnLocalTeam();
    // `isRivals` starts as false, so an effect that friends alone use never gathers its lights.
    if (!glow || std::exchange(glow->isRivals, isRivals) == isRivals)
        return;
    if (glow->lights.empty())
        glow->FindLights();
    for (const Light& light : glow->lights)
        *light.colour = isRivals ? AppSettings::instance->enemyColor : light.own;
}
