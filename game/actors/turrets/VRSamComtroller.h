#pragma once

#include "game/actors/turrets/DefenceStructure.h"

/// The missile turret: at every scan, one missile at something that flies above it.
class VRSamComtroller : public DefenceStructure {
public:
    static void Describe(ClassOf<VRSamComtroller>& it);

    /// A target has to be more than so many metres above its foot.
    float height = 4;

    void Shoot();

private:
    void Engage() override;
    bool IsWanted(Vector3 point) const override { return point.y - transform.Position().y > height; }
};
