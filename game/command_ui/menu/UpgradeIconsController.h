#pragma once

#include "engine/objects/Component.h"

class UpgradeController;

/// Shows what a unit or structure has gained, in the `Text` on its object: an icon for each kind of upgrade,
/// with its level, and for research that raises damage or health.
class UpgradeIconsController : public Component {
public:
    static void Describe(ClassOf<UpgradeIconsController>&) {}

    /// Hides itself where there is nothing to show.
    void SetUIInfo(Ref<UpgradeController> upgrades);
};
