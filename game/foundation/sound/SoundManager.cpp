/*
 * Plays the sounds of the interface and the match on one source and passes announcements on to
 * `speech`. The first manager stays as the shared instance, and later ones remove themselves.
 * Sounds end in PlaySingle, some only after a look at what the source is playing. Voice commands
 * are looked up in a table, except the warning about forces, whose wording depends on a timer.
 */
#include "game/foundation/sound/SoundManager.h"

#include <string_view>

#include "engine/log/Log.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/Decibels.h"
#include "engine/sound/SoundSource.h"
#include "engine/sound/Sounds.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"

namespace {

using Urgency = Speech::Urgency;

// Holds pointers to members rather than sounds, so the table can be constant while each clip is
// read from the manager at the moment it speaks. A command that has one fixed clip needs only a
// row here.
constexpr struct {
    std::string_view name;
    Sound SoundManager::*clip;
    Urgency urgency;
} announcements[] = {
    {"BaseAttack", &SoundManager::BaseUnderAttack, Urgency::Warning},
    {"MinerAttack", &SoundManager::MinerUnderAttack, Urgency::Warning},
    {"Defeat", &SoundManager::Defeat, Urgency::Outcome},
    {"NoSupply", &SoundManager::NotEnoughSupply, Urgency::Advice},
    {"NoMinerals", &SoundManager::NotEnoughMinerals, Urgency::Advice},
    {"AttackGroup", &SoundManager::AttackGroupCreated, Urgency::Advice},
};

}  // namespace

void SoundManager::Describe(ClassOf<SoundManager>& it) {
    it.Field("efxSource", &SoundManager::efxSource);
    it.Field("announcer", &SoundManager::announcer);
    it.Field("changeForcesUnderAttackClipIn", &SoundManager::changeForcesUnderAttackClipIn);
    it.Field("lowPitchRange", &SoundManager::lowPitchRange);
    it.Field("highPitchRange", &SoundManager::highPitchRange);

    it.Field("MouseOver", &SoundManager::MouseOver);
    it.Field("MouseClick", &SoundManager::MouseClick);
    it.Field("OpenMenu", &SoundManager::OpenMenu);
    it.Field("CloseMenu", &SoundManager::CloseMenu);
    it.Field("Error", &SoundManager::Error);
    it.Field("IntantiationFailed", &SoundManager::IntantiationFailed);
    it.Field("StructureSelected", &SoundManager::StructureSelected);
    it.Field("LevelComplete", &SoundManager::LevelComplete);
    it.Field("LevelFailed", &SoundManager::LevelFailed);
    it.Field("WaveCleared", &SoundManager::WaveCleared);
    it.Field("TaskComplete", &SoundManager::TaskComplete);
    it.Field("ArmoryResearchCompleted", &SoundManager::ArmoryResearchCompleted);
    it.Field("ConnectionEstablished", &SoundManager::ConnectionEstablished);
    it.Field("Disconnected", &SoundManager::Disconnected);
    it.Field("Teleported", &SoundManager::Teleported);
    it.Field("Jump", &SoundManager::Jump);
    it.Field("JumpActivating", &SoundManager::JumpActivating);
    it.Field("Respawn", &SoundManager::Respawn);
    it.Field("Materialize", &SoundManager::Materialize);
    it.Field("ForcePull", &SoundManager::ForcePull);
    it.Field("ItemSnapped", &SoundManager::ItemSnapped);
    it.Field("AutoReload", &SoundManager::AutoReload);
    it.Field("LootMinerals", &SoundManager::LootMinerals);
    it.Field("LootHealth", &SoundManager::LootHealth);
    it.Field("LootWepons", &SoundManager::LootWepons);
    it.Field("LootArtefact", &SoundManager::LootArtefact);

    it.Field("BaseUnderAttack", &SoundManager::BaseUnderAttack);
    it.Field("MinerUnderAttack", &SoundManager::MinerUnderAttack);
    it.Field("Defeat", &SoundManager::Defeat);
    it.Field("NotEnoughSupply", &SoundManager::NotEnoughSupply);
    it.Field("NotEnoughMinerals", &SoundManager::NotEnoughMinerals);
    it.Field("AttackGroupCreated", &SoundManager::AttackGroupCreated);
    it.Field("ForcesUnderAttack", &SoundManager::ForcesUnderAttack);
    it.Field("ForcesUnderAttackSecondary", &SoundManager::ForcesUnderAttackSecondary);
    it.Field("baseCapturedClips", &SoundManager::baseCapturedClips);
    it.Field("baseUnderAttackClips", &SoundManager::baseUnderAttackClips);

    // Only these methods can be found by name through the description; the other Play methods are
    // not listed.
    it.Method("PlayButtonMouseOver", &SoundManager::PlayButtonMouseOver);
    it.Method("PlayButtonMouseClick", &SoundManager::PlayButtonMouseClick);
    it.Method("PlayOpenMenu", &SoundManager::PlayOpenMenu);
    it.Method("PlayCloseMenu", &SoundManager::PlayCloseMenu);
    it.Method("PlayError", &SoundManager::PlayError);
    it.Method("PlayTaskComplete", &SoundManager::PlayTaskComplete);
    it.Method("NotValid", &SoundManager::NotValid);
    it.Method("PlayVoice", &SoundManager::PlayVoice);
}

