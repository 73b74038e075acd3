/*
 * Makes its cards once, on creation, and afterwards only refreshes their state. A press runs
 * through the checks in `CreateStructure` and ends at the multitool; the news that something
 * stands comes back through `Materializer::Built`, and `Cool` passes it to the matching card. The
 * details cell is rewritten each frame from `described` or, while that is null, from the two texts
 * that `Explain` has set.
 */
#include "game/command_ui/menu/ContextualUISpawn.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "engine/panels/Box.h"
#include "engine/panels/Button.h"
#include "engine/panels/Line.h"
#include "engine/panels/Text.h"
#include "game/actors/AskMatch.h"
#include "game/actors/upgrades/UpgradeController.h"
#include "game/command_ui/menu/StructuresCooldownController.h"
#include "game/command_ui/multitool/Selection.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/command_ui/placement/Materializer.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/world/WorldBuilder.h"

namespace {

// Both templates must exist, since `FiguresNow` opens the one named by `prefab` without asking
// whether it is there.
bool HasCard(const StructureData& row) {
    const Content::Files& templates = Game::Current()->content.Templates();
    // The beacon is set from the map.
    return !row.godOnly && row.id != StructureData::BeaconId && templates.contains(row.prefab) &&
           templates.contains(row.previsPrefab);
}

/// Of one that this player builds now.
std::string FiguresNow(const StructureData& structure) {
    // The upgrades are read from the template, not from anything that stands, and what has been
    // researched is added. A structure without an `UpgradeController` gets a default `Gain`. Only
    // health takes the versus bonus: with a bonus of 2 and a health gain of 0.25, health is
    // multiplied by 2 * 1.25 = 2.5, while damage gets 1 plus its own gain.
    const AppSettings& settings = *AppSettings::instance;
    const Ref<UpgradeController> upgrades = Template(structure.prefab)->Get<UpgradeController>();
    const auto gain = upgrades ? upgrades->GainFrom(AskMatch::Researched()) : UpgradeController::Gain();
    const float timesHealth = settings.IsPlayingInVersusMode() ? settings.PvPUnitHpBonus : 1;
    return structure.Figures(1 + gain.damage, timesHealth * (1 + gain.health));
}

}  // namespace

void ContextualUISpawn::Describe(ClassOf<ContextualUISpawn>& it) {
    it.Field("card", &ContextualUISpawn::card);
    it.Field("blank", &ContextualUISpawn::blank);
    it.Field("details", &ContextualUISpawn::details);
    it.Field("detailsName", &ContextualUISpawn::detailsName);
    it.Field("detailsText", &ContextualUISpawn::detailsText);
}

void ContextualUISpawn::OnCreated() {
    // A copy, so that sorting leaves the order of the shared table alone. The sort is stable: rows
    // that need the same experience keep their order from the table.
    std::vector<StructureData> rows = AppSettings::instance->structuresConfig.structures;
    std::ranges::stable_sort(rows, {}, &StructureData::reqExperience);
    for (const StructureData& row : rows) {
        if (!HasCard(row))
            continue;
        const auto button = Create(*card, {.parent = object})->Get<StructuresCooldownController>();
        button->object.SetName(row.name + " card");
        button->Show(row);
        button->object.Get<Button>()->Pressed.Add(*this, [this, button] { CreateStructure(button); });
        // Nothing resets `described` when the pointer leaves, so the details stay with the last
        // card until `Explain` is called.
        button->object.Get<Button>()->Entered.Add(*this, [this, button] { described = button; });
        structureButtons.push_back(button);
    }
    Materializer::Built->Add(*this, &ContextualUISpawn::Cool);
    // Has to follow the loop, because it counts the cards and puts the details behind them.
    FillGrid();
}

void ContextualUISpawn::Cool(int structure, Ref<SceneObject> /*built*/) {
    for (const Ref<StructuresCooldownController>& button : structureButtons)
        if (button->thisStructure.id == structure)
            button->StartCooldown();
}

// Blanks fill up at least two rows, then the details take what is left of the last one. With 4
// columns, 6 cards get 2 blanks and the details span a full 4; 10 cards get no blank and leave a
// span of 2. With 11 cards a single place would be left, too narrow for text, so the span is 4
// again.
void ContextualUISpawn::FillGrid() {
    constexpr int FullRows = 2;
    const int columns = object.Get<Grid>()->columns;
    int cells = int(structureButtons.size());
    for (; cells < FullRows * columns; ++cells)
        Create(*blank, {.parent = object});
    const int left = columns - cells % columns;
    details->span = left > 1 ? left : columns;
    // Leaving the parent and coming back makes the details its last child, behind the cards and
    // blanks just created.
    details->object.SetParent(nullptr, SceneObject::Keep::Local);
    details->object.SetParent(object, SceneObject::Keep::Local);
}

// The allowed units belong to the map, which may have changed since the cards were made, so they
// are handed over at each opening. Without a map the list is empty.
void ContextualUISpawn::OnEnabled() {
    const Ref<WorldBuilder> map = WorldBuilder::instance;
    for (const Ref<StructuresCooldownController>& button : structureButtons)
        button->ConfigureState(map ? map->currentWorld.gameplayParameters.allowedUnits
                                   : std::vector<std::string>());
    ShowDetails();
}

void ContextualUISpawn::OnFrame() {
    ShowDetails();
}

void ContextualUISpawn::ShowDetails() {
    if (!described) {
        // The fallen would wonder why no card can be had.
        const bool hasToWait = otherText == "BuildTip" && Materializer::HasToWaitForReturn({});
        detailsName->SetText(LocalizationManager::GetText(otherName));
        detailsText->SetText(LocalizationManager::GetText(hasToWait ? "BuildAfterReturn" : otherText));
        detailsText->SetColour(hasToWait ? "warning" : "quiet");
        return;
    }
    // Asked each frame, so an obstacle that comes or goes under a resting pointer shows at once.
    // It is shown as it comes, while the description is a key and has to be translated.
    const std::string obstacle = described->Obstacle();
    const StructureData& structure = described->thisStructure;
    detailsName->SetText(LocalizationManager::GetText(structure.name) + FiguresNow(structure));
    detailsText->SetText(obstacle.empty() ? LocalizationManager::GetText(structure.description) : obstacle);
    detailsText->SetColour(obstacle.empty() ? "quiet" : "warning");
}

void ContextualUISpawn::Explain(const std::string& name, const std::string& text) {
    // Without this the card pointed at last would go on hiding the new texts, as `ShowDetails`
    // looks at `described` first.
    described = nullptr;
    otherName = name;
    otherText = text;
}

// The tests come before the tool is taken, so a refused press leaves hand and selection as they
// were. Only having to wait for a return is answered with a sound; the other refusals are silent.
// A clock scale of 0 means that the match is paused.
void ContextualUISpawn::CreateStructure(Ref<StructuresCooldownController> button) {
    if (!button->canInstantiate() || Game::Current()->clock.scale == 0)
        return;
    if (Materializer::HasToWaitForReturn(button->thisStructure))
        return SoundManager::instance->NotValid();
    if (!StructuresCooldownController::CanAfford(button->thisStructure) || button->IsSecondArmory())
        return;
    const Ref<VRRemoteInteractor> tool = VRRemoteInteractor::TakeInHand();
    if (!tool)
        return;
    Selection::Clear();
    tool->CreateStructure(button->thisStructure);
    // If the tool has not got hold of anything, the menu stays open for another try.
    if (tool->grabbedObject)
        ZelvorPlayerController::instance->CloseContextualUI(false);
}
