/*
 * Decodes JPEG and PNG files from memory into RGBA pixels and encodes pixels as JPEG. For JPEG, an
 * outer function owns the library's struct and an inner one makes the calls that may jump, so the
 * struct is destroyed on success and failure alike. The size is checked from the header before
 * pixels are allocated.
 */
#include "engine/draw/bitmap.h"
#include <cstdio>  // for the next one

#include <jpeglib.h>
#include <png.h>
#include <csetjmp>
#include <cstdlib>

namespace {
constexpr int mostScans = 32;  // a few bytes make a scan, and each one walks the whole picture

// The library leaves a failed call by a long jump, so the functions that set one hold nothing to destroy.
struct JpegFailure : jpeg_error_mgr {
    std::jmp_buf back;

    JpegFailure() {
        // Fills in the library's own handlers, so it has to come before the two replaced here. The
        // usual error_exit would end the process.
        jpeg_std_error(this);
        error_exit = [](j_common_ptr jpeg) { std::longjmp(static_cast<JpegFailure*>(jpeg->err)->back, 1); };
        emit_message = [](j_common_ptr jpeg, int level) {
            if (level < 0) jpeg->err->error_exit(jpeg);  // damage, which it would paint grey
        };
    }
};

bool Decompress(jpeg_decompress_struct& jpeg, std::string_view file, int longestSide, Bitmap& bitmap) {
    jpeg_progress_mgr scanLimit{[](j_common_ptr jpeg) {
        if (j_decompress_ptr(jpeg)->input_scan_number > mostScans) jpeg->err->error_exit(jpeg);
    }};
    // Set before the first library call, so that a failure to create the struct lands here too.
    if (setjmp(static_cast<JpegFailure*>(jpeg.err)->back)) return false;
    jpeg_create_decompress(&jpeg);
    // Creating the struct clears it except for err, so this can't be set earlier.
    jpeg.progress = &scanLimit;
    jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(file.data()), file.size());
    jpeg_read_header(&jpeg, true);
    bitmap.width = int(jpeg.image_width);
    bitmap.height = int(jpeg.image_height);
    if (bitmap.width > longestSide || bitmap.height > longestSide) return false;

    // The memory belongs to the caller's bitmap, so a jump out of the rows below skips no
    // destructor.
    bitmap.pixels.resize(size_t(bitmap.width) * size_t(bitmap.height));
    // Reading the header puts a default here, so this has to come after it and before the start.
    jpeg.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&jpeg);
    while (jpeg.output_scanline < jpeg.output_height) {
        auto row = reinterpret_cast<JSAMPROW>(&bitmap.pixels[jpeg.output_scanline * jpeg.output_width]);
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    return true;
}

bool Compress(jpeg_compress_struct& jpeg, const Bitmap& bitmap, unsigned char** file, unsigned long* size) {
    if (setjmp(static_cast<JpegFailure*>(jpeg.err)->back)) return false;
    jpeg_create_compress(&jpeg);
    jpeg_mem_dest(&jpeg, file, size);
    jpeg.image_width = JDIMENSION(bitmap.width);
    jpeg.image_height = JDIMENSION(bitmap.height);
    jpeg.input_components = sizeof(Pixel);
    jpeg.in_color_space = JCS_EXT_RGBA;
    jpeg_set_defaults(&jpeg);
    jpeg_start_compress(&jpeg, true);
    while (jpeg.next_scanline < jpeg.image_height) {
        auto row = JSAMPROW(&bitmap.pixels[jpeg.next_scanline * jpeg.image_width]);
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
    return true;
}

bool ReadJpeg(std::string_view file, int longestSide, Bitmap& bitmap) {
    JpegFailure failure;
    // The other members start as zero, so destroying finds nothing to free if creating fails
    // early.
    jpeg_decompress_struct jpeg{.err = &failure};
    bool isRead = Decompress(jpeg, file, longestSide, bitmap);
    jpeg_destroy_decompress(&jpeg);
    return isRead;
}

bool ReadPng(std::string_view file, int longestSide, Bitmap& bitmap) {
    png_image png{.version = PNG_IMAGE_VERSION};
    bool isRead = png_image_begin_read_from_memory(&png, file.data(), file.size()) &&
                  png.width <= unsigned(longestSide) && png.height <= unsigned(longestSide);
    if (isRead) {
        png.format = PNG_FORMAT_RGBA;
        bitmap = {int(png.width), int(png.height), std::vector<Pixel>(size_t(png.width) * png.height)};
        // A row stride of 0 means rows without gaps, as the vector holds them.
        isRead = png_image_finish_read(&png, nullptr, bitmap.pixels.data(), 0, nullptr);
    }
    png_image_free(&png);
    return isRead;
}
}  // namespace

std::optional<Bitmap> Bitmap::Read(std::string_view file, int longestSide) {
    Bitmap bitmap;
    // Whatever lacks the PNG signature goes to the JPEG reader, which fails on anything else.
    if (!(file.starts_with("\x89PNG") ? ReadPng : ReadJpeg)(file, longestSide, bitmap)) return {};
    return bitmap;
}

std::string Bitmap::ToJpeg() const {
    if (pixels.empty()) return "";
    JpegFailure failure;
    jpeg_compress_struct jpeg{.err = &failure};
    // Null asks the library to allocate the buffer itself, with malloc, so it is freed here and
    // not by jpeg_destroy_compress.
    unsigned char* file = nullptr;
    unsigned long size = 0;
    std::string bytes;
    if (Compress(jpeg, *this, &file, &size)) bytes.assign(file, file + size);
    jpeg_destroy_compress(&jpeg);
    std::free(file);
    return bytes;
}
