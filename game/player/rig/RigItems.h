#pragma once

#include "game/foundation/settings/InventoryMap.h"
#include "game/player/rig/RigState.h"

class VRInteractableItem;

/// Hands the player its weapons and the multitool. A part of `ZelvorPlayerController`.
class RigItems : public RigState {
public:
    /// What the main hand gets back after the hand menu or the giant's view; may be none.
    Ref<VRInteractableItem> prevItem;

    /// Into the main hand, a bow into the other; what the main hand held goes back on the body. For none, and
    /// for what the inventory doesn't have, nothing changes.
    void SelectInventoryItem(Ref<VRInteractableItem> newItem);
    /// "Multi" is the multitool.
    void SelectInventoryItem(const std::string& itemUID);
    void SelectInventoryItem(SlotPositions slotPosition);
    void RestorePrevItem();

    /// At a flat screen: what the main hand holds now comes back to it when this grenade has been thrown.
    void DrawAgainAfter(VRInteractableItem& grenade);
    /// A weapon from a crate. Dropped, it goes to the body if there is room, and else lies where it falls.
    void AddWeaponReward(Ref<VRInteractableItem> newItem);

    bool HoldsMultitool() const;
    /// The multitool is in the hand, with a building that waits for its place.
    bool IsPlacing() const;
    /// The same, or it waits for a place or a target for units.
    bool IsCommanding() const;
    /// Fills the magazines of all that is carried. Launchers, which recharge slowly, keep what they have.
    void LoadWeapons() const;
    /// From the main hand onto the body, or the ground if there is no room.
    void PutAwayHeldItem() const;

protected:
    /// Meanwhile a burden may have been delivered, or another player may have taken it.
    bool CanRestorePrevItem() const;
    /// A hand on the front grip of the other one's gun lets go.
    void ReleaseSecondGrips() const;
    /// A giant's multitool is a giant's, and that of a small player small again.
    void FitMultitool() const;

private:
    /// Onto the body. Who has no room there for a weapon is told that it falls.
    void Store(Ref<VRInteractableItem> item) const;
    Ref<VRInteractableItem> StoredCopyOf(const VRInteractableItem& item) const;
};
