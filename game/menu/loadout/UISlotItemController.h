#pragma once

#include "engine/objects/SceneObject.h"
#include "game/menu/loadout/Loadout.h"

class LocalizedTip;
class Text;

/// A button that shows a weapon with its sign, and its price while it is locked.
class UISlotItemController : public Component {
public:
    static void Describe(ClassOf<UISlotItemController>& it);

    Ref<Text> textItem, priceElement;
    /// Has the name where there is no room for it beside the sign.
    Ref<LocalizedTip> tip;

    /// Null is an empty slot.
    void SetWeapon(const Loadout::Weapon* weapon) const;
};
