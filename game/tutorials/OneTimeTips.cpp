/*
 * Each late frame picks at most one tip from the list, makes its line visible and hides the
 * others, and after seven seconds of display counts its lesson in the `OnBoardingManager`. The
 * predicates at the top each test the state of the match for one such moment, and the `Moments`
 * table ties them to lesson ids. `Due` joins that table with the manager's record of what is
 * learned. `shown` carries the choice from frame to frame, so a tip once begun no longer depends
 * on its moment.
 */
#include "game/tutorials/OneTimeTips.h"

#include <algorithm>
#include <array>

#include "engine/objects/Find.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/rewards/DropshipCaller.h"
#include "game/actors/rewards/DropshipParachute.h"
#include "game/actors/visuals/Floating.h"
#include "game/command_ui/menu/StructuresCooldownController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/modes/objects/ZelvorPayload.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/tutorials/Lessons.h"
#include "game/tutorials/OnBoardingManager.h"
#include "game/units/TalvecAISystem.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

using Manager = OnBoardingManager;

/// What it would shove.
bool IsAnyoneClose(Vector3 feet) {
    constexpr float Close = 9;
    return std::ranges::any_of(livingActors->OthersWithin(GameControllerBase::MyTeam(), feet, Close),
                               [](const Ref<ZelvorActor>& other) { return bool(other->talvecRef); });
}

// The tests on the rig come first, so the search through the actors runs only when the other hand
// is empty and the player is on foot.
bool CanThrowShield() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    return rig.energyShieldEnabled && !rig.isOnVehicle && !rig.SecondaryHand()->heldItem &&
           IsAnyoneClose(rig.transform.Position());
}

bool HoldsSpentLauncher() {
    constexpr int RocketForge = 0;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // Either hand counts. An empty hand, or one with another item, yields a null gun and so never
    // brings the tip.
    return !AskPlayer::HasResearched(RocketForge) &&
           std::ranges::any_of(std::array{rig.LeftHand, rig.RightHand}, [](const Ref<VRInteractor>& hand) {
               const Ref<VRGunHandler> gun = hand->heldItem && hand->heldItem->itemId == "AK9"
                                                 ? hand->heldItem->object.Get<VRGunHandler>()
                                                 : nullptr;
               return gun && gun->BulletsLeft() <= 0;
           });
}

/// The others go from base to base, and the army has to come along.
bool LeavesUnitsBehind() {
    const Ref<GameControllerProtect> mode = GameControllerBase::instance->object.Get<GameControllerProtect>();
    // One unit alone gives a count of 1 and no tip; from two on there is something to lead as a
    // group.
    return mode && mode->waitingForPlayers &&
           std::ranges::count_if(livingActors->All(), [](const Ref<ZelvorActor>& actor) {
               return actor->talvecRef && actor->IsOnLocalTeam();
           }) > 1;
}

/// What follows since the start leaves the bases, which are still to be held.
bool TakesGuardsAlong() {
    constexpr float OnTheWay = 30;
    const GameControllerBase& hub = *GameControllerBase::instance;
    const Ref<GameControllerProtect> mode = hub.object.Get<GameControllerProtect>();
    const Ref<ZelvorCharacter> self = ZelvorCharacter::Local();
    const Vector3 feet = ZelvorPlayerController::instance->transform.Position();
    // A gate that no longer exists counts as left behind. With one gate 40 away and another 25
    // away the player is still at a base, since 25 is not beyond 30.
    const auto isLeft = [&](const Ref<ZelvorActor>& gate) {
        return !gate || Distance(gate->transform.Position(), feet) > OnTheWay;
    };
    // The test for an empty list is needed because `all_of` is true for no gates at all, which
    // would bring the tip in levels without bases.
    return self && !hub.warpGates.empty() && std::ranges::all_of(hub.warpGates, isLeft) &&
           !(mode && mode->waitingForPlayers) &&
           std::ranges::any_of(livingActors->All(), [&](const Ref<ZelvorActor>& actor) {
               return actor->talvecRef && actor->talvecRef->CurrentFollowTarget.Get() == &self->object;
           });
}

bool IsHurtWhereCratesCome() {
    const Ref<ZelvorCharacter> self = ZelvorCharacter::Local();
    const Ref<DropshipCaller> ships = GameControllerBase::instance->object.Get<DropshipCaller>();
    // The threshold is the one of `DropshipParachute`, so a change there moves this tip too.
    return self && !self->IsDead && self->HealthShare() < DropshipParachute::HurtShare && ships &&
           ships->BringsCratesNear(self->transform.Position());
}

bool HoardsMinerals() {
    constexpr float Plenty = 900, MoreThanAtFirst = 1.5f;
    const GameControllerBase& hub = *GameControllerBase::instance;
    const StructureData* const turret = AppSettings::instance->structuresConfig.FindByName("Turret");
    // The larger bound rules: a start with 500 gives 750, so 900 is needed, while a start with 800
    // asks for 1200. Without a turret in the configuration the tip stays away.
    return turret &&
           hub.availableResources() >= std::max(Plenty, MoreThanAtFirst * hub.GetInitialResources(false)) &&
           StructuresCooldownController::IsAllowedByMap(turret->name) &&
           !StructuresCooldownController::LacksSupply(*turret) &&
           // Its clock leaves no time to build before the last base.
           !FindFirst<ZelvorPayload>();
}

