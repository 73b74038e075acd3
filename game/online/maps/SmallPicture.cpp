/*
 * Brings a picture that is over the byte limit down in size, first by scaling and then by JPEG
 * quality; one within the limit comes back as it is.
 */
#include "game/online/maps/SmallPicture.h"

#include <algorithm>
#include <stdexcept>

#include "engine/data/Image.h"
#include "game/world/map/MapFolder.h"

std::string SmallPicture(const std::string& bytes) {
    if (bytes.size() <= MapLimits::SmallPictureBytes)
        return bytes;
    constexpr int LongestSide = 1024, BestQuality = 88, LeastQuality = 10, Step = 12;
    try {
        Image image = Image::DecodeAtMost(bytes, "A picture of a map", MapLimits::PictureSide);
        const int side = std::max(image.Width(), image.Height());
        // 4000 x 3000 becomes 1024 x 768. At least 1 is kept, or a very thin picture would lose a
        // side.
        if (side > LongestSide)
            image = image.Scaled(std::max(image.Width() * LongestSide / side, 1),
                                 std::max(image.Height() * LongestSide / side, 1));
        std::string smaller;
        // Goes 88, 76 and on down to 16, whose result is returned even if it is still too big.
        for (int quality = BestQuality; quality > LeastQuality; quality -= Step)
            if (smaller = image.ToJpeg(quality); smaller.size() <= MapLimits::SmallPictureBytes)
                break;
        return smaller;
    } catch (const std::exception&) {
        return bytes;
    }
}
