/*
 * Lays out a grid for the number of unlocked things, sizes the dialog to it, and then creates a
 * card for each id with its picture and name.
 */
#include "game/match/results/UnlockedUnits.h"

#include <algorithm>

#include "engine/objects/Create.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Text.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/StructuresConfiguration.h"

void UnlockedUnits::Describe(ClassOf<UnlockedUnits>& it) {
    it.Field("card", &UnlockedUnits::card);
    it.Field("cards", &UnlockedUnits::cards);
    it.Field("dialog", &UnlockedUnits::dialog);
}

// `ids` must not be empty, since the number of columns is a divisor, and each id must have a row
// in the table, since the result is used unchecked.
void UnlockedUnits::Show(const std::vector<int>& ids) const {
    constexpr int LeastAbreast = 3, MostAbreast = 4;
    constexpr float WidthOfCard = 410, TallestCard = 520, HeightOfAll = 780;
    const int count = static_cast<int>(ids.size());
    cards->columns = std::min(count, MostAbreast);
    // Rounds up: five cards in four columns need two rows, each 390 high instead of 520.
    const int rows = (count + cards->columns - 1) / cards->columns;
    cards->rowHeight = std::min(TallestCard, HeightOfAll / static_cast<float>(rows));
    // One or two cards still get the width of three, 1230.
    dialog->SetSize({static_cast<float>(std::max(cards->columns, LeastAbreast)) * WidthOfCard, 0});
    for (const int id : ids) {
        const StructureData& unit = *AppSettings::instance->structuresConfig.FindById(id);
        Create(*card, {.parent = cards->object, .prepare = [&](SceneObject& made) {
                           made.Get<Picture>()->SetPicture(unit.picture);
                           made.Get<Text>()->SetText(unit.name);
                       }});
    }
}
