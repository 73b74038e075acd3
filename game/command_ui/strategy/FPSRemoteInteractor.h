#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "game/command_ui/menu/ContextualUIEditActor.h"

class WorldLine;
class ZelvorActor;
struct Hit;

/// Selects and gives orders from above. A key or a button of the unit page chooses an order, and the next
/// left click gives it; a right click gives the preferred one at once.
class FPSRemoteInteractor : public Component {
public:
    static void Describe(ClassOf<FPSRemoteInteractor>& it);

    enum class Mode { AttackMove, Defend, Move, Patrol, AttackEnemy, None, Barrage };

    /// How far the mouse sees, in metres.
    static constexpr float Reach = 1000;

    /// From a patrol's first point to the mouse.
    Ref<WorldLine> WaypointslineRenderer;

    /// The order that waits for its click.
    Mode mode = Mode::None;
    Vector3 selectedDestination;
    int wayPointsCount = 0;

    /// Units are selected, so that the keys give orders.
    bool HasUnits() const;

    void OnClick(const Hit& lastHit, bool righClick);
    void SelectUnit(Ref<ZelvorActor> actor) { SelectMultipleUnits({actor}); }
    void SelectMultipleUnits(std::vector<Ref<ZelvorActor>> units);
    void ClearSelection();
    void ExecuteOrder(const Hit& hit);

    void AttackMove();
    void DefendArea();
    void Move();
    void Patrol();
    void AttackEnemy();
    void FollowMe();
    void Repair();
    void Recycle();

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDisabled() override;

    void TakeOrder(ContextualUIEditActor::Mode order);
    void SetMode(Mode next);
    void ReadKeys();
    void ShowPatrol();
};
