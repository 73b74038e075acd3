/*
 * Turns a hand-held pointer into orders, selections and building sites. In each late frame Aim
 * fills lastHit, then Place or Point shows what a pull of the trigger would do; OnShoot aims again
 * and carries it out according to the mode. Switch applies a mode and ends a placement that it
 * leaves, while CreateStructure enters Create by itself. grabbedObject is the placement under way,
 * and selectedTarget and selectedDestination hold the choice that selectedDestinationEvent
 * announces. Point draws the beam for other players' tools too, but hints and highlights are left
 * to the owner.
 */
#include "game/command_ui/multitool/VRRemoteInteractor.h"

#include <cmath>

#include "engine/maths/Geometry.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/physics/Collider.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/actors/visuals/ActorVisualStatus.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/menu/ContextualUIEditActor.h"
#include "game/command_ui/multitool/MultiToolPointer.h"
#include "game/command_ui/multitool/MultitoolBeam.h"
#include "game/command_ui/multitool/MultitoolHUDController.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/command_ui/multitool/Selection.h"
#include "game/command_ui/placement/Materializer.h"
#include "game/command_ui/placement/Site.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/command_ui/strategy/RTSViewController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/interaction/VREvent.h"
#include "game/interaction/VRInput.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

constexpr float DoubleClickSeconds = 0.3f;
/// A beam that meets nothing is so many metres long.
constexpr float LooseBeam = 5;
constexpr float PatrolWidth = 0.3f, LassoWidth = 0.12f;

void HideOrderHint() {
    if (const Ref<ContextualUIController> menu = ContextualUIController::instance)
        menu->DeactivateBanner();
}

void OpenMenuOn(const Selection::Actors& actors) {
    ZelvorPlayerController::instance->OpenContextualUI(false, true);
    Selection::Show(actors);
}

}  // namespace

void VRRemoteInteractor::Describe(ClassOf<VRRemoteInteractor>& it) {
    using Self = VRRemoteInteractor;
    it.Field("item", &Self::item);
    it.Field("pointerTransform", &Self::pointerTransform);
    it.Field("maxPointerRange", &Self::maxPointerRange);
    it.Field("snapToGrid", &Self::snapToGrid);
    it.Field("gridSize", &Self::gridSize);
    it.Field("snapAngle", &Self::snapAngle);
    it.Remote("EnterEditModeNetworked", &Self::EnterEditModeNetworked, From::Owner);
    it.Remote("ExitEditModeNetworked", &Self::ExitEditModeNetworked, From::Owner);
    it.Remote("EnterSetDestinationModeNetworked", &Self::EnterSetDestinationModeNetworked, From::Owner);
    it.Remote("EnterSetWayPointsModeNetworked", &Self::EnterSetWayPointsModeNetworked, From::Owner);
    it.Remote("EnterAttackModeNetworked", &Self::EnterAttackModeNetworked, From::Owner);
    it.Remote("DisableToolNetworked", &Self::DisableToolNetworked, From::Owner);
    // OnLateFrame reads the hand's overUI, so the hand has to be up to date first.
    it.RunsAfter<VRInteractor>();
}

Ref<VRRemoteInteractor> VRRemoteInteractor::Of(Ref<VRInteractableItem> item) {
    return item ? item->object.GetAbove<VRRemoteInteractor>(Inactive::Include) : nullptr;
}

Ref<VRRemoteInteractor> VRRemoteInteractor::InMainHand() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    return rig ? Of(rig->MainHand()->heldItem) : nullptr;
}

// Asks again after the switch instead of taking it for granted: the answer is null when the tool
// didn't reach the main hand.
Ref<VRRemoteInteractor> VRRemoteInteractor::TakeInHand() {
    if (!InMainHand() && ZelvorPlayerController::instance)
        ZelvorPlayerController::instance->SelectInventoryItem(std::string("Multi"));
    return InMainHand();
}

Ref<VRInteractor> VRRemoteInteractor::interactor() const {
    return item->heldBy;
}

void VRRemoteInteractor::OnCreated() {
    beam = object.Get<MultitoolBeam>();
    hud = object.Get<MultitoolHUDController>();
    VREvent::Listen("Action", *this, &VRRemoteInteractor::OnShoot);
    item->pickupEvent.Add(*this, &VRRemoteInteractor::EnableTool);
    item->dropEvent.Add(*this, &VRRemoteInteractor::DisableTool);
    // A ghost would stand before the board.
    if (const Ref<GameControllerBase> hub = GameControllerBase::instance)
        hub->GameEnded.Add(*this, [this] {
            if (grabbedObject)
                CancelPlacement();
        });
    Rest();
}

