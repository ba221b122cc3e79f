#include "engine/render/jpeg.h"

#include <algorithm>
#include <csetjmp>
#include <cstdio>
#include <cstdlib>
#include <jerror.h>
#include <jpeglib.h>
#include <memory>
#include <string_view>

#include "engine/core/error.h"

namespace engine {

namespace {

// A progressive JPEG can go over all its pixels again with every few bytes. Usual ones do so ten times.
constexpr int most_scans = 64;
// They are all kept until the last scan, in up to six bytes each: a few bytes can claim many. Photos that
// have so many are large files.
constexpr long most_kept = 200 << 20, kept_for_a_byte = 32;

constexpr int camera_marker = JPEG_APP0 + 1;
constexpr unsigned longest_marker = 0xFFFF;

// The library reports an error by a call that must not return. What stands between setjmp and longjmp
// therefore owns nothing.
struct JpegErrors : jpeg_error_mgr {
    std::jmp_buf back;
    char message[JMSG_LENGTH_MAX] = "";

    JpegErrors() {
        jpeg_std_error(this);
        error_exit = [](j_common_ptr jpeg) { Of(jpeg).Leave(jpeg); };
        // Other warnings tell of damage that still leaves something to see.
        emit_message = [](j_common_ptr jpeg, int level) {
            if (level < 0 && jpeg->err->msg_code == JWRN_JPEG_EOF) Of(jpeg).Leave(jpeg);
        };
    }

    static JpegErrors& Of(j_common_ptr jpeg) { return *static_cast<JpegErrors*>(jpeg->err); }

