/*
 * Runs a page with two states, the slots on the body and the armory for one slot, and ShowArmory
 * switches between them. Back draws the slots from Loadout and the settings each time the page is
 * enabled. ConfigureSlot leads into the armory and sets editingSlot, which assigning and clearing
 * act on. ShowDescription sets selectedWeapon, from which buying and assigning take their weapon
 * through Chosen. A purchase that succeeds, an assignment and a clearing all end in Back, so the
 * slots are drawn again from the changed loadout.
 */
#include "game/menu/loadout/WeaponSelectorLoadoutController.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "engine/panels/Switch.h"
#include "engine/panels/Text.h"
#include "engine/physics/TriangleMesh.h"
#include "engine/scenery/Model.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/menu/loadout/LoadoutAvatarController.h"
#include "game/menu/loadout/UISlotItemController.h"
#include "game/online/opponents/SalesController.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

// The order must be that of slotButtons and of the avatar's positions, since one number serves all
// three. The second value is the text key for the heading of the armory.
constexpr std::pair<SlotPositions, const char*> BodySlots[] = {
    {SlotPositions::LeftTop, "LeftTop Slot"},
    {SlotPositions::RightTop, "RightTop Slot"},
    {SlotPositions::LeftBottom, "LeftBottom Slot"},
    {SlotPositions::RightBottom, "RightBottom Slot"},
    {SlotPositions::Back, "Back Slot"}};

// Takes the name of the first model found below the weapon's prefab, inactive parts included.
// Without a weapon, a prefab or a model the result is an empty asset.
ModelAsset ModelOfWeapon(const Loadout::Weapon* weapon) {
    const Ref<SceneObject> original = weapon ? Template(weapon->prefab) : nullptr;
    const Ref<Model> look = original ? original->GetBelow<Model>(Inactive::Include) : nullptr;
    return look ? look->name : ModelAsset();
}

// The turn comes from the interactable item on the prefab, as Euler angles. Where there is none
// the identity is returned, so the caller can pass the result on unchecked.
Quaternion TurnInSlot(const Loadout::Weapon* weapon) {
    const Ref<SceneObject> original = weapon ? Template(weapon->prefab) : nullptr;
    const Ref<VRInteractableItem> item =
        original ? original->GetBelow<VRInteractableItem>(Inactive::Include) : nullptr;
    return item ? Quaternion::Euler(item->slotDeltaRotation) : Quaternion::Identity;
}

/// In the middle, as large as its window allows.
void Exhibit(const Loadout::Weapon& weapon, Model& showcase) {
    constexpr float Width = 0.66f, Height = 0.5f;
    showcase.name = ModelOfWeapon(&weapon);
    const std::vector<Vector3>& corners = SurfaceOf(showcase.name)->Positions();
    // The box starts at the first corner and not at the origin, which may lie outside the mesh and
    // would make the box too large. The mesh therefore needs at least one corner.
    Bounds whole{corners.at(0), corners.at(0)};
    for (const Vector3 corner : corners)
        whole = whole.Joined({corner, corner});
    const Vector3 size = whole.Size();
    // The tighter limit wins, and width and depth share one limit. A model 1.2 wide, 0.3 high and
    // 0.2 deep gets min(0.66 / 1.2, 0.5 / 0.3) = min(0.55, 1.67) = 0.55. Small models are enlarged
    // in the same way.
    const float scale = std::min(Width / std::max(size.x, size.z), Height / size.y);
    // The shift is scaled as well, because the centre moves with the scale: a centre at 0.4 lies
    // at 0.22 after a scale of 0.55, and has to go back by that much.
    showcase.transform.SetLocalPlace(-whole.Centre() * scale, Quaternion::Identity, Vector3::One * scale);
}

}  // namespace

