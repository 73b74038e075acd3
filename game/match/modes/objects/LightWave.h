#pragma once

#include "engine/curves/Gradient.h"
#include "engine/objects/SceneObject.h"

/// A ring of light that runs out over the ground, down walls and up again, and fells the aliens that it
/// passes. It sets out when it is switched on. Every peer has its own, at the same time.
class LightWave : public Component {
public:
    static void Describe(ClassOf<LightWave>& it);

    // Set by the template. The lines below it make the ring, and the lamps below it go along.
    /// In metres, which it has behind it after so many seconds.
    float reach = 100, seconds = 4;

private:
    void OnFrame() override;

    /// From that direction once around.
    std::vector<Vector3> RingOnGround(float radius, Vector3 start);
    /// Nobody is blinded whom it runs over: in its middle it fades as it comes near.
    static Gradient DimBefore(float viewer, float radius);
    void Fell(float radius) const;

    float time = 0;
    /// Of the ring's corners, which are measured in turns.
    std::vector<float> heights;
    std::size_t turn = 0;
};
