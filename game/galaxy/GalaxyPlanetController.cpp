/*
 * Shows one planet both on the board and alone with the player. ShowZoom switches between the two
 * views by activating states or missions, and OnFrame reads those same two flags to choose between
 * swelling, spinning and turning to the player. OnCreated has to run before InitPlanet and
 * ShowZoom, which build on the scale and the berths that it records. ShowPlanetMissions fills the
 * marks, and HighLightMission must follow it, as it colours them and picks the one that the globe
 * turns by.
 */
#include "game/galaxy/GalaxyPlanetController.h"

#include <algorithm>
#include <cmath>

#include "engine/Game.h"
#include "engine/objects/Create.h"
#include "game/actors/visuals/Floating.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/galaxy/GalaxyConfiguration.h"
#include "game/galaxy/GalaxyMissionInfo.h"
#include "game/galaxy/GalaxyPlanetMissionController.h"

namespace {

/// On a globe with a radius of one: beside each other around the forward axis, high and low in turns.
Vector3 PlaceOfMission(int index, int count) {
    constexpr float Apart = 40, High = 36, Low = 2;
    // Centres the row on the forward axis: three missions get 40, 0 and -40 degrees, four get 60,
    // 20, -20 and -60. The result has a length of one, so the scale of the parent sets how far out
    // the marks sit.
    const float right = (static_cast<float>(count - 1) / 2 - static_cast<float>(index)) * Apart;
    return Quaternion::Euler(index % 2 ? -Low : -High, right, 0) * Vector3::Forward;
}

}  // namespace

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
    it.Field("missionPrefab", &GalaxyPlanetController::missionPrefab);
    it.Field("missions", &GalaxyPlanetController::missions);
}

void GalaxyPlanetController::OnCreated() {
    // Recorded once, because OnFrame and ShowZoom overwrite these transforms. Reading them again
    // later would take a swollen or half-moved value for the resting one.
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
    // Copies only the GlobeLook part; name and size stay behind. With no look found, the mesh
    // keeps what it has and the size counts as 1.
    if (look)
        static_cast<GlobeLook&>(*planetMesh) = *look;
    // Only stored here. OnFrame puts it on the body with the swelling on top.
    fullScale = ownScale * (look ? look->size : 1);
    const float ours = planet.Share();
    disputeProgress->SetFloat("fill", ours);
    disputeProgress->object.SetActive(ours > 0);
    enemyProgress->SetFloat("fill", 1 - ours);
    // Nobody's planet has no ring.
    enemyProgress->object.SetActive(planet.HasAliens());
    border->SetActive(ours > 0 && ours < 1);
    // The border stands where our ring ends: a share of 0.25 fills our ring to a quarter, theirs
    // to 0.75, and turns the border by 90 degrees. It shows only while both sides have a part.
    border->transform.SetLocalRotation(Quaternion::Euler(0, 360 * ours, 0));
}

void GalaxyPlanetController::SetState(State state) {
    // Children are matched by name, so each state's child has to be called exactly as NameOf gives
    // it. A state without such a child shows none.
    for (const Ref<SceneObject>& each : states->Children())
        each->SetActive(each->Name() == NameOf(state));
    destroyer->SetActive(state == State::Contested);
}

void GalaxyPlanetController::ShowAttack(bool isAttacked) {
    // Independent of SetState: a contested planet under attack has both ships.
    alienShip->SetActive(isAttacked);
}

void GalaxyPlanetController::ShowZoom(float share) {
    constexpr float HalfWay = 0.7f;
    // The slightest zoom hides the states, while the missions wait until the share is above 0.7.
    // At 0.5 neither is there and the ships are half way.
    states->SetActive(share == 0);
    missions->SetActive(share > HalfWay);
    const auto moor = [share](const Ref<SceneObject>& ship, const Berth& from, const Berth& to) {
        ship->transform.SetLocalPosition(Blend(from.position, to.position, share));
        ship->transform.SetLocalScale(Blend(from.scale, to.scale, share));
    };
    // The zoomed berths are read anew at each call, as nothing here moves those markers. Their
    // values are local, so they fit only if marker and ship have the same parent space.
    moor(destroyer, destroyerBerth, BerthOf(destroyerZoomIn));
    moor(alienShip, alienBerth, BerthOf(alienZoomIn));
}

