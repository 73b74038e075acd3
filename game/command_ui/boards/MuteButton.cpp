/*
 * Ties a button to the voice of one player: SetPlayer chooses whom, a press flips between silent
 * and heard, and the icon follows. Whether someone is silenced is not stored here but read from
 * the volume of their sound source, so the buttons of several boards agree once they are drawn
 * again.
 */
#include "game/command_ui/boards/MuteButton.h"

#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "engine/panels/Text.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/boards/PlayerRowData.h"
#include "game/multiplayer/voice/PlayerVoiceManager.h"

void MuteButton::OnCreated() {
    object.Get<Button>()->Pressed.Add(*this, &MuteButton::Flip);
}

void MuteButton::SetPlayer(const PlayerRowData& row) {
    // Must come first, since Voice searches by this number.
    playerID = row.playerID;
    object.SetActive(!row.IsMe() && Voice());
    ShowState();
}

// Searched anew at each use, because a body can come or go while the card stays.
Ref<PlayerVoiceManager> MuteButton::Voice() const {
    for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>(Inactive::Include))
        if (character->ownerId == playerID && character->voiceManager)
            return character->voiceManager;
    return nullptr;
}

void MuteButton::Flip() {
    // A volume of 0 means silenced, so a press then asks for sound; at any other volume it asks
    // for silence.
    if (const Ref<PlayerVoiceManager> voice = Voice())
        voice->SetHeard(voice->audioSource->volume == 0);
    ShowState();
}

void MuteButton::ShowState() const {
    const Ref<PlayerVoiceManager> voice = Voice();
    object.Get<Text>()->SetIcon(voice && voice->audioSource->volume == 0 ? "sound-off" : "sound");
}
