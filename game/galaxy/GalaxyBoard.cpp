/*
 * Builds the galaxy out of planets, signs and lanes, and moves a chosen planet to the front and
 * back. `ShowCampaign` has to come first, since it fills the map of planets that the other methods
 * look ids up in. Choosing or leaving a planet sets `isClose`, and `OnFrame` then moves `zoom`
 * towards it frame by frame. The chosen id is kept on the way back, because the planet must still
 * be moved then.
 */
#include "game/galaxy/GalaxyBoard.h"

#include <algorithm>
#include <cmath>

#include "engine/Game.h"
#include "engine/effects/WorldLine.h"
#include "engine/maths/Ease.h"
#include "engine/objects/Create.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/galaxy/GalaxyBattlesController.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/galaxy/GalaxyRooms.h"

namespace {

constexpr float SecondsToZoom = 1;

// The first match wins, so the order matters: a planet of the bugs that is open to attack counts
// as `Open`, and as `Enemy` only while it is out of reach.
GalaxyPlanetController::State StateOf(const GalaxyPlanet& planet, const GalaxyConfiguration& campaign) {
    using enum GalaxyPlanetController::State;
    if (planet.IsHeld())
        return Held;
    if (planet.controlledBy == GalaxyPlanet::Contested)
        return Contested;
    if (campaign.IsOpen(planet))
        return Open;
    return planet.controlledBy == GalaxyPlanet::Bugs ? Enemy : Locked;
}

}  // namespace

void GalaxyBoard::Describe(ClassOf<GalaxyBoard>& it) {
    it.Field("planetPrefab", &GalaxyBoard::planetPrefab);
    it.Field("signPrefab", &GalaxyBoard::signPrefab);
    it.Field("heldLane", &GalaxyBoard::heldLane);
    it.Field("frontLane", &GalaxyBoard::frontLane);
    it.Field("farLane", &GalaxyBoard::farLane);
    it.Field("planetsRoot", &GalaxyBoard::planetsRoot);
    it.Field("lanesRoot", &GalaxyBoard::lanesRoot);
    it.Field("signs", &GalaxyBoard::signs);
    it.Field("galaxyCenter", &GalaxyBoard::galaxyCenter);
    it.Field("spiral", &GalaxyBoard::spiral);
    it.Field("galaxyAudio", &GalaxyBoard::galaxyAudio);
    it.Field("enhance", &GalaxyBoard::enhance);
    it.Field("enhanceReversed", &GalaxyBoard::enhanceReversed);
    it.Field("gridWidth", &GalaxyBoard::gridWidth);
    it.Field("cell", &GalaxyBoard::cell);
}

// `ShowZoom` overwrites both values on the spiral, so the template's own are kept here to reckon
// from.
void GalaxyBoard::OnCreated() {
    fullBrightness = spiral->brightness;
    fullSize = spiral->transform.LocalScale();
}

// ---- The campaign

void GalaxyBoard::ShowCampaign() {
    const GalaxyConfiguration& campaign = GalaxyGameController::instance->config;
    // With equal counts, and each record found in its old cell, the planets are the same ones. A
    // new owner alone causes no rebuild, so the chosen planet stays chosen.
    const bool isBuilt = planets.size() == campaign.planets.size() &&
                         std::ranges::all_of(campaign.planets, [&](const GalaxyPlanet& record) {
                             const auto known = planets.find(record.planetId);
                             return known != planets.end() && known->second.gridIndex == record.gridIndex;
                         });
    if (!isBuilt)
        BuildGalaxy(campaign);
    // Made anew each time, as the kind of a lane depends on who holds its ends.
    CreateLinks(campaign);
    for (const GalaxyPlanet& record : campaign.planets) {
        planets.at(record.planetId).body->InitPlanet(record);
        planets.at(record.planetId).body->SetState(StateOf(record, campaign));
    }
    ShowOnlineGames();
}

