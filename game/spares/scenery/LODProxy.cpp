/*
 * Each frame measures how far the main camera is and, when a limit is crossed, flips `hidden`,
 * swaps the two lists and plays the sound for that change. The first frame decides by the mode
 * whether it runs at all. Neither list is touched before the first crossing, so a scene must start
 * out as if the eyes were near.
 */
#include "game/spares/scenery/LODProxy.h"

#include "engine/panels/Group.h"
#include "engine/scenery/Camera.h"
#include "engine/sound/Sounds.h"
#include "game/foundation/settings/ModeTraits.h"

namespace {

void ShowByProxy(const std::vector<Ref<SceneObject>>& objects, bool shown) {
    for (const Ref<SceneObject>& object : objects)
        if (const Ref<Group> group = object->Get<Group>())
            group->SetAlpha(shown ? 1 : 0);
        else
            object->SetActive(shown);
}

}  // namespace

void LODProxy::Describe(ClassOf<LODProxy>& it) {
    it.Field("objects", &LODProxy::objects);
    it.Field("objectsInverse", &LODProxy::objectsInverse);
    it.Field("clipOnEnable", &LODProxy::clipOnEnable);
    it.Field("clipOnDisable", &LODProxy::clipOnDisable);
    it.Field("distance", &LODProxy::distance);
    it.Field("forceEnable", &LODProxy::forceEnable);
}

void LODProxy::OnFirstFrame() {
    SetEnabled(forceEnable || ModeNow().IsVersus() || ModeNow().isForBases);
}

void LODProxy::OnFrame() {
    const Ref<Camera> eyes = Camera::Main();
    if (!eyes)
        return;
    const float away = Distance(eyes->transform.Position(), transform.Position());
    // The gap between the limits keeps things from flickering for eyes at the edge: with a
    // distance of 10 they hide beyond 11 and show again under 9.
    if (hidden ? away >= distance - 1 : away <= distance + 1)
        return;
    hidden = !hidden;
    ShowByProxy(objects, !hidden);
    ShowByProxy(objectsInverse, hidden);
    if (const Sound& clip = hidden ? clipOnDisable : clipOnEnable; !clip.IsNone())
        sounds->PlayAt(clip, transform.Position(), 0.5f);
}
