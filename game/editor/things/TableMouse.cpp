/*
 * Turns the mouse into pointing at, selecting, carrying and grouping things on the table, seen
 * from above or aimed at with the crosshair. OnLateFrame drives it: a press remembers a thing or
 * begins a box, moving on or turning the wheel makes TakePressed carry the thing, and letting go
 * selects, puts down or groups. A carry is kept as `taken` plus what has changed since: `place` on
 * the ground, `height`, `turned` and `growth`. PlaceAt builds the place in the world from these,
 * and PlaceToCarryTo joins or snaps it. The ground tool has the left button while it is in use,
 * unless something is carried.
 */
#include "game/editor/things/TableMouse.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <string>
#include <utility>

#include "engine/input/Input.h"
#include "engine/objects/Find.h"
#include "engine/panels/Panels.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/command_ui/strategy/SelectionBox.h"
#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/ground/GroundTool.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/pages/Refusal.h"
#include "game/editor/things/DeletedThings.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
#include "game/editor/things/Foothold.h"
#include "game/editor/things/PieceKind.h"
#include "game/editor/things/SelectionKeys.h"
#include "game/editor/things/SnapPointController.h"
#include "game/editor/things/Snapping.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

namespace {

/// How far the mouse sees, in metres.
constexpr float SightOverTable = 30;

const MapTable& LandBelow() {
    return *WorldEditor::instance->table;
}

/// The mouse turns the head, and works with the crosshair.
bool IsAiming() {
    return input->cursor == Input::Cursor::Bound;
}

// While one aims, the crosshair in the middle of the window stands for the mouse.
Vector2 PlaceInWindow() {
    return IsAiming() ? Panels::Current().window * 0.5f : input->mouse.place;
}

/// How far one sees in that direction until a hill hides all that is behind it. What stands on the land is
/// often a little sunk into it.
float SightAlong(const Camera::Ray& ray) {
    constexpr float Sunk = 0.03f;
    const std::optional<Vector3> ground = LandBelow().GroundAlong(ray.origin, ray.direction);
    return ground ? Distance(ray.origin, LandBelow().transform.PointToWorld(*ground)) + Sunk : SightOverTable;
}

// Judged by the centre of the thing alone: if the ground is met 2 away and the centre is 3 away,
// it is hidden.
bool IsHidden(const EditorActor& thing) {
    const Vector3 eye = Pointing::View()->transform.Position(), way = thing.Reach().Centre() - eye;
    return SightAlong({eye, way.Normalized()}) < way.Length();
}

/// Small things are specks on the table, and no hand is still.
Ref<EditorActor> ThingBesideMouse() {
    constexpr float Leeway = 0.016f;  // of the window's height
    const Camera& view = *Pointing::View();
    float nearest = Panels::Current().window.y * Leeway;
    Ref<EditorActor> beside;
    for (const Ref<EditorActor>& thing : FindAll<EditorActor>()) {
        const Vector3 pixel = view.PixelOf(thing->transform.Position());
        const float miss = (Vector2{pixel.x, pixel.y} - PlaceInWindow()).Length();
        if (pixel.z <= 0 || miss >= nearest || thing->IsZone() || IsHidden(*thing))
            continue;
        nearest = miss;
        beside = thing;
    }
    return beside;
}

// Returns at once on a solid hit. Otherwise it remembers the first thing that was hit only by its
// box, or a zone if there is nothing better, and lets a thing beside the mouse go before a zone.
Ref<EditorActor> ThingUnderMouse() {
    const Camera::Ray ray = Pointing::MouseRay();
    Ref<EditorActor> nearby;
    for (const Hit& hit : physics->RayAll(ray.origin, ray.direction, SightAlong(ray))) {
        const Ref<EditorActor> thing = hit.object->GetAbove<EditorActor>();
        if (!thing)
            continue;
        // The box around an arch is also around what lies below it.
        if (!thing->IsZone() && (!hit.collider->object.Get<EditorActor>() ||
                                 !thing->object.FindChild("Look")->GetBelow<Collider>()))
            return thing;
        if (!nearby || (nearby->IsZone() && !thing->IsZone()))
            nearby = thing;
    }
    if (!nearby || nearby->IsZone())
        if (const Ref<EditorActor> beside = ThingBesideMouse())
            return beside;
    return nearby;
}

}  // namespace

