#include "game/foundation/scripts/ShowApplicationVersion.h"

#include "engine/panels/Text.h"
#include "game/foundation/settings/AppSettings.h"

void ShowApplicationVersion::OnFirstFrame() {
    if (const Ref<Text> label = object.Get<Text>())
        label->SetText("Build " + AppSettings::instance->CurrentVersion);
}