// ---- Its missions

void GalaxyPlanetController::ShowPlanetMissions(const std::vector<GalaxyMissionInfo>& infos) {
    const int count = static_cast<int>(infos.size());
    // Marks are rebuilt only when their number changes, since their places depend on the count
    // alone. Otherwise the old ones stay and just get new missions.
    if (missionList.size() != infos.size()) {
        for (const Ref<SceneObject>& old : missions->Children())
            old->Destroy();
        missionList.clear();
        for (int index = 0; index < count; ++index) {
            const Ref<SceneObject> mark = Create(*missionPrefab, {.parent = missions});
            const Vector3 place = PlaceOfMission(index, count);
            // The direction from the mark back to the centre of the globe is its negated place.
            mark->transform.SetLocalPlace(place, Quaternion::Look(-place), Vector3::One);
            missionList.push_back(mark->Get<GalaxyPlanetMissionController>());
        }
    }
    for (std::size_t index = 0; index < infos.size(); ++index)
        missionList[index]->Setup(infos[index]);
}

void GalaxyPlanetController::HighLightMission(int index) {
    highLightedMission = nullptr;
    for (const Ref<GalaxyPlanetMissionController>& mission : missionList) {
        // Counts down to the chosen one: 2 becomes 1, then 0 at the third mark. -1 never meets 0,
        // nor does an index past the end, so all marks are deselected and none is kept.
        const bool isIt = index-- == 0;
        mission->Select(isIt);
        if (isIt)
            highLightedMission = mission;
    }
}

void GalaxyPlanetController::TurnToPlayer(const Transform& mission) {
    // It never stands quite still.
    constexpr float Sway = 9, SwayPace = 0.4f, Haste = 3;
    const Ref<SceneObject> viewer = Viewer();
    if (!viewer)
        return;
    const Transform& globe = planetMesh->transform;
    // The others stay in view: it turns half way to them.
    const Vector3 from = globe.PointToLocal(mission.Position()).Flat() + Vector3::Forward,
                  to = globe.PointToLocal(viewer->transform.Position()).Flat();
    const float sway = Sway * static_cast<float>(std::sin(Game::Current()->clock.Now() * SwayPace));
    // Closes a part of the remaining angle each frame, about 5% at 60 frames a second. The cap of
    // 1 keeps a frame longer than a third of a second from turning too far. The sway shifts the
    // goal by up to 9 degrees and takes about 16 seconds to come round.
    const float turn = (SignedAngle(from, to, Vector3::Up) + sway) * std::min(Haste * FrameTime(), 1.0f);
    planetMesh->transform.SetLocalRotation(globe.LocalRotation() * Quaternion::Euler(0, turn, 0));
}

void GalaxyPlanetController::OnFrame() {
    constexpr float Larger = 0.22f, SecondsToSwell = 0.15f;
    const bool isOnBoard = states->IsActiveSelf();
    const float step = FrameTime() / SecondsToSwell;
    // Goes up or down over 0.15 seconds, so a change midway continues from the size reached.
    // Zooming in deactivates the states, which shrinks the planet again even while it is pointed
    // at.
    swollen = std::clamp(swollen + (isHighlighted && isOnBoard ? step : -step), 0.0f, 1.0f);
    // Always computed from fullScale, not from the current scale, so the growth can't add up over
    // frames. The largest is 1.22 times.
    body->transform.SetLocalScale(fullScale * (1 + Larger * swollen));
    if (highLightedMission && missions->IsActive())
        TurnToPlayer(highLightedMission->transform);
    else if (isHighlighted)
        planetMesh->transform.SetLocalRotation(planetMesh->transform.LocalRotation() *
                                               Quaternion::Euler(0, spin * FrameTime(), 0));
}
