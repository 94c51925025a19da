/*
 * Checks that pictures survive PNG encoding and that the resources look up, share and refuse
 * textures properly. A small computed image serves as the sample, both intact and with random
 * damage, and temporary folders stand in for the game's assets.
 */
#include "runtime/resources.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <stdexcept>

#include "runtime/files/files.h"
#include "runtime/texture.h"
#include "support/temporary_folder.h"

namespace {

// Red counts up to 239, so no two pixels are equal and a swapped one is noticed. Green wraps
// around at 256: pixel 40 has 280 - 256 = 24. Alpha falls from 255 to 16, so transparency is
// covered too.
rt::Image pattern() {
    rt::Image image(24, 10);
    for (int i = 0; i < 240; ++i)
        image.pixels[i] = {std::uint8_t(i), std::uint8_t(i * 7), 3, std::uint8_t(255 - i)};
    return image;
}

}  // namespace

TEST(Png, KeepsEveryPixel) {
    EXPECT_EQ(rt::decode_png(rt::encode_png(pattern())).pixels, pattern().pixels);
}

TEST(Png, DamagedPicturesAreRefusedOrHarmless) {
    const std::vector<std::byte> sound = rt::encode_png(pattern());
    std::mt19937 chance(1);
    for (int i = 0; i < 3000; ++i) {
        std::vector<std::byte> bytes = sound;
        if (i % 3 == 0) bytes.resize(chance() % bytes.size());
        for (int k = 0; k < 3 && !bytes.empty(); ++k)
            bytes[chance() % bytes.size()] = std::byte(chance());
        try {
            const rt::Image image = rt::decode_png(bytes);
            // If a damaged picture is still accepted, its size and its pixels have to agree, as
            // users of the image index by both.
            EXPECT_EQ(image.pixels.size(), static_cast<std::size_t>(image.width) * image.height);
        } catch (const std::runtime_error&) {
        }
    }
}

TEST(Resources, FindOnlyTheirOwnFilesAndShareThem) {
    const TemporaryFolder folder;
    rt::write_png(folder / "game/sheets/a.png", pattern());
    // This picture exists and is intact, so the refusals below come from its place outside the
    // root and not from a missing file.
    rt::write_png(folder / "secret.png", pattern());
    rt::Resources resources(folder / "game");
    const auto texture = resources.texture("sheets/a");
    ASSERT_TRUE(texture);
    EXPECT_EQ(resources.texture("sheets/a"), texture);
    EXPECT_FALSE(resources.texture("../secret"));
    // Appending an absolute path to another with `std::filesystem` yields the absolute path alone,
    // which would leave the root.
    EXPECT_FALSE(resources.texture((folder / "secret").string()));
}

TEST(Resources, DamagedFileIsReportedOnce) {
    const TemporaryFolder folder;
    rt::write_file(folder / "broken.png", "no picture at all");
    rt::Resources resources(folder.path());
    testing::internal::CaptureStderr();
    EXPECT_FALSE(resources.texture("broken"));
    // The failure has to be remembered, because the second request must not add another line to
    // the log.
    EXPECT_FALSE(resources.texture("broken"));
    const std::string told = testing::internal::GetCapturedStderr();
    EXPECT_TRUE(told.starts_with((folder / "broken.png").string() + ": ")) << told;
    EXPECT_EQ(std::ranges::count(told, '\n'), 1) << told;
}
