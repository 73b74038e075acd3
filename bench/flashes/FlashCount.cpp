/*
 * Finds flashes by following values from one extreme to the next and noting each large change of
 * direction. Add does so for the light and the red of every pixel and keeps the brightness
 * besides. WorstShare then asks how many pixels of a part turned too often, while MostFlashes
 * first takes the mean of each part and follows that. Both slide a window of one second over the
 * film with WatchSeconds. Pictures have to be added in their order and all in one size, as pixels
 * are matched by index.
 */
#include "bench/flashes/FlashCount.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

// From the stored sRGB value to linear light, in which shares of brightness can be added up: 255
// gives 1, but 188 only about a half.
float Linear(std::uint8_t value) {
    const float share = float(value) / 255;
    return share <= 0.04045f ? share / 12.92f : std::pow((share + 0.055f) / 1.055f, 2.4f);
}

/// Of all parts of that size, wherever they lie in the picture.
std::vector<float> MeansOfParts(const std::vector<float>& pixels, int width, int partWidth, int partHeight) {
    const int height = int(pixels.size()) / width, across = width + 1;
    // Each entry holds the sum of all pixels above and to the left of it. The additional row and
    // column of zeros spare the edges a case of their own.
    std::vector<double> sums(std::size_t(across) * (height + 1));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            sums[(y + 1) * across + x + 1] = sums[y * across + x + 1] + sums[(y + 1) * across + x] -
                                             sums[y * across + x] + pixels[y * width + x];
    // Four look-ups give the sum of a part, however large it is. A picture of 20 by 20 has 121
    // parts of 10 by 10. A part has to fit into the picture: otherwise the result is empty, and
    // the callers take its maximum.
    std::vector<float> means;
    for (int y = partHeight; y <= height; ++y)
        for (int x = partWidth; x <= width; ++x)
            means.push_back(
                float((sums[y * across + x] - sums[(y - partHeight) * across + x] -
                       sums[y * across + x - partWidth] + sums[(y - partHeight) * across + x - partWidth]) /
                      (partWidth * partHeight)));
    return means;
}

}  // namespace

// `extreme` is the farthest value on the present way, and a turn is a large enough step back from
// it. With a least change of 0.1, a rise from 0 to 0.12 turns, going on to 0.5 only moves the
// extreme, 0.45 is too little, and 0.38 turns again. The direction is 0 at first, which matches
// neither way, so the first large change counts.
bool FlashCount::Course::Turns(float value, float least, float darkest, bool isTelling) {
    const float change = value - extreme;
    const bool isLarge =
        std::abs(change) >= least && std::min(value, extreme) < darkest && (isTelling || wasTelling);
    const int way = change > 0 ? 1 : -1;
    if (way == direction) {
        extreme = value;
        wasTelling = isTelling;
        return false;
    }
    // The extreme stays where it was, so that small steps back add up until they are large enough.
    if (!isLarge)
        return false;
    extreme = value;
    wasTelling = isTelling;
    direction = way;
    return true;
}

bool FlashCount::Course::TurnsInLight(float value) {
    constexpr float LeastLight = 0.1f, BrightEnough = 0.8f;
    return Turns(value, LeastLight, BrightEnough);
}

void FlashCount::Add(const Image& picture) {
    constexpr float LeastRed = 20, Saturated = 0.8f;
    const std::vector<Pixel>& pixels = picture.Pixels();
    const bool isFirst = lights.empty();
    width = picture.Width();
    lights.resize(pixels.size());
    reds.resize(pixels.size());
    std::vector<float>& brights = brightness.emplace_back();
    std::vector<char> light(pixels.size()), red(pixels.size());
    for (std::size_t i = 0; i < pixels.size(); ++i) {
        const float r = Linear(pixels[i].r), g = Linear(pixels[i].g), b = Linear(pixels[i].b);
        const float bright = brights.emplace_back(0.2126f * r + 0.7152f * g + 0.0722f * b);
        const float redness = std::max(0.0f, (r - g - b) * 320);
        const bool isPure = r >= Saturated * (r + g + b);
        // The first picture only sets where the courses start. Its rows of zeros are stored all
        // the same, so that there is one for each picture.
        if (isFirst) {
            lights[i].extreme = bright;
            reds[i].extreme = redness;
            reds[i].wasTelling = isPure;
            continue;
        }
        light[i] = lights[i].TurnsInLight(bright);
        red[i] = reds[i].Turns(redness, LeastRed, std::numeric_limits<float>::max(), isPure);
    }
    lightTurns.push_back(std::move(light));
    redTurns.push_back(std::move(red));
}

float FlashCount::WorstShare(int partWidth, int partHeight) const {
    // Two make a flash.
    constexpr int TooMany = 8;
    float worst = 0;
    for (const TurnsOfAll* turns : {&lightTurns, &redTurns})
        WatchSeconds(*turns, [&](const std::vector<int>& changes) {
            // Ones and zeros, so that the mean of a part is its share of flashing pixels. Light
            // and red are judged apart and never added together.
            std::vector<float> flashes;
            for (const int count : changes)
                flashes.push_back(count >= TooMany);
            worst = std::max(worst, std::ranges::max(MeansOfParts(flashes, width, partWidth, partHeight)));
        });
    return worst;
}

float FlashCount::MostFlashes(int partWidth, int partHeight) const {
    std::vector<Course> parts;
    TurnsOfAll turns;
    for (const std::vector<float>& picture : brightness) {
        const std::vector<float> means = MeansOfParts(picture, width, partWidth, partHeight);
        // Courses start from the first picture's own means, so that picture is a change of 0 and
        // turns nothing.
        if (parts.empty())
            for (const float mean : means)
                parts.push_back({.extreme = mean});
        std::vector<char>& turned = turns.emplace_back();
        for (std::size_t i = 0; i < means.size(); ++i)
            turned.push_back(parts[i].TurnsInLight(means[i]));
    }
    int most = 0;
    WatchSeconds(turns,
                 [&](const std::vector<int>& changes) { most = std::max(most, std::ranges::max(changes)); });
    // Two changes make a flash, so an odd count gives a half: five are 2.5.
    return float(most) / 2;
}

void FlashCount::WatchSeconds(const TurnsOfAll& turns,
                              const std::function<void(const std::vector<int>& changes)>& watch) const {
    if (turns.empty())
        return;
    std::vector<int> changes(turns.front().size());
    for (std::size_t time = 0; time < turns.size(); ++time) {
        // Adds the newest picture and takes away the one that has left the second, instead of
        // counting it all anew. At 30 pictures a second, picture 30 pushes out picture 0. An empty
        // film never calls `watch`, and its results stay 0.
        for (std::size_t i = 0; i < changes.size(); ++i) {
            changes[i] += turns[time][i];
            if (time >= std::size_t(picturesASecond))
                changes[i] -= turns[time - picturesASecond][i];
        }
        watch(changes);
    }
}
