#pragma once

#include <optional>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"

class MineralSource;

/// On the ghost of an extractor: marks where it could go, for who holds it. Crystals of other kinds grow in
/// many places.
class DepositSign : public Component {
public:
    static void Describe(ClassOf<DepositSign>& it) { it.Field("sign", &DepositSign::sign); }

    /// What is seen of it.
    Ref<SceneObject> sign;

    /// Where this player could put the extractor in hand; none without one, and while it is there.
    static std::optional<Vector3> PlaceToFind();

private:
    static inline Instance<DepositSign> instance;

    void OnFirstFrame() override;
    void OnLateFrame() override;

    /// The nearest that this player sees, or else the nearest, with something left and no extractor yet.
    static Ref<MineralSource> Handiest();

    Ref<MineralSource> deposit;
    float secondsToLook = 0;
};
