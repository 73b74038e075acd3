/*
 * Answers questions about headset, height and triggers straight from the input and the main
 * camera, and keeps no state.
 */
#include "game/spares/players/CorePlayer.h"

#include "engine/input/Input.h"
#include "engine/objects/SceneObject.h"

CorePlayer::HeadsetType CorePlayer::GetHeadsetType() {
    return input->headset.model == "Oculus Go" ? HeadsetType::OculusGo : HeadsetType::OculusRift;
}

float CorePlayer::GetPlayerHeight() {
    constexpr float Usual = 1.6f, OnTheFloor = 0.01f;
    const Ref<Camera> camera = GetPlayerCamera();
    const float height = camera ? camera->transform.Position().y : 0;
    // Less than a centimetre counts as no height: 0.005 gives 1.6, while 0.3 stays 0.3. A missing
    // camera counts as 0.
    return height < OnTheFloor ? Usual : height;
}

bool CorePlayer::IsPressingTrigger(Side hand) {
    return input->Get(hand == Side::Left ? Key::LeftTrigger : Key::RightTrigger).isHeld;
}
