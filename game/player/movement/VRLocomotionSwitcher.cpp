/*
 * Keeps a hand's teleporter and its stick walking exclusive: SwitchLoco enables one and disables
 * the other. The first frame finds both components and picks the starting kind, and later an
 * action with the right name toggles it. SwitchLoco also hands the result to the switcher of the
 * other hand. Only a toggle by input writes the preference.
 */
#include "game/player/movement/VRLocomotionSwitcher.h"

#include "engine/data/Preferences.h"
#include "engine/log/Log.h"
#include "engine/sound/Sounds.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/VRSmooth.h"

namespace {

constexpr const char* LocoTypeKey = "LocoType";

}  // namespace

void VRLocomotionSwitcher::Describe(ClassOf<VRLocomotionSwitcher>& it) {
    it.Field("switchAction", &VRLocomotionSwitcher::switchAction);
    it.Field("switchSound", &VRLocomotionSwitcher::switchSound);
    it.Method("InputReceived", &VRLocomotionSwitcher::InputReceived);
}

void VRLocomotionSwitcher::OnFirstFrame() {
    teleporter = object.Get<ArcTeleporter>();
    smooth = object.Get<VRSmooth>();
    if (!teleporter || !smooth)
        return LogError(Path() + (teleporter ? ": Missing VRSmooth" : ": Missing ArcTeleporter"));
    // If just one of the two is enabled, that counts as the choice. If both or neither are, the
    // stored number decides: 1 is SMOOTH, anything else teleports.
    const bool isChosen = teleporter->IsEnabled() != smooth->IsEnabled();
    const bool walks = isChosen ? smooth->IsEnabled() : Game::Current()->preferences.GetInt(LocoTypeKey) == 1;
    SwitchLoco(walks ? LocoType::SMOOTH : LocoType::ARCTELEPORTER, false);
}

void VRLocomotionSwitcher::InputReceived(const std::string& action) {
    if (action != switchAction)
        return;
    if (!switchSound.IsNone())
        sounds->PlayAt(switchSound, transform.Position());
    SwitchLoco(currentType == LocoType::SMOOTH ? LocoType::ARCTELEPORTER : LocoType::SMOOTH, true);
    Game::Current()->preferences.SetInt(LocoTypeKey, int(currentType));
}

void VRLocomotionSwitcher::SwitchLoco(LocoType newLocoType, bool tellOtherHand) {
    if (!teleporter || !smooth)
        return;
    currentType = newLocoType;
    teleporter->SetEnabled(currentType == LocoType::ARCTELEPORTER);
    smooth->SetEnabled(currentType == LocoType::SMOOTH);
    const Ref<VRInteractor> other =
        tellOtherHand ? object.Get<VRInteractor>()->GetOtherController() : nullptr;
    // The other hand is called with false, or the two would call each other without end.
    if (const Ref<VRLocomotionSwitcher> switcher =
            other ? other->object.Get<VRLocomotionSwitcher>() : nullptr)
        switcher->SwitchLoco(currentType, false);
}
