#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"

class Box;
class StructuresCooldownController;
class Text;

/// The cards of what can be built: one for each row of the table whose templates exist. A press hands over
/// to the multitool; nothing is paid, and no card cools down, until the thing stands.
class ContextualUISpawn : public Component {
public:
    static void Describe(ClassOf<ContextualUISpawn>& it);

    // Set by the template.
    /// Templates: a card, and what fills a place without one.
    Ref<SceneObject> card, blank;
    /// Tells of the card under the pointer. It comes after the cards, and fills the last row.
    Ref<Box> details;
    Ref<Text> detailsName, detailsText;

    std::vector<Ref<StructuresCooldownController>> structureButtons;

    void CreateStructure(Ref<StructuresCooldownController> button);
    /// Has the details tell of something else, until the pointer comes to a card. Both are keys of texts.
    void Explain(const std::string& name = "Build", const std::string& text = "BuildTip");

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;

    void FillGrid();
    /// That structure has been built.
    void Cool(int structure, Ref<SceneObject> built);
    void ShowDetails();

    /// The card that was pointed at last.
    Ref<StructuresCooldownController> described;
    /// Told while that is none.
    std::string otherName = "Build", otherText = "BuildTip";
};