void GalaxyBoard::ShowOnlineGames() {
    // The campaign may have changed since the planets were built, so records that have none here
    // are passed over.
    for (const GalaxyPlanet& record : GalaxyGameController::instance->config.planets)
        if (const auto planet = planets.find(record.planetId); planet != planets.end()) {
            const bool isAttacked = GalaxyBattlesController::instance->AttackOn(record.planetId) != nullptr;
            planet->second.body->ShowAttack(isAttacked);
            planet->second.sign->Show(record, GalaxyRooms::CountPlayers(record), isAttacked);
        }
}

void GalaxyBoard::BuildGalaxy(const GalaxyConfiguration& campaign) {
    for (const auto& [id, planet] : planets) {
        planet.body->object.Destroy();
        planet.sign->object.Destroy();
    }
    planets.clear();
    selectedPlanet = -1;
    isClose = false;
    // The map is empty by now, so this only turns the lanes and signs on again.
    ShowOthers(true);

    // Starts inside out, so that the first planet sets both corners. The middle between them is
    // then taken from each place, which centres the galaxy on its parent.
    Vector3 low = Vector3::One * 1e6f, high = -low;
    for (const GalaxyPlanet& record : campaign.planets) {
        const Vector3 place = CalcWorldPos(record.gridIndex);
        low = {std::min(low.x, place.x), std::min(low.y, place.y), 0};
        high = {std::max(high.x, place.x), std::max(high.y, place.y), 0};
    }
    for (const GalaxyPlanet& record : campaign.planets)
        CreatePlanet(record, CalcWorldPos(record.gridIndex) - (low + high) / 2);
}

Vector3 GalaxyBoard::CalcWorldPos(int gridIndex) const {
    const int column = gridIndex % gridWidth, row = gridIndex / gridWidth;
    // Odd rows shift by half a cell, and rows run downwards. With the default grid, index 25 is
    // column 5 of row 1: x is 5.5 * 0.067 = 0.3685 and y is -0.068.
    return {(static_cast<float>(column) + (row % 2 ? 0.5f : 0)) * cell.x, static_cast<float>(-row) * cell.y,
            0};
}

void GalaxyBoard::CreatePlanet(const GalaxyPlanet& record, Vector3 place) {
    const Ref<SceneObject> body = Create(*planetPrefab, {.parent = planetsRoot}),
                           sign = Create(*signPrefab, {.parent = signs});
    body->SetName(record.name);
    body->transform.SetLocalPosition(place);
    sign->SetName(record.name);
    // The signs' canvas has a scale of its own, so places are divided by it to put a sign over its
    // planet. At a scale of 0.001, 0.3 becomes 300. Only x is read, so the canvas must be scaled
    // evenly.
    const float scale = signs->transform.LocalScale().x;
    sign->Get<Box>()->SetOffset({place.x / scale, place.y / scale});
    const Ref<Button> button = sign->Get<Button>();
    // Copied for the handler, which outlives the reference to the record.
    const int id = record.planetId;
    button->Pressed.Add(*this, [this, id] { PlanetClicked.Raise(id); });
    planets[id] = {body->Get<GalaxyPlanetController>(), sign->Get<GalaxyPlanetSign>(), place,
                   record.gridIndex};
}

void GalaxyBoard::CreateLinks(const GalaxyConfiguration& campaign) {
    for (const Ref<SceneObject>& lane : lanesRoot->Children())
        lane->Destroy();
    // Both ends of a link must be planets of the campaign, as the result is used without a check.
    const auto isHeld = [&](int planetId) {
        return FindIn(campaign.planets, &GalaxyPlanet::planetId, planetId)->IsHeld();
    };
    for (const GalaxyPlanetLink& link : campaign.links) {
        // From ours to theirs.
        const auto [from, to] = isHeld(link.planet1Id) ? std::pair(link.planet1Id, link.planet2Id)
                                                       : std::pair(link.planet2Id, link.planet1Id);
        // A held end always comes first, so a held `to` means that both are held. If only 7 is
        // held in a link from 3 to 7, the lane runs from 7 to 3 and is a `frontLane`.
        const Ref<SceneObject> kind = isHeld(to) ? heldLane : isHeld(from) ? frontLane : farLane;
        Create(*kind, {.parent = lanesRoot})->Get<WorldLine>()->points = {planets.at(from).place,
                                                                          planets.at(to).place};
    }
}

