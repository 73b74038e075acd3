/*
 * Counts how often the light and the red of each pixel swing far enough to matter, and finds the
 * part of the picture where most pixels swing too often. Add compares a picture with the extremes
 * each pixel last reached and records which pixels turned. WorstShare then slides a window of one
 * second over these records and asks ShareIn for the worst part. All pictures must have one size,
 * as the records are matched by pixel index.
 */
#include "bench/window/FlashCount.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

// Undoes the sRGB curve, so that 128 becomes about 0.216 and not 0.5.
float Linear(std::uint8_t value) {
    const float share = float(value) / 255;
    return share <= 0.04045f ? share / 12.92f : std::pow((share + 0.055f) / 1.055f, 2.4f);
}

}  // namespace

bool FlashCount::Course::Turns(float value, float least, float darkest, bool isTelling) {
    const float change = value - extreme;
    const bool isLarge =
        std::abs(change) >= least && std::min(value, extreme) < darkest && (isTelling || wasTelling);
    const int way = change > 0 ? 1 : -1;
    // Going on the same way only moves the extreme along, so one long rise counts once.
    if (way == direction) {
        extreme = value;
        wasTelling = isTelling;
        return false;
    }
    // The extreme stays, so small steps add up: after a fall to 0.2, a rise to 0.25 is too little,
    // but 0.32 then counts as a turn.
    if (!isLarge)
        return false;
    extreme = value;
    wasTelling = isTelling;
    direction = way;
    return true;
}

void FlashCount::Add(const Image& picture) {
    constexpr float LeastLight = 0.1f, BrightEnough = 0.8f, LeastRed = 20, Saturated = 0.8f;
    const std::vector<Pixel>& pixels = picture.Pixels();
    const bool isFirst = lights.empty();
    width = picture.Width();
    height = picture.Height();
    lights.resize(pixels.size());
    reds.resize(pixels.size());
    std::vector<char> light(pixels.size()), red(pixels.size());
    for (std::size_t i = 0; i < pixels.size(); ++i) {
        const float r = Linear(pixels[i].r), g = Linear(pixels[i].g), b = Linear(pixels[i].b);
        const float bright = 0.2126f * r + 0.7152f * g + 0.0722f * b;
        const float redness = std::max(0.0f, (r - g - b) * 320);
        const bool isPure = r >= Saturated * (r + g + b);
        // There is nothing to compare with yet, so the first picture only adds records of zeros.
        if (isFirst) {
            lights[i].extreme = bright;
            reds[i].extreme = redness;
            reds[i].wasTelling = isPure;
            continue;
        }
        light[i] = lights[i].Turns(bright, LeastLight, BrightEnough);
        red[i] = reds[i].Turns(redness, LeastRed, std::numeric_limits<float>::max(), isPure);
    }
    lightTurns.push_back(std::move(light));
    redTurns.push_back(std::move(red));
}

float FlashCount::WorstShare(int partWidth, int partHeight) const {
    float worst = 0;
    for (const auto* turns : {&lightTurns, &redTurns}) {
        std::vector<int> changes(lights.size());
        for (std::size_t time = 0; time < turns->size(); ++time) {
            for (std::size_t i = 0; i < changes.size(); ++i) {
                changes[i] += (*turns)[time][i];
                // With 30 pictures a second, picture 0 leaves the window when picture 30 enters.
                if (time >= std::size_t(picturesASecond))
                    changes[i] -= (*turns)[time - picturesASecond][i];
            }
            worst = std::max(worst, ShareIn(changes, partWidth, partHeight));
        }
    }
    return worst;
}

// Eight changes are four flashes, one more than the three that may pass. A part larger than the
// picture fits nowhere and gives 0.
float FlashCount::ShareIn(const std::vector<int>& changes, int partWidth, int partHeight) const {
    // Two make a flash.
    constexpr int TooMany = 8;
    const int across = width + 1;
    // Each entry sums all that lies above and to the left, behind a row and a column of zeros, so
    // any part costs four lookups.
    std::vector<int> sums(std::size_t(across) * (height + 1));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            sums[(y + 1) * across + x + 1] = sums[y * across + x + 1] + sums[(y + 1) * across + x] -
                                             sums[y * across + x] + (changes[y * width + x] >= TooMany);
    int most = 0;
    for (int y = partHeight; y <= height; ++y)
        for (int x = partWidth; x <= width; ++x)
            most = std::max(most, sums[y * across + x] - sums[(y - partHeight) * across + x] -
                                      sums[y * across + x - partWidth] +
                                      sums[(y - partHeight) * across + x - partWidth]);
    return float(most) / float(partWidth * partHeight);
}
