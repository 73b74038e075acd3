#include <algorithm>

#include "engine/objects/Create.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "game/actors/LivingActors.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/JetPack.h"
#include "game/player/movement/RigTravel.h"
#include "game/tutorials/ControlHint.h"
#include "game/tutorials/JetPackArcTutorial.h"
#include "game/tutorials/LessonGuide.h"
#include "game/tutorials/first_battle/SurvivalIntroController.h"
#include "game/units/TalvecAISystem.h"

namespace {

using Controls::Deed;

}  // namespace

Routine SurvivalIntroController::Cross() {
    constexpr int Patience = 3;
    // The robot waits beside the bridge, not before who jumps off it.
    const Transform& edge = jumpStart->transform;
    const Quaternion across =
        Quaternion::Look((jetPackDestination->transform.Position() - edge.Position()).Flat());
    Lead(edge.Position() + across * Vector3(-4, 0, -5));
    fallsIntoGap = 0;
    hasJumped = false;
    if (CanJump()) {
        // First to the edge: from farther away no jump gets across.
        const Ref<SceneObject> edgeMark = Mark(jumpStart, "flag", 1.5f);
        const Ref<SceneObject> farMark = Mark(jetPackDestination, "flag", 1.5f);
        const Ref<SceneObject> arc = stage.Bring("Jump arc", {});
        arc->Get<JetPackArcTutorial>()->teleportDestination = jetPackDestination;
        for (; !IsAcross() && fallsIntoGap < Patience; co_await NextFrame()) {
            const bool isInReach =
                Learner().isJumping ||
                JetPackArcTutorial::LaunchTo(FeetOfLearner(), jetPackDestination->transform.Position())
                        .Length() > 0;
            edgeMark->SetActive(!isInReach);
            farMark->SetActive(isInReach);
            arc->SetActive(isInReach);
            if (isInReach)
                ControlHint::Show(Deed::Fly, "HintHoldToJump");
            else
                ControlHint::Show(Deed::Walk, "HintWalk");
        }
    }
    if (!IsAcross())
        BringAcross(true);
}

void SurvivalIntroController::CatchFall() {
    const float floor =
        std::min(jumpStart->transform.Position().y, jetPackDestination->transform.Position().y);
    hasJumped = hasJumped || Learner().isJumping;
    // Who is on the way again needs no word about the last attempt.
    if (currentStep == StepOf(Jump) && Learner().isJumping)
        Tell("");
    if (Learner().IsDead() || FeetOfLearner().y > floor - depthOfFall)
        return;
    // No way leads out of there, and the river looks like one only from above. The start is far away by then.
    Learner().object.Get<JetPack>()->ForceLand();
    Learner().MovePlayerTo((currentStep <= StepOf(Jump) ? jumpStart : startsAcross.front())->transform);
    if (currentStep != StepOf(Jump))
        return;
    ++fallsIntoGap;
    // Who has just walked over the edge hasn't aimed at all.
    if (std::exchange(hasJumped, false))
        Tell("LessonTryAgain", letsTryAgain);
}

bool SurvivalIntroController::IsAcross() const {
    // Whoever stands beyond the middle has landed on the far part of the bridge.
    constexpr float Middle = 0.5f, LowerThanGoal = 1;
    const Vector3 start = jumpStart->transform.Position(), goal = jetPackDestination->transform.Position();
    const Vector3 way = (goal - start).Flat(), gone = (FeetOfLearner() - start).Flat();
    return !Learner().isJumping && Dot(gone, way.Normalized()) > way.Length() * Middle &&
           FeetOfLearner().y > goal.y - LowerThanGoal;
}

void SurvivalIntroController::BringAcross(bool withPlayer) {
    const Transform& goal = jetPackDestination->transform;
    if (withPlayer)
        Learner().MovePlayerTo(goal);
    for (const Ref<ZelvorActor>& actor : livingActors->All())
        if (IsOwnUnit(*actor) && actor->talvecRef->m_NavMeshAgent)
            actor->talvecRef->m_NavMeshAgent->Warp(goal.Position());
    assistant->Catch();
}

Routine SurvivalIntroController::ClimbATower() {
    constexpr float InReach = 20;
    const auto distance = [](const Ref<SceneObject>& deck) {
        return Distance(FeetOfLearner(), deck->transform.Position());
    };
    // One that stands in view is better than a nearer one behind.
    const auto effort = [&](const Ref<SceneObject>& deck) {
        constexpr float MetresADegree = 0.1f;
        const Vector3 way = (deck->transform.Position() - FeetOfLearner()).Flat();
        return distance(deck) +
               MetresADegree * Angle(Learner().centerEyeAnchor->transform.Forward().Flat(), way);
    };
    // The arc that one jumps along locks onto a deck, and lifts those who don't jump too.
    if (!Controls::For(Deed::Fly)) {
        Learner().MovePlayerTo(towers.front()->transform);
        co_return;
    }
    for (Ref<SceneObject> marked, mark; !IsOnTower(); co_await NextFrame()) {
        const Ref<SceneObject> nearest = *std::ranges::min_element(towers, {}, effort);
        if (IsRightBelow(*nearest)) {
            marked = nullptr;
            if (mark)
                mark->Destroy();
            co_await StepBackFrom(nearest);
            continue;
        }
        if (std::exchange(marked, nearest) != nearest) {
            if (mark)
                mark->Destroy();
            mark = Mark(nearest, "tower", 2.5f);
        }
        if (!RigTravel::Teleports() && distance(nearest) < InReach)
            ShowControl();
        else
            ShowHowToWalk();
    }
}

bool SurvivalIntroController::IsRightBelow(const SceneObject& deck) {
    // From so near, the top is too steep overhead to aim at.
    constexpr float Beside = 3.5f, Lower = 2;
    const Vector3 way = deck.transform.Position() - FeetOfLearner();
    return way.Flat().Length() < Beside && way.y > Lower;
}

Routine SurvivalIntroController::StepBackFrom(Ref<SceneObject> deck) {
    constexpr float Enough = 6, Away = 7.5f, Room = 2, Height = 1.5f;
    const Vector3 foot =
        deck->transform.Position() + Vector3::Up * (FeetOfLearner().y - deck->transform.Position().y);
    const Vector3 back = (FeetOfLearner() - foot).Flat().Normalized();
    std::optional<Vector3> place;
    for (const float turn : {0, 60, -60, 120, -120, 180})
        if (!place)
            place = Paths::instance->NearestPoint(foot + Quaternion::Euler(0, turn, 0) * back * Away, Room);
    const Ref<SceneObject> site = CreateEmpty("Way back", {.position = place.value_or(foot)});
    stage.Adopt(site);
    Mark(site, "flag", Height);
    Tell("LessonStepBack");
    ShowHowToWalk();
    // Who has got up there all the same needn't go back.
    co_await Until([=, this] { return IsOnTower() || (FeetOfLearner() - foot).Flat().Length() > Enough; });
    site->Destroy();
    Tell("");
}

bool SurvivalIntroController::IsOnTower() const {
    constexpr float OnDeck = 2, Below = 1;
    // A flight may lead over it, and down on the other side.
    return !Learner().isJumping && std::ranges::any_of(towers, [](const Ref<SceneObject>& deck) {
        const Vector3 way = FeetOfLearner() - deck->transform.Position();
        return way.Flat().Length() < OnDeck && way.y > -Below;
    });
}
