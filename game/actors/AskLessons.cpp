#include "game/actors/AskLessons.h"

#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/tutorials/OnBoardingManager.h"
#include "game/vehicles_ai/unit_ai/TalvecAISystem.h"

namespace AskLessons {

void NoteDamage(ZelvorActor& actor) {
    const Ref<OnBoardingManager> lessons = OnBoardingManager::instance;
    if (!lessons || !actor.IsOnLocalTeam())
        return;
    const GameType type = AppSettings::instance->gameType;
    const bool isFoughtOver = actor.actorNameId == ZelvorActor::ActorNameId::WarpGate &&
                              (type == GameType::Domination || type == GameType::Supremacy);
    if (actor.actorType == ZelvorActor::ActorType::Bot && actor.talvecRef)
        lessons->SpawnNewAlert(actor.talvecRef->HeadTransform->transform.Position() + Vector3::Up,
                               OnBoardingManager::RepairLesson, actor.object);
    else if (actor.actorType == ZelvorActor::ActorType::Structure && !isFoughtOver)
        lessons->SpawnNewAlert(actor.GetPreferredTargetPoint() + Vector3::Up, OnBoardingManager::RepairLesson,
                               actor.object);
}

void NoteDeath(ZelvorCharacter& character) {
    if (OnBoardingManager::instance && (character.isBot || !character.IsMine()) && character.IsOnLocalTeam())
        OnBoardingManager::instance->SpawnNewAlert(character.transform.Position() + Vector3::Up,
                                                   OnBoardingManager::ReviveLesson, character.object);
}

void NoteReturn(ZelvorCharacter& character) {
    if (OnBoardingManager::instance)
        OnBoardingManager::instance->RemoveAlert(character.object);
}

}  // namespace AskLessons
