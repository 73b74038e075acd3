/*
 * Draws the marks of the map five times a second and turns presses on it into building, orders and
 * teleports, and its buttons into selections. Creation settles the picture, the origin and the
 * reach; the last two then link map and world, as a point on the map times the reach, plus the
 * origin, is a place on the ground. A press goes first to a structure that is being placed, then
 * to a waiting order, and else to a near bunker of the own side. `CreateStructure` only remembers
 * a row in `placing`; a later press builds it, and a refused place leaves it remembered for
 * another try.
 */
#include "game/command_ui/map/ContextualUIMap.h"

#include <algorithm>
#include <iterator>

#include "engine/content/Scenes.h"
#include "engine/objects/Find.h"
#include "engine/objects/Scene.h"
#include "engine/panels/Button.h"
#include "engine/panels/Picture.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/command_ui/map/MapSurface.h"
#include "game/command_ui/map/Sightings.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/menu/StructuresCooldownController.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/command_ui/multitool/Selection.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/command_ui/placement/Materializer.h"
#include "game/command_ui/placement/Site.h"
#include "game/command_ui/strategy/FPSRemoteInteractor.h"
#include "game/command_ui/strategy/RTSViewController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/match/GameControllerBase.h"
#include "game/match/strategist/Overmind.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/RigTravel.h"
#include "game/player/movement/TeleportSnapPoint.h"
#include "game/world/LevelPlan.h"
#include "game/world/WorldBuilder.h"

namespace {

bool LooksFromAbove() {
    return ZelvorPlayerController::instance->climbingEnabled || RTSViewController::instance;
}

void SelectAll(ZelvorActor::ActorType type) {
    // Cleared first, so that an empty selection afterwards means that there is none of this type.
    Selection::Clear();
    ZelvorPlayerController::instance->SelectAllUnitsOfType(type, false);
    if (Selection::Members().empty())
        ContextualUIController::instance->ShowBanner(LocalizationManager::GetText("NoneYetTip"), true);
}

/// What the multitool is placing, if anything.
Ref<Materializer> GhostInHand() {
    const Ref<VRRemoteInteractor> tool = VRRemoteInteractor::InMainHand();
    return tool ? tool->grabbedObject : nullptr;
}

void Refuse(const std::string& reason, bool isBrief) {
    ContextualUIController::instance->ShowBanner(reason, isBrief);
    SoundManager::instance->NotValid();
}

/// False when no order waits for a place.
bool GiveWaitingOrder(Vector3 point) {
    if (Selection::Units().empty())
        return false;
    if (const Ref<RTSViewController> view = RTSViewController::instance) {
        // Read before the order is given, as giving it may change the mode. Without a waiting
        // order the answer is false, and the press goes on to the bunkers.
        const bool isWaiting = view->remoteInteractor->mode != FPSRemoteInteractor::Mode::None;
        Hit hit;
        hit.point = point;
        view->remoteInteractor->ExecuteOrder(hit);
        return isWaiting;
    }
    const Ref<VRRemoteInteractor> tool = VRRemoteInteractor::InMainHand();
    // Outside the view from above, the tool itself tells whether it has taken the press.
    return tool && tool->ClickedOnMiniMap(point);
}

}  // namespace

void ContextualUIMap::MiniMap::Describe(ClassOf<MiniMap>& it) {
    it.Field("levelName", &MiniMap::levelName);
    it.Field("image", &MiniMap::image);
    it.Field("reach", &MiniMap::reach);
}

