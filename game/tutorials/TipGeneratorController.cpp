/*
 * Fills the two texts of a loading panel. Enabling it runs GenerateTip, which asks TipsFor what
 * suits the current mode, shows or hides the tip and calls NamePlace for the other line. The
 * number of the last tip is kept per game rather than per panel, so a new panel still avoids
 * repeating it.
 */
#include "game/tutorials/TipGeneratorController.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/foundation/utilities/Dice.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/world/loading/PlaceAhead.h"

void TipGeneratorController::Describe(ClassOf<TipGeneratorController>& it) {
    it.Field("loadingText", &TipGeneratorController::loadingText);
    it.Field("tipText", &TipGeneratorController::tipText);
    it.Field("tips", &TipGeneratorController::tips);
    it.Field("limits", &TipGeneratorController::limits);
}

void TipGeneratorController::Limit::Describe(ClassOf<Limit>& it) {
    it.Field("tip", &Limit::tip);
    it.Field("modes", &Limit::modes);
    it.Field("needsFriends", &Limit::needsFriends);
}

void TipGeneratorController::OnCreated() {
    // Just the place is written again when the manager reports Shown; the tip that was picked
    // stays.
    LoadingCompositorManager::instance->Shown.Add(*this, &TipGeneratorController::NamePlace);
}

void TipGeneratorController::GenerateTip() {
    const AppSettings& settings = *AppSettings::instance;
    std::vector<int> fitting = TipsFor(settings.gameType);
    // On the way to a first battle, nobody has heard of multitools and extractors.
    const bool hasPlayed = settings.totalExpPoints > 0 || !settings.completedLevels.empty();
    const bool hasTip =
        LocalizationManager::instance && PlaceRules::Here().hasTips && hasPlayed && !fitting.empty();
    tipText->object.SetActive(hasTip);
    NamePlace();
    if (hasTip) {
        // Chance alone would soon tell the same again.
        if (fitting.size() > 1)
            std::erase(fitting, *lastTip);
        // The list can't be empty here: hasTip rules that out, and the erasure takes at most one
        // of two or more. lastTip begins at -1, which no tip has, so at first nothing is taken
        // out.
        const int tip = dice->Pick(fitting);
        *lastTip = tip;
        tipText->SetText(LocalizationManager::GetText("Tip" + std::to_string(tip)));
    }
}

void TipGeneratorController::NamePlace() {
    const std::string place = NameOfPlaceAhead();
    loadingText->SetText(LocalizationManager::GetText("LOADING") + (place.empty() ? "" : " · " + place));
}

// Limits only take tips away: one without a limit fits everywhere, and one with several must meet
// them all. With tips = 3 and tip 1 needing friends, a player alone gets 0 and 2.
std::vector<int> TipGeneratorController::TipsFor(GameType mode) const {
    const bool hasFriends = network->Room().Players().size() > 1 && !TraitsOf(mode).IsVersus();
    std::vector<int> fitting;
    for (int tip = 0; tip < tips; ++tip)
        if (std::ranges::none_of(limits, [&](const Limit& limit) {
                return limit.tip == tip && ((limit.needsFriends && !hasFriends) ||
                                            !(limit.modes.empty() || Contains(limit.modes, mode)));
            }))
            fitting.push_back(tip);
    return fitting;
}
