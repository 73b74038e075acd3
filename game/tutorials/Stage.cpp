/*
 * Keeps a stack of undoings: `Bring`, `Adopt` and `Show` push closures, and `Clear` runs them from
 * the newest back. The closures hold a `Ref` and test it first, since the thing may have gone by
 * then.
 */
#include "game/tutorials/Stage.h"

#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "game/actors/ZelvorActor.h"

Ref<SceneObject> Stage::Bring(const std::string& name, Vector3 position, Quaternion rotation) {
    const Ref<SceneObject> original = Template(name);
    if (!original)
        return nullptr;
    const Ref<SceneObject> brought = original->Get<NetworkView>()
                                         ? network->Create(name, position, rotation, OwnedBy::Room)
                                         : Create(*original, {.position = position, .rotation = rotation});
    Adopt(brought);
    return brought;
}

void Stage::Adopt(const Ref<SceneObject>& thing) {
    Afterwards([thing] {
        // The fallen lie for a moment, and go by themselves.
        const Ref<ZelvorActor> actor = thing ? thing->Get<ZelvorActor>() : nullptr;
        if (thing && !(actor && actor->talvecRef && actor->IsDead))
            network->Destroy(*thing);
    });
}

void Stage::Show(const Ref<SceneObject>& thing, bool on) {
    // Nothing is noted when the state is already as wanted, so clearing won't flip what this call
    // didn't change.
    if (!thing || thing->IsActiveSelf() == on)
        return;
    thing->SetActive(on);
    Afterwards([thing, on] {
        if (thing)
            thing->SetActive(!on);
    });
}

void Stage::Clear() {
    // An undoing may fail, and must not keep the others from theirs.
    while (!steps.empty()) {
        const std::function<void()> undo = std::move(steps.back());
        // Off the list before it runs: if it throws, the next `Clear` goes on with the rest.
        steps.pop_back();
        undo();
    }
}
