#pragma once

#include "engine/objects/SceneObject.h"
#include "game/editor/script/MapRule.h"

class Button;
class Text;
class TextField;

/// Shows a rule of the map, grey while it is the game's own, and changes it: a number is written in its
/// place, a yes becomes a no.
class RuleLine : public Component {
public:
    static void Describe(ClassOf<RuleLine>& it);

    // ---- Set by the template
    Ref<Text> name, value;
    Ref<TextField> field;
    /// Gives the game's own back; seen while the map has another.
    Ref<Button> reset;
    /// The sign stands for the name.
    bool isBrief = false;

    void Show(const MapRule& shown);
    /// A sentence about it.
    std::string About() const;

    void Edit();
    void Reset() { rule.Reset(); }

private:
    void OnCreated() override;
    void Take();

    MapRule rule{};
};