void TableMouse::Describe(ClassOf<TableMouse>& it) {
    it.Field("selectionBox", &TableMouse::selectionBox);
}

void TableMouse::OnDisabled() {
    Watch(false);
    // Looked up among inactive ones too, as the player above may be switched off together with
    // this.
    FPSController& flat = *object.GetAbove<FPSController>(Inactive::Include);
    flat.handsRest = flat.hasChosen = false;
    instance = nullptr;
    LetGoOfAll();
}

// From above it is always wanted; with a free cursor otherwise only while the contextual menu is
// open. Aiming needs a character, a resting ground tool, and a main hand that is empty or holds
// the multitool.
bool TableMouse::IsWanted() const {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    if (wasFromAbove || !IsAiming())
        return wasFromAbove || rig.contextualUIOpen;
    // The tool for the ground has its own beam there.
    return rig.myCharacter && Pointing::View() && GroundTool::instance->IsResting() &&
           (!rig.MainHand()->heldItem || rig.HoldsMultitool());
}

// Compares where the pressed direction is drawn now with the mouse. So turning the head counts as
// moving too, which is the only way while one aims, as the crosshair stays in the middle.
bool TableMouse::HasMovedOn() const {
    const Vector3 start = Pointing::View()->PixelOf(pressedAlong.origin + pressedAlong.direction);
    return (PlaceInWindow() - Vector2{start.x, start.y}).Length() >= SelectionBox::Smallest;
}

// Acts only on a change, so it can be called in each frame without docking the menu again.
void TableMouse::Watch(bool isFromAbove) {
    if (std::exchange(wasFromAbove, isFromAbove) == isFromAbove || object.IsDying())
        return;
    if (const Ref<ContextualUIController> menu = ContextualUIController::instance)
        menu->Dock(isFromAbove);
}

void TableMouse::LetGoOfAll() {
    pressed = nullptr;
    if (std::exchange(worksGround, false) && GroundTool::instance)
        GroundTool::instance->Release();
    selectionBox->Cancel();
    // Emptied before LetGo runs, so that nothing it calls finds the old company here.
    if (company)
        std::exchange(company, std::nullopt)->LetGo(false);
}

void TableMouse::OnLateFrame() {
    FPSController& flat = *object.GetAbove<FPSController>();
    Watch(flat.IsFromAbove());
    flat.handsRest = false;
    if (!IsWanted()) {
        // `instance` is still set only if this was wanted in the frame before, so things are let
        // go once and not in each idle frame.
        if (instance)
            LetGoOfAll();
        isOverThing = flat.hasChosen = false;
        instance = nullptr;
        return;
    }
    instance = *this;
    flat.hasChosen =
        wasFromAbove && (!GroundTool::instance->IsResting() || EditorSelection::instance->Last());
    // Leaves the frame here, so that the same key press doesn't also go on to the carrying below.
    if (flat.hasChosen && input->Get("Menu").wentDown)
        return PutAway();
    if (!GroundTool::instance->IsResting() && !company)
        return WorkGround();
    const KeyState &left = input->Get(Key::MouseLeft), &right = input->Get(Key::MouseRight);
    const bool isOverPanel = VRPointer::IsMouseOverUI();
    // Another player may have taken it out of this hand, or deleted it.
    if (company && !(company->Leader() && company->Leader()->IsCarried()))
        std::exchange(company, std::nullopt)->LetGo();

    // While the button is held, what is pointed at stays as it was, and a drag across other things
    // doesn't light them up.
    if (!left.isHeld) {
        const Ref<EditorActor> thing = isOverPanel ? nullptr : ThingUnderMouse();
        isOverThing = bool(thing);
        EditorSelection::instance->PointAt(thing);
    }
    flat.handsRest = GroundTool::instance->IsResting() && (!IsAiming() || isOverThing || company);
    if (left.wentDown && !isOverPanel)
        Press();
    // The wheel takes the thing up without any movement. As Carry follows in the same frame, that
    // first notch already turns it.
    if (pressed && left.isHeld && (HasMovedOn() || input->mouse.wheel != 0))
        TakePressed();
    if (company)
        Carry();
    if (selectionBox->IsBeingDrawn() && left.isHeld) {
        selectionBox->Update();
        EditorSelection::instance->PointAt(CaughtInBox());
    }
    // Runs in each frame without the button, not only when it goes up. So a carry lasts only as
    // long as the button is held, and Carry has set the last place before.
    if (!left.isHeld)
        Release();

    // While one aims, that button is for the jet pack.
    if (right.wentDown && !IsAiming() && company)
        LeaveCopy();
    else if (right.wentDown && !IsAiming() && !isOverPanel)
        EditorSelection::instance->Clear();
    // Control has sunk it a little by then.
    if (company && SelectionKeys::IsUndoPressed())
        std::exchange(company, std::nullopt)->LetGo(false);
}

