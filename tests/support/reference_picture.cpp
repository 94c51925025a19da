#include "support/reference_picture.h"
#include "support/paths.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>

namespace {

/// Returns the number of pixels that look different.
int differences(const rt::Image& a, const rt::Image& b) {
    constexpr int kSeen = 24;
    int count = 0;
    for (std::size_t i = 0; i < a.pixels.size(); ++i) {
        const rt::Rgba8 &p = a.pixels[i], &q = b.pixels[i];
        count += std::max({std::abs(p.r - q.r), std::abs(p.g - q.g), std::abs(p.b - q.b)}) > kSeen;
    }
    return count;
}

}  // namespace

void expect_picture(const std::string& room, const std::string& name, const rt::Image& seen) {
    const std::filesystem::path kept =
        std::filesystem::path(source_files()) / "tests" / room / "pictures" / (name + ".png");
    if (std::getenv("KEEP_PICTURES")) return rt::write_png(kept, seen);
    const rt::Image expected = rt::read_png(kept);
    ASSERT_EQ(seen.width, expected.width) << name;
    ASSERT_EQ(seen.height, expected.height) << name;
    const int allowed = static_cast<int>(expected.pixels.size() / 500);
    const int different = differences(seen, expected);
    if (different <= allowed) return;
    const std::filesystem::path file = std::filesystem::temp_directory_path() / (name + ".png");
    rt::write_png(file, seen);
    ADD_FAILURE() << different << " pixels differ from " << kept << "; the new picture is " << file;
}