void ContextualUIMap::Describe(ClassOf<ContextualUIMap>& it) {
    using Self = ContextualUIMap;
    it.Field("miniMaps", &Self::miniMaps);
    it.Field("mapImage", &Self::mapImage);
    it.Field("blipsRoot", &Self::blipsRoot);
    it.Field("surface", &Self::surface);
    it.Field("godMapButton", &Self::godMapButton);
    it.Field("attackBaseButton", &Self::attackBaseButton);
    it.Field("detectionRadius", &Self::detectionRadius);
    it.Method("CreateStructure", &Self::CreateStructure);
    it.Method("SetGodMode", &Self::SetGodMode);
    it.Method("SelectUnits", &Self::SelectUnits);
    it.Method("SelectStructures", &Self::SelectStructures);
    it.Method("SelectArmory", &Self::SelectArmory);
    it.Method("SelectAttackGroup", &Self::SelectAttackGroup);
    it.Method("AttackEnemyBase", &Self::AttackEnemyBase);
}

void ContextualUIMap::OnCreated() {
    // Points come as shares of the reach: 0 is the middle of the map and 1 its edge.
    surface->Pressed.Add(*this, &ContextualUIMap::Press);
    if (const Ref<SceneObject> middle = FindByName("WorldOrigin"))
        origin = Sightings::OnGround(middle->transform.Position());
    // Three sources are asked in turn, and the first one found wins: the level's plan, a built
    // map, then the table of minimaps by the scene's name.
    if (const Ref<LevelPlan> plan = FindFirst<LevelPlan>()) {
        mapImage->SetPicture(plan->minimap.name);
        // Half the longer side, so that the whole level fits on a square map: 300 by 200 m gives a
        // reach of 150.
        reach = std::max(plan->size.x, plan->size.y) / 2;
        return;
    }
    if (const Ref<WorldBuilder> map = WorldBuilder::instance) {
        // Taken at once as well as on the event, since the map may already stand when this is
        // created.
        map->OnMapCreatedEvent.Add(*this, &ContextualUIMap::SetCustomSceneMinimap);
        return SetCustomSceneMinimap();
    }
    const auto level =
        std::ranges::find(miniMaps, Game::Current()->scenes.Active().Name(), &MiniMap::levelName);
    // For a scene that isn't in the table the picture is off and `reach` keeps its value, so marks
    // are still drawn.
    mapImage->SetEnabled(level != miniMaps.end());
    if (level != miniMaps.end()) {
        mapImage->SetPicture(level->image.name);
        reach = level->reach;
    }
}

void ContextualUIMap::SetCustomSceneMinimap() {
    const std::shared_ptr<const Image> picture = WorldBuilder::instance->Minimap();
    // There may be no picture; then only the marks are seen.
    mapImage->SetEnabled(bool(picture));
    mapImage->SetImage(picture);
    reach = WorldBuilder::instance->minimapReach;
    origin = Sightings::OnGround(FindByName("WorldOrigin")->transform.Position());
}

void ContextualUIMap::OnEnabled() {
    attackBaseButton->SetActive(ModeNow().isForRivalGate);
    // Otherwise the marks from when the menu was last open could be seen until the next refresh is
    // due.
    Refresh();
}

void ContextualUIMap::OnFrame() {
    // Goes by real time, so the marks are kept up even while the match's clock stands still.
    if (Game::Current()->clock.HasReachedReal(nextRefresh))
        Refresh();
}

// ---- Blips

