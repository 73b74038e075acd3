#include <algorithm>

#include "engine/network/Network.h"
#include "engine/paths/Agent.h"
#include "game/actors/AskMatch.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/menu/ContextualUIEditActor.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/modes/GameControllerSurvival.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/tutorials/ControlHint.h"
#include "game/tutorials/LessonGuide.h"
#include "game/tutorials/ReloadIndicatorController.h"
#include "game/tutorials/first_battle/SurvivalIntroController.h"
#include "game/units/TalvecAIEventsManager.h"
#include "game/units/TalvecAISystem.h"

namespace {

using Controls::Deed;

constexpr const char* DroidTemplate = "CombatDroid";

}  // namespace

Routine SurvivalIntroController::HoldMultitool() {
    assistant->goal.reset();
    co_await Until([] { return Learner().HoldsMultitool(); });
}

Routine SurvivalIntroController::MakeCompanion() {
    Ref<TalvecAISystem> marked;
    // It looks like a droid, too: it goes ahead, so that it doesn't come between.
    Lead(*Mode().stages[2]->mainBase);
    const ContextualUIController& menu = *Learner().contextualUIController;
    PointOut(menu.UnitPage().object.FindChild("Orders/Follow me"));
    const Ref<SceneObject> arrows = stage.Bring("Reload indicator", {});
    const auto follows = [](const TalvecAISystem& droid) {
        return droid.BehaviorRef == UnitTuning::CurrentBehavior::Companion && droid.CurrentFollowTarget &&
               !droid.TalvecEventsManagerComponent->GuardedPosition();
    };
    for (;; co_await NextFrame()) {
        const Ref<TalvecAISystem> droid = Droid();
        // A new one gets its feet on the ground first.
        if (!droid || !droid->m_NavMeshAgent || !droid->m_NavMeshAgent->IsOnGround())
            continue;
        if (follows(*droid))
            co_return;
        if (std::exchange(marked, droid) != droid) {
            Mark(droid->object, "droid", 2.6f);
            CallIntoView(*droid);
        }
        LetStandStill(*droid);
        const bool isSelected = std::ranges::count(Learner().selectedUnits, Ref<ZelvorActor>(*droid)) > 0;
        Tell(isSelected ? "LessonOrder" : "LessonDroid");
        // It comes back with the droid's orders. Until then it would hold the view at a flat screen, and hide
        // what a headset shows at the hands.
        if (!isSelected && Learner().contextualUIOpen)
            Learner().CloseContextualUI(false);
        // In a headset it opens on the other hand, which may hang out of sight.
        const bool isMenuAside = isSelected && !AppSettings::instance->FPSMode && Learner().contextualUIOpen;
        arrows->Get<ReloadIndicatorController>()->LeadTo(isMenuAside ? menu.canvas : nullptr,
                                                         Learner().MainHand());
        if (!Learner().HoldsMultitool())
            ControlHint::Show(Deed::HandMenu, "MultiLongName");
        else if (!isSelected)
            ControlHint::Show(Deed::Fire, "HintSelect");
        else
            ControlHint::Hide();
    }
}

void SurvivalIntroController::CallIntoView(TalvecAISystem& droid) {
    constexpr float Near = 2.5f, Far = 12, InView = 25;
    const Vector3 way = droid.transform.Position() - FeetOfLearner();
    const Vector3 gaze = Learner().centerEyeAnchor->transform.Forward().Flat();
    const bool isInView = way.Length() > Near && way.Length() < Far && Angle(gaze, way.Flat()) < InView;
    TalvecAIEventsManager& orders = *droid.TalvecEventsManagerComponent;
    orders.ChangeWanderType(UnitTuning::WanderType::Stationary);
    droid.CurrentMovementState = UnitTuning::MovementState::Run;
    droid.m_NavMeshAgent->ResetPath();
    if (const auto place = isInView ? std::nullopt : FreeGroundAhead())
        orders.HeadFor(*place);
}

void SurvivalIntroController::LetStandStill(TalvecAISystem& droid) {
    Agent& legs = *droid.m_NavMeshAgent;
    const bool isOnItsWay = legs.HasPath() && legs.RemainingDistance() > legs.stoppingDistance + 0.1f;
    if (isOnItsWay || legs.IsStopped())
        return;
    // Units step out of the way of whoever looks at them, and this one is to be aimed at.
    droid.TalvecEventsManagerComponent->StopFollowing();
    stage.Afterwards([droid = Ref<TalvecAISystem>(droid)] {
        if (droid)
            droid->TalvecEventsManagerComponent->ResumeFollowing();
    });
}

Routine SurvivalIntroController::BuildACombatDroid() {
    assistant->goal.reset();
    co_await Build(DroidTemplate);
    ControlHint::Hide();
    // It will run at the first alien, or follow its player out of sight, and nobody would know what the
    // minerals have bought.
    constexpr double FirstSight = 3;
    if (lastBuilt)
        Mark(lastBuilt, "droid", 2.6f);
    Tell("LessonBuilt");
    const Clock& clock = Game::Current()->clock;
    for (const double end = clock.Now() + FirstSight; clock.Now() < end; co_await NextFrame())
        if (const Ref<TalvecAISystem> droid = lastBuilt ? lastBuilt->Get<TalvecAISystem>() : nullptr;
            droid && droid->m_NavMeshAgent && droid->m_NavMeshAgent->IsOnGround())
            LetStandStill(*droid);
}

Ref<TalvecAISystem> SurvivalIntroController::Droid() {
    if (rewardBot && !rewardBot->IsDead)
        return rewardBot;
    for (const Ref<ZelvorActor>& actor : livingActors->All())
        if (IsOwnUnit(*actor))
            return rewardBot = actor->talvecRef;
    // Who has just left the battle needs none.
    const Ref<ZelvorCharacter> player = ZelvorCharacter::Local();
    if (!player)
        return nullptr;
    const Ref<SceneObject> made =
        network->Create(DroidTemplate, assistant->transform.Position(), assistant->transform.Rotation());
    rewardBot = made->Get<TalvecAISystem>();
    rewardBot->actorSupply = 0;
    AskMatch::SetUpStructure(*rewardBot, player->teamId);
    network->Create("MaterializeSFX", made->transform.Position(), {});
    return rewardBot;
}
