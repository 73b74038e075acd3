#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/scenery/Model.h"

class ZelvorActor;

/// Who falls lies among those who did it. Of a unit that stands over the eyes only the shadow is drawn, until
/// it has gone on or the player is back: its skin, or its inside, would fill the picture.
class FallenSight : public Component {
public:
    static void Describe(ClassOf<FallenSight>&) {}

private:
    void OnLateFrame() override;

    /// Of the units that come so near to the eyes of a fallen player, in metres.
    std::vector<Ref<ZelvorActor>> UnitsWithin(float reach) const;

    struct Unseen {
        Ref<ZelvorActor> unit;
        Ref<Model> part;
        /// What it wears otherwise.
        Dress own;
    };
    std::vector<Unseen> unseen;
};
