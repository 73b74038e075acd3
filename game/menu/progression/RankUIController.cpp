#include "game/menu/progression/RankUIController.h"

#include "engine/objects/Create.h"
#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"

void RankUIController::Describe(ClassOf<RankUIController>& it) {
    it.Field("rankObject", &RankUIController::rankObject);
}

void RankUIController::InstantiateRanksList() {
    for (const Ref<SceneObject>& row : std::vector(object.Children()))
        row->Destroy();
    const AppSettings& settings = *AppSettings::instance;
    for (auto rank = settings.ranks.rbegin(); rank != settings.ranks.rend(); ++rank) {
        const SceneObject& row = *Create(*rankObject, {.parent = object});
        Text& name = *row.FindChild("Name")->Get<Text>();
        Text& points = *row.FindChild("Points")->Get<Text>();
        name.SetIcon(rank->icon.name);
        name.SetText(LocalizationManager::GetText(rank->name));
        points.SetText(LocalizationManager::GetNumber(rank->minExp));

        const bool isOwn = rank->id == settings.GetRank(settings.totalExpPoints).id;
        row.FindChild("selected")->SetActive(isOwn);
        for (Text* text : {&name, &points})
            text->SetColour(isOwn ? "own" : rank->minExp <= settings.totalExpPoints ? "text" : "disabled");
    }
}