void WeaponSelectorLoadoutController::Describe(ClassOf<WeaponSelectorLoadoutController>& it) {
    it.Field("positionsPanels", &WeaponSelectorLoadoutController::positionsPanels);
    it.Field("availablePanels", &WeaponSelectorLoadoutController::availablePanels);
    it.Field("slotButtons", &WeaponSelectorLoadoutController::slotButtons);
    it.Field("multiToolAlert", &WeaponSelectorLoadoutController::multiToolAlert);
    it.Field("txtMainWeaponLeft", &WeaponSelectorLoadoutController::txtMainWeaponLeft);
    it.Field("txtMainWeaponRight", &WeaponSelectorLoadoutController::txtMainWeaponRight);
    it.Field("preloadWeapon", &WeaponSelectorLoadoutController::preloadWeapon);
    it.Field("showInventory", &WeaponSelectorLoadoutController::showInventory);
    it.Field("headsetOptions", &WeaponSelectorLoadoutController::headsetOptions);
    it.Field("weaponsPanel", &WeaponSelectorLoadoutController::weaponsPanel);
    it.Field("btnWeaponPrefab", &WeaponSelectorLoadoutController::btnWeaponPrefab);
    it.Field("currentSlot", &WeaponSelectorLoadoutController::currentSlot);
    it.Field("weaponName", &WeaponSelectorLoadoutController::weaponName);
    it.Field("weaponDescriptionPanel", &WeaponSelectorLoadoutController::weaponDescriptionPanel);
    it.Field("weaponDamagePanel", &WeaponSelectorLoadoutController::weaponDamagePanel);
    it.Field("btnAssignWeapon", &WeaponSelectorLoadoutController::btnAssignWeapon);
    it.Field("btnBuy", &WeaponSelectorLoadoutController::btnBuy);
    it.Field("showcase", &WeaponSelectorLoadoutController::showcase);
    it.Field("avatar", &WeaponSelectorLoadoutController::avatar);
    it.Method("ConfigureSlot", &WeaponSelectorLoadoutController::ConfigureSlot);
    it.Method("ShowAffordable", &WeaponSelectorLoadoutController::ShowAffordable);
    it.Method("BuyWeapon", &WeaponSelectorLoadoutController::BuyWeapon);
    it.Method("AssignWeaponToSlot", &WeaponSelectorLoadoutController::AssignWeaponToSlot);
    it.Method("ClearSlot", &WeaponSelectorLoadoutController::ClearSlot);
    it.Method("Back", &WeaponSelectorLoadoutController::Back);
    it.Method("ShowInventory", &WeaponSelectorLoadoutController::ShowInventory);
    it.Method("PreloadWeapon", &WeaponSelectorLoadoutController::PreloadWeapon);
}

void WeaponSelectorLoadoutController::OnCreated() {
    // The handler holds a copy of id, so each button keeps its own number after the loop has moved
    // on.
    for (int id = 0; id < std::ssize(slotButtons); ++id)
        slotButtons[id]->object.Get<Button>()->Pressed.Add(*this, [this, id] { ConfigureSlot(id); });
}

// The two groups of panels get opposite states, so slots and armory do not show together.
void WeaponSelectorLoadoutController::ShowArmory(bool shown) const {
    for (const Ref<SceneObject>& panel : positionsPanels)
        panel->SetActive(!shown);
    for (const Ref<SceneObject>& panel : availablePanels)
        panel->SetActive(shown);
    avatar->StepAside(shown);
}

void WeaponSelectorLoadoutController::Back() {
    const AppSettings& settings = *AppSettings::instance;
    ShowArmory(false);
    avatar->UnHoverAllSlots();
    for (int id = 0; id < std::ssize(slotButtons); ++id) {
        // The number of a button is also an index into BodySlots, without a check, so there may
        // not be more buttons than entries there.
        const Loadout::Weapon* weapon = Loadout::At(BodySlots[id].first);
        slotButtons[id]->SetWeapon(weapon);
        // An empty slot is passed on too, with an empty model and no turn, so that the avatar does
        // not keep the weapon that was there before.
        avatar->ShowWeapon(id, ModelOfWeapon(weapon), TurnInSlot(weapon));
        slotButtons[id]->object.FindChild("Key")->SetActive(settings.FPSMode);
    }
    multiToolAlert->SetActive(!Loadout::HasMultitool());
    const bool isLeftHanded = settings.mainHand == AppSettings::MainHand::Left;
    // At most one of the two marks shows: the left for a left-handed player, the right for others,
    // and neither in FPSMode.
    txtMainWeaponLeft->SetActive(isLeftHanded && !settings.FPSMode);
    txtMainWeaponRight->SetActive(!isLeftHanded && !settings.FPSMode);
    preloadWeapon->SetOn(settings.preloadWeapon);
    showInventory->SetOn(settings.GetShowInventoryWeapons());
    // At a screen a match always begins with a gun in the hand, and none shows on the body.
    headsetOptions->SetActive(!settings.FPSMode);
}

