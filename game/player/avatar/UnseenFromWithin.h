#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class Drawn;

/// Players and bots walk through each other. To whoever looks out of this character's body, neither that nor
/// what it carries is there.
class UnseenFromWithin : public Component {
public:
    static void Describe(ClassOf<UnseenFromWithin>& it) { it.Field("head", &UnseenFromWithin::head); }

    Ref<SceneObject> head;

private:
    void OnLateFrame() override;

    bool IsInTheWay() const;

    /// What it has switched off.
    std::vector<Ref<Drawn>> hidden;
};