    [[noreturn]] void Leave(j_common_ptr jpeg) {
        format_message(jpeg, message);
        std::longjmp(back, 1);
    }
};

bool ReadJpegHeader(jpeg_decompress_struct& jpeg, JpegErrors& errors, ByteView file) {
    if (setjmp(errors.back)) return false;
    jpeg_mem_src(&jpeg, file.data(), file.size());
    jpeg_save_markers(&jpeg, camera_marker, longest_marker);
    jpeg_read_header(&jpeg, TRUE);
    return true;
}

bool ReadJpegPixels(jpeg_decompress_struct& jpeg, JpegErrors& errors, Image& image) {
    if (setjmp(errors.back)) return false;
    jpeg_progress_mgr progress = {};
    progress.progress_monitor = [](j_common_ptr reading) {
        if (reinterpret_cast<j_decompress_ptr>(reading)->input_scan_number > most_scans) {
            ERREXIT(reading, JERR_NOTIMPL);
        }
    };
    jpeg.progress = &progress;
    jpeg.mem->max_memory_to_use = most_kept + kept_for_a_byte * static_cast<long>(jpeg.src->bytes_in_buffer);
    jpeg.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&jpeg);
    while (jpeg.output_scanline < jpeg.output_height) {
        JSAMPROW row = &image.At(0, image.height - 1 - static_cast<int>(jpeg.output_scanline)).r;
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_decompress(&jpeg);
    return true;
}

// How the camera was held, from 1, upright, to 8: a number of two bytes in the first table that it has
// written.
int OrientationOf(const jpeg_decompress_struct& jpeg) {
    constexpr int upright = 1, orientation = 0x0112;
    constexpr std::string_view head("Exif\0\0", 6);
    constexpr size_t entry_size = 12;
    for (const jpeg_marker_struct* marker = jpeg.marker_list; marker; marker = marker->next) {
        const ByteView data(marker->data, marker->data_length);
        if (marker->marker != camera_marker || !AsText(data).starts_with(head)) continue;
        const ByteView table = data.subspan(head.size());
        const bool is_little = !table.empty() && table[0] == 'I';
        const auto number = [&](size_t at, size_t size) {
            uint32_t value = 0;
            for (size_t i = 0; i < size && at < table.size() && size <= table.size() - at; ++i)
                value = value << 8 | table[at + (is_little ? size - 1 - i : i)];
            return value;
        };
        const size_t first = number(4, 4);
        for (size_t entry = 0; entry < number(first, 2); ++entry) {
            const size_t at = first + 2 + entry * entry_size;
            if (number(at, 2) == orientation)
                return std::clamp<int>(static_cast<int>(number(at + 8, 2)), 1, 8);
        }
    }
    return upright;
}

// By how much the place in the file changes with each step to the right and down in the picture.
struct StepsInFile {
    int right_of_x, right_of_y, down_of_x, down_of_y;
};
constexpr StepsInFile turns[] = {{1, 0, 0, 1}, {-1, 0, 0, 1}, {-1, 0, 0, -1}, {1, 0, 0, -1},
                                 {0, 1, 1, 0}, {0, 1, -1, 0}, {0, -1, -1, 0}, {0, -1, 1, 0}};

Image MadeUpright(const Image& image, int orientation) {
    const StepsInFile& turn = turns[orientation - 1];
    const bool is_on_its_side = turn.right_of_x == 0;
    Image turned(is_on_its_side ? image.height : image.width, is_on_its_side ? image.width : image.height);
    const int last = image.width - 1, lowest = image.height - 1;
    const int first_column = turn.right_of_x + turn.right_of_y < 0 ? last : 0;
    const int first_row = turn.down_of_x + turn.down_of_y < 0 ? lowest : 0;
    for (int y = 0; y < turned.height; ++y) {
        for (int x = 0; x < turned.width; ++x) {
            const int column = first_column + turn.right_of_x * x + turn.right_of_y * y;
            const int row = first_row + turn.down_of_x * x + turn.down_of_y * y;
            turned.At(x, turned.height - 1 - y) = image.At(column, lowest - row);
        }
    }
    return turned;
}

}  // namespace

std::optional<Image> DecodeJpeg(ByteView file, int most_side) {
    JpegErrors errors;
    jpeg_decompress_struct jpeg = {};
    jpeg.err = &errors;
    jpeg_create_decompress(&jpeg);
    std::optional<Image> image;
    if (!ReadJpegHeader(jpeg, errors, file)) {
        RefusePicture(errors.message);
    } else if (!SizeIsSane(jpeg.image_width, jpeg.image_height,
                           most_side > 0 ? most_of_photo : most_pixels)) {
        RefusePicture("its size makes no sense");
    } else {
        const int orientation = OrientationOf(jpeg);  // forgotten with the last pixel
        const auto side = static_cast<int>(std::max(jpeg.image_width, jpeg.image_height));
        while (most_side > 0 && jpeg.scale_denom < 8 &&
               side / static_cast<int>(jpeg.scale_denom * 2) >= most_side)
            jpeg.scale_denom *= 2;
        const auto scaled = [&](JDIMENSION length) {
            return static_cast<int>((length + jpeg.scale_denom - 1) / jpeg.scale_denom);
        };
        image.emplace(scaled(jpeg.image_width), scaled(jpeg.image_height));
        if (!ReadJpegPixels(jpeg, errors, *image)) image = RefusePicture(errors.message);
        if (image && most_side > 0 && orientation > 1) image = MadeUpright(*image, orientation);
    }
    jpeg_destroy_decompress(&jpeg);
    return image;
}

std::optional<PictureSize> SizeOfJpeg(ByteView file) {
    JpegErrors errors;
    jpeg_decompress_struct jpeg = {};
    jpeg.err = &errors;
    jpeg_create_decompress(&jpeg);
    std::optional<PictureSize> size;
    if (ReadJpegHeader(jpeg, errors, file))
        size = {static_cast<int>(jpeg.image_width), static_cast<int>(jpeg.image_height)};
    jpeg_destroy_decompress(&jpeg);
    return size;
}

namespace {

bool WriteJpeg(jpeg_compress_struct& jpeg, JpegErrors& errors, const Image& image, int quality,
               unsigned char** file, unsigned long* size) {
    if (setjmp(errors.back)) return false;
    jpeg_mem_dest(&jpeg, file, size);
    jpeg.image_width = static_cast<JDIMENSION>(image.width);
    jpeg.image_height = static_cast<JDIMENSION>(image.height);
    jpeg.input_components = 4;
    jpeg.in_color_space = JCS_EXT_RGBX;
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, quality, TRUE);
    jpeg_start_compress(&jpeg, TRUE);
    while (jpeg.next_scanline < jpeg.image_height) {
        const Pixel& first = image.At(0, image.height - 1 - static_cast<int>(jpeg.next_scanline));
        JSAMPROW row = const_cast<uint8_t*>(&first.r);
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
    return true;
}

}  // namespace

Bytes EncodeJpeg(const Image& image, int quality) {
    JpegErrors errors;
    jpeg_compress_struct jpeg = {};
    jpeg.err = &errors;
    jpeg_create_compress(&jpeg);
    unsigned char* file = nullptr;
    unsigned long size = 0;
    const bool written = WriteJpeg(jpeg, errors, image, quality, &file, &size);
    jpeg_destroy_compress(&jpeg);
    const std::unique_ptr<unsigned char, decltype(&std::free)> owner(file, &std::free);
    if (!written) Throw(ErrorKind::Argument, errors.message);
    return Bytes(file, file + size);
}

}  // namespace engine
