/*
 * Adds up frame time since the object was last enabled and, once that exceeds the limit, destroys
 * the object or hides it under another parent.
 */
#include "game/interaction/pool/DestroyIn.h"

void DestroyIn::Describe(ClassOf<DestroyIn>& it) {
    it.Field("seconds", &DestroyIn::seconds);
    it.Field("disableOnly", &DestroyIn::disableOnly);
    it.Field("reParent", &DestroyIn::reParent);
    it.Field("restoreScale", &DestroyIn::restoreScale);
    it.Method("Destroy", &DestroyIn::Destroy);
}

void DestroyIn::OnFrame() {
    elapsedTime += FrameTime();
    if (elapsedTime > seconds)
        Destroy();
}

void DestroyIn::Destroy() {
    // Without a parent to go to, the object is destroyed even if `disableOnly` is set.
    if (!disableOnly || !reParent)
        return object.Destroy();
    object.SetParent(reParent);
    if (restoreScale != Vector3::Zero)
        transform.SetLocalScale(restoreScale);
    object.SetActive(false);
}
