#pragma once

#include <string>

#include "engine/classes/ClassOf.h"
#include "engine/panels/Slider.h"
#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"

/// A slider that writes how far it stands, in hundredths. Kept for panels that stand in a level.
class VRSlider : public Slider {
public:
    static void Describe(ClassOf<VRSlider>& it) {
        it.Inherits<Slider>();
        it.Field("readout", &VRSlider::readout);
        it.Field("prefix", &VRSlider::prefix);
        it.Field("postfix", &VRSlider::postfix);
    }

    /// May be none.
    Ref<Text> readout;
    std::string prefix, postfix;

    /// From 0 to 1.
    float XPercent() const { return Share(); }

private:
    void OnFrame() override {
        if (readout)
            readout->SetText(prefix + LocalizationManager::GetNumber(XPercent() * 100) + postfix);
    }
};
