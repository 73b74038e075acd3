#pragma once

#include <optional>

#include "engine/look/Likeness.h"
#include "engine/look/Purview.h"
#include "engine/look/Store.h"
#include "engine/scenery/Lamp.h"

/// A lamp in the drawn world.
class LampLikeness : public Likeness {
public:
    LampLikeness(Lamp& lamp, Store& store, std::vector<TransformWatch*>& moved);
    ~LampLikeness() override;

    void Follow() override;
    /// Brings it up to date for a picture, which has room for it or not.
    void Face(const Sight& sight, bool lit);

    /// How much of its light may be seen from there; 0 for none.
    float Weight(const Purview& purview) const;
    Paints::PlainLamp Plain(float share) const;
    /// The share of its light in a plain picture. While it stays in sight, that changes only a little from
    /// one picture to the next, lest a flash make the lamp flicker that it takes the place of.
    float Fade(bool isInSight, bool isWanted);
    bool ThrowsShadows() const { return isLit && shown->shadows; }
    Purview::Spot Spot() const { return {lamp.transform.Position(), lamp.range}; }

private:
    void Light();

    const Lamp& lamp;
    Store& store;
    OwnedEntity entity;
    std::optional<LampLight> shown;
    bool isLit = false;
    std::optional<float> plainShare;
};
