#pragma once

#include <optional>
#include <vector>

#include "engine/maths/Vector.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"

class ActionsCooldownController;
class Button;
class OfferBoard;
class SelectionSummary;
class VRRemoteInteractor;
class ZelvorActor;

/// The menu's page for the selected units, or for another player. An order takes two steps: its button is
/// pressed here, then the multitool or the mouse says where.
class ContextualUIEditActor : public Component {
public:
    static void Describe(ClassOf<ContextualUIEditActor>& it);

    /// The first five are those of the setting `preferredOrder`.
    enum class Mode { AttackMove, Defend, Move, Patrol, AttackEnemy, Barrage };

    // ---- Set by the template

    Ref<SelectionSummary> summary;
    /// For those who may give orders.
    Ref<SceneObject> extendedActionsPanel;
    /// In the order of the modes.
    std::vector<Ref<Button>> orderButtons;
    /// A tank in siege stands still, and has the second set in place of the first.
    std::vector<Ref<SceneObject>> movingActions, siegeActions;
    /// Lit while all that are selected follow this player.
    Ref<Button> followMeBtn;
    Ref<Button> stopBarrageBtn, specialAbilityBtn;
    /// Shows the upgrades in place of the orders.
    Ref<Button> extendedUpgradesBtn;
    Ref<OfferBoard> extendedUpgradesPanel;
    /// Each makes the selection that attack group, and is lit while its first member belongs to it.
    std::vector<Ref<Button>> groupButtons;
    Ref<SceneObject> playerActionsPanel;
    Ref<ActionsCooldownController> revivePlayerBtn, curePlayerBtn;
    /// The letters of the keys, which work only from above.
    std::vector<Ref<SceneObject>> keyHints;

    /// The order that the next destination carries out.
    Mode mode = Mode::Defend;
    /// A click on a friend then has the units guard it, and doesn't select it.
    bool justClickedOnDefend = false;

    /// The player has pressed an order's button.
    Event<Mode> OrderChosen;

    /// Fills the page for this one, which becomes the whole selection.
    void SetActorInfo(Ref<ZelvorActor> actor);
    /// Fills it for the rig's `selectedUnits`.
    void SetMultiSelectInfo();

    // ---- Orders

    void AttackMove() { Choose(Mode::AttackMove); }
    void Defend() { Choose(Mode::Defend); }
    void Move() { Choose(Mode::Move); }
    void Patrol() { Choose(Mode::Patrol); }
    void AttackEnemy() { Choose(Mode::AttackEnemy); }
    void Barrage() { Choose(Mode::Barrage); }
    void Choose(Mode order);
    /// Lights that order's button, or none.
    void ShowOrder(std::optional<Mode> order);
    static Mode PreferredOrder();

    /// Gives an order that needs a place, and no target.
    static void Give(Mode order, Vector3 point);
    /// The multitool has chosen a point or a target.
    void OnSelectedDestination();

    // ---- Actions

    void Repair();
    void Recycle();
    void FollowMe();
    void UseSpecialAbility();
    void StopBarrage();
    void ShowExtendedUpgrades() { showsUpgrades = !showsUpgrades; }
    void SetAttackGroup(int number);
    /// Both end the selection; the first shows the page for building, the second closes the menu.
    void Back();
    void CloseSelection();

private:
    void OnFrame() override;

    /// Of a friend's units, which take no orders from this player.
    static void TellWhoseTheyAre(const ZelvorActor& first);
    void ShowActions();
    void ShowAbility();
    void ShowGroups();
    /// Has the multitool ask for what this order needs.
    void Prepare(Mode order);
    void HelpPlayer(ZelvorActor& player);

    /// The one that is listened to.
    Ref<VRRemoteInteractor> interactor;
    bool showsUpgrades = false;
};
