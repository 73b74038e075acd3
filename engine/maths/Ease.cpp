/*
 * Maps a share of time to a share of the way by polynomials.
 */
#include "engine/maths/Ease.h"

#include "engine/maths/Numbers.h"

float Eased(Ease ease, float progress) {
    // Keeps times outside the movement at its two ends.
    const float t = Clamp01(progress), left = 1 - t;
    switch (ease) {
        case Ease::In:
            return t * t * t;
        case Ease::Out:
            return 1 - left * left * left;
        // The halves meet at 0.5, since 4 * 0.125 is 0.5.
        case Ease::InOut:
            return t < 0.5f ? 4 * t * t * t : 1 - 4 * left * left * left;
        case Ease::Smooth:
            return t * t * (3 - 2 * t);
        case Ease::Smoother:
            return t * t * t * (t * (6 * t - 15) + 10);
    }
    return t;
}