// ---- Modes

void VRRemoteInteractor::EnterEditMode() {
    // A copy of another player's tool stays out of this, so a CancelPlacement there has no effect
    // either.
    if (IsMine())
        Call(To::All, &VRRemoteInteractor::EnterEditModeNetworked);
}

void VRRemoteInteractor::ExitEditMode() {
    Call(To::All, &VRRemoteInteractor::ExitEditModeNetworked);
}

void VRRemoteInteractor::EnterSetDestinationMode() {
    Call(To::All, &VRRemoteInteractor::EnterSetDestinationModeNetworked);
}

void VRRemoteInteractor::EnterSetWayPointsMode() {
    Call(To::All, &VRRemoteInteractor::EnterSetWayPointsModeNetworked);
}

void VRRemoteInteractor::EnterAttackTargetMode() {
    Call(To::All, &VRRemoteInteractor::EnterAttackModeNetworked);
}

void VRRemoteInteractor::DisableTool() {
    if (!IsMine())
        return;
    Call(To::All, &VRRemoteInteractor::DisableToolNetworked);
    // From above the selection is the mouse's.
    if (!RTSViewController::instance)
        Selection::Clear();
    HideOrderHint();
}

void VRRemoteInteractor::Switch(Mode next) {
    // Has to run while mode is still the old one: EndPlacement does nothing unless it finds Create
    // there.
    if (next != Mode::Create)
        EndPlacement();
    mode = next;
    wayPointsCount = 0;
    if (mode == Mode::Disabled)
        Rest();
    else if (mode == Mode::AttackTarget)
        beam->tip->ActivateTarget();
    else if (mode == Mode::SetDestination || mode == Mode::SetWayPoints)
        beam->tip->ActivatePointer();
    else
        beam->tip->ActivateSelector();
}

// ---- In each frame

void VRRemoteInteractor::OnLateFrame() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    // The menu's button gives up a placement, and may leave the tool in the hand.
    if (mode == Mode::Disabled && rig && rig->contextualUIOpen && interactor())
        EnableTool();
    if (mode == Mode::Disabled)
        return;
    // A lasso under way is lost, but the mode is kept, so the tool goes on with it once the
    // pointer is off the UI or the pause is over.
    if (IsOverUI() || IsOffDuty()) {
        Rest();
        // It would stand where it was last refused, without a word.
        if (grabbedObject)
            grabbedObject->Hide();
        return;
    }
    Aim();
    mode == Mode::Create ? Place() : Point();
}

void VRRemoteInteractor::Rest() {
    beam->Hide();
    beam->ShowRoute({}, 0);
    hud->Hide();
    lasso.clear();
    triggerPressedFrames = 0;
    // Through the two methods and not by emptying the fields, or the former actors would stay
    // marked.
    Hover(nullptr);
    LockOn(nullptr);
}

bool VRRemoteInteractor::IsOverUI() const {
    if (!IsMine())
        return false;
    return AppSettings::instance->FPSMode ? VRPointer::IsMouseOverUI() : interactor() && interactor()->overUI;
}

bool VRRemoteInteractor::IsOffDuty() const {
    const bool isPaused = Game::Current()->clock.scale == 0;
    return IsMine() && (isPaused || (RTSViewController::instance && mode != Mode::Create));
}

void VRRemoteInteractor::Aim() {
    const Transform& muzzle = pointerTransform->transform;
    const bool byMouse = IsMine() && AppSettings::instance->FPSMode && Pointing::View();
    const Camera::Ray ray = byMouse ? Pointing::MouseRay() : Camera::Ray{muzzle.Position(), muzzle.Forward()};
    const float size = muzzle.WorldScale().x;
    // The range counts from the muzzle, but a mouse ray starts at the camera, so their distance is
    // added: range 100, scale 1 and 2 metres between them give 102. For a ray from the muzzle
    // itself nothing is added.
    const float reach = maxPointerRange * size + Distance(ray.origin, muzzle.Position());
    // While a lasso is drawn the exact hit is taken: the forgiving one would catch actors near the
    // beam, and a corner needs ground.
    if (mode == Mode::Create)
        lastHit = Pointing::AtSite(ray, reach);
    else if (lasso.empty() && (mode == Mode::Edit || mode == Mode::AttackTarget))
        lastHit = Pointing::AtActor(ray, reach);
    else
        lastHit = Pointing::AtAnything(ray, reach);
    looseEnd = ray.origin + ray.direction * (LooseBeam * size);
}

