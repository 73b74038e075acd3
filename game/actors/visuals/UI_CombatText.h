#pragma once

#include <optional>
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

    /// Earlier ones that it would cover move up.
    static Ref<UI_CombatText> At(const SceneObject& original, Vector3 place);

    void ShowKillPoints(int points, Colour color, bool isLongShot);
    void ShowMineralsReward(int points, Colour color) { Show("minerals", points, color); }
    void ShowResearchReward(int points, Colour color) { Show("research", points, color); }
    void ShowHealthReward(int points, Colour color) { Show("health", points, color); }
    void ShowPlayerKilled(const std::string& name, Colour color);

private:
    /// Where it begins before the viewer's eyes, and what a metre on its panel covers there: shares of the
    /// distance.
    struct Outline {
        float x, y, metre;
    };

    void OnCreated() override { startPoint = transform.Position(); }
    void OnLateFrame() override;

    /// None for what is behind or far above the view.
    std::optional<Outline> SeenFrom(const Transform& viewer) const;
    void MakeRoom() const;
    float RisenBy() const;
    /// Faces the viewer, as high and as faint as its age asks for.
    void Hover();
    void Show(const std::string& icon, int points, Colour color);

    Vector3 startPoint;
    float age = 0;
    /// In metres on its panel: how far later ones have moved it up, and how far it has come.
    float lift = 0, lifted = 0;
};
