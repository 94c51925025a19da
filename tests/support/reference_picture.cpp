/*
 * Compares an image with a PNG in the source tree, or overwrites that PNG if KEEP_PICTURES is set,
 * whatever its value. The sizes must match before the pixels are compared, because the loop uses
 * one index for both images.
 */
#include "support/reference_picture.h"
#include "support/paths.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>

namespace {

/// Returns the number of pixels that look different.
int count_different_pixels(const rt::Image& a, const rt::Image& b) {
    constexpr int kVisibleDifference = 24;
    int count = 0;
    for (std::size_t i = 0; i < a.pixels.size(); ++i) {
        const rt::Rgba8 &p = a.pixels[i], &q = b.pixels[i];
        // The colour channel that differs most decides, and alpha is ignored: a difference of 24
        // passes, 25 counts.
        count += std::max({std::abs(p.r - q.r), std::abs(p.g - q.g), std::abs(p.b - q.b)}) >
                 kVisibleDifference;
    }
    return count;
}

}  // namespace

void expect_reference_image(const std::string& test_folder, const std::string& name,
                            const rt::Image& image) {
    const std::filesystem::path reference_path = std::filesystem::path(source_folder()) / "tests" /
                                                 test_folder / "pictures" / (name + ".png");
    if (std::getenv("KEEP_PICTURES")) return rt::write_png(reference_path, image);
    const rt::Image expected = rt::read_png(reference_path);
    ASSERT_EQ(image.width, expected.width) << name;
    ASSERT_EQ(image.height, expected.height) << name;
    // One pixel in 500 may differ, rounded down: 153 of 320 x 240, and none in an image of fewer
    // than 500 pixels.
    const int max_different = static_cast<int>(expected.pixels.size() / 500);
    const int different_count = count_different_pixels(image, expected);
    if (different_count <= max_different) return;
    const std::filesystem::path file = std::filesystem::temp_directory_path() / (name + ".png");
    rt::write_png(file, image);
    ADD_FAILURE() << different_count << " pixels differ from " << reference_path
                  << "; the new picture is " << file;
}
