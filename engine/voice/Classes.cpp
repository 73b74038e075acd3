/*
 * Adds the recorder and the speaker of voices to the given list.
 */
#include "engine/voice/Classes.h"

#include "engine/classes/ClassList.h"
#include "engine/voice/VoiceRecorder.h"
#include "engine/voice/VoiceSpeaker.h"

void AddVoiceClasses(ClassList& classes) {
    classes.Add<VoiceRecorder>();
    classes.Add<VoiceSpeaker>();
}
