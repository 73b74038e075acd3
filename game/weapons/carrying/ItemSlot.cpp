/*
 * Holds one item at a fixed place, and tells listeners when it comes and goes. A drop is noted by
 * OnDrop and handled in the next OnFrame, which asks AskPlayer to holster it; AddItemToSlot does
 * the placing. Removal is not reported to the slot: it notices that the item's parent has changed
 * and then calls RemoveItemFromSlot. Both the drops and this watching run on the owning peer
 * alone.
 */
#include "game/weapons/carrying/ItemSlot.h"

#include "engine/panels/Text.h"
#include "engine/physics/Collider.h"
#include "engine/sound/SoundSource.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/interaction/VREvent.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/carrying/InventoryStorage.h"
#include "game/weapons/parts/VRAttachment.h"

namespace {

/// A hand has to stay so near for so long before the indicator shows.
constexpr float IndicatorReach = 0.2f, IndicatorDelay = 0.1f;

}  // namespace

void ItemSlot::SlotPosition::Describe(ClassOf<SlotPosition>& it) {
    it.Field("acceptedWeaponSize", &SlotPosition::acceptedWeaponSize);
    it.Field("acceptedIds", &SlotPosition::acceptedIds);
    it.Field("parentTarget", &SlotPosition::parentTarget);
    it.Field("localPosition", &SlotPosition::localPosition);
    it.Field("localRotation", &SlotPosition::localRotation);
    it.Field("distance", &SlotPosition::distance);
    it.Field("triggerColliders", &SlotPosition::triggerColliders);
}

void ItemSlot::Describe(ClassOf<ItemSlot>& it) {
    it.Inherits<HoverLook>();
    it.Field("slotPositions", &ItemSlot::slotPositions);
    it.Field("addItemSound", &ItemSlot::addItemSound);
    it.Field("removeItemSound", &ItemSlot::removeItemSound);
    it.Field("enterHover", &ItemSlot::enterHover);
    it.Field("exitHover", &ItemSlot::exitHover);
    it.Field("autoStoreWeapons", &ItemSlot::autoStoreWeapons);
    it.Field("slotIndicator", &ItemSlot::slotIndicator);
    it.Field("slotIndicatorUI", &ItemSlot::slotIndicatorUI);
    it.Event("addItemEvent", &ItemSlot::addItemEvent);
    it.Event("removeItemEvent", &ItemSlot::removeItemEvent);
    it.Event("enterHoverEvent", &ItemSlot::enterHoverEvent);
    it.Event("exitHoverEvent", &ItemSlot::exitHoverEvent);
}

void ItemSlot::OnFirstFrame() {
    // Read once here; OnFrame relies on this copy.
    slotIsMine = IsMine();
    if (slotIndicator)
        slotIndicator->SetActive(false);
    if (!slotIsMine)
        return;
    ShowName();
    if (autoStoreWeapons)
        VREvent::Listen("Drop", *this, &ItemSlot::OnDrop);
}

void ItemSlot::OnFrame() {
    if (!slotIsMine)
        return;
    // Filled but without its item means that it was taken away or destroyed since the last frame.
    if (isFilled && !hasItem())
        RemoveItemFromSlot();
    // The exchange gives a drop one chance, whether or not it fits. An item that has gained a
    // parent since was picked up or placed elsewhere and is left alone. A filled slot still takes
    // it when there is an InventoryStorage to pass it on to.
    if (const Ref<VRInteractableItem> item = std::exchange(justDropped, nullptr);
        item && (!hasItem() || object.Get<InventoryStorage>()) && !item->item->Parent())
        AskPlayer::Holster(*item, *this);
    CheckHands();
}

Ref<VRInteractableItem> ItemSlot::currentItem() const {
    // The parent decides: an item moved below something else no longer counts as here, even while
    // stored still points to it.
    return stored && stored->item->Parent() == storedBelow ? stored : nullptr;
}

const ItemSlot::SlotPosition* ItemSlot::GetSlotPosition(const VRInteractableItem& item) const {
    // Items found in the weapon table are judged by size and the rest by acceptedIds, so an id
    // listed there has no effect for a weapon in the table.
    const auto* weapon =
        AppSettings::instance ? AppSettings::instance->weaponConfig.FindById(item.itemId) : nullptr;
    // The first place that fits wins, so the order of slotPositions matters.
    for (const SlotPosition& place : slotPositions)
        if (weapon ? weapon->size <= place.acceptedWeaponSize
                   : std::ranges::count(place.acceptedIds, item.itemId) > 0)
            return &place;
    return nullptr;
}

Ref<SceneObject> ItemSlot::ParentFor(const SlotPosition& place) const {
    return place.parentTarget ? place.parentTarget : Ref<SceneObject>(object);
}

bool ItemSlot::WithinDistance(const VRInteractableItem& item) const {
    const SlotPosition* place = GetSlotPosition(item);
    if (!place)
        return false;
    const Vector3 point = item.item->transform.Position();
    // Either is enough: nearer than the place's distance, or inside the bounds of one of its
    // trigger colliders.
    return Distance(point, ParentFor(*place)->transform.Position()) < place->distance ||
           std::ranges::any_of(
               place->triggerColliders, [&](const auto& one) { return one->WorldBounds().Contains(point); });
}

