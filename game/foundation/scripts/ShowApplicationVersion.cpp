/*
 * Writes the label on the first frame and again at each change of language, since the words around
 * the version come from the text "BuildNumber". Without a Text on its object it does nothing.
 */
#include "game/foundation/scripts/ShowApplicationVersion.h"

#include "engine/panels/Text.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/settings/AppSettings.h"

void ShowApplicationVersion::OnFirstFrame() {
    LocalizationManager::OnLanguageChanged->Add(*this, &ShowApplicationVersion::Show);
    Show();
}

void ShowApplicationVersion::Show() {
    if (const Ref<Text> label = object.Get<Text>())
        label->SetText(Filled("BuildNumber", AppSettings::instance->CurrentVersion));
}
