#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/sound/Sound.h"
#include "game/foundation/sound/Speech.h"

class SoundSource;

/// Plays what comes from no place in the world: sounds of the interface and of the match, and what the
/// announcer says. Of the sounds one is heard at a time, and a new one cuts the old one off. The announcer
/// speaks beside them, as one of those who do: see `Speech`.
///
/// Volumes belong to the mixer: `sounds->mixer.Set("MusicVolume", DecibelsOf(0.5f))`.
class SoundManager : public Component {
public:
    static void Describe(ClassOf<SoundManager>& it);

    static inline Instance<SoundManager> instance;

    void PlaySingle(const Sound& clip);
    void Announce(const Sound& clip, Speech::Urgency urgency) { speech->Say(*announcer, clip, urgency); }
    /// Any of them, a little higher or lower than it is. What comes after it keeps that pitch.
    void RandomizeSfx(const std::vector<Sound>& clips);

    /// The announcer speaks: "BaseAttack", "MinerAttack", "ForcesAttack", "Defeat", "NoSupply", "NoMinerals"
    /// or "AttackGroup".
    void PlayVoice(const std::string& command);
    /// For what would be said at every blow, by any name: true only after some seconds of rest.
    bool MayWarnOf(const std::string& attack);

    void PlayButtonMouseOver() { PlayInSilence(MouseOver); }
    void PlayButtonMouseClick() { PlaySingle(MouseClick); }
    void PlayOpenMenu() { PlayInSilence(OpenMenu); }
    void PlayCloseMenu() { PlaySingle(CloseMenu); }
    void PlayError() { PlaySingle(Error); }
    void NotValid() { PlaySingle(IntantiationFailed); }
    void PlayStructureSelected() { PlaySingle(StructureSelected); }

    void PlayLevelComplete() { PlaySingle(LevelComplete); }
    void PlayLevelFailed() { PlaySingle(LevelFailed); }
    void PlayWaveCleared() { PlaySingle(WaveCleared); }
    void PlayTaskComplete() { PlaySingle(TaskComplete); }
    void PlayResearchCompleted() { PlaySingle(ArmoryResearchCompleted); }
    /// Several may come at once.
    void PlayConnectedToRoom() { PlayUnlessPlaying(ConnectionEstablished); }
    void PlayDisConnectedFromRoom() { PlaySingle(Disconnected); }

    void PlayTeleported();
    void PlayJump() { PlaySingle(Jump); }
    void PlayJumpActivating() { PlaySingle(JumpActivating); }
    void PlayRespawn() { PlaySingle(Respawn); }
    void PlayMaterialize() { PlaySingle(Materialize); }
    void PlayForcePull() { PlaySingle(ForcePull); }
    void PlayItemSnapped() { PlaySingle(ItemSnapped); }
    void PlayAutoReload() { PlayUnlessPlaying(AutoReload); }
    void PlayLootMinerals() { PlaySingle(LootMinerals); }
    void PlayLootHealth() { PlaySingle(LootHealth); }
    void PlayLootWeapons() { PlaySingle(LootWepons); }
    void PlayLootArtefact() { PlaySingle(LootArtefact); }

    Ref<SoundSource> efxSource;
    Ref<SoundSource> announcer;

    Sound MouseOver, MouseClick, OpenMenu, CloseMenu, Error, IntantiationFailed, StructureSelected;
    Sound LevelComplete, LevelFailed, WaveCleared, TaskComplete, ArmoryResearchCompleted;
    Sound ConnectionEstablished, Disconnected;
    Sound Teleported, Jump, JumpActivating, Respawn, Materialize, ForcePull, ItemSnapped, AutoReload;
    Sound LootMinerals, LootHealth, LootWepons, LootArtefact;

    // Spoken.
    Sound BaseUnderAttack, MinerUnderAttack, Defeat, NotEnoughSupply, NotEnoughMinerals, AttackGroupCreated;
    Sound ForcesUnderAttack;
    /// Shorter, for when it was said not long ago.
    Sound ForcesUnderAttackSecondary;
    /// One for each base.
    std::vector<Sound> baseCapturedClips, baseUnderAttackClips;

    /// For so many seconds the player knows that forces are under attack.
    float changeForcesUnderAttackClipIn = 15;
    /// What `RandomizeSfx` chooses between.
    float lowPitchRange = 0.95f, highPitchRange = 1.05f;

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    bool IsPlaying(const Sound& clip) const;
    void PlayUnlessPlaying(const Sound& clip);
    void PlayInSilence(const Sound& clip);
    void AnnounceForcesAttack();
    void ForgetForcesAttack() { playSecondarySound = false; }

    bool playSecondarySound = false;
    /// Since when each warning rests, in game time.
    std::map<std::string, double> warnings;
};
