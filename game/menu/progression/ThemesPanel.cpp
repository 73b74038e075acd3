/*
 * Lets the player try on, buy and assign a theme. A press on a row applies the theme to the ship
 * and starts a countdown; while it runs, the panel offers to buy a theme that isn't owned, or to
 * assign one that is. When it ends, or the page closes, the ship goes back to the assigned theme.
 * What is owned and assigned is read from the saved configuration at each step; the panel itself
 * keeps the selected id and the time left.
 */
#include "game/menu/progression/ThemesPanel.h"

#include <cmath>

#include "engine/Game.h"
#include "engine/panels/Picture.h"
#include "engine/text/TimeSpan.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/menu/ShipConfigurationController.h"

namespace {

using Ship = ShipConfigurationController;

constexpr float SecondsOfPreview = 5;

bool AreThemesOpen() {
    return AppSettings::instance->GodMode || Contains(AppSettings::instance->completedLevels, "Snow Rescue");
}

}  // namespace

void ThemesPanel::Describe(ClassOf<ThemesPanel>& it) {
    it.Field("themes", &ThemesPanel::themes);
    it.Field("btnBuy", &ThemesPanel::btnBuy);
    it.Field("btnAssignTheme", &ThemesPanel::btnAssignTheme);
    it.Field("previsTimer", &ThemesPanel::previsTimer);
    it.Field("blockPanel", &ThemesPanel::blockPanel);
}

void ThemesPanel::OnFirstFrame() {
    btnBuy->Pressed.Add(*this, &ThemesPanel::BuyTheme);
    btnAssignTheme->Pressed.Add(*this, &ThemesPanel::AssignTheme);
    // The list reports a row, while the rest of the panel works with ids, so the row is looked up
    // in the same themes that Show fills the list from.
    themes->Pressed.Add(*this, [this](int row) { ShowDescription(Ship::instance->themes.at(row).id); });
    selectedTheme = Ship::LoadConfiguration().currentTheme;
    Show();
}

// Before OnFirstFrame the list is empty and selectedTheme isn't read from the configuration yet,
// so there is nothing to show.
void ThemesPanel::OnEnabled() {
    if (themes->Count() > 0)
        Show();
}

// Leaving the page in mid-preview must not leave an unassigned theme on the ship. An object that
// is being destroyed skips this.
void ThemesPanel::OnDisabled() {
    if (previsualizingTimer > 0 && !object.IsDying())
        DisablePrevis();
}

void ThemesPanel::OnFrame() {
    if (previsualizingTimer <= 0)
        return;
    previsualizingTimer -= Game::Current()->clock.RealFrameTime();
    // Rounded up: with 4.2 seconds left it reads 5, and it doesn't reach 0 before the preview is
    // over.
    previsTimer->SetText(ClockText({0, static_cast<int>(std::ceil(previsualizingTimer))}));
    if (previsualizingTimer <= 0)
        DisablePrevis();
}

void ThemesPanel::ShowDescription(int theme) {
    selectedTheme = theme;
    // The assigned theme needs no preview. A time of 0 hides the countdown and both buttons, which
    // is how DisablePrevis ends a preview.
    previsualizingTimer = theme == Ship::LoadConfiguration().currentTheme ? 0 : SecondsOfPreview;
    Ship::instance->ApplyTheme(theme);
    Show();
}

void ThemesPanel::DisablePrevis() {
    ShowDescription(Ship::LoadConfiguration().currentTheme);
}

void ThemesPanel::BuyTheme() {
    Ship::ShipConfiguration own = Ship::LoadConfiguration();
    if (own.Owns(selectedTheme))
        return;
    // A negative price counts as 0, so that buying can't add minerals.
    const int price = std::max(0, Ship::instance->FindById(selectedTheme)->price);
    if (AppSettings::instance->totalMinerals < price)
        return SoundManager::instance->PlayVoice("NoMinerals");
    own.availableThemes.push_back(selectedTheme);
    Ship::SaveConfiguration(own);
    AppSettings::instance->SetMinerals(-price);
    // Starts the seconds of preview afresh. The theme is now owned, so Show offers to assign it
    // where it offered to buy it.
    ShowDescription(selectedTheme);
}

void ThemesPanel::AssignTheme() {
    Ship::ShipConfiguration own = Ship::LoadConfiguration();
    own.currentTheme = selectedTheme;
    Ship::SaveConfiguration(own);
    ShowDescription(selectedTheme);
}

void ThemesPanel::Show() {
    const Ship::ShipConfiguration own = Ship::LoadConfiguration();
    themes->Fill(Ship::instance->themes, [own](SceneObject& button, const Ship::Theme& theme) {
        button.SetName(theme.name);
        button.FindChild("Bars")->Get<Picture>()->SetColour(theme.BarColor);
        button.FindChild("Columns")->Get<Picture>()->SetColour(theme.ColumnColor);
        button.FindChild("Shields")->Get<Picture>()->SetColour(theme.shieldColor);
        button.Get<Button>()->SetLocked(!AreThemesOpen());
        button.FindChild("Name")->Get<Text>()->SetText(LocalizationManager::GetText(theme.name));
        Text& price = *button.FindChild("Price")->Get<Text>();
        const bool isForSale = !own.Owns(theme.id) && theme.price > 0;
        price.SetIcon(theme.id == own.currentTheme ? "check" : isForSale ? "minerals" : "");
        price.SetText(isForSale ? LocalizationManager::GetNumber(theme.price) : "");
    });
    // The list wants a row, so the id is turned into its position: among the ids 3, 7 and 9, a
    // selected 7 gives row 1.
    themes->Choose(int(std::ranges::find(Ship::instance->themes, selectedTheme, &Ship::Theme::id) -
                       Ship::instance->themes.begin()));
    const bool isPreviewing = previsualizingTimer > 0;
    blockPanel->SetActive(!AreThemesOpen());
    previsTimer->object.SetActive(isPreviewing);
    btnBuy->object.SetActive(isPreviewing && !own.Owns(selectedTheme));
    // With a price of 60 and 45 minerals, the button says that 15 are missing. Without a preview
    // the price counts as 0, so nothing is missing.
    const int price = isPreviewing ? Ship::instance->FindById(selectedTheme)->price : 0;
    const int missing = price - AppSettings::instance->totalMinerals;
    btnBuy->object.Get<Text>()->SetText(missing > 0 ? LocalizationManager::GetText("Still missing:") + " " +
                                                          LocalizationManager::GetNumber(missing)
                                                    : LocalizationManager::GetText("Buy"));
    btnAssignTheme->object.SetActive(isPreviewing && own.Owns(selectedTheme));
}
