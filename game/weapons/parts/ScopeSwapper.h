#pragma once

#include "engine/objects/SceneObject.h"

/// Gives a gun a better sight when it is drawn by a player who has researched that.
class ScopeSwapper : public Component {
public:
    static void Describe(ClassOf<ScopeSwapper>& it);

    int tech = 6;
    /// May be none.
    Ref<SceneObject> oldScope;
    /// The template of the new one, and where it goes.
    Ref<SceneObject> holograficScope, holograficScopeTransform;

    bool scopeSwapped = false;

    void SwapScopes();

private:
    void OnEnabled() override;
};
