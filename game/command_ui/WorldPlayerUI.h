#pragma once

#include <string>

#include "engine/maths/Colour.h"
#include "engine/objects/SceneObject.h"

class Bar;
class Picture;
class Text;

/// The name tag above a player or a bot. Where several stand in a row, each is above those before it.
class WorldPlayerUI : public Component {
public:
    static void Describe(ClassOf<WorldPlayerUI>& it);

    // Set by the template.
    Ref<Text> playerName;
    Ref<Bar> healthBarFill;
    /// Shows the rank.
    Ref<Text> icon;
    /// Tells allies from enemies; hidden where there are no teams.
    Ref<Picture> backPanel;

    /// The longer it is, the smaller it is written.
    void SetPlayerName(const std::string& name);
    /// Of the name and the health bar, until they give way to the colours of the sides.
    void SetPlayerColor(Colour colour);
    void SetPlayerIcon(int points);
    /// In team matches: tag and body show whether the character is on this player's side.
    void SetPlayerColorMidGame();

    /// The same for the tag of every character.
    static void ShowAllSides();
    /// The same for that of the character with this view, if there is one.
    static void ShowSideOf(int viewId);

private:
    void OnFirstFrame() override;
    void OnLateFrame() override;
    void Paint(Colour colour) const;
    /// How many nearer tags it would lie behind.
    int CountBefore(const SceneObject& viewer) const;
};