void ContextualUIMap::Refresh() {
    // Each time the whole menu is drawn anew.
    constexpr double Interval = 0.2;
    // Counted from now, not from when it was due, so a long frame isn't followed by a row of
    // refreshes. A refresh from elsewhere puts off the next one too.
    nextRefresh = Game::Current()->clock.RealNow() + Interval;
    godMapButton->SetSelected(LooksFromAbove());

    using enum Blips::Blip::Form;
    const Blips::Blip self = Sightings::Self();
    // Later marks lie on top, so the wide ring of sight goes in first and the player's own mark
    // last.
    std::vector<Blips::Blip> blips{{Ring, self.place, "text", "", detectionRadius}};
    for (const Ref<MineralSource>& deposit : FindAll<MineralSource>())
        if (deposit->currentResources > 0)
            blips.push_back({Icon, Sightings::OnGround(deposit->transform.Position()), "ore", "minerals"});
    for (const Ref<ZelvorActor>& actor : Sightings::Others())
        if (IsKnown(*actor, self.place)) {
            blips.push_back(Sightings::BlipOf(*actor));
            // A known spawner beyond the edge would be left out by `Blips`, so it is moved to the
            // rim and still shows which way it lies.
            if (actor->actorNameId == ZelvorActor::ActorNameId::Spawner)
                blips.back().place = OnMap(blips.back().place);
        }
    std::ranges::copy(Sightings::Bases(), std::back_inserter(blips));
    AddAlerts(blips);
    // A share of the reach, so that the ring looks equally large on a small map and a large one.
    if (!Game::Current()->clock.HasReachedReal(confirmedUntil))
        blips.push_back({Ring, confirmed, "own", "", reach * 0.09f});
    blips.push_back(self);

    // Up to here the places are those of the world, which `OnMap` and `AddAlerts` rely on; `Blips`
    // wants them from the middle of the map.
    for (Blips::Blip& blip : blips)
        blip.place = blip.place - origin;
    blipsRoot->Show(std::move(blips), reach);
}

Vector2 ContextualUIMap::OnMap(Vector2 place) const {
    // Slightly within the edge, so that the mark isn't left out. Each axis is bounded by itself:
    // with a reach of 100, a place 250 m east and 40 north of the origin comes to 96 and 40.
    constexpr float ShareInsideRim = 0.96f;
    const float most = reach * ShareInsideRim;
    const Vector2 way = place - origin;
    return origin + Vector2{std::clamp(way.x, -most, most), std::clamp(way.y, -most, most)};
}

bool ContextualUIMap::IsKnown(ZelvorActor& actor, Vector2 player) const {
    if (actor.IsOnLocalTeam())
        return true;
    // Measured on the ground, so height makes no difference.
    const bool isNear = (Sightings::PlaceOf(actor) - player).Length() <= detectionRadius;
    const auto structure = actor.object.Get<ZelvorStructure>();
    if (!structure)
        return isNear;
    // Before a match runs, structures of others stay unknown even from near; units have been dealt
    // with above.
    if (!GameControllerBase::IsRunning())
        return false;
    // The `|=` keeps what was once found: a spawner stays on the map after the player has left,
    // and also after `visibleNests` has ended. Other structures of the rivals vanish again with
    // distance.
    if (actor.actorNameId == ZelvorActor::ActorNameId::Spawner)
        return structure->detected |=
               isNear || (ModeNow().isAgainstHive && Overmind::instance && Overmind::instance->visibleNests);
    return isNear;
}

void ContextualUIMap::AddAlerts(std::vector<Blips::Blip>& blips) const {
    constexpr float FreshSeconds = 3, ShareOfMap = 0.12f;
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    if (!hub)
        return;
    for (const auto& [id, alert] : hub->activeAttackAlerts)
        if (Game::Current()->clock.Now() - alert.time < FreshSeconds)
            blips.push_back({Blips::Blip::Form::Ring, Sightings::OnGround(alert.position), "danger", "",
                             reach * ShareOfMap});
    // Tidies the controller's own list, which others may read too, although this method is const.
    // It comes after the drawing, so a fresh alert whose actor has just gone still gets its ring
    // once.
    std::erase_if(hub->activeAttackAlerts, [](const auto& entry) { return !entry.second.actor; });
}

// ---- A press on the map

std::optional<Hit> ContextualUIMap::GroundAt(Vector2 point) const {
    // The ray starts 50 m above the player's avatar and goes straight down, so it meets ground on
    // hills that much higher, and in valleys far below.
    constexpr float Above = 50, Deepest = 2000;
    const Vector2 place = origin + point * reach;
    const float top = ZelvorPlayerController::instance->LocalAvatar->transform.Position().y + Above;
    return Pointing::AtGround({{place.x, top, place.y}, -Vector3::Up}, Deepest);
}

