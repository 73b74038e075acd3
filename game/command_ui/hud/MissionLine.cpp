/*
 * Lends one line of text first to the mission, then to two tips. OnFrame acts only when play
 * begins or ends: either change clears the line and the tips still pending, and a beginning then
 * shows the mission and sets the delays that lead to TellOfWrist and AdviseMining. Each tip puts
 * itself off by a few seconds while the player has no time to read, and ends for good once it has
 * been given.
 */
#include "game/command_ui/hud/MissionLine.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "engine/panels/Text.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/actors/rewards/DropshipParachute.h"
#include "game/command_ui/hud/InterComManager.h"
#include "game/command_ui/menu/StructuresCooldownController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/platform/PlayerGear.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/objects/ZelvorPayload.h"
#include "game/match/results/PlayedLevel.h"
#include "game/tutorials/Lessons.h"
#include "game/tutorials/OnBoardingManager.h"

namespace {

constexpr float ReadingSeconds = 9;
constexpr float AskAgainAfter = 5;
/// In the preferences, once that has been done.
constexpr const char* ToldOfWristKey = "toldOfWrist";

// True only if the map allows extractors, a mineral source lies within reach of the character, and
// no living extractor belongs to the local team. One built by any teammate is enough to make it
// false.
bool CouldMine(const ZelvorCharacter& character) {
    constexpr float Reach = 60;
    return StructuresCooldownController::IsAllowedByMap("MineralExtractor") &&
           MineralSource::Near(character.transform.Position(), Reach) &&
           std::ranges::none_of(livingActors->All(), [](const Ref<ZelvorActor>& actor) {
               return actor->actorNameId == ZelvorActor::ActorNameId::Extractor && actor->IsOnLocalTeam();
           });
}

/// It is gone once it has reached the last base. Until then its clock leaves no time to build.
bool IsPayloadUnderWay() {
    return bool(FindFirst<ZelvorPayload>());
}

}  // namespace

void MissionLine::Describe(ClassOf<MissionLine>& it) {
    it.Field("line", &MissionLine::line);
}

void MissionLine::OnFrame() {
    const Ref<LoadingCompositorManager> loading = LoadingCompositorManager::instance;
    // In a lobby, the match from which one has come is still running for a moment.
    // Lessons say themselves what to do.
    const bool isRunning =
        GameControllerBase::IsRunning() && !Lessons::instance && !(loading && loading->IsVisible());
    // The exchange stores the new state and yields the old one, so all below runs once for each
    // change and not in every frame.
    if (isRunning == std::exchange(wasRunning, isRunning))
        return;
    Hide();
    CancelDelays(&MissionLine::TellOfWrist);
    CancelDelays(&MissionLine::AdviseMining);
    if (!isRunning)
        return;
    constexpr float SecondsToMine = 45;
    Show(PlayedMission());
    // One second after the mission line has gone, at 10 seconds, so that the two don't overlap.
    Delay(ReadingSeconds + 1, &MissionLine::TellOfWrist);
    Delay(SecondsToMine, &MissionLine::AdviseMining);
}

void MissionLine::Show(const std::string& words) {
    line->SetText(words);
    line->object.SetActive(true);
    Delay(ReadingSeconds, &MissionLine::Hide);
}

void MissionLine::Hide() {
    // Hide is also called directly. A delay left over from earlier words would cut the next ones
    // short.
    CancelDelays(&MissionLine::Hide);
    line->object.SetActive(false);
}

void MissionLine::TellOfWrist() {
    if (AppSettings::instance->FPSMode || Saved::Has(ToldOfWristKey))
        return;
    if (!OnBoardingManager::HasTimeToRead())
        return Delay(AskAgainAfter, &MissionLine::TellOfWrist);
    // Written before the wrist is looked at, so that who has already read it is never told in a
    // later match either.
    Saved::Write(ToldOfWristKey, true);
    if (const Ref<InterComManager> wrist = FindFirst<InterComManager>(); wrist && wrist->WasRead())
        return;
    const std::string words = LocalizationManager::GetText("WristTip");
    Show(words);
    // Nobody sees a wrist at a screen.
    playerGear->Changed.Add(*this, [this, words] {
        // The delay may have put other words on the line by then, and those must stay.
        if (line->Get() == words)
            Hide();
    });
}

void MissionLine::AdviseMining() {
    // What heals is told in the same place, and matters more.
    const Ref<OnBoardingManager> lessons = OnBoardingManager::instance;
    auto* const lesson = lessons ? lessons->GetAchivement(OnBoardingManager::MineralLesson) : nullptr;
    if (!lesson || lesson->achieved)
        return;
    const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
    // These only postpone the advice. If CouldMine fails once they have passed, nothing is set
    // again, and the advice is dropped until play next begins.
    if (!me || me->HealthShare() < DropshipParachute::HurtShare || !OnBoardingManager::HasTimeToRead() ||
        IsPayloadUnderWay())
        Delay(AskAgainAfter, &MissionLine::AdviseMining);
    else if (CouldMine(*me)) {
        Show(LocalizationManager::GetText("MineFirst"));
        OnBoardingManager::Count(*lesson);
    }
}
