#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class SupremacyIconController;
class Text;

/// Shows who holds which gate and, in Supremacy, both scores. Where no gates are fought for it shows nothing.
class SupremacyPanelController : public Component {
public:
    static void Describe(ClassOf<SupremacyPanelController>& it);

    // ---- Set by the template

    /// All that is seen of it.
    Ref<SceneObject> content;
    /// In the order of the gates; those beyond are hidden.
    std::vector<Ref<SupremacyIconController>> warpGatesIcons;
    Ref<Text> scorePlayerTeam, scoreRivalTeam;

    void SetWarpgatesInfo() const;
    void GetTimeScore() const;

private:
    void OnLateFrame() override;
};
