/*
 * Turns presses on the menu's page into orders and actions for the shared selection, and keeps
 * that page in step with the selection. `SetActorInfo` and `SetMultiSelectInfo` fill the page, and
 * `OnFrame` then reads `Selection` anew in every frame, leaving the page once nothing is selected.
 * An order passes from `Choose` through `Prepare`, which stores `mode` and sets up the multitool,
 * to `OnSelectedDestination`, which acts on the point or target picked. So `mode` has to be set
 * before the tool reports back. Looking from above, no tool is prepared, and `OrderChosen` carries
 * the choice to its listeners.
 */
#include "game/command_ui/menu/ContextualUIEditActor.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/panels/Button.h"
#include "engine/panels/Text.h"
#include "engine/text/Strings.h"
#include "game/actors/AskMatch.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/orders/ControllableAbility.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/actors/orders/PlacesAround.h"
#include "game/actors/upgrades/Research.h"
#include "game/command_ui/menu/ActionsCooldownController.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/menu/OfferBoard.h"
#include "game/command_ui/menu/SelectionSummary.h"
#include "game/command_ui/multitool/Selection.h"
#include "game/command_ui/multitool/Upkeep.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/command_ui/strategy/RTSViewController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizedTip.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/user/Anonymous.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/units/tanks/TankTurretController.h"

namespace {

/// The keys of the hints, in the order of the modes.
constexpr const char* OrderTips[] = {nullptr, "DefendTip", "MoveTip", "PatrolTip", "AttackTip", nullptr};

/// Without having the menu drawn anew in every frame.
void Light(Button& button, bool isLit) {
    // Called in every frame through `ShowActions`, so `SetSelected` is reached just when the state
    // differs.
    if (button.IsSelected() != isLit)
        button.SetSelected(isLit);
}

// One unit that accepts orders is enough, so a mixed selection still gets the order buttons.
// Without units this is false.
bool AnyUnitObeys() {
    return std::ranges::any_of(Selection::Units(),
                               [](const Ref<ControllableActor>& unit) { return unit->acceptsOrders; });
}

// The check for emptiness matters, as `all_of` is true for an empty list and would light the
// button with no units selected.
bool AllFollowMe() {
    const std::vector<Ref<ControllableActor>> units = Selection::Units();
    return !units.empty() && std::ranges::all_of(units, [](const Ref<ControllableActor>& unit) {
        return unit->IsFollowingMe();
    });
}

// A player counts only when selected alone. With two members, or a single one of another type, the
// result is none.
Ref<ZelvorActor> SelectedPlayer() {
    const Selection::Actors members = Selection::Members();
    const bool isPlayer = members.size() == 1 && members.front()->actorType == ZelvorActor::ActorType::Player;
    return isPlayer ? members.front() : nullptr;
}

}  // namespace

void ContextualUIEditActor::Describe(ClassOf<ContextualUIEditActor>& it) {
    using Self = ContextualUIEditActor;
    it.Field("summary", &Self::summary);
    it.Field("extendedActionsPanel", &Self::extendedActionsPanel);
    // Read by position: element i is lit as `Mode(i)`, and `ShowAbility` takes element 5 for the
    // barrage. The template therefore has to list six buttons in the order of the enum.
    it.Field("orderButtons", &Self::orderButtons);
    it.Field("movingActions", &Self::movingActions);
    it.Field("siegeActions", &Self::siegeActions);
    it.Field("followMeBtn", &Self::followMeBtn);
    it.Field("stopBarrageBtn", &Self::stopBarrageBtn);
    it.Field("specialAbilityBtn", &Self::specialAbilityBtn);
    it.Field("extendedUpgradesBtn", &Self::extendedUpgradesBtn);
    it.Field("extendedUpgradesPanel", &Self::extendedUpgradesPanel);
    it.Field("groupButtons", &Self::groupButtons);
    it.Field("playerActionsPanel", &Self::playerActionsPanel);
    it.Field("revivePlayerBtn", &Self::revivePlayerBtn);
    it.Field("curePlayerBtn", &Self::curePlayerBtn);
    it.Field("keyHints", &Self::keyHints);
    it.Method("AttackMove", &Self::AttackMove);
    it.Method("Defend", &Self::Defend);
    it.Method("Move", &Self::Move);
    it.Method("Patrol", &Self::Patrol);
    it.Method("AttackEnemy", &Self::AttackEnemy);
    it.Method("Barrage", &Self::Barrage);
    it.Method("Repair", &Self::Repair);
    it.Method("Recycle", &Self::Recycle);
    it.Method("FollowMe", &Self::FollowMe);
    it.Method("UseSpecialAbility", &Self::UseSpecialAbility);
    it.Method("StopBarrage", &Self::StopBarrage);
    it.Method("ShowExtendedUpgrades", &Self::ShowExtendedUpgrades);
    it.Method("SetAttackGroup", &Self::SetAttackGroup);
    it.Method("Back", &Self::Back);
    it.Method("CloseSelection", &Self::CloseSelection);
}

