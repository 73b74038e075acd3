#include <png.h>

#include <algorithm>
#include <array>
#include <stdexcept>

#include "engine/data/Image.h"

namespace {

/// libpng's own record of one reading or writing; its functions answer 0 and leave a message in it.
struct Png : png_image {
    Png() : png_image{} { version = PNG_IMAGE_VERSION; }
    ~Png() { png_image_free(this); }
    Png(const Png&) = delete;

    void Check(int isGood) const {
        if (!isGood)
            throw std::runtime_error(message);
    }
};

/// The file without texts and whatever else its pixels don't need. The library would unpack it all, and a
/// small file can hold gigabytes of it.
std::string OnlyPixels(std::string_view bytes) {
    constexpr std::size_t Signature = 8, Frame = 12;
    constexpr std::array<std::string_view, 5> Needed{"tRNS", "gAMA", "cHRM", "sRGB", "sBIT"};
    std::string kept(bytes.substr(0, Signature));
    bytes.remove_prefix(kept.size());
    while (bytes.size() >= Frame) {
        std::size_t size = 0;
        for (const unsigned char digit : bytes.substr(0, 4))
            size = size << 8 | digit;
        const std::string_view name = bytes.substr(4, 4), chunk = bytes.substr(0, size + Frame);
        const bool isCritical = name[0] >= 'A' && name[0] <= 'Z';
        if (isCritical || std::ranges::find(Needed, name) != Needed.end())
            kept += chunk;
        bytes.remove_prefix(chunk.size());
    }
    return kept;
}

/// Rows go from the bottom up, as ours do.
png_int_32 RowStep(const Image& image) {
    return -image.Width() * static_cast<png_int_32>(sizeof(Pixel));
}

}  // namespace

Image Image::FromPng(std::string_view file, int longest) {
    const std::string bytes = OnlyPixels(file);
    Png png;
    png.Check(png_image_begin_read_from_memory(&png, bytes.data(), bytes.size()));
    Image image = Sized(png.width, png.height, longest);
    png.format = PNG_FORMAT_RGBA;
    // Without this, pictures of two bytes a channel would come out brighter than all others.
    png.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
    png.Check(png_image_finish_read(&png, nullptr, image.pixels.data(), RowStep(image), nullptr));
    return image;
}

std::string Image::ToPng() const {
    if (pixels.empty())
        throw std::invalid_argument("An image without pixels cannot be stored");
    Png png;
    png.width = static_cast<png_uint_32>(width);
    png.height = static_cast<png_uint_32>(height);
    png.format = PNG_FORMAT_RGBA;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::string bytes(size, '\0');
    png.Check(
        png_image_write_to_memory(&png, bytes.data(), &size, 0, pixels.data(), RowStep(*this), nullptr));
    bytes.resize(size);
    bytes.shrink_to_fit();
    return bytes;
}
