/*
 * Swaps the sight when the component is enabled, for the owner alone and only with `tech`
 * researched. The `scopeSwapped` flag lasts over later enablings, so a gun is changed once.
 */
#include "game/weapons/parts/ScopeSwapper.h"

#include "engine/objects/Create.h"
#include "game/weapons/AskPlayer.h"

void ScopeSwapper::Describe(ClassOf<ScopeSwapper>& it) {
    it.Field("tech", &ScopeSwapper::tech);
    it.Field("oldScope", &ScopeSwapper::oldScope);
    it.Field("holograficScope", &ScopeSwapper::holograficScope);
    it.Field("holograficScopeTransform", &ScopeSwapper::holograficScopeTransform);
}

void ScopeSwapper::OnEnabled() {
    if (IsMine() && AskPlayer::HasResearched(tech))
        SwapScopes();
}

void ScopeSwapper::SwapScopes() {
    // The template is tested first, so without one the flag stays false and the old scope stays
    // on.
    if (!holograficScope || std::exchange(scopeSwapped, true))
        return;
    Create(*holograficScope, {.parent = holograficScopeTransform})
        ->transform.SetLocalPlace(Vector3::Zero, Quaternion::Identity, Vector3::One);
    if (oldScope)
        oldScope->Destroy();
}
