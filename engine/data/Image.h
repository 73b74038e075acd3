#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// One byte a channel; the colour is not multiplied by alpha.
struct Pixel {
    std::uint8_t r = 0;
    std::uint8_t g = 0;
    std::uint8_t b = 0;
    std::uint8_t a = 255;

    bool operator==(const Pixel&) const = default;
};

/// A picture in memory, to be read, painted and stored. Pixel (0, 0) is at the bottom left.
class Image {
public:
    /// The longest side that is read from a file, so that a few bytes cannot ask for all the memory.
    static constexpr int LongestSide = 8192;

    Image() = default;
    Image(int width, int height, Pixel fill = {});
    /// Reads a PNG or JPEG file, whichever the bytes are. What is damaged, cut short or too large throws a
    /// message that begins with `name`.
    /// A JPEG with a side longer than `enough` comes halved, up to three times, which saves most of the work.
    static Image Decode(std::string_view bytes, const std::string& name, int enough = LongestSide);
    /// The same for a stranger's file, which is refused before it takes memory when a side is longer than
    /// that.
    static Image DecodeAtMost(std::string_view bytes, const std::string& name, int longest);

    /// The bytes of a PNG file: every pixel as it is.
    std::string ToPng() const;
    /// The bytes of a JPEG file: small, without alpha, and only similar.
    std::string ToJpeg(int quality = 90) const;

    int Width() const { return width; }
    int Height() const { return height; }
    /// Throws when there is no such pixel.
    Pixel& At(int x, int y) { return pixels[IndexOf(x, y)]; }
    const Pixel& At(int x, int y) const { return pixels[IndexOf(x, y)]; }
    /// Row by row from the bottom, each from the left.
    const std::vector<Pixel>& Pixels() const { return pixels; }

    /// The same picture in another size. Each channel is averaged by itself, since some hold no colour.
    Image Scaled(int width, int height) const;

private:
    static Image Decode(std::string_view bytes, const std::string& name, int enough, int longest);
    static Image FromPng(std::string_view bytes, int longest);
    static Image FromJpeg(std::string_view bytes, int enough, int longest);
    /// For files, whose sizes cannot be trusted.
    static Image Sized(std::size_t width, std::size_t height, int longest);
    std::size_t IndexOf(int x, int y) const;
    /// Of the part between these edges, measured in pixels.
    Pixel Average(double left, double bottom, double right, double top) const;

    int width = 0;
    int height = 0;
    std::vector<Pixel> pixels;
};
