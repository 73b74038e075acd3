/*
 * Keeps a selector's titles and a description in step with a list of modes, where the selector's
 * index is the index in that list. Show writes both anew whenever the choice or the language
 * changes.
 */
#include "game/editor/beginning/ModeChoice.h"

#include <algorithm>

#include "engine/panels/Selector.h"
#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/FindIn.h"

void ModeChoice::Describe(ClassOf<ModeChoice>& it) {
    it.Field("about", &ModeChoice::about);
}

void ModeChoice::OnCreated() {
    modes = ModesThat(&ModeTraits::hasNewMaps);
    selector = object.Get<Selector>();
    selector->Changed.Add(*this, [this](int) { Show(); });
    LocalizationManager::OnLanguageChanged->Add(*this, &ModeChoice::Show);
}

GameType ModeChoice::Chosen() const {
    return modes.at(std::size_t(selector->Index()));
}

void ModeChoice::Choose(GameType mode) {
    if (!Contains(modes, mode))
        modes.push_back(mode);
    // The selector needs the title of a mode just added before it can show its index. The second
    // Show then describes the mode now chosen.
    Show();
    selector->ShowIndex(int(std::ranges::find(modes, mode) - modes.begin()));
    Show();
}

void ModeChoice::Show() {
    std::vector<std::string> titles;
    for (const GameType mode : modes)
        titles.push_back(LocalizationManager::GetText(TraitsOf(mode).Name()));
    selector->SetTitles(titles);
    about->SetText(LocalizationManager::GetText(TraitsOf(Chosen()).Description()));
}
