#pragma once

#include "engine/objects/SceneObject.h"
#include "game/foundation/settings/AppSettings.h"

/// Tells how one edits: with the mouse and keys, or with the hands of a headset.
class WorldEditorInstructionsUI : public Component {
public:
    static void Describe(ClassOf<WorldEditorInstructionsUI>& it) {
        it.Field("atScreen", &WorldEditorInstructionsUI::atScreen);
        it.Field("inHeadset", &WorldEditorInstructionsUI::inHeadset);
    }

    Ref<SceneObject> atScreen, inHeadset;

private:
    void OnFrame() override {
        atScreen->SetActive(AppSettings::instance->FPSMode);
        inHeadset->SetActive(!AppSettings::instance->FPSMode);
    }
};