void SoundManager::OnCreated() {
    // Leaves before the lines below, so a second manager neither replaces the first nor persists.
    if (instance) {
        object.Destroy();
        return;
    }
    instance = *this;
    object.Persist();
}

void SoundManager::OnFirstFrame() {
    // Read once, on the first frame: a later change of `playersMuted` isn't picked up here.
    // Without settings the voices stay at 0 decibels, their unchanged level.
    const bool areMuted = AppSettings::instance && AppSettings::instance->playersMuted;
    sounds->mixer.Set("PlayerVoice", areMuted ? SilentDecibels : 0);
}

void SoundManager::OnFrame() {
    // Repeated every frame so that a changed setting takes effect at once. Outside FPSMode the
    // player counts as wearing headphones whatever the setting says, and without settings the last
    // value stays.
    if (const Ref<AppSettings> settings = AppSettings::instance)
        sounds->hasHeadphones = settings->headphones || !settings->FPSMode;
}

void SoundManager::PlaySingle(const Sound& clip) {
    efxSource->Play(clip);
}

void SoundManager::RandomizeSfx(const std::vector<Sound>& clips) {
    const Sound& clip = dice->Pick(clips);
    // Set before the clip starts, and not put back afterwards. With the default range the pitch
    // lies between 0.95 and 1.05.
    efxSource->pitch = dice->Float(lowPitchRange, highPitchRange);
    PlaySingle(clip);
}

void SoundManager::PlayTeleported() {
    // While the jump sound is still playing it stands for the teleport too, as this one would cut
    // it off.
    if (!IsPlaying(Jump))
        PlaySingle(Teleported);
}

void SoundManager::PlayVoice(const std::string& command) {
    // Handled before the table because it has two clips and has to choose between them.
    if (command == "ForcesAttack") {
        AnnounceForcesAttack();
        return;
    }
    for (const auto& [name, clip, urgency] : announcements)
        if (name == command) {
            Announce(this->*clip, urgency);
            return;
        }
    // An unknown command is only logged, and nothing is said.
    LogWarning("The announcer can't say \"" + command + "\"");
}

bool SoundManager::MayWarnOf(const std::string& attack) {
    // A little less than `changeForcesUnderAttackClipIn`, so every other warning of a long fight is short.
    constexpr double Rest = 14;
    const double now = Game::Current()->clock.Now();
    const auto last = warnings.find(attack);
    // A warning given at 100 seconds is refused until 114 and allowed from then on. The search
    // comes first because `[]` would create an entry with time 0 and could silence a new warning
    // early in the game.
    if (last != warnings.end() && now < last->second + Rest)
        return false;
    // Refused calls don't get here, so steady blows can't push the next warning further away.
    warnings[attack] = now;
    return true;
}

void SoundManager::AnnounceForcesAttack() {
    // The full warning was given a short while ago. The short one is added only if nobody is
    // speaking, and otherwise it is dropped, not queued.
    if (playSecondarySound) {
        if (speech->IsSilent())
            Announce(ForcesUnderAttackSecondary, Urgency::Warning);
        return;
    }
    playSecondarySound = true;
    // Counts from the full warning, and the short ones don't extend it. With the default of 15
    // seconds, calls at 0, 14 and 28 seconds ask for the full, the short and the full one again.
    Delay(changeForcesUnderAttackClipIn, &SoundManager::ForgetForcesAttack);
    Announce(ForcesUnderAttack, Urgency::Warning);
}

bool SoundManager::IsPlaying(const Sound& clip) const {
    // Both must hold: a source that plays another clip, or has this one but has stopped, doesn't
    // count.
    return efxSource->IsPlaying() && efxSource->Clip() == clip;
}

void SoundManager::PlayUnlessPlaying(const Sound& clip) {
    // Keeps a repeated call from starting the same clip over, but still cuts off a different one.
    if (!IsPlaying(clip))
        PlaySingle(clip);
}

void SoundManager::PlayInSilence(const Sound& clip) {
    // Gives way to whatever is playing, so moving the pointer across buttons doesn't cut off a
    // click or an error sound.
    if (!efxSource->IsPlaying())
        PlaySingle(clip);
}