void WeaponSelectorLoadoutController::ConfigureSlot(int id) {
    if (id < 0 || id >= std::ssize(BodySlots))
        return;
    editingSlot = BodySlots[id].first;
    avatar->SelectPosition(id);
    currentSlot->SetText(LocalizationManager::GetText(BodySlots[id].second));
    ShowArmory(true);
    // The list has to be there before ShowDescription, which marks the chosen button in it.
    // editingSlot has to be set by then too, since the description compares the weapon with the
    // one in that slot.
    LoadAvailableWeapons();
    const Loadout::Weapon* carried = Loadout::At(editingSlot);
    // An empty slot begins with the first weapon on offer, so Offered may not be empty then.
    ShowDescription((carried ? carried : Loadout::Offered().front())->id);
}

void WeaponSelectorLoadoutController::ShowAffordable() {
    // An empty place, or else that of the cheapest weapon.
    const auto worth = [](const auto& slot) {
        // Ranks a slot by what would be lost in it. An empty one gives -1 and so comes before a
        // free weapon with 0, while "Multi" gives the largest int and is given up last. Slots
        // worth 300, -1, 0, the largest int and 500 lead to the second.
        const Loadout::Weapon* const carried = Loadout::At(slot.first);
        const bool isNeeded = carried && carried->id == "Multi";
        return isNeeded ? std::numeric_limits<int>::max() : carried ? carried->cost : -1;
    };
    // The distance from the first entry is the slot's number. Among equals min_element takes the
    // earliest.
    ConfigureSlot(int(std::ranges::min_element(BodySlots, {}, worth) - std::begin(BodySlots)));
    // ConfigureSlot has already described a weapon, and that one stays if there is nothing to
    // offer here.
    const Loadout::Weapon* const best = Loadout::WorthBuying();
    if (const Loadout::Weapon* const offer = best ? best : Loadout::BestAffordable())
        ShowDescription(offer->id);
}

// Builds the list anew at each entry into the armory, so that locks and prices are those of the
// moment.
void WeaponSelectorLoadoutController::LoadAvailableWeapons() {
    for (const Ref<SceneObject>& old : weaponsPanel->Children())
        old->Destroy();
    for (const Loadout::Weapon* weapon : Loadout::Offered()) {
        const Ref<SceneObject> button = Create(*btnWeaponPrefab, {.parent = weaponsPanel});
        // ShowDescription finds the button to mark by this name, so it must be the weapon's id.
        button->SetName(weapon->id);
        button->Get<UISlotItemController>()->SetWeapon(weapon);
        button->Get<Button>()->Pressed.Add(*this, [this, id = weapon->id] { ShowDescription(id); });
    }
}

// Only the id is kept, and the weapon is looked up at each call.
const Loadout::Weapon* WeaponSelectorLoadoutController::Chosen() const {
    return AppSettings::instance->weaponConfig.FindById(selectedWeapon);
}

