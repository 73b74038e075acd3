#pragma once

#include "engine/network/NetworkView.h"

/// Lets an object that only this peer has, such as a tracked hand, stand for a networked one in a
/// `NetworkReference`. Kept for avatars without a body, as `AvatarCameraRigSync`.
class PhotonViewLink : public Component {
public:
    static void Describe(ClassOf<PhotonViewLink>& it) { it.Field("linkedView", &PhotonViewLink::linkedView); }

    Ref<NetworkView> linkedView;
};
