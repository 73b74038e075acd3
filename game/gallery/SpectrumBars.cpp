/*
 * Sets up a row of 64 copies of `bar` on the first frame, then each frame adds up the spectra of
 * the sources band by band and shows the sums as heights on a decibel scale. A bar rises at once
 * but sinks no faster than `FallingSpeed`; its own scale serves as the memory of the last height.
 */
#include "game/gallery/SpectrumBars.h"

#include <algorithm>

#include "engine/objects/Create.h"
#include "engine/sound/Decibels.h"
#include "engine/sound/SoundSource.h"

namespace {

constexpr std::size_t Bands = 64;
constexpr float Gap = 0.022f, Lowest = 0.01f, Highest = 0.6f, FallingSpeed = 1;
/// What is so many decibels below the strongest tone isn't shown.
constexpr float Range = 75;

}  // namespace

void SpectrumBars::Describe(ClassOf<SpectrumBars>& it) {
    it.Field("sources", &SpectrumBars::sources);
    it.Field("bar", &SpectrumBars::bar);
}

void SpectrumBars::OnFirstFrame() {
    for (std::size_t band = 0; band < Bands; ++band) {
        // Band 32 stands on the object itself, band 0 stands 32 gaps, or 0.704, to the left.
        const Vector3 place = transform.PointToWorld({(float(band) - Bands / 2) * Gap, 0, 0});
        bars.push_back(Create(*bar, {.parent = object, .position = place}));
        bars.back()->transform.SetLocalScale({1, Lowest, 1});
        bars.back()->SetActive(true);
    }
}

void SpectrumBars::OnFrame() {
    std::array<float, Bands> strengths{};
    for (const Ref<SoundSource>& source : sources)
        std::ranges::transform(strengths, source->Spectrum(), strengths.begin(), std::plus());
    for (std::size_t band = 0; band < Bands; ++band) {
        Transform& place = bars[band]->transform;
        // 0 decibels give 0.6, -37.5 give 0.3 and -75 give 0; what is lower turns negative, and
        // `Lowest` takes its place below.
        const float height = Highest * (1 + DecibelsOf(strengths[band]) / Range);
        place.SetLocalScale(
            {1, std::max({Lowest, height, place.LocalScale().y - FallingSpeed * FrameTime()}), 1});
    }
}
