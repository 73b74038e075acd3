#pragma once

#include <string>

#include "engine/maths/Colour.h"
#include "engine/objects/SceneObject.h"

class Group;
class Text;

/// What a player has earned: it rises where that happened, fades, and is gone. It belongs to no actor, so
/// that it outlasts the one that it tells of.
///
///     UI_CombatText::At(*Template("Combat text"), place)->ShowMineralsReward(100, colour);
class UI_CombatText : public Component {
public:
    static void Describe(ClassOf<UI_CombatText>& it);

    // Set by the template.
    Ref<Text> label;
    Ref<Group> canvas;
    float duration = 1.3f;
    /// In metres, seen from nearby.
    float rise = 0.7f;

    static Ref<UI_CombatText> At(const SceneObject& original, Vector3 place);

    void ShowKillPoints(int points, Colour color, bool isLongShot);
    void ShowMineralsReward(int points, Colour color) { Show("minerals", points, color); }
    void ShowResearchReward(int points, Colour color) { Show("research", points, color); }
    void ShowHealthReward(int points, Colour color) { Show("health", points, color); }
    void ShowPlayerKilled(const std::string& name, Colour color);

private:
    void OnCreated() override { startPoint = transform.Position(); }
    void OnLateFrame() override;

    /// Faces the viewer, as high and as faint as its age asks for.
    void Hover();
    void Show(const std::string& icon, int points, Colour color);

    Vector3 startPoint;
    float age = 0;
    /// Lines below it, of others that have appeared in the same place.
    int row = 0;
};
