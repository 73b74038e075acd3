#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"
#include "engine/time/Routine.h"
#include "game/foundation/sound/Speech.h"

class SoundSource;

/// The voice of the match, beside its hub and a `SoundSource`. It talks a lone player through the level, and
/// tells everybody of bosses, dropships, good shots and the time that is left. Clips that aren't set stay
/// unsaid.
class Comentator : public Component {
public:
    static void Describe(ClassOf<Comentator>& it);

    // ---- For a lone player

    Sound initialExplanation, messageOnVictory, messageOnDefeat;
    /// What is said in the place of `initialExplanation` in the scene of this name.
    struct Introduction {
        std::string scene;
        Sound clip;

        static void Describe(ClassOf<Introduction>& it);
    };
    std::vector<Introduction> introductions;
    /// What is said in the rest before a wave, which counts from 0.
    struct ClipIndex {
        int stageIndex = 0, waveIndex = 0;
        Sound clip;

        static void Describe(ClassOf<ClipIndex>& it);
    };
    std::vector<ClipIndex> messagesOnWaveClear;

    // ---- For everybody

    Sound bossSpawned, bossKilled, dropShipRewardComing;
    std::vector<Sound> goodKill;
    float probCongratulateRegularKill = 0.5f;
    /// For 4, 3, 2 and 1 minutes, and for 30, 10, 5, 4, 3, 2 and 1 seconds.
    std::vector<Sound> alertClips;
    /// By base.
    std::vector<Sound> yourTeamCaptureClips, rivalTeamCaptureClips;
    /// For this player's team, and for the other.
    std::vector<Sound> allBasesOnClips;

    void PlayAlert(int alertIndex) const;
    /// Of the clock that decides the match; said when it passes one of the alerts. To be told in each frame.
    void TellTimeLeft(float seconds);
    void PlayBaseAlert(int team, int gate) const;
    void PlayAllBasesOn(int team) const;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void Say(const Sound& clip, Speech::Urgency urgency) const;
    Routine SayAfterBreath(Sound clip, Speech::Urgency urgency);
    void Introduce();
    void NotifyWaveCleared();
    void NotifyGameEnded();
    void NotifyRewardComing();
    void NotifyBossSpawned();
    void NotifyBossKilled();
    void CongratulateRegularKill();

    Ref<SoundSource> audioSource;
    /// As told in the last frame.
    float secondsLeft = 0;
    /// In game time.
    double nextPraise = 0;
};
