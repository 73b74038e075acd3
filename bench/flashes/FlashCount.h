#pragma once

#include <functional>
#include <vector>

#include "engine/data/Image.h"

/// Counts flashes in a film, as those who watch over what may make people ill do: a flash is a pair of
/// opposing changes of a tenth of the full brightness, or of as much red.
class FlashCount {
public:
    explicit FlashCount(int picturesASecond) : picturesASecond(picturesASecond) {}

    void Add(const Image& picture);
    /// The largest share of a part of the picture, of so many pixels, that has flashed more than three times
    /// within a second. A quarter is the most that is harmless.
    float WorstShare(int partWidth, int partHeight) const;
    /// How often within a second the mean brightness of such a part has flashed, where it does most. Three
    /// times is the most that is harmless.
    float MostFlashes(int partWidth, int partHeight) const;

private:
    /// Of one pixel or part, in one measure.
    struct Course {
        float extreme = 0;
        bool wasTelling = true;
        int direction = 0;

        /// One of both values has to be telling, as only pure red is for reds.
        bool Turns(float value, float least, float darkest, bool isTelling = true);
        bool TurnsInLight(float value);
    };
    /// For each picture the pixels or parts that have turned.
    using TurnsOfAll = std::vector<std::vector<char>>;

    /// Shows with each picture how often each has turned within the second before.
    void WatchSeconds(const TurnsOfAll& turns,
                      const std::function<void(const std::vector<int>& changes)>& watch) const;

    int picturesASecond;
    int width = 0;
    std::vector<Course> lights, reds;
    TurnsOfAll lightTurns, redTurns;
    /// Of each pixel, picture by picture.
    std::vector<std::vector<float>> brightness;
};
