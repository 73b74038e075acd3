#pragma once

#include <optional>

#include "engine/objects/Component.h"
#include "game/foundation/settings/InventoryMap.h"

class VRInteractableItem;

/// On a button of the build page: the weapon of one place on the body, wherever it is just now. A press takes
/// it into the hand that the page has chosen.
class WeaponSlotButton : public Component {
public:
    static void Describe(ClassOf<WeaponSlotButton>& it);

    // Set by the template.
    SlotPositions position{};

private:
    void OnCreated() override;
    /// The key that takes it, too, is that of a flat screen.
    void OnEnabled() override;
    void OnFrame() override;

    /// None while that place is empty.
    Ref<VRInteractableItem> Weapon() const;

    struct Look {
        std::string itemId;
        bool isHeld = false;
        bool operator==(const Look&) const = default;
    };
    std::optional<Look> shown;
};