void VRRemoteInteractor::Point() {
    beam->Show(pointerTransform->transform.Position(), lastHit ? lastHit->point : looseEnd,
               lastHit.has_value());
    const Ref<ZelvorActor> actor = lastHit ? Selection::ActorAt(*lastHit) : nullptr;
    const bool isOnSelectable = actor && mode != Mode::AttackTarget && Selection::CanBeSelected(*actor);
    if (lastHit && !isOnSelectable)
        beam->ShowTip(lastHit->normal);
    if (!IsMine())
        return;

    // Empty space is no mistake while merely selecting, but an order or a target needs a hit,
    // hence the warning.
    if (lastHit)
        ShowDeposit();
    else if (mode == Mode::Edit)
        hud->HideText();
    else
        hud->Warn(Site::Reason(Site::Verdict::OutOfReach));
    LockOn(actor && !actor->IsDead && !actor->IsOnLocalTeam() ? actor : nullptr);
    Hover(isOnSelectable ? actor : nullptr);
    // The last branch wipes the route, or a patrol line would stay behind when the beam meets
    // nothing.
    if (mode == Mode::Edit || mode == Mode::SetDestination)
        DrawLasso();
    else if (mode == Mode::SetWayPoints && wayPointsCount > 0 && lastHit)
        beam->ShowRoute({selectedDestination, lastHit->point}, PatrolWidth);
    else
        beam->ShowRoute({}, 0);
}

void VRRemoteInteractor::Hover(Ref<ZelvorActor> actor) {
    if (actor == hoveredActor)
        return;
    // Point passes on only what CanBeSelected accepted: what isn't a structure has a
    // ControllableActor, so that one is used without a test.
    if (const Ref<ZelvorActor> former = std::exchange(hoveredActor, actor)) {
        if (const auto structure = former->object.Get<ZelvorStructure>())
            structure->HoverOff();
        else
            former->object.Get<ControllableActor>()->HoverOff();
    }
    if (!actor)
        return;
    if (const auto structure = actor->object.Get<ZelvorStructure>())
        structure->Hover(interactor());
    else
        actor->object.Get<ControllableActor>()->Hover(interactor());
}

void VRRemoteInteractor::LockOn(Ref<ZelvorActor> actor) {
    if (actor == lockedActor)
        return;
    // The list is filled from left to right: first the former actor, swapped out, then the new
    // one. From A to B, A gets false and B true; a null is skipped.
    for (const Ref<ZelvorActor>& each : {std::exchange(lockedActor, actor), actor})
        if (const auto visuals = each ? each->object.Get<ActorVisualStatus>() : nullptr)
            visuals->SetTargetLocked(each == actor);
}

void VRRemoteInteractor::DrawLasso() {
    // A plain click lasts some frames too, and a hand is never quite still.
    constexpr int ClickFrames = 4;
    constexpr float Pulled = 0.08f, ShortestStep = 0.1f;
    constexpr std::size_t FewestCorners = 4;
    // Letting go closes the lasso, and so does losing the hand. Fewer than four corners are
    // dropped without a search. FindUnitsInsideSelection reads the corners, so they are cleared
    // after it.
    if (!interactor() || interactor()->vrInput->TriggerPressure() <= Pulled) {
        if (lasso.size() >= FewestCorners)
            FindUnitsInsideSelection();
        lasso.clear();
        triggerPressedFrames = 0;
    } else if (++triggerPressedFrames >= ClickFrames && lastHit &&
               (LayerBit(lastHit->collider->object.layer) & LayersNamed({"Ground"})) &&
               (lasso.empty() || Distance(lasso.back(), lastHit->point) > ShortestStep)) {
        // The step is measured from the last corner kept, not from the last frame: with points at
        // 0, 0.06 and 0.12 metres the second is left out and the third becomes a corner.
        lasso.push_back(lastHit->point);
    }
    beam->ShowRoute(lasso, LassoWidth);
}

void VRRemoteInteractor::FindUnitsInsideSelection() {
    const Selection::Actors caught =
        Selection::TeamUnitsWhere([&](Vector3 place) { return IsInPolygon(place, lasso); });
    if (!caught.empty())
        OpenMenuOn(caught);
}

// ---- The trigger

