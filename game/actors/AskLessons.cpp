/*
 * Turns what happens to actors into alerts of the `OnBoardingManager`, each tied to the object it
 * is about. Offers place an alert about a metre above that object; later the same object is used
 * to take it away, either as done by this player or as merely gone. The manager is looked up at
 * each call, as there may be none.
 */
#include "game/actors/AskLessons.h"

#include "game/actors/ZelvorCharacter.h"
#include "game/actors/ZelvorStructure.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/tutorials/OnBoardingManager.h"
#include "game/units/TalvecAISystem.h"

namespace AskLessons {

namespace {

void OfferLesson(int lesson, SceneObject& object, float height) {
    if (OnBoardingManager::instance)
        OnBoardingManager::instance->SpawnNewAlert(object.transform.Position() + Vector3::Up * height, lesson,
                                                   object);
}

}  // namespace

// Offers repair for the own side only. A bot with a `talvecRef` gets the alert above its head, a
// structure above its aiming point. A warp gate is left out in modes for bases.
void NoteDamage(ZelvorActor& actor) {
    const Ref<OnBoardingManager> lessons = OnBoardingManager::instance;
    if (!lessons || !actor.IsOnLocalTeam())
        return;
    const bool isFoughtOver = actor.actorNameId == ZelvorActor::ActorNameId::WarpGate && ModeNow().isForBases;
    if (actor.actorType == ZelvorActor::ActorType::Bot && actor.talvecRef)
        lessons->SpawnNewAlert(actor.talvecRef->HeadTransform->transform.Position() + Vector3::Up,
                               OnBoardingManager::RepairLesson, actor.object);
    // A payload counts as one, but nobody can repair it.
    else if (actor.object.Get<ZelvorStructure>() && actor.actorType == ZelvorActor::ActorType::Structure &&
             !isFoughtOver)
        lessons->SpawnNewAlert(actor.GetPreferredTargetPoint() + Vector3::Up, OnBoardingManager::RepairLesson,
                               actor.object);
}

// Nobody can help themselves up, so the own body gets no alert. A bot's does, even if this peer
// owns the bot.
void NoteFallen(ZelvorCharacter& character, SceneObject& body) {
    if (OnBoardingManager::instance && (character.isBot || !character.IsMine()) && character.IsOnLocalTeam())
        OnBoardingManager::instance->SpawnNewAlert(body.transform.Position() + Vector3::Up,
                                                   OnBoardingManager::ReviveLesson, character.object, body);
}

void NoteLandedCrate(SceneObject& crate) {
    OfferLesson(OnBoardingManager::CrateLesson, crate, 1);
}

void NoteReward(SceneObject& reward, bool isFromCrate) {
    OfferLesson(isFromCrate ? OnBoardingManager::DropshipRewardLesson : OnBoardingManager::EnemyRewardLesson,
                reward, 1);
}

void NoteVehicle(SceneObject& vehicle, float height) {
    OfferLesson(OnBoardingManager::DrivingLesson, vehicle, height);
}

void NoteDone(SceneObject& object) {
    if (OnBoardingManager::instance)
        OnBoardingManager::instance->RemoveAlert(object);
}

// Both tests are needed: if my turret strikes last, `KilledById` names me but the attacker is the
// turret, so the alert is dropped, not counted as done.
void NoteOpened(ZelvorActor& actor, const Ref<ZelvorActor>& attacker) {
    const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
    if (me && me->id == actor.KilledById && attacker == me)
        NoteDone(actor.object);
    else
        NoteGone(actor.object);
}

// Counts the lesson directly, without an alert to remove.
void NoteFallenNest(const ZelvorActor& nest) {
    const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
    if (me && me->id == nest.KilledById)
        OnBoardingManager::Count(OnBoardingManager::NestLesson);
}

void NoteGone(SceneObject& object) {
    if (OnBoardingManager::instance)
        OnBoardingManager::instance->DropAlert(object);
}

}  // namespace AskLessons