// Undoes one step at a time: first what is carried, then the ground tool, and the selection last.
void TableMouse::PutAway() {
    if (company)
        std::exchange(company, std::nullopt)->LetGo(false);
    else if (!GroundTool::instance->IsResting())
        GroundTool::instance->Rest();
    else
        EditorSelection::instance->Clear();
}

// Work begins only with a press on the land, but then goes on over panels until the button is up.
// Release is called in the other frames, also when nothing was begun.
void TableMouse::WorkGround() {
    GroundTool& tool = *GroundTool::instance;
    const Camera::Ray ray = Pointing::MouseRay();
    const KeyState& left = input->Get(Key::MouseLeft);
    const bool isOverPanel = VRPointer::IsMouseOverUI();
    const bool isOnLand = !isOverPanel && tool.Point(ray);
    // What begins on a panel is that panel's.
    worksGround = left.isHeld && (worksGround || (left.wentDown && isOnLand));
    if (worksGround)
        tool.Press(ray);
    else
        tool.Release();
    if (input->Get(Key::MouseRight).wentDown && !isOverPanel)
        tool.Rest();
}

void TableMouse::Press() {
    pressed = ThingUnderMouse();
    pressedAlong = Pointing::MouseRay();
    // There is no box while one aims, so a press into the empty clears at once. At the table,
    // Release decides that when the box is finished.
    if (!pressed && IsAiming())
        EditorSelection::instance->Clear();
    else if (!pressed)
        selectionBox->Begin();
}

void TableMouse::Release() {
    if (company)
        PutDown();
    // Still set only if it wasn't taken up meanwhile: that was a plain click.
    if (pressed)
        EditorSelection::instance->Select(std::exchange(pressed, nullptr));
    if (!selectionBox->IsBeingDrawn())
        return;
    // A box that doesn't count as one was a click on nothing.
    if (selectionBox->Finish())
        GroupWhatIsInBox();
    else
        EditorSelection::instance->Clear();
}

// ---- Carrying

void TableMouse::TakePressed() {
    const Ref<EditorActor> thing = std::exchange(pressed, nullptr);
    EditorSelection::instance->Select(thing);
    if (thing->IsLocked()) {
        SayNo("ThingIsLocked");
        return;
    }
    BeginToCarry(thing);
    Grip(pressedAlong);
    if (!thing->IsCarried())
        SayNo("SomebodyHasThis");
}

// For a new thing that was never pressed on the table: it has no offset from the mouse, and
// `isNew` lets PutDown take it back.
void TableMouse::PullOut(const Ref<EditorActor>& thing) {
    BeginToCarry(thing);
    grip = {};
    isNew = isInOpen = true;
}

