/*
 * Checks pictures by storing, reading and scaling small ones whose pixels can be worked out by
 * hand. `Slope` gives pictures in which a swapped row, column or channel shows, and `RedAboveBlue`
 * is a fixed PNG that does not depend on `ToPng`. Damaged files are made by cutting or patching
 * good ones, and one test builds its own PNG chunk to see that texts are not unpacked.
 */
#include "engine/data/Image.h"

#include <gmock/gmock.h>
#include <zlib.h>

#include <cstdlib>
#include <ctime>
#include <stdexcept>

using testing::HasSubstr;

namespace {

/// Made by another program: a red pixel above a blue one.
constexpr std::string_view RedAboveBlue(
    "\x89\x50\x4e\x47\x0d\x0a\x1a\x0a\x00\x00\x00\x0d\x49\x48\x44\x52\x00\x00\x00\x01\x00\x00\x00\x02\x08\x02"
    "\x00"
    "\x00\x00\x16\xe3\x21\x70\x00\x00\x00\x0d\x49\x44\x41\x54\x78\x9c\x63\xf8\xcf\x00\x02\xff\x01\x08\x00\x01"
    "\xff"
    "\xd9\x90\xbb\x35\x00\x00\x00\x00\x49\x45\x4e\x44\xae\x42\x60\x82",
    70);

/// No two rows, columns or channels are alike.
Image Slope(int width, int height) {
    // Neither side may exceed 64, since 4 * 63 = 252 is the last step that fits a byte.
    Image image(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            image.At(x, y) = {static_cast<std::uint8_t>(4 * x), static_cast<std::uint8_t>(4 * y), 50,
                              static_cast<std::uint8_t>(x + y)};
    return image;
}

TEST(Image, BeginsAtTheBottom) {
    const Image image = Image::Decode(RedAboveBlue, "flag.png");
    ASSERT_EQ(image.Pixels().size(), 2u);
    // The file holds the red row first, as PNG goes from the top, so red must land in row 1 and
    // blue in row 0.
    EXPECT_EQ(image.At(0, 0), (Pixel{0, 0, 255}));
    EXPECT_EQ(image.At(0, 1), (Pixel{255, 0, 0}));
    EXPECT_THROW(image.At(1, 0), std::out_of_range);
    EXPECT_THROW(image.At(0, -1), std::out_of_range);
}

TEST(Image, ALargeJpegComesOnlyAsLargeAsItIsNeeded) {
    const Image image = Slope(64, 41);
    const std::string jpeg = image.ToJpeg(95);
    // The longer side is halved while it exceeds `enough`: 64 stays for 64, becomes 32 for 63, and
    // needs two halvings for 16. For 0 it stops at 8, after the third.
    for (const auto [enough, width] : {std::pair{64, 64}, {63, 32}, {16, 16}, {0, 8}})
        EXPECT_EQ(Image::Decode(jpeg, "slope.jpg", enough).Width(), width);
    // The 41 rows are paired from the top, so this pixel covers columns 40 and 41 and rows 9 and
    // 10. Its red is about 162 and its green about 38, against 160 and 40 in the original; the
    // rest of the tolerance is for JPEG's losses.
    const Pixel halved = Image::Decode(jpeg, "slope.jpg", 32).At(20, 5);
    EXPECT_NEAR(halved.r, image.At(40, 10).r, 12);
    EXPECT_NEAR(halved.g, image.At(40, 10).g, 12);
}

TEST(Image, SurvivesPngWholeAndJpegNearly) {
    const Image image = Slope(60, 40);
    EXPECT_EQ(Image::Decode(image.ToPng(), "slope.png").Pixels(), image.Pixels());

    const Image similar = Image::Decode(image.ToJpeg(95), "slope.jpg");
    ASSERT_EQ(similar.Width(), 60);
    ASSERT_EQ(similar.Height(), 40);
    for (int y = 0; y < 40; ++y)
        for (int x = 0; x < 60; ++x) {
            const Pixel pixel = similar.At(x, y);
            // The tolerance is for the three channels together. Alpha is left out here, since JPEG
            // doesn't store it and it comes back as 255.
            ASSERT_LE(std::abs(pixel.r - 4 * x) + std::abs(pixel.g - 4 * y) + std::abs(pixel.b - 50), 20);
            ASSERT_EQ(pixel.a, 255);
        }
    EXPECT_THROW(Image().ToPng(), std::invalid_argument);
    EXPECT_THROW(Image().ToJpeg(), std::invalid_argument);
}

TEST(Image, RefusesDamagedAndOversizedFiles) {
    const std::string png = Slope(60, 40).ToPng();
    const std::string jpeg = Slope(60, 40).ToJpeg();
    std::string hugeJpeg = jpeg;
    // FF C0 starts the frame header. Two bytes of marker, two of length and one of precision come
    // before the height and width, hence the 5. The count of 4 is needed because the new bytes
    // contain zeros.
    const std::size_t frame = hugeJpeg.find("\xFF\xC0");
    hugeJpeg.replace(frame + 5, 4, "\xFF\x00\xFF\x00", 4);
    const Image wide(Image::LongestSide + 1, 1);

    // The empty text and the HTML match neither signature; the others fail inside a reader. The
    // huge JPEG must be judged by its full size: halved three times, 65280 would be 8160 and pass
    // the limit of 8192.
    const std::pair<std::string, const char*> cases[]{
        {"", "expected a PNG or JPEG"},
        {"<html>", "expected a PNG or JPEG"},
        {png.substr(0, 20), "cannot read the image"},
        {png.substr(0, png.size() / 2), "cannot read the image"},
        {jpeg.substr(0, 2), "cannot read the image"},
        {jpeg.substr(0, jpeg.size() - 50), "cannot read the image"},
        {wide.ToPng(), "8193 x 1 pixels"},
        {hugeJpeg, "65280 x 65280 pixels"},
    };
    for (const auto& [bytes, problem] : cases)
        try {
            // The name ends in .png for the JPEG cases too, as only the bytes decide the reader.
            Image::Decode(bytes, "gift.png");
            ADD_FAILURE() << "read, but expected: " << problem;
        } catch (const std::runtime_error& error) {
            EXPECT_THAT(error.what(), testing::AllOf(testing::StartsWith("gift.png"), HasSubstr(problem)));
        }
}

TEST(Image, OfAStrangerIsNoLargerThanItsReaderAllows) {
    // The long side is the width in one file and the height in the other, so both are compared
    // with the limit. All 2400 pixels must come, which also shows that the JPEG was not halved.
    for (const std::string& bytes : {Slope(60, 40).ToPng(), Slope(40, 60).ToJpeg()}) {
        EXPECT_EQ(Image::DecodeAtMost(bytes, "gift", 60).Pixels().size(), 2400u);
        EXPECT_THROW(Image::DecodeAtMost(bytes, "gift", 59), std::runtime_error);
    }
}

TEST(Image, UnpacksNothingButThePixels) {
    // A text of eight megabytes takes eight kilobytes, and a file has room for hundreds.
    const std::string text(7'900'000, 't');
    // After the chunk's type and keyword, one zero ends the keyword and the other names the
    // compression method.
    std::string chunk = std::string("zTXtkey") + '\0' + '\0';
    uLongf size = compressBound(text.size());
    std::string packed(size, '\0');
    compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(text.data()),
             text.size());
    chunk += packed.substr(0, size);
    const auto digits = [](uLong number) {
        std::string bytes;
        for (int shift = 24; shift >= 0; shift -= 8)
            bytes += static_cast<char>(number >> shift);
        return bytes;
    };
    // The length leaves out the four letters of the type, but the checksum covers them. Both are
    // computed from the old `chunk` before the assignment.
    chunk = digits(chunk.size() - 4) + chunk +
            digits(crc32(0, reinterpret_cast<const Bytef*>(chunk.data()), static_cast<uInt>(chunk.size())));

    // The signature takes 8 bytes and the header chunk 25: 4 for length, 4 for type, 13 of data
    // and 4 for the checksum.
    constexpr std::size_t BeforePixels = 33;
    std::string file(RedAboveBlue);
    for (int copy = 0; copy < 80; ++copy)
        file.insert(BeforePixels, chunk);
    // This counts processor time, so waiting for other programs does not fail the test. Unpacking
    // all 80 texts would produce 632 million bytes.
    const std::clock_t start = std::clock();
    EXPECT_EQ(Image::Decode(file, "bomb").Pixels(), Image::Decode(RedAboveBlue, "plain").Pixels());
    EXPECT_LT(std::clock() - start, CLOCKS_PER_SEC);
}

TEST(Image, ScalesByAveraging) {
    Image image(3, 2, {0, 0, 0, 0});
    image.At(0, 0) = {90, 0, 0, 200};
    image.At(1, 1) = {0, 60, 0, 0};

    const Image half = image.Scaled(1, 1);
    // Six pixels share each sum: 90 / 6 = 15, 60 / 6 = 10 and 200 / 6 rounds to 33. The green
    // counts although its pixel has alpha 0.
    EXPECT_EQ(half.At(0, 0), (Pixel{15, 10, 0, 33}));
    // The middle column belongs to both halves.
    const Image narrow = image.Scaled(2, 2);
    // Each new pixel is 1.5 columns wide. Here that is all of column 0 and half of column 1: 90 /
    // 1.5 = 60 and 200 / 1.5 rounds to 133. Above, half of the green gives 30 / 1.5 = 20.
    EXPECT_EQ(narrow.At(0, 0), (Pixel{60, 0, 0, 133}));
    EXPECT_EQ(narrow.At(0, 1), (Pixel{0, 20, 0, 0}));
    EXPECT_EQ(narrow.At(1, 1), (Pixel{0, 20, 0, 0}));
    EXPECT_EQ(image.Scaled(3, 2).Pixels(), image.Pixels());
    // When enlarging, this pixel spans 0.5 to 1 both ways, wholly inside (0, 0), so it must be an
    // exact copy.
    EXPECT_EQ(image.Scaled(6, 4).At(1, 1), image.At(0, 0));
}

}  // namespace
