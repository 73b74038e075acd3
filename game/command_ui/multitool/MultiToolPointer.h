/*
 * Switches between three heads of the tip: each activation goes through one loop that turns its
 * own head on and the others off, so no caller has to hide the previous one.
 */
#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/SceneObject.h"

/// The tip of the multitool's beam. Its head tells what the trigger would do.
class MultiToolPointer : public Component {
public:
    static void Describe(ClassOf<MultiToolPointer>& it) {
        it.Field("selector", &MultiToolPointer::selector);
        it.Field("pointer", &MultiToolPointer::pointer);
        it.Field("target", &MultiToolPointer::target);
    }

    Ref<SceneObject> selector, pointer, target;

    void ActivateSelector() { ShowOnly(selector); }
    void ActivatePointer() { ShowOnly(pointer); }
    void ActivateTarget() { ShowOnly(target); }

private:
    void ShowOnly(Ref<SceneObject> shown) {
        // All three have to be set, since each is dereferenced.
        for (const Ref<SceneObject>& head : {selector, pointer, target})
            head->SetActive(head == shown);
    }
};
