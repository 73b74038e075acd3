#pragma once

#include <optional>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/physics/Physics.h"

class Materializer;
class MultitoolBeam;
class MultitoolHUDController;
class VRInteractableItem;
class VRInteractor;
class ZelvorActor;
struct StructureData;

/// The multitool's command pointer. It shows what it points at, and turns the trigger into a selection, the
/// place of an order, or a new structure. Other players see its beam; all else happens on its owner's copy.
/// At a flat screen it points where the mouse does.
class VRRemoteInteractor : public Component {
public:
    static void Describe(ClassOf<VRRemoteInteractor>& it);

    enum class Mode { Edit, Create, Disabled, SetDestination, SetWayPoints, AttackTarget };

    // ---- Set by the template

    /// What the hand holds.
    Ref<VRInteractableItem> item;
    /// Where the beam starts, and which way it goes.
    Ref<SceneObject> pointerTransform;
    /// In metres, for a player of ordinary size.
    float maxPointerRange = 100;
    /// New structures then stand on a grid of so many metres, turned by multiples of so many degrees.
    bool snapToGrid = false;
    float gridSize = 2, snapAngle = 45;

    // ---- In the match

    Mode mode = Mode::Disabled;
    /// What is being placed; none otherwise.
    Ref<Materializer> grabbedObject;
    bool validPosition = false;

    /// Raised when one of these two has been chosen.
    Event<> selectedDestinationEvent;
    Vector3 selectedDestination;
    Ref<SceneObject> selectedTarget;
    /// The points of the present patrol; the unit page counts them.
    int wayPointsCount = 0;

    /// None for any other item, and for none.
    static Ref<VRRemoteInteractor> Of(Ref<VRInteractableItem> item);
    /// None unless this player holds the multitool there.
    static Ref<VRRemoteInteractor> InMainHand();
    /// The same, but it is put there first if need be; none when the player has none.
    static Ref<VRRemoteInteractor> TakeInHand();

    /// The hand that holds it, if any.
    Ref<VRInteractor> interactor() const;

    // For all copies. Taking the tool enables it, putting it away disables it.
    void EnableTool() { EnterEditMode(); }
    /// Also ends a placement and the selection.
    void DisableTool();
    void EnterEditMode();
    void ExitEditMode();
    void EnterSetDestinationMode();
    void EnterSetWayPointsMode();
    void EnterAttackTargetMode();

    /// Takes the point as a destination; false when it waits for none.
    bool ClickedOnMiniMap(Vector3 point);

    /// Shows its ghost until the trigger builds it. Nothing happens while another is being placed.
    void CreateStructure(const StructureData& structure);
    /// Back to selecting, with nothing built.
    void CancelPlacement();

private:
    void OnCreated() override;
    void OnLateFrame() override;
    void OnDisabled() override { Rest(); }

    void Rest();
    bool IsOverUI() const;
    /// From above the mouse selects and orders by itself, and the tool only builds.
    bool IsOffDuty() const;
    void Aim();
    void Point();
    void Place();
    void ShowDeposit();
    /// Words beside that point stand before crystals, never on them.
    static Vector3 BeforeCrystals(Vector3 point);
    void Hover(Ref<ZelvorActor> actor);
    void LockOn(Ref<ZelvorActor> actor);
    void DrawLasso();

    void OnShoot(const ValueList& values);
    bool IsDoubleClick();
    void Build();
    void EndPlacement();
    void Select(Ref<ZelvorActor> actor);
    void ChooseDestination();
    void ClickedOnUnitWhileOnDestination(ZelvorActor& actor);
    void FindUnitsInsideSelection();

    void Switch(Mode next);
    void EnterEditModeNetworked() { Switch(Mode::Edit); }
    void ExitEditModeNetworked() { Switch(Mode::Create); }
    void EnterSetDestinationModeNetworked() { Switch(Mode::SetDestination); }
    void EnterSetWayPointsModeNetworked() { Switch(Mode::SetWayPoints); }
    void EnterAttackModeNetworked() { Switch(Mode::AttackTarget); }
    void DisableToolNetworked() { Switch(Mode::Disabled); }

    Ref<MultitoolBeam> beam;
    Ref<MultitoolHUDController> hud;

    // Of this frame.
    std::optional<Hit> lastHit;
    /// Where the beam ends when it meets nothing.
    Vector3 looseEnd;
    Ref<ZelvorActor> hoveredActor, lockedActor;

    std::vector<Vector3> lasso;
    int triggerPressedFrames = 0;
    Ref<ZelvorActor> lastClicked;
    /// In real time.
    double lastPull = -1;
};
