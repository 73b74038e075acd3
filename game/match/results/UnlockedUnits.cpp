#include "game/match/results/UnlockedUnits.h"

#include <cmath>

#include "engine/objects/Create.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Text.h"
#include "game/actors/StructuresConfiguration.h"
#include "game/foundation/settings/AppSettings.h"

void UnlockedUnits::Describe(ClassOf<UnlockedUnits>& it) {
    it.Field("card", &UnlockedUnits::card);
    it.Field("cards", &UnlockedUnits::cards);
}

void UnlockedUnits::Show(const std::vector<int>& ids) const {
    cards->columns = static_cast<int>(std::ceil(std::sqrt(static_cast<float>(ids.size()))));
    for (const int id : ids) {
        const StructureData& unit = *AppSettings::instance->structuresConfig.FindById(id);
        Create(*card, {.parent = cards->object, .prepare = [&](SceneObject& made) {
                           made.Get<Picture>()->SetPicture(unit.picture);
                           made.Get<Text>()->SetText(unit.name);
                       }});
    }
}
