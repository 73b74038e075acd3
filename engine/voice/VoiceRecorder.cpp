#include "engine/voice/VoiceRecorder.h"

#include "engine/network/Network.h"
#include "engine/voice/VoiceChat.h"

void VoiceRecorder::Describe(ClassOf<VoiceRecorder>& it) {
    it.Field("transmits", &VoiceRecorder::transmits);
}

void VoiceRecorder::OnLateFrame() {
    if (!transmits && !isReady)
        return;
    // Not `IsMine`: neither what is the room's nor what another player hands over may open the microphone.
    const Ref<NetworkView> view = object.GetAbove<NetworkView>();
    const int me = network->Room().Me().number;
    if (view && view->Owner() == me && (!view->IsShared() || CreatorOf(view->id) == me))
        transmits ? voiceChat->TransmitThisFrame() : voiceChat->BeReadyToTalk();
}
