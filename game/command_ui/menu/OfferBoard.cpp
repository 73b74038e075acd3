/*
 * Turns the selected actor's upgrades or research into one list of offers and spreads it, a page
 * at a time, over a fixed row of buttons. An offer carries its own `buy`, so the buttons need not
 * know which kind they sell. `Show` rebuilds the list and the buttons from scratch; a press on
 * `more` only moves `first`, and becomes visible with the next `Show`. Work in progress takes the
 * place of the offers.
 */
#include "game/command_ui/menu/OfferBoard.h"

#include "engine/panels/Bar.h"
#include "engine/panels/Button.h"
#include "engine/panels/Text.h"
#include "game/actors/AskMatch.h"
#include "game/actors/upgrades/ArmoryController.h"
#include "game/actors/upgrades/UpgradeController.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/menu/Money.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/online/opponents/SalesController.h"

namespace {

/// Tables write a share as "+25%".
std::string GainText(const std::string& gain) {
    // From "+25%" only "+25" goes into the translated text, which adds the sign in the manner of
    // the language. A gain without a percent sign stays as it is.
    return gain.ends_with('%') ? Filled("Percent", gain.substr(0, gain.size() - 1)) : gain;
}

}  // namespace

void OfferBoard::Describe(ClassOf<OfferBoard>& it) {
    it.Field("buttons", &OfferBoard::buttons);
    it.Field("more", &OfferBoard::more);
    it.Field("choice", &OfferBoard::choice);
    it.Field("running", &OfferBoard::running);
    it.Field("runningName", &OfferBoard::runningName);
    it.Field("runningBar", &OfferBoard::runningBar);
}

void OfferBoard::OnCreated() {
    // Captures the place on the page, not an offer, since what stands there changes; `Buy` adds
    // `first` to it.
    for (std::size_t i = 0; i < buttons.size(); ++i)
        buttons[i]->Pressed.Add(*this, [this, i] { Buy(i); });
    // May run past the end, which `Show` turns into a return to the first page. With 4 buttons and
    // 6 offers, `first` goes from 0 to 4, then to 8, and back to 0.
    more->Pressed.Add(*this, [this] { first += buttons.size(); });
}

std::vector<OfferBoard::Offer> OfferBoard::UpgradesOf(Ref<UpgradeController> upgrades) {
    std::vector<Offer> found;
    for (const UpgradeController::UpgradeData& data : upgrades->Offers()) {
        // Cost and kind are copied, because the press comes long after this loop.
        const auto buy = [upgrades, cost = data.cost, kind = std::string(NameOf(data.upgradeType))] {
            // Asked again at the press, as the actor may be gone or busy by then. `Pay` comes
            // last, so nothing is taken for an upgrade that cannot begin.
            if (!upgrades || upgrades->IsBusy() || !AskMatch::Pay(cost))
                return;
            upgrades->Upgrade(kind);
            GameControllerBase::instance->Stats.AddUpgrade(cost, kind);
        };
        const bool isLocked = UpgradeController::IsLocked(data) && !upgrades->allowSpecialUpgrade;
        found.push_back({.title = data.text,
                         .obstacle = isLocked ? "ARMORY REQUIRED" : "",
                         .description = data.description,
                         .cost = data.cost,
                         .seconds = data.seconsToUpgrade,
                         .buy = buy,
                         .gain = data.gain});
    }
    return found;
}

std::vector<OfferBoard::Offer> OfferBoard::ResearchAt(Ref<ArmoryController> armory) {
    std::vector<Offer> found;
    for (const ArmoryController::UpgradesData& data : ArmoryController::ListedResearch()) {
        // `MayResearch` gives no reason for a refusal, so one is derived: in a running match the
        // research counts as done, otherwise the match has yet to start.
        const char* obstacle = armory->MayResearch(data)         ? ""
                               : GameControllerBase::IsRunning() ? "Researched"
                                                                 : "After the start";
        found.push_back({.title = data.name,
                         .obstacle = obstacle,
                         .description = data.description,
                         .cost = float(data.cost),
                         .seconds = float(data.time),
                         .buy =
                             [armory, data] {
                                 // The whole purchase is left to the armory; unlike for upgrades,
                                 // `AskMatch::Pay` is not called here.
                                 if (armory)
                                     armory->BuyResearch(data);
                             },
                         .sign = SalesController::SignOf("Armory", std::to_string(data.id)),
                         .gain = data.iconText});
    }
    return found;
}