// Sets the start from which the carry is reckoned. TakeOff must come last, as it reads `taken`,
// `place`, `turned` and `growth`, and begins to narrow down `isCovered`.
void TableMouse::BeginToCarry(const Ref<EditorActor>& thing) {
    company.emplace(thing);
    isNew = false;
    taken = {thing->transform.Position(), thing->transform.Rotation(), thing->transform.WorldScale()};
    place = LandBelow().transform.PointToLocal(taken.position);
    isCovered = true;
    turned = liftSpeed = 0;
    growth = 1;
    TakeOff();
}

// Chooses how the thing follows the mouse, so that it doesn't jump when it is taken up. Needs
// `place`, `hung` and `isLifted` from TakeOff.
void TableMouse::Grip(const Camera::Ray& ray) {
    constexpr float Near = 0.1f;
    const MapTable& land = LandBelow();
    const auto gripOf = [&](Vector3 point) {
        const Vector3 way = point - ray.origin;
        // Only the part across the ray: for a ray along z from the origin and a point at (0.2, 0,
        // 3), this is (0.2, 0, 0). Moved by that, the ray goes through the point.
        return land.transform.VectorToLocal(way - ray.direction * Dot(way, ray.direction));
    };
    isInOpen = true;
    grip = gripOf(taken.position);
    // A roof that isn't lifted is held by its own position, since OnWalls looks for tops along
    // that ray.
    if (!isLifted && PieceKind::Of(company->Leader()->Thing().actor).isRoof)
        return;
    grip = gripOf(land.transform.PointToWorld(place));
    const std::optional<Vector3> seen = PlaceAlong(ray), top = land.TopAt(place);
    // Tries the open way first, with the grip just set: it is kept only if the ray leads back to
    // within 0.1 of the place and nothing much higher covers it.
    isInOpen = hung == 0 && seen && Distance(*seen, place) < Near && top && top->y < place.y + Near;
    // Otherwise the thing keeps a level distance from where the ray meets the ground, such as a
    // table under a roof that the ray would hit first. Without ground there, the distance is zero.
    if (!isInOpen)
        grip = (place - land.GroundAlong(ray.origin, ray.direction).value_or(place)).Flat();
}

Camera::Ray TableMouse::AtGrip(const Camera::Ray& ray) const {
    return {ray.origin + LandBelow().transform.VectorToWorld(grip), ray.direction};
}

// In the open, the surface under the shifted ray counts. Otherwise only the ground does, and the
// height of `place` is kept for GroundOf to correct. None when the ray misses the land.
std::optional<Vector3> TableMouse::PlaceAlong(const Camera::Ray& ray) const {
    const MapTable& land = LandBelow();
    if (isInOpen)
        return StandAlong(company->Leader()->object, AtGrip(ray));
    const std::optional<Vector3> ground = land.GroundAlong(ray.origin, ray.direction);
    return ground ? std::optional(Vector3{ground->x + grip.x, place.y, ground->z + grip.z}) : std::nullopt;
}

// Splits the present height into the ground below and what is above it, so that PlaceAt gives the
// old height back.
void TableMouse::TakeOff() {
    // Kept first, as the next line puts `place` on the ground.
    const float before = place.y;
    place = GroundOf(place).value_or(place);
    isLifted = false;
    hung = 0;
    const Ref<EditorActor>& thing = company->Leader();
    const EditorOptions::Record& options = EditorOptions::instance->Now();
    if (options.usesGravity && options.snapObjects && thing->Group().size() == 1 &&
        SnapPointController::MeetingOf(thing->object).isJoined) {
        height = 0;
        // A joined ceiling at 3 that would stand at 0.5 by itself gets 2.5. It isn't `height`, so
        // that the thing comes down as soon as it no longer joins anything up there.
        hung = before - LandBelow().transform.PointToLocal(PlaceAt(0).position).y;
        return;
    }
    MapRecords::WorldActor standing = thing->Thing().actor;
    standing.Position = place;
    height = Foothold(standing, SinksIntoSlopes(standing)).LiftOf(before);
    isLifted = height > 0;
}