void ItemSlot::AddItemToSlot(Ref<VRInteractableItem> item) {
    // An item still in a hand is refused, as is a null one, so the hand has to let go first.
    const SlotPosition* place = item && !item->heldBy ? GetSlotPosition(*item) : nullptr;
    if (!place)
        return;
    // A part that is attached to a weapon stays there.
    if (const Ref<VRAttachment> part = item->object.Get<VRAttachment>(); part && part->currentReceiver)
        return;
    // With a stock beside it, a filled slot hands further items on and keeps its own. The sound
    // tells whether the stock accepted it.
    if (const Ref<InventoryStorage> storage = object.Get<InventoryStorage>(); storage && hasItem()) {
        if (storage->TryAddItem(*item))
            Play(addItemSound);
        return;
    }

    Play(addItemSound);
    SetHover(false);
    isFilled = true;
    stored = item;
    // Must be the same object that becomes the parent below, otherwise the next OnFrame would take
    // the item for removed.
    storedBelow = ParentFor(*place);
    SceneObject& body = *item->item;
    body.SetActive(true);
    // Solid, it would stand in its own carrier's way.
    VRInteractableItem::FreezeItem(body, false, false, true);
    body.SetParent(storedBelow);
    // Set after the parent, since both are relative to it. The item's own slot offset is added to
    // that of the place.
    body.transform.SetLocalPosition(item->slotDeltaPosition + place->localPosition);
    body.transform.SetLocalRotation(Quaternion::Euler(item->slotDeltaRotation) * place->localRotation);
    item->interactionDistance = place->distance;
    // Called once the item is in place; RemoveItemFromSlot undoes it.
    item->SetHolster(true);
    ShowName();
    addItemEvent.Raise();
}

void ItemSlot::RemoveItemFromSlot() {
    // A second call does nothing, so removeItemEvent is raised once for each filling.
    if (!std::exchange(isFilled, false))
        return;
    Play(removeItemSound);
    // The reference is null if the item was destroyed in the slot; the slot still has to report
    // itself empty.
    if (const Ref<VRInteractableItem> item = std::exchange(stored, nullptr))
        item->SetHolster(false);
    // Comes after stored is cleared, so that the label reads the text for an empty slot.
    ShowName();
    removeItemEvent.Raise();
}

void ItemSlot::OnDrop(const ValueList& values) {
    const Ref<VRInteractableItem> item = VREvent::At<VRInteractableItem>(values, 0);
    // Only noted here, while the drop is still being announced. A second fitting drop before the
    // next frame replaces the first.
    if (item && item->canBeHeld && AskPlayer::WearsWeapons() && WithinDistance(*item))
        justDropped = item;
}

void ItemSlot::CheckHands() {
    // Gathered over both hands, so that one being away does not cancel what the other does.
    // Without weapons worn no hand is found, and hover and indicator go off.
    bool isHandNear = false, isItemOver = false;
    for (const bool isLeft : {true, false}) {
        const Ref<VRInteractor> hand = AskPlayer::WearsWeapons() ? AskPlayer::Hand(isLeft) : nullptr;
        if (!hand)
            continue;
        isHandNear |= Distance(hand->transform.Position(), transform.Position()) <= IndicatorReach;
        // An item held by its second grip does not count as brought here.
        isItemOver |= hand->heldItem && !hand->heldItem->IsSecondGrip() && WithinDistance(*hand->heldItem);
    }
    SetHover(isItemOver);
    // Leaving the reach resets the time: a hand that stays 0.06 s, goes and returns for 0.06 s
    // stays below the delay of 0.1.
    slotHoverCounter = isHandNear ? slotHoverCounter + FrameTime() : 0;
    // Where nobody has weapons, an empty place is nothing to tell of, and the fallen read something else
    // there.
    if (slotIndicator)
        slotIndicator->SetActive(slotHoverCounter > IndicatorDelay && AskPlayer::MayFire() &&
                                 (hasItem() || PlaceRules::Here().allowsWeapons));
}

void ItemSlot::SetHover(bool on) {
    // CheckHands calls this each frame, so sounds and events are tied to a change.
    if (std::exchange(hovering, on) == on)
        return;
    Play(on ? enterHover : exitHover);
    ShowHover(on);
    (on ? enterHoverEvent : exitHoverEvent).Raise();
}

void ItemSlot::ShowName() const {
    if (!slotIndicatorUI)
        return;
    const auto* weapon = stored && AppSettings::instance
                             ? AppSettings::instance->weaponConfig.FindById(stored->itemId)
                             : nullptr;
    slotIndicatorUI->SetIcon(weapon ? weapon->icon : "");
    // The text key is the item's id with a suffix: an id of Bow looks up BowLongName.
    slotIndicatorUI->SetText(LocalizationManager::GetText(stored ? stored->itemId + "LongName" : "Empty"));
}

void ItemSlot::Play(const Sound& sound) const {
    // Silent without a source beside the slot, with one that is switched off, or when no sound is
    // set.
    if (const Ref<SoundSource> source = object.Get<SoundSource>();
        source && source->IsOn() && !sound.IsNone())
        source->Play(sound);
}
