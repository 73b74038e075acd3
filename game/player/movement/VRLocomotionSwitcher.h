#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

/// For rigs whose hands either teleport or walk: an action switches both hands to the other way, and the
/// choice is kept for the next run. Kept for rigs without a hand menu, which has that choice.
class VRLocomotionSwitcher : public Component {
public:
    static void Describe(ClassOf<VRLocomotionSwitcher>& it);

    enum class LocoType { ARCTELEPORTER, SMOOTH };

    std::string switchAction = "SWITCH";
    Sound switchSound;

    void InputReceived(const std::string& action);
    void SwitchLoco(LocoType newLocoType, bool tellOtherHand);

private:
    void OnFirstFrame() override;

    Ref<Component> teleporter, smooth;
    LocoType currentType = LocoType::ARCTELEPORTER;
};
