#pragma once

#include <string>
#include <utility>

#include "engine/objects/SceneObject.h"
#include "engine/panels/Tooltip.h"
#include "game/foundation/language/LocalizationManager.h"

/// Tells in the player's language what a control is for that shows only a sign. A `Tooltip` beside it says
/// where.
class LocalizedTip : public Component {
public:
    static void Describe(ClassOf<LocalizedTip>& it) { it.Field("key", &LocalizedTip::key); }

    std::string key;

    void Explain(const std::string& newKey) {
        if (std::exchange(key, newKey) != newKey && tip)
            Translate();
    }

private:
    void OnFirstFrame() override {
        tip = object.Get<Tooltip>();
        if (!tip)
            tip = object.Add<Tooltip>();
        LocalizationManager::OnLanguageChanged->Add(*this, &LocalizedTip::Translate);
        Translate();
    }

    void Translate() { tip->SetText(LocalizationManager::GetText(key)); }

    Ref<Tooltip> tip;
};
