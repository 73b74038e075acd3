#pragma once

#include <vector>

#include "engine/objects/Component.h"

class Bar;
class MultiSelectIconInfo;
class Text;
class UpgradeIconsController;
class ZelvorActor;

/// What the pages of units and of structures both tell of the selection: who is in it, how they are doing,
/// and what repair costs and recycling brings.
class SelectionSummary : public Component {
public:
    static void Describe(ClassOf<SelectionSummary>& it);

    // ---- Set by the template

    /// Members beyond these have no card, but count in the sums.
    std::vector<Ref<MultiSelectIconInfo>> droidIcons;
    /// For a single member.
    Ref<SceneObject> healthObjects;
    Ref<Text> structureHealth, kills, txtOwner;
    Ref<UpgradeIconsController> upgradeIcons;
    Ref<Bar> sldHealth;
    /// On their buttons, which show only where they apply.
    Ref<Text> txtRepair, txtRecycle;

    /// Cheap enough for every frame. There has to be at least one.
    void Show(const std::vector<Ref<ZelvorActor>>& members);
    /// To be asked before recycling. For more than one, the button has to be pressed twice.
    bool IsSureToRecycle();

private:
    void ShowOne(ZelvorActor& actor);
    void RefreshAccumulatedUnitValues(const std::vector<Ref<ZelvorActor>>& members);

    /// For how many it was pressed, and until when in real time that is remembered.
    std::size_t asked = 0;
    double askedUntil = 0;
};
