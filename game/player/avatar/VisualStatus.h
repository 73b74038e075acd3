#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class AvatarVisualStatus;
class Bar;
class Collider;
class ZelvorCharacter;

/// What is seen of a character: its body, alive or fallen, and the name plate that turns to whoever looks.
class VisualStatus : public Component {
public:
    static void Describe(ClassOf<VisualStatus>& it);

    enum class VisualState { Alive, Dead, Shot, Invisible, Hidden };

    // ---- Set by the template

    /// The name plate, and the mark that takes its place far away in team matches.
    Ref<SceneObject> uiRoot, uiRootFar;
    Ref<Bar> healthBar;
    /// What the plate floats above.
    Ref<SceneObject> head;
    /// The hit boxes, which the dead don't have.
    Ref<Collider> headCollider, bodyCollider;
    /// Templates.
    Ref<SceneObject> combatText, stuntVisualizator;
    /// A bot has a plate also for the player who moves it.
    bool isBot = false;

    // ---- In the match

    /// This player's own is the rig's.
    Ref<SceneObject> avatar;
    VisualState playerState = VisualState::Alive;
    /// The name plate is on.
    bool ShowingUI = false;

    /// For the rig, when it has got another body.
    void AssignCharacterAvatar();
    /// Takes a body that has been loaded for another player or a bot, in place of the one that it has.
    void Wear(SceneObject& body);
    /// Of the body; none while there is none.
    Ref<AvatarVisualStatus> Looks() const;

    void SetVisualState(VisualState newState);
    /// Brings the bar up to date.
    void OnDamage();
    /// This player has killed it.
    void ShowCombatText() const;
    /// The marker goes by itself.
    void SetStunState(bool active);

    /// The fallen body stays where it is, wherever the character goes, until that is alive again.
    void LeaveBody() { isBodyLeft = true; }
    /// The body stands at ease while head and hands are a giant's.
    void RestBody(bool rests);

private:
    void OnCreated() override;
    void OnFirstFrame() override { AssignCharacterAvatar(); }
    void OnLateFrame() override;
    void OnDestroyed() override;

    void OnHit();
    void OnDeath();
    void OnRespawn();
    void ShowBody();
    void Collapse();
    /// From whoever has hit it last, or backwards.
    Vector3 AwayFromBlow() const;
    void GetUp();
    void ShowWeaponsToOthers(bool show) const;
    /// Once its body has got up.
    void TakeUpArms() { ShowWeaponsToOthers(true); }
    void Float(SceneObject& plate, Vector3 place, Vector3 away, float size) const;

    Ref<ZelvorCharacter> myCharacter;
    /// Where a body that lies belongs; none while it stands.
    Ref<SceneObject> bodyHome;
    /// Where the character was when it fell.
    Vector3 fallenAt;
    bool isBodyLeft = false, isBodyResting = false;
};
