/*
 * Fills the rows anew whenever the component is enabled, so experience gained in the meantime
 * shows at the next opening.
 */
#include "game/menu/progression/RankUIController.h"

#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"

void RankUIController::OnEnabled() {
    const std::vector<AppSettings::Rank>& all = AppSettings::instance->ranks;
    // The settings have the lowest rank first, hence the reversed copy.
    ranks->Fill(std::vector(all.rbegin(), all.rend()), [](SceneObject& row, const AppSettings::Rank& rank) {
        const AppSettings& settings = *AppSettings::instance;
        Text& name = *row.FindChild("Name")->Get<Text>();
        Text& points = *row.FindChild("Points")->Get<Text>();
        name.SetIcon(rank.icon.name);
        name.SetText(LocalizationManager::GetText(rank.name));
        points.SetText(LocalizationManager::GetNumber(rank.minExp));

        const bool isOwn = rank.id == settings.GetRank(settings.totalExpPoints).id;
        row.FindChild("selected")->SetActive(isOwn);
        // The own rank is also a reached one, so it has to be tested first. With 250 points, ranks
        // at 0, 200 and 500, and the second as the own, the colours are "text", "own" and
        // "disabled".
        for (Text* text : {&name, &points})
            text->SetColour(isOwn ? "own" : rank.minExp <= settings.totalExpPoints ? "text" : "disabled");
    });
}
