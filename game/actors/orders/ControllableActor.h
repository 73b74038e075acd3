#pragma once

#include <string>
#include <vector>

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

class ActorVisualStatus;
class ControllableAbility;
class TalvecAIEventsManager;
class TalvecAISystem;
class VRInteractor;
class ZelvorActor;
class ZelvorCharacter;

/// Lets a player select a unit and give it orders. An order is given here and carried out by every peer's
/// copy of the unit; one to a unit that doesn't accept orders is ignored without a word.
class ControllableActor : public Component {
public:
    static void Describe(ClassOf<ControllableActor>& it);

    // ---- Set by the template

    /// From the first frame on only where this player commands the unit. One that doesn't accept them by its
    /// template never will.
    bool acceptsOrders = true;
    /// What the menu offers.
    bool recyclable = true, reparable = true;
    /// For so many seconds a unit that was told to move ignores enemies. It counts down meanwhile.
    float moveTimer = 5;
    /// The player who commands it while it is on another side; -1 is none.
    int controlledById = -1;
    Ref<ZelvorCharacter> controlledBy;
    /// Of a fallen player's body, which takes no orders.
    bool isDeadCharacter = false;

    bool speaks = true;
    /// The lines that it says in turn; the single ones serve where a list is empty.
    std::vector<Sound> selectedAudioClips, confirmedAudioClips;
    Sound selectedAudio, confirmedAudio;
    /// Units of one group that speak together say the same line.
    std::string soundGroup;

    // ---- To be read

    bool selected = false;
    /// The pointer is on it.
    bool isHover = true;
    /// It is on the move, and ignores enemies.
    bool ismoving = false;
    /// Each is none where the object has no such component.
    Ref<TalvecAISystem> talvecAI;
    Ref<TalvecAIEventsManager> talvecEvents;
    Ref<ActorVisualStatus> visualStatus;
    Ref<ControllableAbility> specialAbility;

    /// On every peer, as it begins to obey an order.
    Event<> Ordered;

    /// Its present order is to follow this player's character.
    bool IsFollowingMe() const;

    /// Whether this player commands it now. To be called when it has changed sides.
    void RefreshCommand();
    /// Gives the command of a unit or alien to the player who has turned it, on this peer.
    static void HandTo(ZelvorActor& unit, int player);

    // ---- Orders. Ids are those of views.

    void Move(Vector3 point);
    /// Fights what it meets on the way.
    void AttackMove(Vector3 point);
    void AttackEnemy(int actorId);
    /// Fights what it meets on its way to the match's main objective.
    void AttackEnemyBase(Vector3 objective);
    /// Moves there and guards the place.
    void DefendArea(Vector3 point);
    /// Follows this player's character.
    void FollowMe(bool acknowledgeOrder);
    void FollowUnit(int id, bool acknowledgeOrder);
    /// Adds a point to its patrol.
    void SetWaypoints(Vector3 point);
    /// Forgets the points of its patrol.
    void ClearWaypoints();
    // For tanks.
    void BarrageMode(Vector3 point);
    void StopBarrageMode();
    void UseSpecialAbility();

    // ---- The pointer

    /// The hand feels it when its pointer arrives; none for the mouse.
    virtual void Hover(Ref<VRInteractor> interactor);
    virtual void HoverOff();
    virtual void Select();
    virtual void UnSelect();

    // ---- Repair and recycling. The caller pays, and refunds.

    /// Sets the health for everybody.
    virtual void AddHPBase(float health, bool showEffect);
    /// Removes a unit of this player's from the match.
    void Recycle(bool showEffect);
    /// Minerals for a full repair, or all that there are.
    float CalculateRepairCost() const;
    float CalculateRecycleValue() const;

    // ---- Voices

    /// After a moment, so that a squad doesn't speak as one.
    void PlaySound(const Sound& clip);
    void PlayConfirmed();
    int GetNewIndexSelected();
    int GetNewIndexConfirmed();

protected:
    void OnCreated() override;
    void OnFirstFrame() override;

    void PlaySelected(bool isHeard);
    /// Tells the hand, once, that its pointer has arrived.
    void BeginHover(Ref<VRInteractor> interactor);
    void ShowMaterializing();

private:
    /// The line that this unit drew last, and how often it drew it again.
    struct LastLine {
        int index = 0;
        int repeats = 0;

        int Draw(const std::string& rotation, std::size_t count);
    };

    void OnFrame() override;

    /// Whether an order may be given; then the unit answers.
    bool Confirm();
    void ShowClick(Vector3 point);
    void ShowBar(bool show);
    void InitialDefendArea();
    void Welcome(int player);

    // On every peer.
    void NetworkMove(Vector3 point);
    void NetworkSetDestination(Vector3 point);
    void NetworkAttackEnemy(int actorId);
    void NetworkDefendArea(Vector3 point, bool moveFirst);
    void NetworkFollowMe(int viewId);
    void NetworkSetWaypoints(Vector3 point);
    void NetworkClearWaypoints();
    void NetworkBarrageMode(Vector3 point);
    void NetworkStopBarrageMode();
    void NetworkUseSpecialAbility();
    void NetworkRunningOrder(bool isMoving, float moveLeft, Vector3 post, float secondsToPost);
    void AddHP(float health);

    /// Sent by whoever has turned it to their side, or else by its owner.
    bool ObeysCaller() const;
    /// Forgets what earlier orders have left to do. False when there is no unit to obey, or it doesn't.
    bool BeginOrder();
    void StartDefendingArea(Vector3 point);
    void EndMove();
    void ReachedDestination();
    void Fire();

    /// The player who commands it is this one.
    bool IsLedHere() const;

    bool isObedient = true;
    float movingTime = 5;
    bool hasHadOrder = false;
    /// The place that it will guard when these seconds are over; below 0 there is none.
    Vector3 post;
    float secondsToPost = -1;
    LastLine lastSelected, lastConfirmed;
};
