/*
 * Runs the scene in which the player leaves the ship. OnFirstFrame places them in the hold and
 * starts Welcome, which opens the door, draws the ways, speaks, and sends the ship off once they
 * are far enough from it; Remind then follows on its own. Meanwhile OnFrame watches for the
 * arrival at pathEnd, which sets hasArrived and leaves it to IntroManager to end the intro. The
 * walkable ground is baked anew as the ramp comes down and after the ship has gone.
 */
#include "game/tutorials/arrival/GameControllerIntroScene.h"

#include <algorithm>

#include "engine/paths/WalkArea.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/rewards/LandedDropship.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/Speech.h"
#include "game/match/modes/objects/DrawnWay.h"
#include "game/menu/MainMenuController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/player/movement/RigTravel.h"
#include "game/tutorials/arrival/IntroManager.h"

namespace {

float DistanceOfPlayer(const SceneObject& from) {
    const Vector3 feet = RigTravel::Feet(*ZelvorPlayerController::instance);
    // Measured along the floor, so a difference in height, as on a ramp, doesn't count.
    return (feet - from.transform.Position()).Flat().Length();
}

}  // namespace

void GameControllerIntroScene::Describe(ClassOf<GameControllerIntroScene>& it) {
    it.Field("playerInitialPosition", &GameControllerIntroScene::playerInitialPosition);
    it.Field("dropship", &GameControllerIntroScene::dropship);
    it.Field("dropshipDistance", &GameControllerIntroScene::dropshipDistance);
    it.Field("startPoint", &GameControllerIntroScene::startPoint);
    it.Field("pathEnd", &GameControllerIntroScene::pathEnd);
    it.Field("trainingStart", &GameControllerIntroScene::trainingStart);
    it.Field("trainingEnd", &GameControllerIntroScene::trainingEnd);
    it.Field("pathTrail", &GameControllerIntroScene::pathTrail);
    it.Field("trainingTrail", &GameControllerIntroScene::trainingTrail);
    it.Field("aiAssistant", &GameControllerIntroScene::aiAssistant);
    it.Field("WelcomeClip", &GameControllerIntroScene::WelcomeClip);
    it.Field("TrainingReminder", &GameControllerIntroScene::TrainingReminder);
    it.Field("counterPlayerNotInTraining", &GameControllerIntroScene::counterPlayerNotInTraining);
}

void GameControllerIntroScene::OnFirstFrame() {
    // With the floor of the hold.
    IntroManager::instance->ways->Bake();
    ZelvorPlayerController::instance->MovePlayerTo(playerInitialPosition->transform);
    LetLookAround(true);
    Start(Welcome());
}

void GameControllerIntroScene::OnFrame() {
    constexpr float NearEnough = 3.5f;
    // hasArrived is set once and never cleared, so EndIntro with its door and timer is called just
    // once.
    if (hasArrived || DistanceOfPlayer(*pathEnd) > NearEnough)
        return;
    hasArrived = true;
    LetLookAround(false);
    if (AppSettings::instance->FPSMode)
        Start(StepUpToThePanels());
    pathTrail->Hide();
    trainingTrail->Hide();
    IntroManager::instance->EndIntro();
}

Routine GameControllerIntroScene::Welcome() {
    constexpr float FirstLook = 0.4f, UntilTheRampIsDown = 2, UntilItIsOut = 20;
    MainMenuController::instance->SetCampaign();
    co_await Seconds(FirstLook);
    dropship->OpenDoor();
    pathTrail->Show({.lastBase = startPoint, .base = pathEnd, .hasSign = true});
    trainingTrail->Show({.lastBase = trainingStart, .base = trainingEnd});
    co_await Seconds(UntilTheRampIsDown);
    // The bake in OnFirstFrame came before the ramp was down, so the way over it has to be added
    // now.
    IntroManager::instance->ways->Bake();
    speech->Say(*aiAssistant, WelcomeClip, Speech::Urgency::Warning);
    // There is no time limit: a player who stays in the hold keeps the ship at the dock.
    co_await Until([this] { return DistanceOfPlayer(dropship->object) > dropshipDistance; });
    dropship->BackToSpace();
    // Runs beside Welcome, which still has twenty seconds to wait before its last bake.
    Start(Remind());
    co_await Seconds(UntilItIsOut);
    IntroManager::instance->ways->Bake();
}

Routine GameControllerIntroScene::Remind() {
    constexpr int MostReminders = 2;
    for (int spoken = 0; spoken < MostReminders; ++spoken) {
        co_await Seconds(counterPlayerNotInTraining);
        // Asked after the wait, so arriving during it silences the reminder. With 45 seconds they
        // come 45 and 90 seconds after the ship is sent off.
        if (hasArrived)
            co_return;
        speech->Say(*aiAssistant, TrainingReminder, Speech::Urgency::Warning);
    }
}

Routine GameControllerIntroScene::StepUpToThePanels() {
    // Shorter than the three seconds after which IntroManager unloads this scene, so the steps are
    // done by then.
    constexpr float StepSeconds = 0.9f;
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Vector3 start = RigTravel::Feet(rig), end = pathEnd->transform.Position();
    const Quaternion before = rig.transform.Rotation() * RigTravel::Heading(rig);
    rig.object.GetBelow<FPSController>(Inactive::Include)->LookAhead();
    for (float share = 0; share < 1;) {
        // Capped at 1, so the last step lands exactly on pathEnd whatever the frame time.
        share = std::min(share + FrameTime() / StepSeconds, 1.0f);
        // Slow at both ends: a quarter of the time covers about 0.16 of the way, half of it 0.5.
        const float eased = share * share * (3 - 2 * share);
        RigTravel::StandFacing(rig, start + (end - start) * eased,
                               Slerp(before, pathEnd->transform.Rotation(), eased));
        co_await NextFrame();
    }
}

void GameControllerIntroScene::LetLookAround(bool freely) const {
    ZelvorPlayerController::instance->object.GetBelow<FPSController>(Inactive::Include)
        ->SetUIinFront(!freely);
}
