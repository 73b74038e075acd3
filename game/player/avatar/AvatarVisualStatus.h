#pragma once

#include <vector>

#include "engine/scenery/Material.h"
#include "game/player/avatar/VisualStatus.h"

class Drawn;
class JetPackController;

/// Switches a body between its looks. It leaves alone whatever else hangs on the body, such as the intercom.
class AvatarVisualStatus : public Component {
public:
    static void Describe(ClassOf<AvatarVisualStatus>& it);

    // Set by the template.
    std::vector<Ref<Drawn>> bodyMeshes, headMeshes;
    MaterialAsset ghostMaterial;
    Colour hoverOutline{0.1f, 0.85f, 0.75f};
    /// Burns between `Jump` and `Land`; may be none.
    Ref<JetPackController> jetPack;

    /// `Dead`, `Shot` and `Invisible` are a ghost; `Hidden` switches the whole body off.
    void SetVisualState(VisualStatus::VisualState newState);
    /// Marks it as pointed at, until the next `SetVisualState`.
    void SetHoverMaterial();

    // With the head. Its objects stay active.
    void HideBody() { Draw(false); }
    void ShowBody() { Draw(true); }
    // For cameras that sit in it.
    void HideHead() { ActivateHead(false); }
    void ShowHead() { ActivateHead(true); }
    /// The player's own eyes don't see it, since a brim would hang before them.
    void ShowHeadToOnlookers() const;

    void Jump();
    void Land();

private:
    void OnCreated() override;

    void Draw(bool draws) const;
    void ActivateHead(bool active, int layer = 0) const;

    std::vector<Ref<Drawn>> meshes;
};