// Reckoned from `taken` each time, not from the last frame, so rounding and snapping don't add up.
Company::Place TableMouse::PlaceAt(float above) const {
    Company::Place there{LandBelow().transform.PointToWorld(place),
                         Quaternion::Euler(0, turned, 0) * taken.rotation,
                         company->Leader()->WithinLimits(taken.scale * growth)};
    MapRecords::WorldActor standing = company->Leader()->ThingAt(there).actor;
    standing.Position = place;
    // Sinking into a slope is for what stands on it; a lifted thing keeps its level.
    const Foothold foothold(standing, !isLifted && SinksIntoSlopes(standing));
    const float rise = above + company->RiseWhenSized(there.scale);
    there.position = LandBelow().transform.PointToWorld({place.x, foothold.inSlope + rise, place.z});
    return there;
}

// Under a roof 3 above, a thing stays on the ground instead of jumping on top. Once the surface is
// no more than 0.5 above it, `isCovered` is false for the rest of the carry, and roofs count as
// places to stand on.
std::optional<Vector3> TableMouse::GroundOf(Vector3 at) {
    constexpr float Sunk = 0.5f;
    const std::optional<Vector3> surface = LandBelow().SurfaceBelow(at);
    isCovered = isCovered && surface && surface->y > at.y + Sunk;
    return isCovered ? LandBelow().GroundAt(at) : surface;
}

void TableMouse::Carry() {
    constexpr float UsualStep = 15, GrowthOfNotch = 1.08f, SlowLift = 2, FastLift = 14, Quickens = 8;
    const EditorOptions::Record& options = EditorOptions::instance->Now();
    const bool grows = input->Get("Second hand").isHeld;
    const float step = options.snapRotate ? options.snapDegrees : UsualStep;
    const float turn = grows ? 0 : input->mouse.wheel * step;
    // Two notches make it 1.08 * 1.08, or about 1.17 times as large; as many back give the old
    // size again.
    growth *= std::pow(GrowthOfNotch, grows ? input->mouse.wheel : 0);
    turned += turn;
    // At the table these keys are for the feet.
    const float lift = wasFromAbove ? float(input->Get("Jump").isHeld) - float(input->Get("Sink").isHeld) : 0;
    const float time = Game::Current()->clock.RealFrameTime();
    // Starts at 2 and gains 8 per second, so it is at its fastest after 1.5 seconds. Letting go of
    // the key makes it slow again.
    liftSpeed = lift == 0 ? SlowLift : std::clamp(liftSpeed + Quickens * time, SlowLift, FastLift);
    height += lift * liftSpeed * time;

    // Beside the land it stays at the rim.
    if (const std::optional<Vector3> pointed = PlaceAlong(Pointing::MouseRay())) {
        // What stands on the grid doesn't stand on the ground under the mouse.
        const Transform& land = LandBelow().transform;
        // Put on the grid before the surface is sought, so that the height is that of the crossing
        // and not of the spot beside it.
        const Vector3 there = land.PointToLocal(OnGrid({land.PointToWorld(*pointed)}).position);
        if (const std::optional<Vector3> below = GroundOf({there.x, pointed->y, there.z}))
            place = *below;
    }
    const Quaternion before = company->Leader()->transform.Rotation();
    Company::Place there = PlaceToCarryTo();
    // What has joined another piece goes on to the next side that fits there.
    const bool isNotch = turn != 0 && std::abs(turn) >= step;
    // A join can turn the piece straight back, and the notch would seem to do nothing. So `turned`
    // goes on by 15 degrees until the result differs by at least one degree, or after 24 tries,
    // which is a full turn.
    for (float more = 0; isNotch && more < 360 && Angle(there.rotation, before) < 1; more += UsualStep) {
        turned += std::copysign(UsualStep, turn);
        there = PlaceToCarryTo();
    }
    company->MoveTo(there);
}

