#pragma once

#include "engine/objects/Component.h"

class Bar;
class Text;
class ZelvorActor;

/// The card of one member of a selection: its picture and its health. Pressing it selects that one alone.
class MultiSelectIconInfo : public Component {
public:
    static void Describe(ClassOf<MultiSelectIconInfo>& it);

    // Set by the template.
    Ref<Bar> health;
    /// A sign, for what has no picture.
    Ref<Text> sign;

    /// None hides the card.
    void AssignActor(Ref<ZelvorActor> member);
    void SelectThisActor();

private:
    Ref<ZelvorActor> actor;
};
