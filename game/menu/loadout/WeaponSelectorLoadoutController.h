#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/menu/loadout/Loadout.h"

class Button;
class LoadoutAvatarController;
class Model;
class Switch;
class Text;
class UISlotItemController;

/// The page on which the player buys weapons and puts them on the body. It shows the five slots, or the
/// armory for one of them.
class WeaponSelectorLoadoutController : public Component {
public:
    static void Describe(ClassOf<WeaponSelectorLoadoutController>& it);

    // ---- Set by the template

    /// What is shown with the slots, and what with the armory.
    std::vector<Ref<SceneObject>> positionsPanels, availablePanels;
    /// Left top, right top, left bottom, right bottom, back. At a screen each shows its child "Key".
    std::vector<Ref<UISlotItemController>> slotButtons;
    Ref<SceneObject> multiToolAlert;
    /// They mark the hip whose weapon begins a match in the hand.
    Ref<SceneObject> txtMainWeaponLeft, txtMainWeaponRight;
    Ref<Switch> preloadWeapon, showInventory;
    /// Holds both switches.
    Ref<SceneObject> headsetOptions;
    /// The list, and the template of its buttons.
    Ref<SceneObject> weaponsPanel, btnWeaponPrefab;
    Ref<Text> currentSlot, weaponName, weaponDescriptionPanel, weaponDamagePanel;
    Ref<Button> btnAssignWeapon, btnBuy;
    Ref<Model> showcase;
    Ref<LoadoutAvatarController> avatar;

    /// By the number of its button.
    void ConfigureSlot(int id);
    /// In the armory, the best that the player can pay and has not, for an empty slot or that of the cheapest
    /// weapon.
    void ShowAffordable();
    /// It also goes into the slot.
    void BuyWeapon();
    void AssignWeaponToSlot();
    void ClearSlot();
    void Back();
    void ShowInventory(bool active);
    void PreloadWeapon(bool preload);

private:
    void OnCreated() override;
    void OnEnabled() override { Back(); }

    void ShowArmory(bool shown) const;
    void LoadAvailableWeapons();
    void ShowDescription(const std::string& id);
    /// Null while none is chosen.
    const Loadout::Weapon* Chosen() const;

    SlotPositions editingSlot = SlotPositions::LeftTop;
    std::string selectedWeapon;
};