// Walls and eaves along the ray come first, but only for what isn't raised by hand. Then a thing
// that hung may join at its old height, and only after that does it settle at `height` above the
// ground.
Company::Place TableMouse::PlaceToCarryTo() const {
    constexpr float Unlifted = 0.01f;
    std::optional<Company::Place> joined;
    if (std::abs(height) < Unlifted)
        joined = OnWalls(*company, AtGrip(Pointing::MouseRay()), PlaceAt(0));
    if (!joined && hung != 0)
        joined = Joined(*company, PlaceAt(height + hung));
    return joined ? *joined : Snapped(*company, PlaceAt(height));
}

void TableMouse::PutDown() {
    // Behind a page nobody would find it.
    const bool isOnLand = !ContextualUIController::instance->Hides(input->mouse.place);
    // Kept because the company is gone after the next line, while a new thing may still have to be
    // put back.
    const Ref<EditorActor> thing = company->Leader();
    std::exchange(company, std::nullopt)->LetGo(isOnLand);
    if (isNew && !isOnLand && thing)
        DeletedThings::instance->PutBack(*thing);
}

// The leader stays in the company, so the carrying goes on and the button can leave one copy after
// another.
void TableMouse::LeaveCopy() {
    company->Leader()->Clone();
}

// ---- Groups

// The floor below them is meant only by who draws the box around most of it.
bool TableMouse::IsInBox(const EditorActor& thing) const {
    // Tests four points around the centre at 0.3 of its size: for a floor 4 by 4 these are 1.2
    // away along x and z. All four must be in the box.
    constexpr float Most = 0.6f;
    const Bounds reach = thing.Reach();
    const Vector3 half = reach.Size() * (Most / 2);
    for (const float x : {-half.x, half.x})
        for (const float z : {-half.z, half.z})
            if (!selectionBox->Holds(reach.Centre() + Vector3{x, 0, z}))
                return false;
    return true;
}

// Leaves out groups of which a part is outside the box, so that a box beside a building doesn't
// take pieces of it.
ThingGroup::Things TableMouse::CaughtInBox() const {
    if (!selectionBox->IsLarge())
        return {};
    ThingGroup::Things caught;
    std::set<std::string> torn;
    for (const Ref<EditorActor>& one : FindAll<EditorActor>())
        if (ThingGroup::MayHave(one->Thing()) && IsInBox(*one))
            caught.push_back(one);
        else
            torn.insert(one->Thing().actor.groupUID);
    torn.erase("");
    ThingGroup::Things whole = caught;
    std::erase_if(whole,
                  [&](const Ref<EditorActor>& one) { return torn.contains(one->Thing().actor.groupUID); });
    if (!whole.empty() || caught.empty())
        return whole;
    // If only parts of groups were caught, the whole group of the first one is meant, so a box
    // drawn inside a large building still selects it.
    const ThingGroup group = caught.front()->Group();
    return {group.begin(), group.end()};
}

void TableMouse::GroupWhatIsInBox() {
    // Said before the check for nothing, so that a box with only such things in it explains why
    // none is selected.
    SayWhatStaysOut();
    const ThingGroup::Things caught = CaughtInBox();
    if (caught.empty())
        return EditorSelection::instance->Clear();
    ThingGroup::Join(caught);
    EditorSelection::instance->Select(caught.front());
}

void TableMouse::SayWhatStaysOut() const {
    // A set, so that ten things with one title are named once, and the names come in a fixed
    // order.
    std::set<std::string> kinds;
    for (const Ref<EditorActor>& one : FindAll<EditorActor>())
        if (const Catalogue::Entry* entry = Catalogue::instance->EntryOf(one->Thing());
            entry && !ThingGroup::MayHave(one->Thing()) && IsInBox(*one))
            kinds.insert(LocalizationManager::GetText(entry->title));
    std::string names;
    for (const std::string& kind : kinds)
        names += (names.empty() ? "" : ", ") + kind;
    if (!names.empty())
        ContextualUIController::instance->ShowBanner(Filled("NoGroupFor", names), true);
}
