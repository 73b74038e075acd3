/*
 * Runs the player's menu: whether it is shown, which page is up, and what its title, figures and
 * banner say. It shows while isOpen or isDocked is set; OpenUI, CloseUI and Dock change these and
 * leave the position to MenuPlacement, while OnFrame keeps the canvas in line with them and hides
 * it during loading. Pages change through ShowPanel, which turns off the siblings, marks the tab
 * and sets the title. OnCreated has to come first, since it fetches the placement and wires the
 * tabs.
 */
#include "game/command_ui/menu/ContextualUIController.h"

#include <algorithm>
#include <cmath>

#include "engine/network/Network.h"
#include "engine/panels/Box.h"
#include "engine/panels/Button.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Text.h"
#include "engine/text/NumberText.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorActor.h"
#include "game/command_ui/menu/ContextualUIEditActor.h"
#include "game/command_ui/menu/ContextualUIEditStructure.h"
#include "game/command_ui/menu/ContextualUIInventory.h"
#include "game/command_ui/menu/MenuPlacement.h"
#include "game/command_ui/menu/Money.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

namespace {

bool LooksFromAbove() {
    const Ref<FPSController> flat = *FPSController::active;
    // Either as a giant or through the flat controller, which may be none.
    return ZelvorPlayerController::instance->IsGiant() || (flat && flat->IsFromAbove());
}

}  // namespace

void ContextualUIController::Tab::Describe(ClassOf<Tab>& it) {
    it.Field("button", &Tab::button);
    it.Field("page", &Tab::page);
    it.Field("title", &Tab::title);
}

void ContextualUIController::Describe(ClassOf<ContextualUIController>& it) {
    using Self = ContextualUIController;
    it.Field("canvas", &Self::canvas);
    it.Field("inventoryPanel", &Self::inventoryPanel);
    it.Field("mapPanel", &Self::mapPanel);
    it.Field("scoreBoardPanel", &Self::scoreBoardPanel);
    it.Field("gamePanel", &Self::gamePanel);
    it.Field("settingsPanel", &Self::settingsPanel);
    it.Field("editActorPanel", &Self::editActorPanel);
    it.Field("editStructurePanel", &Self::editStructurePanel);
    it.Field("tabs", &Self::tabs);
    it.Field("tabPages", &Self::tabPages);
    it.Field("title", &Self::title);
    it.Field("totalMinerals", &Self::totalMinerals);
    it.Field("currentSupply", &Self::currentSupply);
    it.Field("banner", &Self::banner);
    it.Field("pinButton", &Self::pinButton);
    it.Field("wayDown", &Self::wayDown);
    it.Field("inventoryIcons", &Self::inventoryIcons);
    it.Field("inventoryIconsMeshes", &Self::inventoryIconsMeshes);
    it.Field("quickScoreBoard", &Self::quickScoreBoard);
    it.Method("TogglePinMode", &Self::TogglePinMode);
}

void ContextualUIController::OnCreated() {
    instance = *this;
    placement = object.Get<MenuPlacement>();
    wayDown->Pressed.Add(*this, &ContextualUIController::GoDown);
    // AddTab appends to tabPages, so the template's list is moved out first; otherwise the loop
    // would walk a vector that grows under it.
    for (const Tab& tab : std::exchange(tabPages, {}))
        AddTab(tab);
}

void ContextualUIController::OnFirstFrame() {
    if (quickScoreBoard && !AppSettings::instance->IsPlayingInVersusMode())
        quickScoreBoard->Destroy();
    SetInventoryMesh();
    if (pinnedToHand)
        PinToSecondaryHand();
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    const bool hasMatch = PlaceRules::Here().hasMatch;
    // The two differ without a hub: the score tab is hidden then, but the map tab stays. With a
    // hub, both need a match.
    for (const Tab& tab : tabPages)
        if ((tab.page == scoreBoardPanel && !(hub && hasMatch)) || (tab.page == mapPanel && hub && !hasMatch))
            tab.button->object.SetActive(false);
    if (hub) {
        hub->GamePaused.Add(*this, &ContextualUIController::ShowPause);
        hub->GameResumed.Add(*this, &ContextualUIController::EndPause);
        // Until then nothing can be built.
        hub->GameStarted.Add(*this, [this] {
            if (inventoryPanel->IsActive())
                ShowBuildPage();
        });
    }
}

void ContextualUIController::ShowBuildPage() const {
    if (const Ref<ContextualUIInventory> page = inventoryPanel->Get<ContextualUIInventory>())
        page->OnPanelEnabled();
}

void ContextualUIController::SetInventoryMesh() const {
    if (!inventoryIcons)
        return;
    constexpr int Steps[] = {9600, 19200, 38400, 57600, 89600};
    const AppSettings& settings = *AppSettings::instance;
    // The number of steps reached: 9599 points give 0, 9600 give 1, and 89600 or more give 5. The
    // meshes therefore need six entries, or at() throws.
    const auto reached = std::ranges::upper_bound(Steps, settings.totalExpPoints) - std::begin(Steps);
    inventoryIcons->SetIcon(inventoryIconsMeshes.at(reached));
}

