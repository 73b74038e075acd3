#pragma once

#include <optional>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"
#include "engine/scenery/Camera.h"
#include "game/editor/things/Company.h"
#include "game/editor/things/ThingGroup.h"

class SelectionBox;

/// The mouse over the `MapTable`, as the player's right hand: it selects, carries, turns and scales things,
/// and draws boxes that make groups. At the table the crosshair can do that too, but draw no boxes.
class TableMouse : public Component {
public:
    static void Describe(ClassOf<TableMouse>& it);

    /// None while a hand has something else to do, and while a headset is played with.
    static inline Instance<TableMouse> instance;

    // Set by the template.
    Ref<SelectionBox> selectionBox;

    bool IsCarrying() const { return company.has_value(); }
    /// Also while it is still where it was pressed.
    bool HoldsThing() const { return company || pressed; }
    /// The next press takes something.
    bool IsOverThing() const { return isOverThing; }
    /// A new thing comes along until the left button is let go. Over a page that puts it back there.
    void PullOut(const Ref<EditorActor>& thing);

private:
    void OnLateFrame() override;
    void OnDisabled() override;

    bool IsWanted() const;
    bool HasMovedOn() const;
    void Watch(bool isFromAbove);
    void LetGoOfAll();
    /// What is carried, to where it was; else the tool for the ground, or what is selected.
    void PutAway();
    void WorkGround();
    void Press();
    void Release();
    void TakePressed();
    void BeginToCarry(const Ref<EditorActor>& thing);
    void Carry();
    void PutDown();
    void LeaveCopy();
    bool IsInBox(const EditorActor& thing) const;
    /// What would be one group: things and whole groups, or else one of which a part is there.
    ThingGroup::Things CaughtInBox() const;
    void GroupWhatIsInBox();
    /// Tells the player, since the box is drawn around it.
    void SayWhatStaysOut() const;

    void Grip(const Camera::Ray& ray);
    /// While it is in the open, the ray that goes through it.
    Camera::Ray AtGrip(const Camera::Ray& ray) const;
    /// Where the mouse carries it: onto roofs too, or else at its own level, so what stands below a bridge
    /// stays there.
    std::optional<Vector3> PlaceAlong(const Camera::Ray& ray) const;
    void TakeOff();
    /// Where the leader is when it is so high above where it would stand.
    Company::Place PlaceAt(float above) const;
    /// With what it joins there.
    Company::Place PlaceToCarryTo() const;
    /// What a thing there stands on: the land, as long as it lies in or under what it was taken from.
    std::optional<Vector3> GroundOf(Vector3 at);

    bool wasFromAbove = false;
    /// The left button went down on the land, with a tool for it.
    bool worksGround = false;
    bool isOverThing = false;
    /// What the left button went down on, until it is clear whether it is clicked or carried.
    Ref<EditorActor> pressed;
    /// Through the world, so the mouse has moved on when the view has.
    Camera::Ray pressedAlong;

    std::optional<Company> company;
    /// It was pulled out of a page.
    bool isNew = false;
    /// Where it was when it was taken, and what has been made of it since.
    Company::Place taken;
    /// It is new, or one saw it stand on another thing, with nothing above.
    bool isInOpen = false;
    /// To where it stands: in the open from where the mouse holds it, else from the ground under the mouse
    /// and along that. And how much higher it is than where it would stand there.
    Vector3 grip;
    float height = 0;
    /// It was in the air when it was taken, and is sunk into no slope.
    bool isLifted = false;
    /// How much higher it was while it hung on another piece. It finds back to that, but no further.
    float hung = 0;
    bool isCovered = false;
    float turned = 0, growth = 1, liftSpeed = 0;
    /// The last place with ground below it.
    Vector3 place;
};
