#pragma once

#include "engine/objects/Event.h"
#include "engine/panels/Graphic.h"

/// Keys that mean something to panels, apart from those that type.
enum class PanelKey { Left, Right, Up, Down, Next, Before, Enter, Escape, Backspace, Delete, Home, End, All };

/// Something that pointers can point at and press. Its plate shows its state.
class Control : public Graphic {
public:
    static void Describe(ClassOf<Control>& it);

    /// A pointer came, or the last one went.
    Event<> Entered;
    Event<> Left;

    bool IsUsable() const { return usable && !locked; }
    void SetUsable(bool usable);
    /// Something has to be reached first; a tooltip or label says what.
    void SetLocked(bool locked);
    bool IsSelected() const { return selected; }
    void SetSelected(bool selected);
    /// It stands out as what most players will want next.
    void SetMain(bool main);
    bool IsHovered() const { return pointers > 0; }
    ControlState State() const;

    void Prepare(Painter& painter, const Box& box) override;
    void Draw(Painter& painter, const Box& box) override;

    // For pointers. Points are seen from the middle of the control.
    void Enter();
    void Leave();
    virtual void Press(Vector2 /*point*/) {}
    virtual void Drag(Vector2 /*point*/) {}
    /// `isOver` is false when the pointer has left it meanwhile, or has begun to scroll.
    virtual void Release(Vector2 /*point*/, bool /*isOver*/) {}
    /// Whether the pointer moves something on it, so that it can't scroll.
    virtual bool HoldsPointer() const { return false; }
    /// A key while this is chosen; false when it has no use for it.
    virtual bool Press(PanelKey /*key*/) { return false; }
    void SetPressed(bool pressed);

    /// Pressing it doesn't end the editing of a text field, as keys of an on-screen keyboard don't.
    bool keepsField = false;
    /// Off for one that can't be seen, where another control does the same: keys pass it by.
    bool takesKeys = true;

protected:
    /// Of arrows and the like on it.
    static constexpr float SignSize = 60;

    void OnCreated() override;

private:
    void Refresh();

    bool usable = true, locked = false, selected = false, main = false;
    int pointers = 0;
    bool isPressed = false;

    // What its plate shows: the state, and since when the one before fades.
    ControlState shown = ControlState::Normal, before = ControlState::Normal;
    double changed = 0;
};