Vector3 ContextualUIMap::GetPointerWorldPosition(Vector2 point) const {
    const Vector2 place = origin + point * reach;
    const std::optional<Hit> ground = GroundAt(point);
    // Where no ground is met the height is 0, so that an order still gets a place; `Build` asks
    // `GroundAt` itself and refuses instead.
    return {place.x, ground ? ground->point.y : 0, place.y};
}

void ContextualUIMap::CreateStructure(const std::string& structure) {
    const StructureData* row = AppSettings::instance->structuresConfig.FindByName(structure);
    // Returns without a sound or banner of its own, and a structure chosen before stays chosen.
    if (!row || !StructuresCooldownController::CanAfford(*row))
        return;
    const bool isBeacon = row->id == StructureData::BeaconId;
    const bool mayBuild =
        ZelvorPlayerController::instance->materializerEnabled || GameControllerBase::IsRunning();
    // A beacon may be placed without a running match and whatever the map allows; anything else
    // needs both leaves.
    if (!isBeacon && (!mayBuild || !StructuresCooldownController::IsAllowedByMap(structure)))
        return SoundManager::instance->NotValid();
    if (Materializer::HasToWaitForReturn(*row))
        return Refuse(LocalizationManager::GetText("BuildAfterReturn"), true);
    // Points into the table of the settings, so its rows must stay where they are until the press
    // that builds.
    placing = row;
    ContextualUIController::instance->ShowBanner(
        LocalizationManager::GetText(isBeacon ? "BeaconTip" : "MapBuildTip"), false);
}

void ContextualUIMap::Build(Vector2 point) {
    const Ref<Materializer> held = GhostInHand();
    // What the tool holds goes before what a button chose. `placing` may be null only while
    // something is held, which `Press` makes sure of.
    const StructureData& row = held ? *held->selected : *placing;
    const std::optional<Hit> ground = GroundAt(point);
    const Site::Verdict verdict = ground ? Site::JudgeFromMap(row, *ground) : Site::Verdict::NoGround;
    // Returns before `EndPlacing`, so the next press tries again. While a structure is still
    // chosen, the reason isn't shown as a brief one.
    if (verdict != Site::Verdict::Good)
        return Refuse(Site::Reason(verdict), !placing);
    // Asked again, as the means may have been spent since the button was pressed. A new ghost is
    // begun only if none is held, and only once the place is known to be good.
    const Ref<Materializer> ghost = !StructuresCooldownController::CanAfford(row) ? nullptr
                                    : held                                        ? held
                                                                                  : Materializer::Begin(row);
    if (!ghost)
        return SoundManager::instance->NotValid();
    // Has to come before materializing, so that the structure arises at the pressed place.
    ghost->transform.SetPosition(ground->point);
    ghost->MaterializeStructure();
    // What the tool held has now been built, so the tool goes back to editing.
    if (held)
        VRRemoteInteractor::InMainHand()->EnterEditMode();
    EndPlacing();
    // It may still say why that can't stand elsewhere.
    ContextualUIController::instance->DeactivateBanner();
    ConfirmAt(point);
}

void ContextualUIMap::ConfirmAt(Vector2 point) {
    constexpr double Seconds = 1;
    // Kept as a place in the world, as `Refresh` takes the origin off again: with origin (10, 0)
    // and reach 100, the point (0.5, -0.2) becomes (60, -20).
    confirmed = origin + point * reach;
    confirmedUntil = Game::Current()->clock.RealNow() + Seconds;
    // Shows the ring at once rather than up to 0.2 seconds later.
    Refresh();
}

void ContextualUIMap::EndPlacing() {
    // Clears and tests in one step, so a second call does nothing and leaves a banner alone that
    // tells of something else.
    if (std::exchange(placing, nullptr) && ContextualUIController::instance)
        ContextualUIController::instance->DeactivateBanner();
}

