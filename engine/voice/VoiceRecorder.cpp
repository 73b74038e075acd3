#include "engine/voice/VoiceRecorder.h"

#include "engine/network/Network.h"
#include "engine/voice/VoiceChat.h"

void VoiceRecorder::Describe(ClassOf<VoiceRecorder>& it) {
    it.Field("transmits", &VoiceRecorder::transmits);
}

void VoiceRecorder::OnLateFrame() {
    if (!transmits)
        return;
    // Not `IsMine`: what is the room's must not open the master's microphone.
    const Ref<NetworkView> view = object.GetAbove<NetworkView>();
    if (view && view->Owner() == network->Room().Me().number)
        voiceChat->TransmitThisFrame();
}
