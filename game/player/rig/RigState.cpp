/*
 * Answers questions about the rig's hands, looks, life and jet pack from its fields, the settings
 * and the rules of the place, and puts the rig somewhere. The answers are worked out anew at each
 * call, so a changed setting counts at once. MainHand is the base of the other questions about
 * hands. Those about parts that a rig may lack check for them first.
 */
#include "game/player/rig/RigState.h"

#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/avatar/AvatarVisualStatus.h"
#include "game/weapons/selector/UIWeaponSelectorController.h"
#include "game/world/WorldBuilder.h"

// Makes fields known by name, so a renamed string no longer matches data that uses the old one.
// What is found or worked out during play, such as gameController or fireWeaponsEnabled, isn't
// listed.
void RigState::Describe(ClassOf<RigState>& it) {
    it.Field("trackingSpaceRoot", &RigState::trackingSpaceRoot);
    it.Field("centerEyeAnchor", &RigState::centerEyeAnchor);
    it.Field("leftHandAnchor", &RigState::leftHandAnchor);
    it.Field("rightHandAnchor", &RigState::rightHandAnchor);
    it.Field("LeftHand", &RigState::LeftHand);
    it.Field("RightHand", &RigState::RightHand);
    it.Field("LocalAvatar", &RigState::LocalAvatar);
    it.Field("HUD", &RigState::HUD);
    it.Field("InterCom", &RigState::InterCom);
    it.Field("weaponSelector", &RigState::weaponSelector);
    it.Field("contextualUI", &RigState::contextualUI);
    it.Field("energyShieldEnabled", &RigState::energyShieldEnabled);
    it.Field("distanceGrabEnabled", &RigState::distanceGrabEnabled);
    it.Field("movementEnabled", &RigState::movementEnabled);
    it.Field("translationEnabled", &RigState::translationEnabled);
    it.Field("rotationEnabled", &RigState::rotationEnabled);
    it.Field("teleportEnabled", &RigState::teleportEnabled);
    it.Field("jetPackDisabled", &RigState::jetPackDisabled);
    it.Field("repairEnabled", &RigState::repairEnabled);
    it.Field("materializerEnabled", &RigState::materializerEnabled);
    it.Field("canCurePlayers", &RigState::canCurePlayers);
    it.Field("positioningObjects", &RigState::positioningObjects);
    it.Field("slowedDown", &RigState::slowedDown);
}

Ref<VRInteractor> RigState::MainHand() const {
    const Ref<AppSettings> settings = AppSettings::instance;
    // Without settings, or in FPSMode, the right hand is the main one, whatever mainHand says.
    return settings && !settings->FPSMode && settings->mainHand == AppSettings::MainHand::Left ? LeftHand
                                                                                               : RightHand;
}

Ref<VRInteractor> RigState::SecondaryHand() const {
    return MainHand() == LeftHand ? RightHand : LeftHand;
}

bool RigState::LeftStickTurns() const {
    // With two hands set, MainHand gives the left one only if there are settings, so the second
    // half doesn't meet a null instance.
    return MainHand() == LeftHand && AppSettings::instance->swapControlsInLeftHandedMode;
}

Ref<AvatarVisualStatus> RigState::Looks() const {
    return LocalAvatar ? LocalAvatar->Get<AvatarVisualStatus>() : nullptr;
}

bool RigState::IsDead() const {
    return myCharacter && myCharacter->IsDead;
}

bool RigState::GetJetPackDisabled(bool getDefault) const {
    // This comes first: where the place sets no limit, neither the map's rule nor jetPackDisabled
    // counts.
    if (!PlaceRules::Here().limitsJetPack)
        return false;
    // A negative rule means that the map has no say. A rule of 0 allows the jet pack even if
    // jetPackDisabled is set, and 1 forbids it even in a mode that has one.
    if (const Ref<WorldBuilder> map = WorldBuilder::instance; map && !getDefault)
        if (const int rule = map->currentWorld.gameplayParameters.jetpackDisabled; rule >= 0)
            return rule != 0;
    return jetPackDisabled || !ModeNow().hasJetPack;
}

void RigState::PlaceAt(Vector3 position) {
    constexpr float WaysWithin = 3;
    // The position is set first and holds if there is no agent or no ground within 3 metres;
    // otherwise the warp corrects it.
    transform.SetPosition(position);
    // While a level starts, no frame is to wait for its ground: the agent finds it by itself as it comes.
    if (const Ref<Agent> agent = object.Get<Agent>(); agent && !Paths::instance->IsExpecting(agent->kind))
        if (const std::optional<Vector3> ground =
                Paths::instance->NearestPoint(position, WaysWithin, agent->kind))
            agent->Warp(*ground);
}