// ---- What it shows

void ContextualUIEditActor::SetActorInfo(Ref<ZelvorActor> actor) {
    // None leaves both the selection and the page as they were.
    if (!actor)
        return;
    Selection::Set({actor});
    SetMultiSelectInfo();
}

void ContextualUIEditActor::SetMultiSelectInfo() {
    const Selection::Actors members = Selection::Members();
    if (members.empty())
        return;
    // A new selection starts with its orders, even if the upgrades were open for the last one.
    showsUpgrades = false;
    summary->Show(members);
    ShowActions();

    // From above, the preferred order waits for the right button.
    const Mode preferred = PreferredOrder();
    // With a tool in hand the preferred order is ready at once. Patrol and attack go through
    // `Choose`, with hint and event; the others through `Prepare` alone, which has neither.
    const bool choosesPlace = !RTSViewController::instance && AnyUnitObeys();
    if (choosesPlace && (preferred == Mode::Patrol || preferred == Mode::AttackEnemy))
        Choose(preferred);
    else if (choosesPlace)
        Prepare(preferred);
    // Players take what is lit for the present order.
    if (!choosesPlace || AllFollowMe())
        ShowOrder(std::nullopt);
    // An order prepared from the setting is no click on the button, so a preferred `Defend` must
    // not leave this set.
    justClickedOnDefend = false;
    TellWhoseTheyAre(*members.front());
}

// Judges by the first member alone. It stays silent when any unit obeys, and an order is chosen
// above only when one does, so the two hints can't replace each other within one call. It is
// silent too for an owner who isn't in the room. The nick loses its tags before it enters the
// text.
void ContextualUIEditActor::TellWhoseTheyAre(const ZelvorActor& first) {
    const RoomPlayer* const owner = network->Room().FindPlayer(first.ownerId);
    if (AnyUnitObeys() || !owner || owner->number == network->Room().Me().number ||
        first.actorType == ZelvorActor::ActorType::Player)
        return;
    ContextualUIController::instance->ShowBanner(
        Replaced(LocalizationManager::GetText("UnitOfFriend"), "$WHO$", WithoutTags(ShownName(owner->nick))),
        true);
}

void ContextualUIEditActor::OnFrame() {
    const Selection::Actors members = Selection::Members();
    // The selection is shared and may be emptied from elsewhere, while the code below takes its
    // first member.
    if (members.empty()) {
        Back();
        return;
    }
    summary->Show(members);
    ShowActions();
}

void ContextualUIEditActor::ShowActions() {
    const bool obeys = AnyUnitObeys();
    const Selection::Actors members = Selection::Members();
    const bool hasUpgrades =
        extendedUpgradesPanel->Show(obeys && members.size() == 1 ? members.front() : nullptr);
    // Can only turn the flag off. When the offers run out or a second actor joins the selection,
    // the page falls back to the orders and stays there until the button is pressed again.
    showsUpgrades &= hasUpgrades;
    extendedUpgradesBtn->object.SetActive(hasUpgrades);
    Light(*extendedUpgradesBtn, showsUpgrades);
    extendedUpgradesPanel->object.SetActive(showsUpgrades);
    // Orders and upgrades share the place: at most one of the two is active, and neither for a
    // selection that doesn't obey.
    extendedActionsPanel->SetActive(obeys && !showsUpgrades);
    Light(*followMeBtn, AllFollowMe());
    ShowAbility();
    ShowGroups();
    for (const Ref<SceneObject>& hint : keyHints)
        hint->SetActive(bool(RTSViewController::instance));

    const Ref<ZelvorActor> player = SelectedPlayer();
    // Shown for each selection that takes no orders, a friend's units included; the two buttons
    // below then need a single player as well.
    playerActionsPanel->SetActive(!obeys);
    const bool isFriend = player && player->IsOnLocalTeam();
    // `isFriend` comes first because `player` may be none. A living friend can get the cure button
    // and a dead one the revive button, never both.
    curePlayerBtn->object.SetActive(isFriend && !player->IsDead &&
                                    ZelvorPlayerController::instance->canCurePlayers);
    revivePlayerBtn->object.SetActive(isFriend && player->IsDead);
}

