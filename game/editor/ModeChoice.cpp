/*
 * Lets the player pick the mode of a map and describes the picked one. The selector holds the
 * index and the list of modes gives it its meaning, so titles have to be set in the order of that
 * list.
 */
#include "game/editor/ModeChoice.h"

#include <algorithm>

#include "engine/panels/Selector.h"
#include "engine/panels/Text.h"
#include "game/editor/NewMap.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/FindIn.h"

void ModeChoice::Describe(ClassOf<ModeChoice>& it) {
    it.Field("about", &ModeChoice::about);
}

void ModeChoice::OnCreated() {
    modes.assign(std::begin(ModesOfMaps), std::end(ModesOfMaps));
    selector = object.Get<Selector>();
    // The new index can be ignored, as Show asks the selector for it through Chosen.
    selector->Changed.Add(*this, [this](int) { Show(); });
    LocalizationManager::OnLanguageChanged->Add(*this, &ModeChoice::Show);
}

GameType ModeChoice::Chosen() const {
    return modes.at(std::size_t(selector->Index()));
}

void ModeChoice::Choose(GameType mode) {
    // A mode that isn't offered for new maps joins the list and stays in it.
    if (!Contains(modes, mode))
        modes.push_back(mode);
    // The selector needs the title of an added mode before it can show its index; the second Show
    // then describes the mode at that index.
    Show();
    selector->ShowIndex(int(std::ranges::find(modes, mode) - modes.begin()));
    Show();
}

void ModeChoice::Show() {
    std::vector<std::string> titles;
    for (const GameType mode : modes)
        titles.push_back(LocalizationManager::GetText(std::string(NameOf(mode))));
    selector->SetTitles(titles);
    const GameTypeDefinition* chosen =
        FindIn(AppSettings::instance->gameTypeDefinitions, &GameTypeDefinition::gameType, Chosen());
    about->SetText(chosen ? LocalizationManager::GetText(chosen->description) : "");
}