void ContextualUIController::ShowPause() {
    // The rig opens nothing in a pause, yet everybody must learn why time stands, and be able to leave.
    isOpenForPause = !std::exchange(ZelvorPlayerController::instance->contextualUIOpen, true);
    OpenUI(isOpenForPause);
    ShowTabs(true);
    ShowPanel(gamePanel);
}

void ContextualUIController::EndPause() {
    // Cleared as it is read, so a second resume closes nothing.
    if (std::exchange(isOpenForPause, false))
        ZelvorPlayerController::instance->CloseContextualUI(false);
}

void ContextualUIController::OnFrame() {
    const Ref<LoadingCompositorManager> loading = LoadingCompositorManager::instance;
    canvas->SetActive(IsShown() && !(loading && loading->IsVisible()));
    if (canvas->IsActiveSelf())
        ShowFigures();
}

void ContextualUIController::OnDestroyed() {
    // A pause ends with its level, however that is left.
    if (AppSettings::instance)
        AppSettings::instance->isPaused = false;
}

void ContextualUIController::ShowFigures() {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    // What players may spend for fun elsewhere would look like their own.
    // Beside the settings they would only take the room of its title.
    const bool hasMinerals = hub && hub->waveManager && PlaceRules::Here().hasMatch &&
                             !(settingsPanel && settingsPanel->IsActive());
    pinButton->object.SetActive(!AppSettings::instance->FPSMode);
    wayDown->object.SetActive(LooksFromAbove());
    if (!totalMinerals)
        return;
    // Done every frame while the menu shows, because the room beside the figures can change
    // without a new title.
    FitTitle();
    // The names of units need its room.
    const bool isOfSelection = editActorPanel->IsActive() || editStructurePanel->IsActive();
    inventoryIcons->object.SetActive(!isOfSelection && !AppSettings::instance->IsPlayingInVersusMode());
    totalMinerals->object.SetActive(hasMinerals);
    currentSupply->object.SetActive(hasMinerals);
    if (!hasMinerals)
        return;
    // Rounded down, so that no mineral is shown that can't be spent yet, and never below zero:
    // 12.9 shows as 12.
    totalMinerals->SetText(Money(std::max(std::floor(hub->availableResources()), 0.0f)));
    // Living units of this player that take no supply. With 12 of 40 in use and two such units the
    // text reads "12/40 +2".
    const auto gifts = std::ranges::count_if(livingActors->All(), [](const Ref<ZelvorActor>& actor) {
        return actor->talvecRef && actor->actorSupply == 0 && !actor->IsDead &&
               actor->ownerId == network->Room().Me().number;
    });
    // Those that came as a gift take no room in the army, but follow as well.
    currentSupply->SetText(Plain(ZelvorPlayerController::instance->currentSupply) + "/" +
                           Plain(hub->GetMaxSupply(false)) + (gifts > 0 ? " +" + std::to_string(gifts) : ""));
}

void ContextualUIController::GoDown() {
    // Ignored during a jump or a pause.
    if (ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        !rig.isJumping && !AppSettings::instance->isPaused)
        rig.SetEditorClimber(false);
}

// ---- Opening and closing

bool ContextualUIController::IsShown() const {
    return isOpen || isDocked;
}

bool ContextualUIController::Hides(Vector2 pixel) const {
    const Canvas& page = *canvas->Get<Canvas>();
    const Vector2 window = Panels::Current().window;
    // Measures the pixel from the middle of the window and scales it by the widths: with a page
    // 960 wide in a window of 1920, a pixel 480 right of the middle is 240 on the page.
    return IsShown() && page.Pick((pixel - window * 0.5f) * (page.Extent().x / window.x));
}

void ContextualUIController::OpenUI(bool placeAnew) {
    // Read before isOpen changes, so that the menu grows only when it appears and not when it is
    // opened again.
    const bool wasShown = IsShown();
    isOpen = true;
    placement->Place(placeAnew, isDocked);
    canvas->SetActive(true);
    ShowFigures();
    if (!wasShown)
        placement->Grow();
}

// A docked menu stays visible and goes back to the inventory instead.
void ContextualUIController::CloseUI() {
    isOpen = false;
    canvas->SetActive(isDocked);
    if (isDocked)
        ShowPanel(inventoryPanel);
}

void ContextualUIController::Dock(bool docked) {
    const bool wasShown = IsShown();
    isDocked = docked;
    placement->Place(false, isDocked);
    canvas->SetActive(IsShown());
    // Undocking keeps the current page, and the menu stays shown if it is still open.
    if (!docked)
        return;
    ShowPanel(inventoryPanel);
    if (!wasShown)
        placement->Grow();
}

void ContextualUIController::FollowObject(Ref<SceneObject> target) {
    placement->curTarget = target;
}

// ---- Pinning

void ContextualUIController::PinToSecondaryHand() {
    Pin(false);
}

void ContextualUIController::PinToMainHand() {
    Pin(true);
}