// The button needs the ability on every selected unit: of three tanks and one unit without it,
// none is offered. Its state and its name come from the first unit, which exists because
// `AnyUnitObeys` is false for an empty list.
void ContextualUIEditActor::ShowAbility() {
    const std::vector<Ref<ControllableActor>> units = Selection::Units();
    const bool allHaveOne = AnyUnitObeys() && std::ranges::all_of(units, [](const auto& unit) {
                                return bool(unit->specialAbility);
                            });
    const bool isOn = allHaveOne && units.front()->specialAbility->AbilityOn;
    specialAbilityBtn->object.SetActive(allHaveOne);
    Light(*specialAbilityBtn, isOn);
    if (allHaveOne)
        specialAbilityBtn->object.Get<LocalizedTip>()->Explain(units.front()->specialAbility->AbilityName);

    // The siege set needs one unit alone, with its ability on and a turret below it. Two tanks in
    // siege keep the moving set.
    const auto gun =
        isOn && units.size() == 1 ? units.front()->object.GetBelow<TankTurretController>() : nullptr;
    for (const Ref<SceneObject>& action : movingActions)
        action->SetActive(!gun);
    for (const Ref<SceneObject>& action : siegeActions)
        action->SetActive(bool(gun));
    stopBarrageBtn->object.SetActive(gun && gun->barrageMode);
    Button& barrage = *orderButtons[int(Mode::Barrage)];
    const bool isResearched = std::ranges::count(AskMatch::Researched(), Research::Barrage) > 0;
    // Touches the lock and its note only when the research has changed the answer, not in every
    // frame.
    if (barrage.IsUsable() != isResearched) {
        barrage.SetLocked(!isResearched);
        barrage.object.FindChild("Needs")->SetActive(!isResearched);
    }
}

// A null `first` hides the buttons, so `front` is asked for only once a unit is known to obey.
void ContextualUIEditActor::ShowGroups() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Selection::Actors* groups[] = {&rig.attackGroup1, &rig.attackGroup2, &rig.attackGroup3};
    const Ref<ZelvorActor> first = AnyUnitObeys() ? Selection::Members().front() : nullptr;
    // Runs to the shorter of the two lists, so a template with two buttons shows two groups and a
    // fourth button is left alone.
    for (std::size_t i = 0; i < std::min(groupButtons.size(), std::size(groups)); ++i) {
        groupButtons[i]->object.SetActive(bool(first));
        Light(*groupButtons[i], std::ranges::count(*groups[i], first) > 0);
    }
}

void ContextualUIEditActor::ShowOrder(std::optional<Mode> order) {
    // An empty optional equals no mode, so `std::nullopt` puts out every button.
    for (int i = 0; i < std::ssize(orderButtons); ++i)
        orderButtons[i]->SetSelected(order == Mode(i));
}

// ---- Orders

ContextualUIEditActor::Mode ContextualUIEditActor::PreferredOrder() {
    // The number is cast as it stands: 0 is `AttackMove`, 3 is `Patrol`. It later indexes the
    // tables of tips and orders, so the setting and the enum have to keep the same order.
    return Mode(AppSettings::instance->preferredOrder);
}

// The hint stays until something ends it. `AttackMove` and `Barrage` have no tip, so they remove
// the one of the order before.
void ContextualUIEditActor::Choose(Mode order) {
    ContextualUIController& menu = *ContextualUIController::instance;
    if (const char* tip = OrderTips[int(order)])
        menu.ShowBanner(LocalizationManager::GetText(tip), false);
    else
        menu.DeactivateBanner();
    if (Selection::Units().empty())
        return;
    justClickedOnDefend = order == Mode::Defend;
    // The old route is dropped before the first new point can be picked.
    if (order == Mode::Patrol)
        for (const Ref<ControllableActor>& unit : Selection::Units())
            unit->ClearWaypoints();
    Prepare(order);
    OrderChosen.Raise(order);
}

// The order is stored and lit even when no tool can be had, as from above.
void ContextualUIEditActor::Prepare(Mode order) {
    mode = order;
    ShowOrder(order);
    const Ref<VRRemoteInteractor> tool =
        RTSViewController::instance ? nullptr : VRRemoteInteractor::TakeInHand();
    if (!tool)
        return;
    // Pressing a second order with the same tool doesn't add the handler again; otherwise one pick
    // could be handled twice.
    if (std::exchange(interactor, tool) != tool)
        tool->selectedDestinationEvent.Add(*this, &ContextualUIEditActor::OnSelectedDestination);
    // All orders but these two share one mode of the tool. What tells a move from a barrage
    // afterwards is `mode`, when `Give` reads it.
    if (order == Mode::Patrol)
        tool->EnterSetWayPointsMode();
    else if (order == Mode::AttackEnemy)
        tool->EnterAttackTargetMode();
    else
        tool->EnterSetDestinationMode();
}

