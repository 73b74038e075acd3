/*
 * Hangs a handle made from a template on the middle of a fallen body and ties it to that
 * character's player. It is destroyed by the character's `RespawnEvent` or by `TakeOffBodyOf`.
 */
#include "game/player/avatar/DeadCharacter.h"

#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "game/actors/AskLessons.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/player/avatar/RagdollPlayerController.h"
#include "game/player/avatar/VisualStatus.h"

void DeadCharacter::PutOnBodyOf(ZelvorCharacter& character) {
    const Ref<VisualStatus> status = character.object.Get<VisualStatus>();
    const Ref<ControllablePlayerActor> player = character.object.Get<ControllablePlayerActor>();
    // A body that already has a handle is left as it is, so calling this twice doesn't add a
    // second one.
    if (!status->avatar || !player || status->avatar->GetBelow<DeadCharacter>())
        return;
    const Ref<SceneObject> middle = status->avatar->Get<RagdollPlayerController>()->tutorialAlertTransform;
    const Ref<SceneObject> handle = Create(*Template("Dead character"), {.parent = middle});
    handle->transform.SetLocalPlace({}, {}, Vector3::One);
    DeadCharacter& dead = *handle->Get<DeadCharacter>();
    // Must be set before anyone points at the handle, since its overrides pass straight on to
    // `baseActor`.
    dead.baseActor = player;
    dead.thisActor = character;
    dead.playerVisualStatus = status;
    dead.isDeadCharacter = true;
    character.RespawnEvent.Add(*handle, &SceneObject::Destroy);
    AskLessons::NoteFallen(character, *handle);
}

void DeadCharacter::TakeOffBodyOf(ZelvorCharacter& character) {
    const Ref<SceneObject> body = character.object.Get<VisualStatus>()->avatar;
    // Without a body or a handle there is nothing to do.
    if (const Ref<DeadCharacter> dead = body ? body->GetBelow<DeadCharacter>() : nullptr)
        dead->object.Destroy();
}
