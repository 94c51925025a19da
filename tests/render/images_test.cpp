/*
 * Checks the way from a sheet's name to its patterns on the screen: lists are parsed from text,
 * sheets fill ranges of pattern numbers, and portraits are put together from those patterns. It
 * also compares the portrait art itself with the positions the game uses. The remaining cases
 * cover missing sheets, which must not lead to any drawing request, and the hook through which
 * battle models are loaded.
 */
#include "render/images.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <string>

#include "render/pattern_tables.h"
#include "render/patterns.h"
#include "render/sprite_tables.h"
#include "runtime/image.h"
#include "script/portraits.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "support/screen.h"

using namespace seirinki;

TEST(PatternLists, AreReadByName) {
    const PatternLists lists("sheet set_011 64 32\ntable nsys00_ptn 2 4\n1 2 3 4\n5 6 7 8\n");
    EXPECT_EQ(lists.sheet_size("set_011").width, 64);
    ASSERT_EQ(lists.table("nsys00_ptn").size(), 2);
    EXPECT_EQ(lists.table("nsys00_ptn")[1][2], 7);
    // A row past the end and an unknown table both come back empty, whereas a table with too few
    // numbers or a misspelt keyword throws while the text is parsed.
    EXPECT_TRUE(lists.table("nsys00_ptn")[2].empty());
    EXPECT_EQ(lists.table("other").size(), 0);
    EXPECT_THROW(PatternLists("table a 2 4\n1 2 3"), std::runtime_error);
    EXPECT_THROW(PatternLists("tabel a 0 4"), std::runtime_error);
}

TEST(Images, PortraitKeepsThePatternsOfItsNeighbour) {
    RenderedGame screen;
    image_ptn_set_name_png(screen.app, "set1", 5, "bup01_ptn", 1193, 1);
    const int width = ptn_getWidthNor(screen.app, 1193);
    // Only 54 numbers lie between 1139 and 1193. The neighbour has to be loaded first, or there
    // would be nothing for this sheet to overwrite.
    image_ptn_set_name_png(screen.app, "set1", 4, "bup00_ptn", 1139, 0);
    EXPECT_EQ(screen.app.all_idx[1192], 4);
    EXPECT_EQ(screen.app.all_idx[1193], 5)
        << "pattern 1193 should still belong to the portrait that was loaded first";
    EXPECT_EQ(ptn_getWidthNor(screen.app, 1193), width);
}

/// Eyes and mouths are drawn over the whole figure. Their edges must match the figure there, or an
/// eyebrow or a drop of sweat would be cut off. Patterns from 51 on are things worn on the face and
/// needn't match.
TEST(Images, EyesAndMouthsMatchTheirFace) {
    // Patterns 18 to 36 are mouths, and the others below 51 are placed at the eyes. The sheets
    // have kFiner pixels for each unit of the pattern tables, and kRounding is the colour
    // difference still accepted for a pixel.
    constexpr int kPeople = 13, kFirstMouth = 18, kFirstBlushing = 37, kParts = 51, kFiner = 2,
                  kRounding = 12;
    const RenderedGame screen;
    for (int n = 0; n < kPeople; ++n) {
        const std::string number = (n < 10 ? "0" : "") + std::to_string(n);
        const rt::Image sheet =
            rt::read_png(assets_folder() + "/pictures/set1_0" + number + ".png");
        const auto& patterns = pattern_lists(screen.app).table("bup" + number + "_ptn");
        const FacePositions face = SYSDAT::face_pos_tbl[n];
        // The first pattern is the whole figure. Its numbers, like those of the parts, are x, y,
        // width and height.
        const auto figure = patterns[0];
        for (int i = 1; i < kParts; ++i) {
            const bool mouth = i >= kFirstMouth && i < kFirstBlushing;
            const auto part = patterns[i];
            const int right = kFiner * part[2] - 1, bottom = kFiner * part[3] - 1;
            int mismatch_count = 0;
            // Compares a pixel of the part with the pixel of the figure that it would cover. The
            // differences of the three channels are added up, so 4 + 4 + 4 = 12 still passes and
            // 13 counts as a mismatch.
            const auto compare = [&](int x, int y) {
                const int at_x = figure[0] + (mouth ? face.mouth_x : face.eyes_x);
                const int at_y = figure[1] + (mouth ? face.mouth_y : face.eyes_y);
                const rt::Rgba8 own = sheet.at(kFiner * part[0] + x, kFiner * part[1] + y);
                const rt::Rgba8 below = sheet.at(kFiner * at_x + x, kFiner * at_y + y);
                mismatch_count += std::abs(own.r - below.r) + std::abs(own.g - below.g) +
                                      std::abs(own.b - below.b) >
                                  kRounding;
            };
            // Only the border is compared, since the inside is meant to differ. Corners are
            // visited twice, which doesn't matter when the expected count is 0.
            for (int x = 0; x <= right; ++x) {
                compare(x, 0);
                compare(x, bottom);
            }
            for (int y = 0; y <= bottom; ++y) {
                compare(0, y);
                compare(right, y);
            }
            EXPECT_EQ(mismatch_count, 0) << "portrait " << n << ", pattern " << i;
        }
    }
}

