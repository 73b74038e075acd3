/*
 * Makes a small JPEG of a picture by decoding it at no more than 2048 pixels a side and halving it
 * until the file fits: 2048 by 1536 becomes 1024 by 768. Whatever throws on the way gives none.
 */
#include "server/web/maps/ListPicture.h"

#include <algorithm>
#include <exception>

#include "engine/data/Image.h"

namespace {

/// Each scan of a JPEG costs as much as the whole picture. Usual ones have ten at most.
bool HasManyScans(std::string_view bytes) {
    constexpr int Most = 16;
    int scans = 0;
    for (std::size_t place = 0; (place = bytes.find("\xFF\xDA", place)) != bytes.npos; ++place)
        if (++scans > Most)
            return true;
    return false;
}

}  // namespace

std::optional<std::string> ListPicture::Shrink(std::string_view bytes) try {
    constexpr int LongestSide = 2048, Quality = 80;
    // Comes before decoding, which is the costly part. The seventeenth start of a scan refuses the
    // picture.
    if (bytes.starts_with("\xFF\xD8") && HasManyScans(bytes))
        return std::nullopt;
    Image image = Image::DecodeAtMost(bytes, "A picture of a map", LongestSide);
    for (;;) {
        std::string smaller = image.ToJpeg(Quality);
        if (smaller.size() <= Largest)
            return smaller;
        image = image.Scaled(std::max(1, image.Width() / 2), std::max(1, image.Height() / 2));
    }
} catch (const std::exception&) {
    return std::nullopt;
}