// ---- What the player points at and chooses

int GalaxyBoard::PointedPlanet() const {
    const auto pointed = std::ranges::find_if(planets, [](const auto& planet) {
        return planet.second.sign->object.template Get<Button>()->IsHovered();
    });
    return pointed == planets.end() ? -1 : pointed->first;
}

void GalaxyBoard::Highlight(int planetId) {
    for (const auto& [id, planet] : planets) {
        // The chosen planet stays lit while it is close, even for -1; its sign follows `planetId`
        // alone.
        planet.body->SetHighlighted(id == planetId || (isClose && id == selectedPlanet));
        planet.sign->object.Get<Button>()->SetSelected(id == planetId);
    }
}

void GalaxyBoard::SelectPlanet(int planetId) {
    // Choosing the close planet again neither restarts the movement nor repeats the sound.
    if (!planets.contains(planetId) || (isClose && selectedPlanet == planetId))
        return;
    // Puts the former planet back in its place. This must happen before the id changes, since
    // `ShowZoom` and `OnFrame` move only the selected one.
    if (planets.contains(selectedPlanet))
        ShowZoom(0);
    selectedPlanet = planetId;
    isClose = true;
    zoom = 0;
    // Needs the new id, which tells it whom to leave visible.
    ShowOthers(false);
    Highlight(-1);
    galaxyAudio->PlayOnce(enhance);
}

// Does nothing until a planet is chosen, so `SelectPlanet` goes first.
void GalaxyBoard::ShowPlanetMissions(const std::vector<GalaxyMissionInfo>& infos) {
    if (planets.contains(selectedPlanet))
        planets.at(selectedPlanet).body->ShowPlanetMissions(infos);
}

void GalaxyBoard::MissionSelected(int index) {
    if (planets.contains(selectedPlanet))
        planets.at(selectedPlanet).body->HighLightMission(index);
}

void GalaxyBoard::SelectGalaxy() {
    // Reads and clears the flag in one step, so a second call is silent.
    if (!std::exchange(isClose, false))
        return;
    ShowOthers(true);
    Highlight(-1);
    galaxyAudio->PlayOnce(enhanceReversed);
}

void GalaxyBoard::ShowOthers(bool areShown) {
    for (const auto& [id, planet] : planets)
        planet.body->object.SetActive(areShown || id == selectedPlanet);
    // The signs go as a whole, the chosen planet's own among them.
    lanesRoot->SetActive(areShown);
    signs->SetActive(areShown);
}

void GalaxyBoard::OnFrame() {
    const float wanted = isClose ? 1.0f : 0.0f;
    // The exact comparison is sound because the clamping below ends on precisely 0 or 1.
    if (!planets.contains(selectedPlanet) || zoom == wanted)
        return;
    const float step = FrameTime() / SecondsToZoom;
    zoom = isClose ? std::min(1.0f, zoom + step) : std::max(0.0f, zoom - step);
    // `zoom` itself moves evenly and only its display is eased, so turning back halfway goes on
    // from the same point without a jump.
    ShowZoom(Eased(Ease::Out, zoom));
}

void GalaxyBoard::ShowZoom(float share) {
    // Throws when no planet is selected; callers check that first.
    const Planet& planet = planets.at(selectedPlanet);
    planet.body->ShowZoom(share);
    planet.body->transform.SetLocalPlace(
        Blend(planet.place, galaxyCenter->transform.LocalPosition(), share), {},
        Vector3::One * std::lerp(1.0f, galaxyCenter->transform.LocalScale().x, share));
    // Reckoned from the kept values, not the current ones, or the changes would pile up with each
    // frame. At a share of 0.5 the size is 1.25 times the full one, the brightness 0.7 of it, and
    // the gas cover 0.725.
    spiral->transform.SetLocalScale(fullSize * std::lerp(1.0f, 1.5f, share));
    spiral->brightness = std::lerp(fullBrightness, fullBrightness * 0.4f, share);
    spiral->gasCover = std::lerp(1.0f, 0.45f, share);
}
