#pragma once

#include <array>

#include "engine/objects/SceneObject.h"

class ZelvorCharacter;

/// Tells who is badly hurt what heals, of what there really is. Each hint goes once it can be
/// read, and comes again with the next wound.
class HealingHint : public Component {
public:
    static void Describe(ClassOf<HealingHint>& it);

    /// About a crate on the battlefield, the health that was in it, the next crate, and other players. At
    /// most one of them is shown, the first that applies.
    Ref<SceneObject> crate, health, nextCrate, teammates;

private:
    void OnFirstFrame() override;
    void OnLateFrame() override;

    static bool IsOfUse();
    void Look();
    Ref<SceneObject> HintFor(const ZelvorCharacter& character) const;

    bool isHurt = false;
    /// How long each has been shown, in the order above.
    std::array<float, 4> secondsRead{};
};
