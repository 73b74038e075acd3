/*
 * Turns the bytes of PNG and JPEG files into pictures and resizes pictures by averaging areas.
 * Both public ways to decode end in the private `Decode`, which picks the reader by the first
 * bytes and puts the file's name before its errors. The readers get their pixels from `Sized`,
 * which checks the limit before it takes the memory. Pixels lie in one vector, and `IndexOf` finds
 * a place in it for `At` and `Average`.
 */
#include "engine/data/Image.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

Image::Image(int width, int height, Pixel fill) : width(width), height(height) {
    if (width < 0 || height < 0)
        throw std::invalid_argument("An image cannot have a negative size");
    // Both sides are widened before they are multiplied: 65536 x 65536 would overflow an int. If
    // either side is 0, the vector is empty.
    pixels.assign(static_cast<std::size_t>(width) * static_cast<std::size_t>(height), fill);
}

Image Image::Decode(std::string_view bytes, const std::string& name, int enough) {
    return Decode(bytes, name, enough, LongestSide);
}

Image Image::DecodeAtMost(std::string_view bytes, const std::string& name, int longest) {
    // With `enough` equal to the limit, a JPEG is either refused or read at full size, never
    // halved.
    return Decode(bytes, name, longest, longest);
}

Image Image::Decode(std::string_view bytes, const std::string& name, int enough, int longest) {
    try {
        if (bytes.starts_with("\x89PNG"))
            return FromPng(bytes, longest);
        if (bytes.starts_with("\xFF\xD8"))
            return FromJpeg(bytes, enough, longest);
    } catch (const std::exception& error) {
        throw std::runtime_error(name + ": cannot read the image: " + error.what());
    }
    throw std::runtime_error(name + ": expected a PNG or JPEG image");
}

Image Image::Scaled(int newWidth, int newHeight) const {
    Image result(newWidth, newHeight);
    // Without pixels there is nothing to average, and the result keeps the default fill, opaque
    // black.
    if (pixels.empty())
        return result;
    const double stepX = static_cast<double>(width) / newWidth;
    const double stepY = static_cast<double>(height) / newHeight;
    for (int y = 0; y < newHeight; ++y)
        for (int x = 0; x < newWidth; ++x)
            result.At(x, y) = Average(x * stepX, y * stepY, (x + 1) * stepX, (y + 1) * stepY);
    return result;
}

Pixel Image::Average(double left, double bottom, double right, double top) const {
    std::array<double, 4> sums{};
    double area = 0;
    // The far edges are capped because rounding in `Scaled` may put them slightly outside the
    // picture.
    for (int y = static_cast<int>(bottom); y < std::min<double>(top, height); ++y)
        for (int x = static_cast<int>(left); x < std::min<double>(right, width); ++x) {
            // Pixels at the edge count as far as they lie inside.
            const double part = (std::min(right, x + 1.0) - std::max<double>(left, x)) *
                                (std::min(top, y + 1.0) - std::max<double>(bottom, y));
            const Pixel& pixel = pixels[IndexOf(x, y)];
            area += part;
            sums[0] += part * pixel.r;
            sums[1] += part * pixel.g;
            sums[2] += part * pixel.b;
            sums[3] += part * pixel.a;
        }
    // Dividing by the area really summed keeps a capped edge from darkening the result.
    const auto mean = [&](double sum) { return static_cast<std::uint8_t>(std::lround(sum / area)); };
    return {mean(sums[0]), mean(sums[1]), mean(sums[2]), mean(sums[3])};
}

Image Image::Sized(std::size_t width, std::size_t height, int longest) {
    // The sizes are compared before they are narrowed to int, so a huge one cannot wrap into a
    // small one.
    if (std::max(width, height) > static_cast<std::size_t>(longest))
        throw std::runtime_error("it has " + std::to_string(width) + " x " + std::to_string(height) +
                                 " pixels, and " + std::to_string(longest) + " a side are allowed");
    return Image(static_cast<int>(width), static_cast<int>(height));
}

std::size_t Image::IndexOf(int x, int y) const {
    // Checking the final index would not be enough: in a picture 3 wide, (3, 0) would give index
    // 3, which is (0, 1).
    if (x < 0 || x >= width || y < 0 || y >= height)
        throw std::out_of_range("An image of " + std::to_string(width) + " x " + std::to_string(height) +
                                " pixels has none at " + std::to_string(x) + ", " + std::to_string(y));
    return static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x);
}
