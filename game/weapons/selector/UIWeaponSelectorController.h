#pragma once

#include <array>

#include "engine/objects/SceneObject.h"

class VRInteractableItem;
class VRInteractor;

/// The rig's weapon selector: it opens before the chest with what hangs on the body, and a hand reaches in to
/// take a weapon. Meanwhile the hands are free; one that takes nothing gets back what it held. Its object is
/// active while it is open.
class UIWeaponSelectorController : public Component {
public:
    static void Describe(ClassOf<UIWeaponSelectorController>& it);

    /// The template of what stays in a hand in the place of its weapon.
    Ref<SceneObject> hologram;
    float secondsToClose = 10;

    bool IsOpen() const { return object.IsActiveSelf(); }
    /// Not for a giant, nor for the dead.
    void OpenUI();
    /// With `checkHand` it waits until the hands have left it.
    void CloseUI(bool checkHand);
    /// Puts the weapon into that hand, and closes soon.
    void Choose(VRInteractor& hand, Ref<VRInteractableItem> weapon);
    /// Puts the weapon into a hand that is empty. A bow in the other one goes back on the body.
    void SelectInventoryItem(VRInteractor& hand, VRInteractableItem& weapon);

private:
    struct Emptied {
        Ref<VRInteractor> hand;
        Ref<VRInteractableItem> weapon;
        Ref<SceneObject> hologram;
    };

    void OnFrame() override;

    Emptied Empty(VRInteractor& hand) const;
    void Place();
    void ShowWeapons() const;
    void CloseWhenLeft() { closingUI = true; }
    void FinalCloseUI();
    void RestoreWeapons();

    /// The right hand first.
    std::array<Emptied, 2> emptied;
    bool closingUI = false;
    float closeTimer = 0;
};
