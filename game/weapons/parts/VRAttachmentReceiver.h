#pragma once

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"

class VRAttachment;
class VRGunHandler;

/// A place on a gun that takes one attachment. Its object stands where that sits.
class VRAttachmentReceiver : public Component {
public:
    static void Describe(ClassOf<VRAttachmentReceiver>& it);

    Ref<VRGunHandler> gunHandler;
    /// Which of the gun's places it is.
    int attachmentId = 0;
    /// Where parts that slide in begin their way, as seen from here.
    Vector3 entryPosition{0, -0.08f, 0};
    /// How near a part has to come.
    float reach = 0.06f;
    Event<> attachEvent, detachEvent;

    /// What sits here, or is on its way in or out.
    Ref<VRAttachment> currentAttachment;
};
