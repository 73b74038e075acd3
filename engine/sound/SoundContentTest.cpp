/*
 * Checks the sound files of the content against a table and some fixed limits. The first test
 * reads families of sounds with their ranges from the README, measures each file with Listen, and
 * compares it with the first family whose patterns fit. The second looks at peaks and at both ends
 * of each file, and plays the voices through Playback in small steps to average their spectrum.
 */
#include <fnmatch.h>
#include <gmock/gmock.h>

#include <array>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <numbers>
#include <numeric>
#include <sstream>

#include "engine/sound/Playback.h"
#include "engine/sound/SoundFile.h"

namespace {

/// A row of the table in `content/sounds/README.md`.
struct Family {
    // Patterns for paths below the sounds folder, without their ending.
    std::vector<std::string> files;
    float softest = 0, loudest = 0, dullest = 0, brightest = 0;

    bool Has(const std::string& name) const {
        return std::ranges::any_of(files, [&](const std::string& pattern) {
            // Without flags a star also matches slashes, so a pattern for a folder covers the
            // folders in it.
            return fnmatch(pattern.c_str(), name.c_str(), 0) == 0;
        });
    }
};

std::vector<Family> ReadFamilies() {
    std::vector<Family> families;
    std::ifstream page(CONTENT_FOLDER "/sounds/README.md");
    for (std::string line; std::getline(page, line);) {
        std::istringstream cells(line);
        std::string name, files, loud, bright, pattern;
        // A row begins with a bar, so the empty text before it goes to `name` first, and the real
        // name then replaces it.
        for (std::string* cell : {&name, &name, &files, &loud, &bright})
            std::getline(cells, *cell, '|');
        Family family;
        // Only rows with two ranges count, such as "-30 to -20"; headings, rulers and plain text
        // are passed over.
        if (std::sscanf(loud.c_str(), "%f to %f", &family.softest, &family.loudest) != 2 ||
            std::sscanf(bright.c_str(), "%f to %f", &family.dullest, &family.brightest) != 2)
            continue;
        for (std::istringstream patterns(files); patterns >> pattern;)
            family.files.push_back(pattern);
        families.push_back(family);
    }
    return families;
}

/// Lifts the highs and drops the lows as a head and its ears do, by ITU-R BS.1770.
class Ear {
public:
    explicit Ear(double rate) {
        // The tangent fits the filter to the file's rate, so that its corner stays at the same
        // frequency for all files.
        const double k = std::tan(std::numbers::pi * 1681.97 / rate), q = 0.70718, high = 1.58486,
                     band = 1.25872;
        const double scale = 1 + k / q + k * k;
        head = {(high + band * k / q + k * k) / scale, 2 * (k * k - high) / scale,
                (high - band * k / q + k * k) / scale, 2 * (k * k - 1) / scale, (1 - k / q + k * k) / scale};
        const double low = std::tan(std::numbers::pi * 38.1355 / rate), lowQ = 0.50033;
        const double lowScale = 1 + low / lowQ + low * low;
        ear = {1, -2, 1, 2 * (low * low - 1) / lowScale, (1 - low / lowQ + low * low) / lowScale};
    }
    double Hear(double sample) { return ear.Next(head.Next(sample)); }

private:
    // What earlier samples still add to the next ones is held in `s1` and `s2`. An Ear must
    // therefore hear one side only, from its beginning and in order.
    struct Filter {
        double b0, b1, b2, a1, a2, s1 = 0, s2 = 0;
        double Next(double in) {
            const double out = b0 * in + s1;
            s1 = b1 * in - a1 * out + s2;
            s2 = b2 * in - a2 * out;
            return out;
        }
    };
    Filter head{}, ear{};
};

struct Measure {
    double loud = 0, bright = 0;
};

Measure Listen(const std::string& path) {
    SoundFile file(path);
    const std::vector<std::int16_t> samples = file.Read(0, file.Length());
    const std::size_t sides = static_cast<std::size_t>(file.Channels());
    const std::size_t part = static_cast<std::size_t>(file.Rate()) / 10;
    // Parts last a tenth of a second. The four more hold the unfinished last part and give even
    // the shortest sound a full window: 0.25 seconds fill three of six parts.
    std::vector<double> parts(samples.size() / sides / part + 4);
    double changes = 0, power = 0;
    for (std::size_t side = 0; side < sides; ++side) {
        Ear ear(file.Rate());
        double last = 0;
        for (std::size_t i = 0; i < samples.size() / sides; ++i) {
            const double sample = samples[i * sides + side] / 32768.0, heard = ear.Hear(sample);
            // A mono sound counts twice, as it would with the same samples on both sides.
            parts[i / part] += heard * heard * (sides == 1 ? 2 : 1);
            changes += (sample - last) * (sample - last);
            power += sample * sample;
            last = sample;
        }
    }
    // The loudest 0.4 seconds count, in windows that move on by one part, so pauses don't make a
    // sound softer.
    double loudest = 0;
    for (std::size_t i = 0; i + 4 <= parts.size(); ++i)
        loudest = std::max(loudest, parts[i] + parts[i + 1] + parts[i + 2] + parts[i + 3]);
    // The second value compares the steps between samples with the samples themselves. For a sine
    // wave that gives nearly its frequency: 1000 hertz at a rate of 48000 come out as about 999.
    return {-0.691 + 10 * std::log10(loudest / static_cast<double>(4 * part)),
            std::sqrt(changes / power) * file.Rate() / (2 * std::numbers::pi)};
}

TEST(SoundContent, IsAsLoudAndBrightAsItsFamily) {
    const std::vector<Family> families = ReadFamilies();
    // Stops here when the page is missing or its table can't be read.
    ASSERT_GT(families.size(), 5);
    const std::filesystem::path folder = CONTENT_FOLDER "/sounds";
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().extension() != ".ogg")
            continue;
        const std::string name = std::filesystem::relative(entry.path(), folder).replace_extension();
        // The first fitting row wins, so the order of the table matters where patterns overlap.
        const auto family =
            std::ranges::find_if(families, [&](const Family& each) { return each.Has(name); });
        ASSERT_NE(family, families.end()) << name << " belongs to no family of content/sounds/README.md";
        const auto [loud, bright] = Listen(entry.path());
        EXPECT_TRUE(loud >= family->softest && loud <= family->loudest) << name << ": " << loud << " LUFS";
        EXPECT_TRUE(bright >= family->dullest && bright <= family->brightest)
            << name << ": " << bright << " hertz";
    }
}

