/*
 * Turns keys and mouse clicks into orders for the selected units. A key calls the unit page, the
 * order chosen there arrives in TakeOrder and waits in mode, and a later click carries it out in
 * ExecuteOrder. SetMode(None) ends an order and clears its traces from the menu.
 */
#include "game/command_ui/strategy/FPSRemoteInteractor.h"

#include "engine/effects/WorldLine.h"
#include "engine/input/Input.h"
#include "game/actors/ZelvorActor.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/command_ui/multitool/Selection.h"

namespace {

using Order = ContextualUIEditActor::Mode;

// Uses the menu's instance unchecked, which is why OnDisabled tests it before clearing the
// selection.
ContextualUIEditActor& OrdersPage() {
    return ContextualUIController::instance->UnitPage();
}

}  // namespace

void FPSRemoteInteractor::Describe(ClassOf<FPSRemoteInteractor>& it) {
    it.Field("WaypointslineRenderer", &FPSRemoteInteractor::WaypointslineRenderer);
}

void FPSRemoteInteractor::OnFirstFrame() {
    OrdersPage().OrderChosen.Add(*this, &FPSRemoteInteractor::TakeOrder);
}

void FPSRemoteInteractor::OnFrame() {
    if (HasUnits() && Game::Current()->clock.scale > 0)
        ReadKeys();
    // An order can't outlast its selection. This stands before ShowPatrol, so the line vanishes in
    // the same frame.
    if (mode != Mode::None && !HasUnits())
        SetMode(Mode::None);
    ShowPatrol();
}

void FPSRemoteInteractor::OnDisabled() {
    if (ContextualUIController::instance && !object.IsDying())
        ClearSelection();
}

bool FPSRemoteInteractor::HasUnits() const {
    return !Selection::Units().empty();
}

void FPSRemoteInteractor::ReadKeys() {
    using Self = FPSRemoteInteractor;
    // Keys that go down in the same frame all act, in the order of this table.
    static constexpr std::pair<Key, void (Self::*)()> keys[] = {
        {Key::R, &Self::Repair},      {Key::Y, &Self::Recycle}, {Key::V, &Self::Move},
        {Key::C, &Self::AttackEnemy}, {Key::P, &Self::Patrol},  {Key::E, &Self::DefendArea},
        {Key::X, &Self::AttackMove},  {Key::T, &Self::FollowMe}};
    for (const auto& [key, action] : keys)
        if (input->Get(key).wentDown)
            (this->*action)();
}

void FPSRemoteInteractor::ShowPatrol() {
    // The ray is cast only between a patrol's first and second click. If it hits nothing, the line
    // is hidden.
    const std::optional<Hit> hit = mode == Mode::Patrol && wayPointsCount > 0
                                       ? Pointing::AtAnything(Pointing::MouseRay(), Reach)
                                       : std::nullopt;
    const Vector3 lift = Vector3::Up * 0.1f;
    WaypointslineRenderer->SetEnabled(hit.has_value());
    if (hit)
        WaypointslineRenderer->points = {selectedDestination + lift, hit->point + lift};
}

// ---- Clicks

void FPSRemoteInteractor::OnClick(const Hit& lastHit, bool righClick) {
    // The preferred order replaces a different one that waits, and it is chosen first because
    // ExecuteOrder acts on mode.
    if (righClick) {
        if (!HasUnits())
            return;
        // The second point of a patrol doesn't begin a new one.
        if (const Order preferred = ContextualUIEditActor::PreferredOrder(); mode != Mode(preferred))
            OrdersPage().Choose(preferred);
        ExecuteOrder(lastHit);
        return;
    }
    // A selectable actor wins over a waiting order, except an attack: with Move waiting, a click
    // on such a unit selects it and drops the Move.
    const Ref<ZelvorActor> actor = Selection::ActorAt(lastHit);
    if (mode != Mode::AttackEnemy && actor && Selection::CanBeSelected(*actor))
        SelectUnit(actor);
    else if (mode == Mode::None)
        ClearSelection();
    else
        ExecuteOrder(lastHit);
}

void FPSRemoteInteractor::SelectMultipleUnits(std::vector<Ref<ZelvorActor>> units) {
    Selection::Show(units);
    SetMode(Mode::None);
}

void FPSRemoteInteractor::ClearSelection() {
    SetMode(Mode::None);
    OrdersPage().Back();
}

void FPSRemoteInteractor::ExecuteOrder(const Hit& hit) {
    // Stored on each call, even when no order waits; ShowPatrol starts its line here.
    selectedDestination = hit.point;
    if (mode == Mode::None)
        return;
    if (mode == Mode::AttackEnemy) {
        const Ref<ZelvorActor> target = Selection::ActorAt(hit);
        // Without a living target of another team the order keeps waiting, so the player can click
        // again.
        if (!target || target->IsDead || target->IsOnLocalTeam())
            return;
        Selection::Attack(*target);
    } else {
        // The cast needs both enums to number their shared orders alike. Barrage is matched by
        // name instead, here and in TakeOrder.
        ContextualUIEditActor::Give(mode == Mode::Barrage ? Order::Barrage : Order(mode), hit.point);
        // The first patrol click makes the count 1 and keeps the mode; the second makes it 2 and
        // ends the order.
        if (mode == Mode::Patrol && ++wayPointsCount < 2)
            return;
    }
    SetMode(Mode::None);
}

// ---- Orders. Keys go the way of the page's buttons.

void FPSRemoteInteractor::TakeOrder(Order order) {
    // The page may announce orders while this component is off; those are ignored.
    if (IsOn())
        SetMode(order == Order::Barrage ? Mode::Barrage : Mode(order));
}

void FPSRemoteInteractor::SetMode(Mode next) {
    mode = next;
    // Reset for each order, so choosing Patrol again starts from its first point.
    wayPointsCount = 0;
    if (mode != Mode::None)
        return;
    OrdersPage().ShowOrder(std::nullopt);
    ContextualUIController::instance->DeactivateBanner();
}

void FPSRemoteInteractor::AttackMove() {
    OrdersPage().AttackMove();
}

void FPSRemoteInteractor::DefendArea() {
    OrdersPage().Defend();
}

void FPSRemoteInteractor::Move() {
    OrdersPage().Move();
}

void FPSRemoteInteractor::Patrol() {
    OrdersPage().Patrol();
}

void FPSRemoteInteractor::AttackEnemy() {
    OrdersPage().AttackEnemy();
}

void FPSRemoteInteractor::FollowMe() {
    OrdersPage().FollowMe();
}

void FPSRemoteInteractor::Repair() {
    OrdersPage().Repair();
}

void FPSRemoteInteractor::Recycle() {
    OrdersPage().Recycle();
}
