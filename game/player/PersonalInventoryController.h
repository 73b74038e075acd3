#pragma once

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"
#include "game/foundation/settings/InventoryMap.h"

class ItemSlot;
class VRInteractableItem;

/// The weapons that hang on the player's body. Every character has one, but only the local player's is ever
/// filled; it is the rig's `inventoryController`.
///
/// Each entry of the loadout in the settings has its own slot, and knows its weapon by `itemUID`. Other
/// things fit only into slots that no entry has. A weapon that is dropped comes back by itself.
class PersonalInventoryController : public Component {
public:
    static void Describe(ClassOf<PersonalInventoryController>& it);

    /// Worn in place of the player's own choice for as long as there are any, as lessons lend them.
    static inline PerGame<std::vector<InventoryMap>> lentLoadout;

    /// The id of a weapon that was bought just now. The next match on a screen, where nobody reaches to their
    /// body, begins with it; nobody begins with a grenade.
    static inline PerGame<std::string> weaponToTry;

    using Slots = std::vector<Ref<ItemSlot>>;

    struct SlotMap {
        SlotPositions position{};
        Ref<ItemSlot> slot;

        static void Describe(ClassOf<SlotMap>& it);
    };

    // Set by the template.
    /// In the order in which free ones are found.
    std::vector<SlotMap> inventorySlots;
    /// Spare magazines, for players who reload by hand; may be none.
    Ref<SceneObject> magazineSlot;

    /// Wherever it is; none until it has been made.
    Ref<VRInteractableItem> multiToolRef;

    /// Makes the weapons of the loadout for the whole room, one after the other.
    void InitInventory();
    /// Destroys what hands and slots hold, and begins anew.
    void ResetInventory();
    /// The same with these as `lentLoadout`.
    void Lend(std::vector<InventoryMap> weapons);
    /// Destroys what the match doesn't allow.
    void RefreshInventory();
    /// Into an empty main hand, for players who have chosen so, and in a match for all who have no hand to
    /// reach for it with. Those get what they drew last, also in another match.
    void DrawFirstWeapon() const;
    /// The rig has handed it over.
    void NoteDrawn(const VRInteractableItem& item) const;
    /// A fresh weapon into the slot there.
    void ReFillItem(const std::string& itemId, SlotPositions position);

    /// False when there is no room for it; it then stays where it is.
    bool TryStoreItem(Ref<VRInteractableItem> item);
    /// The same for one slot, which has to be empty.
    static bool Store(VRInteractableItem& item, ItemSlot& slot);
    /// It stays in its slot. "Multi" finds the multitool also in a hand.
    Ref<VRInteractableItem> TryGetItem(const std::string& itemUID) const;
    Ref<VRInteractableItem> TryGetItem(SlotPositions position) const;
    std::vector<Ref<VRInteractableItem>> GetInventoryItems() const;

    Ref<ItemSlot> GetSlot(SlotPositions position) const;
    /// The own slot of a weapon of the loadout.
    Ref<ItemSlot> GetWeaponItemSlot(const std::string& weaponUID) const;
    /// One that is free for anything; none, or `Empty`, when there is no such.
    Ref<ItemSlot> GetEmptySlot(const Slots& slotsToDiscard = {}) const;
    SlotPositions GetEmptyPosition(const Slots& slotsToDiscard = {}) const;

    /// Of the stored weapons of the loadout, for everybody. On a flat screen they never show.
    void ChangeWeaponVisiblity(bool showWeapons);
    /// The player has gone to a flat screen, or has come from there.
    void FitToGear();
    /// The same for how guns are reloaded, also when only that was chosen anew. All keep what is in them.
    void FitReloading() const;
    /// Lets it come back to the body whenever it is dropped.
    void ReturnWhenDropped(VRInteractableItem& weapon);
    /// Takes the first thing out of its slot that isn't of the loadout; false when there is none.
    bool RemoveLastInventoryItem();

private:
    void OnLateFrame() override;

    /// Of the player's own loadout, and neither a grenade nor the multitool.
    bool IsOwnGun(const VRInteractableItem& item) const;
    /// Such a one that is in its slot.
    Ref<VRInteractableItem> TryGetGun(const std::string& itemId) const;
    Routine Build();
    Routine RestoreWeapon(Ref<VRInteractableItem> weapon);
    Routine ReplaceGrenade(std::string itemId, std::string itemUID);
    void DestroyWeapons(const std::function<bool(const VRInteractableItem&)>& isDoomed);

    RoutineHandle building;
};
