#include <algorithm>
#include <csetjmp>
#include <cstdio>  // before jpeglib.h, which needs it
#include <cstdlib>
#include <memory>
#include <stdexcept>

#include <jpeglib.h>

#include <jerror.h>

#include "engine/data/Image.h"

namespace {

/// libjpeg reports errors by a function that must not return, and an exception may not cross its C code. So
/// that function jumps back into `Run`, which throws.
class Guard {
public:
    Guard() {
        jpeg_std_error(&errors);
        errors.error_exit = &Leave;
        errors.emit_message = [](j_common_ptr info, int) {
            // A file cut short would only be a warning, and its missing part grey.
            if (info->err->msg_code == JWRN_JPEG_EOF)
                Leave(info);
        };
        progress.progress_monitor = &LimitScans;
    }
    Guard(const Guard&) = delete;

    template <class Info>
    void Watch(Info& info) {
        info.err = &errors;
        info.client_data = this;
    }
    void LimitScansOf(jpeg_decompress_struct& info) { info.progress = &progress; }

    /// The step may hold nothing that needs a destructor: a jump out of it runs none.
    template <class Step>
    void Run(Step step) {
        if (setjmp(start) != 0)
            throw std::runtime_error(message);
        step();
    }

private:
    [[noreturn]] static void Leave(j_common_ptr info) {
        Guard& guard = *static_cast<Guard*>(info->client_data);
        info->err->format_message(info, guard.message);
        std::longjmp(guard.start, 1);
    }

    /// A small file can describe a large picture thousands of times over, each time at full cost.
    static void LimitScans(j_common_ptr info) {
        constexpr int MostScans = 100;
        if (reinterpret_cast<j_decompress_ptr>(info)->input_scan_number > MostScans)
            ERREXIT(info, JERR_BAD_PROGRESSION);
    }

    jpeg_error_mgr errors{};
    jpeg_progress_mgr progress{};
    std::jmp_buf start{};
    char message[JMSG_LENGTH_MAX]{};
};

}  // namespace

Image Image::FromJpeg(std::string_view bytes, int enough, int longest) {
    Guard guard;
    jpeg_decompress_struct info{};
    guard.Watch(info);
    const std::unique_ptr<jpeg_decompress_struct, void (*)(j_decompress_ptr)> end(&info,
                                                                                  &jpeg_destroy_decompress);
    guard.Run([&] {
        jpeg_create_decompress(&info);
        guard.LimitScansOf(info);
        jpeg_mem_src(&info, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
        jpeg_read_header(&info, TRUE);
        // One that is too large stays so, and is refused.
        const JDIMENSION side = std::max(info.image_width, info.image_height);
        while (side <= JDIMENSION(longest) && int(side / info.scale_denom) > enough && info.scale_denom < 8)
            info.scale_denom *= 2;
        jpeg_calc_output_dimensions(&info);
    });

    Image image = Sized(info.output_width, info.output_height, longest);
    Pixel* const top = image.pixels.data() + image.pixels.size();
    guard.Run([&] {
        info.out_color_space = JCS_EXT_RGBA;
        jpeg_start_decompress(&info);
        while (info.output_scanline < info.output_height) {
            JSAMPROW row = reinterpret_cast<JSAMPROW>(top - (info.output_scanline + 1) * info.output_width);
            jpeg_read_scanlines(&info, &row, 1);
        }
        jpeg_finish_decompress(&info);
    });
    return image;
}

std::string Image::ToJpeg(int quality) const {
    if (pixels.empty() || width > JPEG_MAX_DIMENSION || height > JPEG_MAX_DIMENSION)
        throw std::invalid_argument("An image of " + std::to_string(width) + " x " + std::to_string(height) +
                                    " pixels cannot be stored as JPEG");
    Guard guard;
    jpeg_compress_struct info{};
    guard.Watch(info);
    const std::unique_ptr<jpeg_compress_struct, void (*)(j_compress_ptr)> end(&info, &jpeg_destroy_compress);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    const Pixel* const top = pixels.data() + pixels.size();
    guard.Run([&] {
        jpeg_create_compress(&info);
        jpeg_mem_dest(&info, &bytes, &size);
        info.image_width = static_cast<JDIMENSION>(width);
        info.image_height = static_cast<JDIMENSION>(height);
        info.input_components = sizeof(Pixel);
        info.in_color_space = JCS_EXT_RGBA;
        jpeg_set_defaults(&info);
        jpeg_set_quality(&info, quality, TRUE);
        jpeg_start_compress(&info, TRUE);
        while (info.next_scanline < info.image_height) {
            // libjpeg does not write to it.
            JSAMPROW row = reinterpret_cast<JSAMPROW>(
                const_cast<Pixel*>(top - (info.next_scanline + 1) * info.image_width));
            jpeg_write_scanlines(&info, &row, 1);
        }
        jpeg_finish_compress(&info);
    });
    const std::unique_ptr<unsigned char, void (*)(void*)> owner(bytes, &std::free);
    return std::string(reinterpret_cast<const char*>(bytes), size);
}