TEST(SoundContent, HasNoClicksAndSpeaksLoudEnough) {
    int count = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(CONTENT_FOLDER "/sounds")) {
        if (entry.path().extension() != ".ogg")
            continue;
        ++count;
        SoundFile file(entry.path());
        const std::vector<std::int16_t> samples = file.Read(0, file.Length());
        const auto [lowest, highest] = std::ranges::minmax(samples);
        EXPECT_GT(highest, 1000) << entry.path();
        constexpr int OneDecibelLess = 29200;
        // The signs turn both into int: they get one type for max, and the negation of -32768
        // fits. The limit is 0.89 of full scale.
        EXPECT_LT(std::max(-lowest, +highest), OneDecibelLess) << entry.path();
        // Loops go on where they began, and all else begins and ends in silence.
        EXPECT_NEAR(samples.front(), samples[samples.size() - static_cast<std::size_t>(file.Channels())],
                    2000)
            << entry.path();
        if (entry.path().parent_path().filename() != "voices")
            continue;
        // The eyes of speaking robots glow by this.
        Playback playback(1, entry.path(), file.Seconds());
        // There is no source, so the settings stay as they were made, and the path leads straight
        // to the file.
        playback.Start();
        float sum = 0;
        int frames = 0;
        for (; !playback.IsOver(); ++frames, playback.Advance(1 / 90.0f)) {
            const std::array<float, 64> bands = playback.Spectrum();
            sum += std::accumulate(bands.begin(), bands.end(), 0.0f) / 64;
        }
        // In short calls, half of it is the pause before the word that counts.
        EXPECT_NEAR(sum / static_cast<float>(frames), 0.0095f, 0.0065f) << entry.path();
    }
    // Without this, a folder with hardly any sounds would pass.
    EXPECT_GT(count, 50);
}

}  // namespace