void ContextualUIEditActor::Give(Mode order, Vector3 point) {
    using Unit = ControllableActor;
    // Indexed by `Mode`, so a new mode needs its entry at the same position. `AttackEnemy` has
    // none, as it needs a target and not a point; `Give` then does nothing.
    static constexpr void (Unit::* orders[])(Vector3) = {
        &Unit::AttackMove, &Unit::DefendArea, &Unit::Move, &Unit::SetWaypoints, nullptr, &Unit::BarrageMode};
    const auto give = orders[int(order)];
    if (!give)
        return;
    // A patrol goes on, and a barrage is no place to stand.
    if (order == Mode::Patrol || order == Mode::Barrage) {
        for (const Ref<Unit>& unit : Selection::Units())
            (*unit.*give)(point);
        return;
    }
    // Each unit is sent to a place of its own around the point, not all to the same spot.
    for (const auto& [unit, place] : PlacesAround(point, Selection::Units()))
        (*unit.*give)(place);
}

void ContextualUIEditActor::OnSelectedDestination() {
    // A pick that hits no actor gives no order, and the tool's mode is left unchanged here.
    if (mode == Mode::AttackEnemy) {
        if (const Ref<ZelvorActor> target = ZelvorActor::Of(interactor->selectedTarget))
            Selection::Attack(*target);
        return;
    }
    Give(mode, interactor->selectedDestination);
    // Lit again, because units that were following the player had all buttons dark although an
    // order was prepared.
    ShowOrder(mode);
    // Other orders end here, with the tool still ready for the next point. From a count of 0, the
    // first patrol point makes it 1 and returns; the second makes it 2 and goes on to finish the
    // route.
    if (mode != Mode::Patrol || ++interactor->wayPointsCount < 2)
        return;
    interactor->EnterEditMode();
    ShowOrder(std::nullopt);
    ZelvorPlayerController::instance->OpenContextualUI(false, true);
    ContextualUIController::instance->ShowPanel(object);
}

// ---- Actions

void ContextualUIEditActor::Repair() {
    if (const Ref<ZelvorActor> player = SelectedPlayer())
        HelpPlayer(*player);
    else
        Upkeep::RepairSelection();
}

void ContextualUIEditActor::HelpPlayer(ZelvorActor& player) {
    const Ref<ZelvorCharacter> helper = ZelvorCharacter::Local();
    // A helper who is dead or absent can't help. The error sounds either way, but the words come
    // only if the other player is dead.
    if (!helper || helper->IsDead) {
        SoundManager::instance->PlayError();
        if (player.IsDead)
            ContextualUIController::instance->ShowBanner(LocalizationManager::GetText("ReviveNotAllow"),
                                                         true);
        return;
    }
    (player.IsDead ? revivePlayerBtn : curePlayerBtn)->StartCooldown();
    Upkeep::Repair(player);
}

void ContextualUIEditActor::Recycle() {
    // The order of the two matters: nothing is recycled before the summary says the player is
    // sure. The page is left only if the recycling reports success.
    if (summary->IsSureToRecycle() && Upkeep::RecycleSelection())
        Back();
}

void ContextualUIEditActor::FollowMe() {
    // Has to come before `Back`, which empties the selection that this loop reads.
    for (const Ref<ControllableActor>& unit : Selection::Units())
        unit->FollowMe(true);
    Back();
}

void ContextualUIEditActor::UseSpecialAbility() {
    for (const Ref<ControllableActor>& unit : Selection::Units())
        unit->UseSpecialAbility();
}

void ContextualUIEditActor::StopBarrage() {
    for (const Ref<ControllableActor>& unit : Selection::Units())
        unit->StopBarrageMode();
}

void ContextualUIEditActor::SetAttackGroup(int number) {
    ZelvorPlayerController::instance->AssignAttackGroup(number);
    SoundManager::instance->PlayVoice("AttackGroup");
}

void ContextualUIEditActor::Back() {
    Selection::Clear();
    justClickedOnDefend = false;
    // The tool may never have been set, and one that has grabbed an object keeps its mode.
    if (interactor && interactor->interactor() && !interactor->grabbedObject)
        interactor->EnterEditMode();
    ContextualUIController& menu = *ContextualUIController::instance;
    menu.DeactivateBanner();
    menu.ShowPanel(menu.inventoryPanel);
}

void ContextualUIEditActor::CloseSelection() {
    // Goes first, so that the selection is ended and the building page is in place before the menu
    // closes.
    Back();
    ZelvorPlayerController::instance->CloseContextualUI(false);
}
