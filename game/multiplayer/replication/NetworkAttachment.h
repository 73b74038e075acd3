#pragma once

#include <map>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"

/// Lets a `NetworkReference` name this object, and all below it, though it has no network view.
class NetworkAttachment : public Component {
public:
    static void Describe(ClassOf<NetworkAttachment>& it);

    /// Set by the template or the scene: above 0, and that of no other living attachment.
    int id = 0;

    static Ref<NetworkAttachment> Find(int id);

private:
    void OnCreated() override;

    /// An entry reads none once its attachment is gone, and that frees its id.
    static inline PerGame<std::map<int, Ref<NetworkAttachment>>> ids;
};
