#include "game/galaxy/GalaxyPlanetController.h"

#include <algorithm>

#include "game/foundation/utilities/FindIn.h"
#include "game/galaxy/GalaxyConfiguration.h"

void GalaxyPlanetController::Look::Describe(ClassOf<Look>& it) {
    it.Field("name", &Look::name);
    it.Field("material", &Look::material);
}

void GalaxyPlanetController::Describe(ClassOf<GalaxyPlanetController>& it) {
    it.Field("planetMesh", &GalaxyPlanetController::planetMesh);
    it.Field("looks", &GalaxyPlanetController::looks);
    it.Field("states", &GalaxyPlanetController::states);
    it.Field("destroyer", &GalaxyPlanetController::destroyer);
    it.Field("alienShip", &GalaxyPlanetController::alienShip);
    it.Field("spin", &GalaxyPlanetController::spin);
}

void GalaxyPlanetController::InitPlanet(const GalaxyPlanet& planet) {
    const Look* look = FindIn(looks, &Look::name, planet.name);
    if (!look)
        look = FindIn(looks, &Look::name, planet.biome);
    if (look)
        planetMesh->material = look->material;
}

void GalaxyPlanetController::SetState(State state) {
    for (const Ref<SceneObject>& each : states->Children())
        each->SetActive(each->Name() == NameOf(state));
    destroyer->SetActive(state == State::Contested);
}

void GalaxyPlanetController::ShowAttack(bool isAttacked) {
    alienShip->SetActive(isAttacked);
}

void GalaxyPlanetController::OnFrame() {
    if (isHighlighted)
        planetMesh->transform.SetLocalRotation(planetMesh->transform.LocalRotation() *
                                               Quaternion::Euler(0, spin * FrameTime(), 0));
}