void ContextualUIMap::Press(Vector2 point) {
    constexpr float OnABlip = 0.13f;
    // While time stands still, a press neither builds nor orders nor teleports.
    if (Game::Current()->clock.scale == 0)
        return;
    if (placing || GhostInHand())
        return Build(point);
    if (GiveWaitingOrder(GetPointerWorldPosition(point)))
        return ConfirmAt(point);
    Ref<ZelvorActor> nearest;
    // Shrinks with each nearer bunker, so the nearest wins. With a reach of 150 m, a press counts
    // up to 19.5 m away from one.
    float least = OnABlip * reach;
    for (const Ref<ZelvorActor>& actor : Sightings::Others()) {
        const float distance = (Sightings::PlaceOf(*actor) - origin - point * reach).Length();
        if (actor->actorNameId == ZelvorActor::ActorNameId::Bunker && actor->IsOnLocalTeam() &&
            distance < least) {
            nearest = actor;
            least = distance;
        }
    }
    if (nearest)
        Teleport(*nearest);
}

void ContextualUIMap::Teleport(ZelvorActor& bunker) {
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    if (!rig.movementEnabled || rig.isOnVehicle || rig.isJumping)
        return;
    // The view from above is left before the rig is placed, so that the bunker decides last where
    // the player stands.
    if (LooksFromAbove())
        rig.SetEditorClimber(false);
    const auto inside = bunker.object.GetBelow<TeleportSnapPoint>();
    // A bunker without a snap point puts the player at its own position.
    RigTravel::StandAt(rig, inside ? inside->GetTeleportPoint() : bunker.transform.Position());
    SoundManager::instance->PlayTeleported();
    const Ref<ArcTeleporter> arc = RigTravel::TeleporterOf(rig);
    if (arc && arc->teleportArrivalEffectPrefab && AppSettings::instance->TeleportEffect) {
        // Read after the move, so that the effect appears at the place of arrival.
        const Transform& eyes = rig.centerEyeAnchor->transform;
        RigTravel::ShowEffect(*arc->teleportArrivalEffectPrefab, eyes.Position(),
                              Quaternion::Look(eyes.Up()));
    }
    // Told last, when the rig already stands in its new place.
    rig.OnTeleportCompleted();
}

// ---- Buttons

void ContextualUIMap::SetGodMode() {
    // Not in the middle of a jump nor in a pause; otherwise each press switches between the two
    // views.
    if (ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        !rig.isJumping && !AppSettings::instance->isPaused)
        rig.SetEditorClimber(!LooksFromAbove());
}

void ContextualUIMap::SelectUnits() {
    SelectAll(ZelvorActor::ActorType::Bot);
}

void ContextualUIMap::SelectStructures() {
    SelectAll(ZelvorActor::ActorType::Structure);
}

void ContextualUIMap::SelectArmory() {
    // Without a match or an armory in it, a banner tells so and the selection stays as it was.
    if (GameControllerBase::instance && GameControllerBase::instance->armory)
        ZelvorPlayerController::instance->SelectArmory();
    else
        ShowNoArmory();
}

void ContextualUIMap::ShowNoArmory() {
    ContextualUIController::instance->ShowBanner(LocalizationManager::GetText("NoArmoryTip"), true);
}

void ContextualUIMap::SelectAttackGroup(int number) {
    ZelvorPlayerController::instance->SelectAttackGroup(number);
    // A number without members leaves nothing selected, which needs a word to the player.
    if (Selection::Members().empty())
        ContextualUIController::instance->ShowBanner(LocalizationManager::GetText("NoGroupTip"), true);
}

void ContextualUIMap::AttackEnemyBase() {
    // Replaces what the player had selected with all bots, even if no attack follows. If there are
    // none, `SelectAll` has already shown its banner and the loop below does nothing.
    SelectUnits();
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    // The objective may be missing, so it is tested before its position is read.
    if (ModeNow().isForRivalGate && hub && hub->MainObjective)
        for (const Ref<ControllableActor>& unit : Selection::Units())
            unit->AttackEnemyBase(hub->MainObjective->transform.Position());
}