void VRRemoteInteractor::OnShoot(const ValueList& values) {
    if (VREvent::At<VRInteractableItem>(values, 0) != item || !IsMine() || mode == Mode::Disabled ||
        IsOffDuty())
        return;
    if (IsOverUI()) {
        // A press on the map builds there.
        const Ref<ContextualUIController> menu = ContextualUIController::instance;
        if (grabbedObject && !(menu && menu->mapPanel && menu->mapPanel->IsActive()))
            CancelPlacement();
        return;
    }
    // lastHit is from the last late frame, and Place may have moved its point, so the pull is
    // aimed anew.
    Aim();
    if (mode == Mode::Create) {
        Build();
        return;
    }
    // IsDoubleClick goes first, so that a pull into empty space is timed as well.
    if (IsDoubleClick() || !lastHit)
        return;
    if (mode == Mode::Edit)
        Select(Selection::ActorAt(*lastHit));
    else
        ChooseDestination();
}

bool VRRemoteInteractor::IsDoubleClick() {
    const double now = Game::Current()->clock.RealNow();
    const bool isSecond = now - std::exchange(lastPull, now) < DoubleClickSeconds;
    // The first pull says what is meant: the second often jerks the beam off it.
    const Ref<ZelvorActor> actor =
        std::exchange(lastClicked, lastHit ? Selection::ActorAt(*lastHit) : nullptr);
    // By now actor is what the first pull met; what this one met waits for the next. Pulls at 10.0
    // and 10.2 seconds make a pair, those at 10.0 and 10.4 don't.
    if (!isSecond || !actor || !actor->IsOnLocalTeam() || Selection::Members().empty() ||
        actor->actorType == ZelvorActor::ActorType::Player)
        return false;
    // Keeps a third quick pull from pairing with the second: at 10.3 seconds it is 11.3 away from
    // -1, far above the limit.
    lastPull = -1;
    Selection::Clear();
    ZelvorPlayerController::instance->SelectAllUnitsOfType(actor->actorType, true);
    return true;
}

// Whatever can't be selected empties the selection. Only a structure brings the tool back to Edit;
// with a unit the mode stays, so the next pull can be its order.
void VRRemoteInteractor::Select(Ref<ZelvorActor> actor) {
    if (!actor || !Selection::CanBeSelected(*actor)) {
        Selection::Clear();
        return;
    }
    if (actor->object.Get<ZelvorStructure>())
        EnterEditMode();
    OpenMenuOn({actor});
}

void VRRemoteInteractor::ChooseDestination() {
    HideOrderHint();
    const Ref<ZelvorActor> actor = Selection::ActorAt(*lastHit);
    if (mode == Mode::AttackTarget) {
        // One's own crates are there to be shot, but not one's army.
        if (actor && actor->IsOnLocalTeam() && Selection::CanBeSelected(*actor))
            return Select(actor);
        selectedTarget = lastHit->collider->object;
        if (actor)
            selectedDestinationEvent.Raise();
    } else if (actor && !actor->IsDead) {
        ClickedOnUnitWhileOnDestination(*actor);
    } else {
        // Fallen actors end up here along with scenery: the place that was hit becomes the
        // destination.
        selectedDestination = lastHit->point;
        selectedDestinationEvent.Raise();
    }
}

void VRRemoteInteractor::ClickedOnUnitWhileOnDestination(ZelvorActor& actor) {
    const ContextualUIEditActor& page = ContextualUIController::instance->UnitPage();
    // An enemy is attacked, a friend is followed if Defend was just chosen, and is otherwise
    // selected. Outside Defend, a friend who can't be selected changes nothing.
    if (!actor.IsOnLocalTeam()) {
        Selection::Attack(actor);
    } else if (page.mode == ContextualUIEditActor::Mode::Defend && page.justClickedOnDefend) {
        for (const Ref<ControllableActor>& unit : Selection::Units())
            if (&unit->object != &actor.object)
                unit->FollowUnit(actor.id, true);
    } else if (Selection::CanBeSelected(actor)) {
        Select(actor);
    }
}

// True tells the caller that the press on the map was used as a destination. In another mode
// nothing changes.
bool VRRemoteInteractor::ClickedOnMiniMap(Vector3 point) {
    if (mode != Mode::SetDestination)
        return false;
    HideOrderHint();
    selectedDestination = point;
    selectedDestinationEvent.Raise();
    return true;
}

// ---- Building

void VRRemoteInteractor::CreateStructure(const StructureData& structure) {
    // Begun before the old placement ends, so a refusal leaves that one in the hand.
    const Ref<Materializer> next = Materializer::Begin(structure);
    if (!next) {
        SoundManager::instance->NotValid();
        return;
    }
    // Another choice takes the place of the last.
    EndPlacement();
    // Only after EndPlacement, which would otherwise end the new placement in place of the old.
    grabbedObject = next;
    Rest();
    // Set directly and not through Call, so no mode change is sent to the others.
    mode = Mode::Create;
    validPosition = false;
    if (ZelvorPlayerController::instance->climbingEnabled)
        GameControllerBase::instance->ShowSpawnLimits.Raise();
}

