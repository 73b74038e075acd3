#include "game/galaxy/GalaxyPlanetController.h"

#include <algorithm>

#include "game/foundation/utilities/FindIn.h"
#include "game/galaxy/GalaxyConfiguration.h"

void GalaxyPlanetController::Look::Describe(ClassOf<Look>& it) {
    it.Inherits<GlobeLook>();
    it.Field("name", &Look::name);
    it.Field("size", &Look::size);
}

void GalaxyPlanetController::Describe(ClassOf<GalaxyPlanetController>& it) {
    it.Field("body", &GalaxyPlanetController::body);
    it.Field("planetMesh", &GalaxyPlanetController::planetMesh);
    it.Field("disputeProgress", &GalaxyPlanetController::disputeProgress);
    it.Field("enemyProgress", &GalaxyPlanetController::enemyProgress);
    it.Field("border", &GalaxyPlanetController::border);
    it.Field("looks", &GalaxyPlanetController::looks);
    it.Field("states", &GalaxyPlanetController::states);
    it.Field("destroyer", &GalaxyPlanetController::destroyer);
    it.Field("alienShip", &GalaxyPlanetController::alienShip);
    it.Field("destroyerZoomIn", &GalaxyPlanetController::destroyerZoomIn);
    it.Field("alienZoomIn", &GalaxyPlanetController::alienZoomIn);
    it.Field("spin", &GalaxyPlanetController::spin);
}

void GalaxyPlanetController::OnCreated() {
    ownScale = body->transform.LocalScale();
    destroyerBerth = BerthOf(destroyer);
    alienBerth = BerthOf(alienShip);
}

GalaxyPlanetController::Berth GalaxyPlanetController::BerthOf(const Ref<SceneObject>& ship) {
    return {ship->transform.LocalPosition(), ship->transform.LocalScale()};
}

void GalaxyPlanetController::InitPlanet(const GalaxyPlanet& planet) {
    const Look* look = FindIn(looks, &Look::name, planet.name);
    if (!look)
        look = FindIn(looks, &Look::name, planet.biome);
    if (look) {
        static_cast<GlobeLook&>(*planetMesh) = *look;
        body->transform.SetLocalScale(ownScale * look->size);
    }
    const float ours = planet.Share();
    disputeProgress->SetFloat("fill", ours);
    disputeProgress->object.SetActive(ours > 0);
    enemyProgress->SetFloat("fill", 1 - ours);
    // Nobody's planet has no ring.
    enemyProgress->object.SetActive(planet.controlledBy == GalaxyPlanet::Bugs ||
                                    planet.controlledBy == GalaxyPlanet::Contested);
    border->SetActive(ours > 0 && ours < 1);
    border->transform.SetLocalRotation(Quaternion::Euler(0, 360 * ours, 0));
}

void GalaxyPlanetController::SetState(State state) {
    for (const Ref<SceneObject>& each : states->Children())
        each->SetActive(each->Name() == NameOf(state));
    destroyer->SetActive(state == State::Contested);
}

void GalaxyPlanetController::ShowAttack(bool isAttacked) {
    alienShip->SetActive(isAttacked);
}

void GalaxyPlanetController::ShowZoom(float share) {
    states->SetActive(share == 0);
    const auto moor = [share](const Ref<SceneObject>& ship, const Berth& from, const Berth& to) {
        ship->transform.SetLocalPosition(Blend(from.position, to.position, share));
        ship->transform.SetLocalScale(Blend(from.scale, to.scale, share));
    };
    moor(destroyer, destroyerBerth, BerthOf(destroyerZoomIn));
    moor(alienShip, alienBerth, BerthOf(alienZoomIn));
}

void GalaxyPlanetController::OnFrame() {
    if (isHighlighted)
        planetMesh->transform.SetLocalRotation(planetMesh->transform.LocalRotation() *
                                               Quaternion::Euler(0, spin * FrameTime(), 0));
}
