#include <png.h>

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

/// Rows go from the bottom up, as ours do.
png_int_32 RowStep(const Image& image) {
    return -image.Width() * static_cast<png_int_32>(sizeof(Pixel));
}

}  // namespace

Image Image::FromPng(std::string_view bytes, int longest) {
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