void VRRemoteInteractor::Place() {
    if (lastHit && grabbedObject)
        lastHit->point = Site::Settle(*grabbedObject->selected, lastHit->point);
    const Transform& muzzle = pointerTransform->transform;
    const Vector3 point = lastHit ? lastHit->point : looseEnd;
    if (!grabbedObject) {
        beam->Show(muzzle.Position(), point, lastHit.has_value());
        return;
    }
    const Site::Verdict verdict =
        lastHit ? Site::Judge(*grabbedObject->selected, grabbedObject->object, *lastHit, muzzle.Position())
                : Site::Verdict::OutOfReach;
    validPosition = verdict == Site::Verdict::Good;
    // On a wall right before the eyes it would hide all else. To a giant it is small.
    constexpr float InTheWay = 2;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const float toEyes = Distance(point, rig.centerEyeAnchor->transform.Position());
    // At scale 1 a refused ghost 1.5 metres from the eyes is hidden and one at 2.5 is not. A valid
    // one stays in view, however near.
    if (!validPosition && !rig.climbingEnabled && toEyes < InTheWay * muzzle.WorldScale().x)
        grabbedObject->Hide();
    else
        grabbedObject->MoveTo(point, *this);
    grabbedObject->ShowZoneOf(lastHit);
    grabbedObject->ChangeMaterial(validPosition);
    beam->Show(muzzle.Position(), point, validPosition);

    // A valid position implies a hit, which ShowDeposit relies on; without one the verdict is
    // OutOfReach.
    if (validPosition)
        ShowDeposit();
    else
        hud->Warn(Site::Reason(verdict), BeforeCrystals(point));
    hud->ShowWayOut();
}

// Finds a place for the warning where crystals don't cover it. It stays at the point unless a
// deposit is within 8 metres and in the line of sight before it; then it moves to the near foot of
// the crystals.
Vector3 VRRemoteInteractor::BeforeCrystals(Vector3 point) {
    constexpr float InTheWay = 8, ToTheirFoot = 1.6f;
    // Words are as wide at any distance, so this is a share of it.
    constexpr float HalfTheWords = 0.16f;
    const Ref<MineralSource> deposit = MineralSource::Near(point, InTheWay);
    if (!deposit)
        return point;
    const Vector3 eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform.Position();
    const Vector3 crystals = deposit->transform.Position();
    const Vector3 toEyes = (eyes - crystals).Flat();
    // With the eyes 10 metres off on level ground, the foot is 1.6 metres before the deposit and
    // 8.4 from the eyes.
    const Vector3 foot = crystals + toEyes.Normalized() * ToTheirFoot;
    const Vector3 aside = Cross(Vector3::Up, (point - eyes).Flat().Normalized());
    // The room for the words grows with the distance: seen from 10 metres, crystals more than 1.6
    // + 1.6 = 3.2 metres beside the line of sight are clear of them.
    const bool isAside = std::abs(Dot(crystals - eyes, aside)) > ToTheirFoot + HalfTheWords * toEyes.Length();
    const bool isBefore = Dot(point - foot, toEyes) > 0;
    return isAside || isBefore ? point : foot;
}

void VRRemoteInteractor::ShowDeposit() {
    constexpr float Beside = 1;
    if (const Ref<MineralSource> deposit = MineralSource::Near(lastHit->point, Beside))
        hud->ShowMinerals(float(deposit->currentResources), lastHit->point);
    else
        hud->HideText();
}

void VRRemoteInteractor::Build() {
    if (!grabbedObject)
        return;
    // Aim has just replaced the settled point with a raw one, so it is settled and judged again
    // before anything is built. A refusal keeps the placement, to be tried elsewhere.
    Place();
    if (!validPosition) {
        SoundManager::instance->NotValid();
        return;
    }
    HideOrderHint();
    // Must come before the mode changes, since leaving Create ends grabbedObject.
    grabbedObject->MaterializeStructure();
    EnterEditMode();
    ZelvorPlayerController::instance->OpenContextualUI(false, true);
}

// Leaving Create is what ends the placement: Switch calls EndPlacement.
void VRRemoteInteractor::CancelPlacement() {
    EnterEditMode();
}

void VRRemoteInteractor::EndPlacement() {
    if (mode != Mode::Create || !IsMine())
        return;
    if (grabbedObject)
        grabbedObject->End();
    validPosition = false;
    hud->Hide();
    if (GameControllerBase::instance)
        GameControllerBase::instance->HideSpawnLimits.Raise();
}