/// Eyes and a mouth are drawn over each portrait, even if its sheet has more patterns than there
/// are numbers before the first pattern of the next portrait.
TEST(Images, EveryPortraitHasEyesAndAMouth) {
    constexpr int kPeople = 13, kLeft = 1, kClosed = 2, kCalm = 13;
    RenderedGame screen;
    screen.app.face_type[kLeft] = kClosed;
    screen.app.mouth_type[kLeft] = kCalm;
    for (int portrait = 1; portrait <= kPeople; ++portrait) {
        // Starts the request count anew, so that the 3 below stands for one figure, one pair of
        // eyes and one mouth.
        screen.begin_frame();
        bup_set(screen.app, portrait, kLeft);
        draw_portraits(screen.app);
        EXPECT_EQ(screen.sys.req_cnt, 3) << "portrait " << portrait;
    }
}

TEST(Images, MissingSheetsDrawNothing) {
    RenderedGame screen;
    image_ptn_set_name_png(screen.app, "set", 31, "nsys00_ptn", 0, 999);
    EXPECT_EQ(screen.sys.shared_data.all_img[31], -1);
    EXPECT_EQ(get_ptn_width(screen.app, 0), 0);
    draw_ptn(screen.app, 0, 10, 10);
    // Numbers outside the pattern table have to be ignored just like patterns whose sheet is
    // missing.
    draw_ptn(screen.app, -1, 10, 10);
    draw_ptn(screen.app, 5000, 10, 10);
    EXPECT_EQ(screen.sys.req_cnt, 0);
}

TEST(Images, BattleModelsAreLoadedOrRefreshed) {
    TestGame game;
    // Being static, the list can be used by the hook without a capture. It is cleared because it
    // would keep its entries if the test ran again in the same process.
    static std::vector<std::pair<int, bool>> requests;
    requests.clear();
    game.sys.BtlPlyObjLoad = [](GameLib&, int position, bool loaded) {
        requests.emplace_back(position, loaded);
    };
    set(game.app, saved::line_up[0], 4);
    set(game.app, saved::line_up[1], -1);
    set(game.app, saved::line_up[2], 0);
    // The flag belongs to character 0, not to position 0. Position 2 holds that character and is
    // therefore reported as loaded, while position 0 holds character 4 and isn't. The empty
    // position 1 and position 6 lead to no request.
    game.sys.gsys.isCobj3dLoad[0] = true;
    for (const std::uint8_t position : {0, 1, 2, 6}) {
        game.app.ply_model_load_idx = position;
        char_font_set(game.app, kBattleModel);
    }
    EXPECT_THAT(requests, testing::ElementsAre(std::pair(0, false), std::pair(2, true)));
}