// The hand that carries the menu loses its pointer and the other gets one, so that the free hand
// does the pointing.
void ContextualUIController::Pin(bool toMainHand) {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Ref<VRInteractor> carrier = toMainHand ? rig.MainHand() : rig.SecondaryHand();
    pinnedToHand = true;
    pinnedToRightHand = carrier == rig.RightHand;
    for (const Ref<VRInteractor>& hand : {rig.LeftHand, rig.RightHand})
        if (const Ref<VRPointer> pointer = hand->object.Get<VRPointer>())
            pointer->SetEnabled(hand != carrier);
}

void ContextualUIController::TogglePinMode() {
    pinnedToHand ? PinToCharacther() : PinToSecondaryHand();
    // Selected means that the menu is off the hand.
    pinButton->SetSelected(!pinnedToHand);
    placement->Place(true, isDocked);
    placement->Grow();
}

// ---- Pages

void ContextualUIController::AddTab(const Tab& tab) {
    tabPages.push_back(tab);
    tab.button->object.SetActive(bool(tab.page));
    // The page is captured by value, so the handler doesn't depend on where tabPages keeps its
    // entries.
    tab.button->Pressed.Add(*this, [this, page = tab.page] {
        // A press on a tab drops even a banner that was meant to stay.
        DeactivateBanner();
        ShowPanel(page);
    });
}

void ContextualUIController::ShowPanel(Ref<SceneObject> panel) {
    if (!panel)
        return;
    // A page that is up already isn't switched off and on, yet its tab, title and figures are
    // still renewed below.
    if (!panel->IsActiveSelf()) {
        HidePanels();
        panel->SetActive(true);
    }
    lastPanel = panel;
    ShowFigures();
    for (const Tab& tab : tabPages) {
        tab.button->SetSelected(tab.page == panel);
        if (tab.page == panel && !tab.title.empty())
            SetTitle(LocalizationManager::GetText(tab.title));
    }
    // Also when the page was up before, so that the offers are brought up to date.
    if (panel == inventoryPanel)
        ShowBuildPage();
}

// Goes by the parent they share, not by the fields, so whatever else is put beside gamePanel is
// turned off as well.
void ContextualUIController::HidePanels() {
    for (const Ref<SceneObject>& panel : gamePanel->Parent()->Children())
        panel->SetActive(false);
}

void ContextualUIController::ShowTabs(bool show) {
    tabs->SetActive(show);
}

void ContextualUIController::ShowQuickScorePanel(bool show) {
    if (quickScoreBoard)
        quickScoreBoard->SetActive(show);
}

void ContextualUIController::SetTitle(const std::string& text) {
    if (!title)
        return;
    title->SetText(WithoutTags(text));
    if (!canvas->Get<Box>())
        return;  // Nobody has seen the menu yet.
    // Lays the canvas out now, as FitTitle measures the room of the title.
    canvas->Get<Canvas>()->Update();
    FitTitle();
}

void ContextualUIController::FitTitle() {
    constexpr float OrdinarySize = 60, Endless = 1e6f;
    const float room = title->object.Get<Box>()->Content().Size().x;
    // The old pair is compared with the one just stored: with the same text and room there is
    // nothing to fit, which spares the measuring in most frames.
    if (std::exchange(fittedTitle, {title->Get(), room}) == fittedTitle)
        return;
    // Undoes the fixed size that the last title may have got, before the new one is measured.
    title->SetSize(0);
    // Beside the figures, a longer one takes two lines of ordinary size.
    if (title->Wanted(room).y > title->Wanted(Endless).y)
        title->SetSize(OrdinarySize);
}

ContextualUIEditActor& ContextualUIController::UnitPage() const {
    return *editActorPanel->Get<ContextualUIEditActor>();
}

ContextualUIEditStructure& ContextualUIController::StructurePage() const {
    return *editStructurePanel->Get<ContextualUIEditStructure>();
}

void ContextualUIController::ShowBanner(const std::string& text, bool autoDeactivate) {
    // Otherwise the timer of an earlier brief banner would cut this one short.
    CancelDelays(&ContextualUIController::DeactivateBanner);
    banner->SetText(text);
    banner->object.SetActive(true);
    isHintBrief = autoDeactivate;
    isExplaining = false;
    if (autoDeactivate)
        Delay(3, &ContextualUIController::DeactivateBanner);
}

// Leaves a banner alone that was shown without autoDeactivate.
void ContextualUIController::EndHint() {
    if (isHintBrief)
        DeactivateBanner();
}

void ContextualUIController::DeactivateBanner() {
    CancelDelays(&ContextualUIController::DeactivateBanner);
    banner->object.SetActive(false);
}

// Gives way to a banner from ShowBanner; isExplaining tells the two apart. An explanation may
// replace another, and an empty text takes it away.
void ContextualUIController::Explain(const std::string& text) {
    if (banner->object.IsActiveSelf() && !isExplaining)
        return;
    isExplaining = !text.empty();
    banner->SetText(text);
    banner->object.SetActive(isExplaining);
}
