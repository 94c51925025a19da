/*
 * Each test paints samples with labels on an in-memory screen, then renders the frame and saves it
 * as a PNG in the folder that the fixture took from the environment. The image sheets are loaded
 * before a test body runs, because patterns, windows and numbers take their art from them. No
 * picture is compared with anything, so the result has to be judged by eye.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <string>

#include "render/colours.h"
#include "render/images.h"
#include "render/numbers.h"
#include "render/patterns.h"
#include "render/shapes.h"
#include "render/text.h"
#include "render/windows.h"
#include "support/screen.h"

// Draws pages for people to look at, with every pattern number, window and number style of the
// game. `CONTACT_SHEETS=folder build/test/tests/render_tests --gtest_filter=ContactSheets*`

using namespace seirinki;

namespace {

struct ContactSheets : testing::Test, RenderedGame {
    std::filesystem::path folder;

    // Skipping here also keeps the test body from running, so without the variable no folder is
    // created and no sheet is loaded.
    void SetUp() override {
        const char* wanted = std::getenv("CONTACT_SHEETS");
        if (!wanted) GTEST_SKIP() << "CONTACT_SHEETS isn't set";
        folder = wanted;
        std::filesystem::create_directories(folder);
        char_font_set(app, kMainSheet | kSystemSheets | kCloudSheets);
        // In these calls the third argument is the image slot and the fifth is the number of the
        // first pattern that the sheet fills.
        image_ptn_set_name_png(app, "set", 44, "sys01_ptn", 262, 6);
        image_ptn_set_name_png(app, "set", 62, "sys05_ptn", 965, 21);
        image_ptn_set_name_png(app, "set", 2, "title_new_ptn", 1048, 0);
        image_ptn_set_name_png(app, "set", 14, "tap_start_ptn", 1049, 9);
        image_ptn_set_name_png(app, "set", 59, "st_bup_p_ptn", 1070, 13);
    }

    void draw_backdrop() {
        fillRectGradationRGB(app, 0, 0, 1136, 640, 0x1b2350, 0x5a5fa0, 100, 100, 0);
    }
    void write_sheet(const std::string& name) {
        rt::write_png(folder / (name + ".png"), render_frame());
    }
    void draw_label(const std::string& text, int x, int y) {
        setFont(app, 12);
        setColor(app, 0xf3d98a);
        drawString(app, text, x, y);
    }
};

}  // namespace

// A page is 16 × 8 = 128 patterns, so the loop writes nine pages, beginning at 0, 128 and so on up
// to 1024. Sixteen cells of 71 pixels fill the width of 1136.
TEST_F(ContactSheets, Patterns) {
    constexpr int kColumns = 16, kCell = 71, kRows = 8, kPage = kColumns * kRows;
    for (int first = 0; first < 1106; first += kPage) {
        draw_backdrop();
        for (int i = 0; i < kPage; ++i) {
            // The 9 extra pixels make room for the label, and eight rows of 80 fill the height of
            // 640. Pattern 17 of a page lands at x 71, y 80.
            const int x = i % kColumns * kCell, y = i / kColumns * (kCell + 9);
            const int longer =
                std::max(get_ptn_width(app, first + i), get_ptn_height(app, first + i));
            // Shrinks the longer side to 67 pixels, in whole percent: 134 pixels give 6700 / 134 =
            // 50. Smaller patterns stay at 100, which also avoids a division by zero for empty
            // ones.
            const int zoom = longer > kCell - 4 ? (kCell - 4) * 100 / longer : 100;
            if (longer > 0) draw_ptn_sub2(app, first + i, x + 2, y + 13, {.zoom = Vec2(zoom)});
            draw_label(std::to_string(first + i), x + 2, y);
        }
        write_sheet("patterns_" + std::to_string(first));
    }
}

TEST_F(ContactSheets, WindowModes) {
    draw_backdrop();
    int x = 10, y = 20;
    for (const int lit : {0, int{kWindowLit}}) {
        for (int bit = 5; bit <= 21; ++bit) {
            const int mode = 1 << bit;
            // The wide window doesn't fit into this grid and gets the full width further down.
            if (mode == kWindowWide || mode == kWindowMessage) continue;
            draw_label(std::to_string(bit), x, y - 13);
            window_draw(app, x, y, 150, 72, mode | lit);
            x += 160;
            if (x > 1000) x = 10, y += 90;
        }
    }
    for (int i = 0; i < 10; ++i) {
        // The panels grow from 13 to 85 pixels a side, to show how the frame copes with little
        // room. Subtracting a third of size keeps them centred on points 80 pixels apart.
        const int size = 20 + i * 12;
        window_draw(app, 330 + i * 80 - size / 3, 380, size * 2 / 3, size * 2 / 3, kWindowPanel);
    }
    window_draw(app, 0, 500, 1136, 72, kWindowWide);
    write_sheet("windows");
}

TEST_F(ContactSheets, Numbers) {
    draw_backdrop();
    for (int size = 0; size < 10; ++size) {
        draw_label("class " + std::to_string(size), 10, 20 + size * 40);
        for (int colour = 0; colour < 10; ++colour) {
            const int x = 160 + colour * 104;
            draw_kazu_img_fugou(app, -30725, 0, x, 20 + size * 40, colour, size, 100);
            draw_kazu_img(app, 1468, 6, x, 38 + size * 40, colour, size, false, 60);
        }
    }
    write_sheet("numbers");
}