// Rivals, no actor and no match all lead to an empty list, yet the rest still runs, so that the
// former actor's buttons and banner disappear. The result tells whether there is anything to show.
bool OfferBoard::Show(Ref<ZelvorActor> actor) {
    const bool isOurs = actor && actor->IsOnLocalTeam() && GameControllerBase::instance;
    const auto armory = isOurs ? actor->object.Get<ArmoryController>() : nullptr;
    const auto upgrades = isOurs ? actor->object.Get<UpgradeController>() : nullptr;
    const bool isRunning = ShowRunning(upgrades, armory);
    offers.clear();
    // If an actor has both components, the armory wins and its research alone is listed.
    if (!isRunning && (armory || upgrades))
        offers = armory ? ResearchAt(armory) : UpgradesOf(upgrades);
    if (choice)
        choice->SetActive(!offers.empty() && upgrades && upgrades->IsChoice());
    // The exchange stands first so that it takes place on every call. Another actor starts at the
    // first page, and so does a list that has become too short for the current one.
    if (std::exchange(shown, actor) != actor || first >= offers.size())
        first = 0;

    std::string pointedAt;
    for (std::size_t i = 0; i < buttons.size(); ++i) {
        buttons[i]->object.SetActive(first + i < offers.size());
        if (first + i >= offers.size())
            continue;
        ShowOffer(*buttons[i], offers[first + i]);
        if (buttons[i]->IsHovered())
            pointedAt = offers[first + i].description;
    }
    // Called even with nothing under the pointer, since the empty text is what removes the banner.
    Explain(pointedAt);
    more->object.SetActive(offers.size() > buttons.size());
    return isRunning || !offers.empty();
}

bool OfferBoard::ShowRunning(const Ref<UpgradeController>& upgrades, const Ref<ArmoryController>& armory) {
    const bool isResearching = armory && armory->researching;
    const bool isRunning = isResearching || (upgrades && upgrades->IsBusy());
    running->SetActive(isRunning);
    // Only research has a measured progress; a running upgrade shows its title without a bar.
    runningBar->object.SetActive(isResearching);
    runningName->SetText(isResearching ? armory->currentResearch : LocalizationManager::GetText("UPGRADING"));
    // Progress is counted against the cost: 150 of 600 fills a quarter. The test keeps research
    // that costs nothing from dividing by zero.
    if (isResearching && armory->researchCost > 0)
        runningBar->SetValue(float(armory->progress) / float(armory->researchCost));
    return isRunning;
}

void OfferBoard::ShowOffer(Button& button, const Offer& offer) const {
    // The lock is set only when it differs from the button's state, although this runs at each
    // `Show`.
    if (button.IsUsable() != offer.obstacle.empty())
        button.SetLocked(!offer.obstacle.empty());
    button.object.FindChild("Name")->Get<Text>()->SetText(
        LocalizationManager::GetText(offer.title) + (offer.gain.empty() ? "" : " " + GainText(offer.gain)));

    // Too high a price only colours the terms and does not lock the button; whether it can be paid
    // is settled at the press.
    const bool isTooDear = !AppSettings::instance->UnlimitedResources &&
                           offer.cost > GameControllerBase::instance->availableResources();
    Text& terms = *button.object.FindChild("Terms")->Get<Text>();
    // Seconds are cut, not rounded: 2.9 is shown as 2.
    terms.SetText(offer.obstacle.empty() ? offer.sign + Money(offer.cost) + "  <icon=time>" +
                                               Filled("Seconds", std::to_string(int(offer.seconds)))
                                         : "<icon=lock>" + LocalizationManager::GetText(offer.obstacle));
    terms.SetColour(isTooDear && button.IsUsable() ? Tint("warning") : Tint());
}

void OfferBoard::Explain(const std::string& description) {
    const Ref<ContextualUIController> menu = ContextualUIController::instance;
    // Acts only when the text changes, so repeated calls neither restart the banner nor take away
    // one that something else has put up meanwhile.
    if (std::exchange(explained, description) == description || !menu)
        return;
    if (description.empty())
        menu->DeactivateBanner();
    else
        menu->ShowBanner(LocalizationManager::GetText(description), false);
}

void OfferBoard::Buy(std::size_t button) {
    // After `more`, and before the next `Show`, a button may point past the end of the list; such
    // a press does nothing. Nor can anything be bought while time stands still.
    if (first + button < offers.size() && Game::Current()->clock.scale > 0)
        offers[first + button].buy();
}