// The id must be one that weaponConfig knows, because the result of Chosen is used without a
// check. It has to be stored first, as Chosen reads it from selectedWeapon.
void WeaponSelectorLoadoutController::ShowDescription(const std::string& id) {
    selectedWeapon = id;
    const Loadout::Weapon& weapon = *Chosen();
    for (const Ref<SceneObject>& button : weaponsPanel->Children())
        button->Get<Button>()->SetSelected(button->Name() == id);
    weaponName->SetText(LocalizationManager::GetText(weapon.longName));
    weaponDescriptionPanel->SetText(LocalizationManager::GetText(weapon.description));
    const int damageASecond = Loadout::DamageASecond(weapon);
    // Where no damage a second can be given, the plain damage stands in its place.
    weaponDamagePanel->SetText(damageASecond > 0 ? Filled("DamageASecond", std::to_string(damageASecond))
                                                 : LocalizationManager::GetText("Damage") + " " +
                                                       std::to_string(weapon.damage));
    // Adds to the text set just above, so it has to come after it. A bonus of 15 appends the
    // research sign and "+15%".
    if (const int more = Loadout::DamageOfResearch(weapon); more > 0)
        weaponDamagePanel->SetText(weaponDamagePanel->Get() + " <icon=research>+" + std::to_string(more) +
                                   "%");
    Exhibit(weapon, *showcase);
    // This compares addresses and not ids, so Loadout::At must point to the same entry that Chosen
    // finds. A weapon carried in another slot does not count, and can still be assigned here.
    const bool isCarriedThere = Loadout::At(editingSlot) == &weapon;
    btnAssignWeapon->object.SetActive(!Loadout::IsLocked(weapon));
    btnAssignWeapon->SetUsable(!isCarriedThere);
    const Ref<Text> label = btnAssignWeapon->object.Get<Text>();
    label->SetIcon(isCarriedThere ? "check" : "play");
    label->SetText(LocalizationManager::GetText(isCarriedThere ? "Equipped" : "Equip"));
    // The opposite of the condition for btnAssignWeapon, so just one of the two buttons is there.
    btnBuy->object.SetActive(Loadout::IsLocked(weapon));
    // With a cost of 500 and 350 minerals, 150 are missing and the button says so instead of the
    // price. At 500 minerals nothing is missing, and it shows the price as the main button.
    const int missing = weapon.cost - AppSettings::instance->totalMinerals;
    btnBuy->SetMain(missing <= 0);
    btnBuy->object.Get<Text>()->SetText(missing > 0 ? LocalizationManager::GetText("Minerals missing:") +
                                                          " " + LocalizationManager::GetNumber(missing)
                                                    : LocalizationManager::GetText("Buy") + "  " +
                                                          SalesController::SignOf("Weapon", weapon.id) + "$" +
                                                          LocalizationManager::GetNumber(weapon.cost));
}

void WeaponSelectorLoadoutController::BuyWeapon() {
    const Loadout::Weapon* weapon = Chosen();
    // A weapon that is already unlocked is not paid for again.
    if (!weapon || !Loadout::IsLocked(*weapon))
        return;
    // When the purchase fails, the armory stays open and the slot keeps its weapon.
    if (!Loadout::Buy(*weapon))
        return SoundManager::instance->PlayVoice("NoMinerals");
    SoundManager::instance->PlayMaterialize();
    // The bought weapon is still the chosen one and editingSlot has not changed, so it goes into
    // the slot for which the armory was opened.
    AssignWeaponToSlot();
}

void WeaponSelectorLoadoutController::AssignWeaponToSlot() {
    // With nothing chosen the slot stays as it is, and the page still goes back.
    if (Chosen())
        Loadout::Assign(editingSlot, *Chosen());
    Back();
}

void WeaponSelectorLoadoutController::ClearSlot() {
    Loadout::Clear(editingSlot);
    Back();
}

// The setting serves the running game and the saved value the next start. An inventory that exists
// already is told directly, so the change shows at once.
void WeaponSelectorLoadoutController::ShowInventory(bool active) {
    AppSettings::instance->SetShowInventoryWeapons(active);
    Saved::Write(AppSettings::showInventoryPrefKey, active);
    if (const Ref<PersonalInventoryController> inventory =
            ZelvorPlayerController::instance->inventoryController)
        inventory->ChangeWeaponVisiblity(active);
}

void WeaponSelectorLoadoutController::PreloadWeapon(bool preload) {
    AppSettings::instance->preloadWeapon = preload;
    Saved::Write(AppSettings::isBackWeaponPreloaded, preload);
}
