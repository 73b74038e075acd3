#pragma once

#include "engine/panels/Control.h"

/// On or off. It stands to the right of its text.
class Switch : public Control {
public:
    static void Describe(ClassOf<Switch>& it);

    Event<> TurnedOn;
    Event<> TurnedOff;
    Event<bool> Changed;

    bool IsOn() const { return isOn; }
    /// Only moves it; no event is raised.
    void SetOn(bool on);
    /// Turns it as the player does, with the events.
    void Flip();

    Vector2 Sides() const override;
    Vector2 Wanted(float width) override;
    void Draw(Painter& painter, const Box& box) override;
    void Release(Vector2 point, bool isOver) override;

private:
    bool isOn = false;
    double turned = -1;
};