/// When the tip for a lesson helps.
struct Moment {
    int lesson;
    bool (*isNow)();
    /// What it costs to hear it too late is little, and whoever fights has no eyes for it.
    bool canWait = true;
};
// The order here has no effect on which tip goes first; that is decided by the order of `tips`. A
// new tip needs a row here, or `Due` passes over it.
constexpr Moment Moments[] = {
    {Manager::ShieldLesson, CanThrowShield, false},  {Manager::LauncherLesson, HoldsSpentLauncher, false},
    {Manager::HealingLesson, IsHurtWhereCratesCome}, {Manager::GroupLesson, LeavesUnitsBehind},
    {Manager::StayLesson, TakesGuardsAlong},         {Manager::SpendingLesson, HoardsMinerals}};

/// Null when there is none.
const Moment* MomentFor(int lesson) {
    const auto* const moment = std::ranges::find(Moments, lesson, &Moment::lesson);
    return moment == std::end(Moments) ? nullptr : moment;
}

}  // namespace

void OneTimeTips::Tip::Describe(ClassOf<Tip>& it) {
    it.Field("lesson", &Tip::lesson);
    it.Field("line", &Tip::line);
    it.Field("inHeadset", &Tip::inHeadset);
}

void OneTimeTips::Describe(ClassOf<OneTimeTips>& it) {
    it.Field("tips", &OneTimeTips::tips);
    it.Field("errand", &OneTimeTips::errand);
}

void OneTimeTips::OnFirstFrame() {
    // Such a tip would be skipped in silence by `Due`, so it is reported once at the start.
    // Without a manager no tip is told at all, and the lesson can't be looked up.
    for (const Tip& tip : tips)
        if (!MomentFor(tip.lesson) || (Manager::instance && !Manager::instance->GetAchivement(tip.lesson)))
            LogError(Path() + ": the tip for lesson " + std::to_string(tip.lesson) +
                     " would never be told. It needs a row in the template \"Onboarding\", and a moment in "
                     "OneTimeTips.cpp.");
    // A shield thrown without any tip counts as well, so whoever finds it out alone isn't told
    // later.
    ZelvorPlayerController::instance->ShieldCreated.Add(*this, [] { Manager::Count(Manager::ShieldLesson); });
}

void OneTimeTips::OnLateFrame() {
    constexpr float SecondsToRead = 7;
    // While this is null, `shown` and `secondsShown` keep their values: a tip interrupted after 4
    // seconds needs only 3 more when it comes back.
    const Tip* const due = Due();
    // Hints that come in between, such as that of a wound, don't have it begin anew.
    if (due && std::exchange(shown, due) != due)
        secondsShown = 0;
    // Runs even when nothing is due, since that is what hides the last tip. A tip without a
    // version for the headset shows its ordinary line there too.
    for (const Tip& tip : tips) {
        const bool takesOther = tip.inHeadset && !AskPlayer::PlaysOnScreen();
        tip.line->SetActive(&tip == due && !takesOther);
        if (tip.inHeadset)
            tip.inHeadset->SetActive(&tip == due && takesOther);
    }
    // The clock runs only while a tip is due. Clearing `shown` ends its exemption in `Due`, so if
    // the lesson wants more than one time, its moment must hold again and the seven seconds start
    // from zero.
    if (due && (secondsShown += FrameTime()) >= SecondsToRead) {
        Manager::Count(due->lesson);
        shown = nullptr;
    }
}

// The result points into `tips` and is kept in `shown` across frames, so the list must not grow or
// shrink once tips are being told.
const OneTimeTips::Tip* OneTimeTips::Due() const {
    if (!Manager::instance || Lessons::instance || !GameControllerBase::IsRunning() ||
        !AskPlayer::MayFire() || ZelvorPlayerController::instance->isOnVehicle || IsViewerAbove() ||
        IsOtherHintShown())
        return nullptr;
    const bool hasTime = Manager::HasTimeToRead();
    // The first match in the list wins, so an earlier tip that comes due displaces the one on
    // display. The one on display skips the test of its moment, but still goes as soon as its
    // lesson is learned.
    const auto due = std::ranges::find_if(tips, [&](const Tip& tip) {
        const auto* const lesson = Manager::instance->GetAchivement(tip.lesson);
        const Moment* const moment = MomentFor(tip.lesson);
        // The alien that it is about may be dead before it has been read.
        return lesson && !lesson->achieved && moment &&
               (&tip == shown || ((hasTime || !moment->canWait) && moment->isNow()));
    });
    return due == tips.end() ? nullptr : &*due;
}

bool OneTimeTips::IsOtherHintShown() const {
    // The tips' own lines are left out, or a tip would silence itself in the frame after it
    // appears.
    return std::ranges::any_of(object.Children(), [&](const Ref<SceneObject>& hint) {
        return hint != errand && hint->IsActiveSelf() && std::ranges::none_of(tips, [&](const Tip& tip) {
                   return tip.line == hint || tip.inHeadset == hint;
               });
    });
}
