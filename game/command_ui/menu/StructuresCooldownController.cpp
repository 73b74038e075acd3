/*
 * A card combines a state set by ConfigureState, a cooldown that ends at a point in game time, and
 * what the hub has to spend. Refresh derives the foot, its colour, the bar and the dimming from
 * these in every frame, so nobody has to report a change of minerals or supply. Show has to come
 * before ConfigureState, which judges the structure stored there. The static checks need no card.
 */
#include "game/command_ui/menu/StructuresCooldownController.h"

#include <algorithm>
#include <cmath>

#include "engine/panels/Bar.h"
#include "engine/panels/Button.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Text.h"
#include "game/command_ui/menu/Money.h"
#include "game/command_ui/placement/Materializer.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/tutorials/hall/GameControllerTutorial.h"
#include "game/world/WorldBuilder.h"

namespace {

std::string Experience(const StructureData& structure) {
    return LocalizationManager::GetNumber(structure.reqExperience);
}

}  // namespace

void StructuresCooldownController::Describe(ClassOf<StructuresCooldownController>& it) {
    it.Field("radialBar", &StructuresCooldownController::radialBar);
    it.Field("lock", &StructuresCooldownController::lock);
}

void StructuresCooldownController::Show(const StructureData& structure) {
    thisStructure = structure;
    object.Get<Picture>()->SetPicture(structure.picture);
}

void StructuresCooldownController::ConfigureState(const std::vector<std::string>& allowedMapUnits) {
    // Experience is asked first, so a structure that is neither unlocked nor on the map's list
    // counts as locked. Where there are lessons, one that isn't unlocked is enabled without a look
    // at the list. An empty list restricts nothing.
    if (!AppSettings::instance->IsStructureUnlocked(thisStructure))
        state = PlaceRules::Here().hasLessons ? State::Enabled : State::Locked;
    else if (allowedMapUnits.empty() || std::ranges::count(allowedMapUnits, thisStructure.name) > 0)
        state = State::Enabled;
    else
        state = State::Disabled;
    lock->SetActive(state == State::Locked);
    object.Get<Button>()->SetLocked(state == State::Locked);
    object.Get<Button>()->SetUsable(state != State::Disabled);
    Refresh();
}

void StructuresCooldownController::StartCooldown() {
    // A point in time rather than a counter, so nothing has to run it down.
    readyAt = Game::Current()->clock.Now() + thisStructure.cooldown;
}

float StructuresCooldownController::SecondsLeft() const {
    // Subtracted as doubles and narrowed only then, which keeps fractions of a second exact late
    // in a long game. Negative once the cooldown is over.
    return float(readyAt - Game::Current()->clock.Now());
}

bool StructuresCooldownController::IsAllowedByMap(const std::string& structure) {
    const auto* rules = WorldBuilder::RulesOfMap(false);
    return !rules || rules->AllowsUnit(structure);
}

float StructuresCooldownController::MissingMinerals(const StructureData& structure) {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    if (!hub || AppSettings::instance->UnlimitedResources)
        return 0;
    // Rounded up to whole minerals: a cost of 100 with 62.4 at hand lacks 38. A surplus gives 0,
    // not a negative number.
    return std::max(std::ceil(float(structure.cost) - hub->availableResources()), 0.0f);
}

bool StructuresCooldownController::LacksSupply(const StructureData& structure) {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    // Filling the supply exactly is allowed: 18 and 2 more fit a maximum of 20, 3 more don't.
    return hub &&
           ZelvorPlayerController::instance->currentSupply + structure.supply > hub->GetMaxSupply(false);
}

// Plays a voice on failure, so it suits a press, not a question asked in every frame. If both are
// lacking, only minerals are mentioned.
bool StructuresCooldownController::CanAfford(const StructureData& structure) {
    if (MissingMinerals(structure) <= 0 && !LacksSupply(structure))
        return true;
    SoundManager::instance->PlayVoice(MissingMinerals(structure) > 0 ? "NoMinerals" : "NoSupply");
    return false;
}

bool StructuresCooldownController::IsSecondArmory() const {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    return thisStructure.id == StructureData::ArmoryId && hub && hub->armory;
}

// The first reason that holds is the one told, so the order ranks them: lock and map come before
// shortages that may pass. The cooldown isn't among them; canInstantiate tells of that.
std::string StructuresCooldownController::Obstacle() const {
    using Words = LocalizationManager;
    if (state == State::Locked)
        return Filled("OpensAt", Experience(thisStructure));
    if (state == State::Disabled)
        return Words::GetText("DISABLED");
    if (IsSecondArmory())
        return Words::GetText("Already built");
    if (Materializer::HasToWaitForReturn(thisStructure))
        return Words::GetText("BuildAfterReturn");
    if (const float missing = MissingMinerals(thisStructure); missing > 0)
        return Words::GetText("Minerals missing:") + " " + Money(missing);
    return LacksSupply(thisStructure) ? Words::GetText("Not enough supply") : "";
}

std::string StructuresCooldownController::Foot() const {
    if (state == State::Locked)
        return Experience(thisStructure);
    if (state == State::Disabled)
        return "<icon=close>";
    // Rounded up, so that 2.3 seconds read as 3 and the foot doesn't say 0 while the card is still
    // cooling.
    if (!canInstantiate())
        return Filled("Seconds", std::to_string(int(std::ceil(SecondsLeft()))));
    return Money(float(thisStructure.cost));
}

void StructuresCooldownController::Refresh() {
    const bool isCooling = !canInstantiate();
    const bool isWanting = state == State::Enabled && !Obstacle().empty();
    Text& foot = *object.Get<Text>();
    foot.SetText(Foot());
    // While cooling, the foot counts seconds, and the warning colour would seem to be about those
    // instead of the price.
    foot.SetColour(isWanting && !isCooling ? Tint("warning") : Tint());

    radialBar->SetEnabled(isCooling);
    // In steps, since each of them has the whole menu drawn anew.
    constexpr float Steps = 60;
    // With 7.1 of 20 seconds left, 0.645 of the time has passed, which is 38.7 steps; the bar
    // stands at 39 of 60, or 0.65.
    if (isCooling)
        radialBar->SetValue(std::round(Steps * (1 - SecondsLeft() / thisStructure.cooldown)) / Steps);
    // Empty before the first call, which therefore sets the colour in either case; later calls do
    // so only on a change.
    if (const bool dimmed = isCooling || isWanting; std::exchange(isDimmed, dimmed) != dimmed)
        object.Get<Picture>()->SetColour(dimmed ? "#FFFFFF80" : "#FFFFFF");
}
