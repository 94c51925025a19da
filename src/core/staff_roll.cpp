#include "core/staff_roll.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <string_view>

#include "data/engine/scripts.h"
#include "data/texts/notices.h"
#include "field/actors/drawing.h"
#include "field/map/tiles.h"
#include "party/names.h"
#include "render/clip.h"
#include "render/colours.h"
#include "render/images.h"
#include "render/pattern_tables.h"
#include "render/patterns.h"
#include "render/shapes.h"
#include "render/sprite_tables.h"
#include "render/text.h"
#include "runtime/text/utf8.h"
#include "script/story_picture.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kRowCounts = 26;  ///< the names rise by one row each time `genCnt` grows by this

/// Returns the value of `genCnt` at which the last row has left the screen.
int length() { return GDAT::prologue2_str.size() * kRowCounts + 238; }

/// Returns the value of `genCnt` at which the party arrives home. It stops and turns to the player
/// during the last names.
int arrival() { return length() - 600; }

// ---- the story's pictures, one after the other

constexpr std::array kPictures{16, 23, 24, 25, 26, 33, 55, 56, 32, 30, 54};
constexpr int kPictureCount = static_cast<int>(kPictures.size());

/// Returns the story picture at position `at`. One of the pictures has the girl's original name
/// drawn into it. If the player has given her another name, a different picture is used instead.
int picture_at(const GameLib& app, int at) {
    constexpr int kErne = 3, kName = 26, kNameOfPlayers = 175;
    const int picture = kPictures[at];
    const bool given = get(app, place::given_names(kErne, 0)) != 0;
    return picture == kName && given ? kNameOfPlayers : picture;
}

void draw_pictures(GameLib& app, int speed) {
    constexpr int kFade = 90;
    const int each = length() / kPictureCount;
    const int at = app.genCnt / each, left = each - app.genCnt % each;
    if (at < kPictureCount) {
        const bool going = left <= kFade && at + 1 < kPictureCount;
        show_story_picture(app, going ? 0 : picture_at(app, at), kFade / speed);
    }
    draw_story_picture(app);
    constexpr std::uint32_t kDusk = 0x78060a1e;
    fillRectRGB(app, 0, 0, kPictureWidth, kPictureHeight, kDusk);
}

// ---- the party's walk home

/// Sheets of the landscapes, in the order of the journey.
constexpr std::array kLands{69, 70, 71, 72, 73, 74, 75, 76, 69};
constexpr int kFirstSlot = 5;

void load_land(GameLib& app, int land) {
    image_ptn_set_name_png(app, "set1", kFirstSlot + land % 2, "", -1, kLands[land]);
}

void draw_land(GameLib& app, int land, float way, float alpha) {
    const int slot = kFirstSlot + land % 2;
    const int width = app.sys->tex_width[slot], height = app.sys->tex_height[slot];
    if (width <= 0) return;
    const auto wide = static_cast<float>(width);
    const auto margin = static_cast<float>(app.sys->screen_ofx);
    const auto top = static_cast<float>(kPictureHeight + app.sys->screen_ofy - height);
    for (float x = -margin - std::fmod(way, wide); x < kPictureWidth + margin; x += wide)
        IdrawImageNumCut(app, slot, x, top, kWhole, {.alpha = alpha});
}

/// Draws the landscapes. Each one fades in over the previous one, which then fades out.
void draw_lands(GameLib& app, float way, int speed) {
    constexpr int kChange = 100, kAtHome = 300;
    constexpr int last = static_cast<int>(kLands.size()) - 1;
    const int each = (arrival() - kAtHome) / last, land = std::min(app.genCnt / each, last);
    if (app.genCnt - land * each < speed) load_land(app, land);  // first frame of this landscape
    const float come = 2 * static_cast<float>(app.genCnt - land * each) / kChange;
    if (land > 0 && come < 2) draw_land(app, land - 1, way, std::min(2 - come, 1.f));
    draw_land(app, land, way, land > 0 ? std::min(come, 1.f) : 1);
}

/// Fades in the first landscape and the party together, from black.
void draw_dark(GameLib& app) {
    constexpr int kLasts = 60, kOpaque = 255;
    const int dark = kOpaque - std::min(app.genCnt, kLasts) * kOpaque / kLasts;
    if (dark > 0)
        fillRectRGB(app, 0, 0, kPictureWidth, kPictureHeight,
                    static_cast<std::uint32_t>(dark) << 24);
}

struct Pose {
    int facing, step;
    float x, jump;
};

void draw_hero(GameLib& app, int image, const Pose& pose) {
    constexpr float kLarger = 1.3f, kFeet = 622;
    constexpr int kRight = 0, kShadowTop = 1000, kShadowWidth = 36, kShadowHeight = 17;
    const int sheet = drawn_as(image).img;
    const int pattern = chr_pat_get(app, image, pose.facing, pose.step);
    const auto cut = pattern_lists(app).table("chr_ptn")[pattern];
    if (cut.size() < 4) return;
    const float feet = kFeet + static_cast<float>(app.sys->screen_ofy);
    const auto width = static_cast<float>(cut[2]), height = static_cast<float>(cut[3]);
    IdrawImageNumCut(app, sheet, pose.x - kShadowWidth / 2.f, feet - 14,
                     {2, kShadowTop, kShadowWidth, kShadowHeight}, {.scale = Vec2(kLarger)});
    auto& mirrored = app.sys->shared_data.sprite_hanten_flg;
    mirrored = pose.facing == kRight;
    // Images are scaled around their centre.
    IdrawImageNumCut(app, sheet, pose.x - width / 2, feet - height * (1 + kLarger) / 2 - pose.jump,
                     {cut[0], cut[1], cut[2], cut[3]}, {.scale = Vec2(kLarger)});
    mirrored = 0;
}

/// Draws the party, led by アルベ. At home the heroes turn round one after the other, each with a
/// small jump.
void draw_party(GameLib& app) {
    constexpr int kFirst = 2, kHeroes = 6, kApart = 84, kTurns = 18, kJump = 20, kHigh = 14;
    constexpr int kRight = 0, kDown = 3, kWalk = 40, kStands = 10;
    for (int hero = kHeroes - 1; hero >= 0; --hero) {
        const int there = app.genCnt - arrival(), turned = there - 40 - hero * kTurns;
        Pose pose{turned > 0 ? kDown : kRight, there > 0 ? kStands : app.genCnt % kWalk,
                  kMiddleX + kApart * (2.5f - static_cast<float>(hero)), 0};
        if (turned > 0 && turned < kJump) {
            const float t = static_cast<float>(turned) / kJump;
            pose.jump = 4 * kHigh * t * (1 - t);
        }
        draw_hero(app, kFirst + hero, pose);
    }
}

// ---- the names

/// Returns the opacity of a name at height `y`, from 0 to 1. Names fade in above the landscape and
/// fade out before the upper edge.
float shown_at(int y) {
    constexpr int kTop = 118, kBottom = 486, kFade = 60;
    return std::clamp(static_cast<float>(std::min(y - kTop, kBottom - y)) / kFade, 0.f, 1.f);
}

/// Returns the text of a line, with the names chosen by the player. "アル", a short form of
/// アルベ's name, becomes the first half of the name chosen for アルベ.
std::string words_of(const GameLib& app, std::string_view line) {
    if (line != "アル") return get_pname_chg(app, line);
    const std::u32string whole = rt::characters_of(get_chr_name(app, 0));
    return rt::text_of(whole.substr(0, (whole.size() + 1) / 2));
}

/// Draws a line. A heading consists of two lines: a small one in English, and below it one in the
/// language of the game.
void draw_row(GameLib& app, const RollLine& line, int y) {
    constexpr int kHeading = 6, kSmall = 17, kLarge = 30, kName = 26, kNearer = 24;
    const std::string text = words_of(app, line.text);
    const bool small = text.starts_with("―");
    setFont(app, small ? kSmall : line.colour == kHeading ? kLarge : kName);
    if (small) y += kNearer;
    setColor(app, SYSDAT::col_tbl[line.colour], static_cast<int>(255 * shown_at(y)));
    drawString_sub(app, text, kMiddleX, static_cast<float>(y), kOutlined | kCentred);
}

}  // namespace

void begin_roll(GameLib& app) {
    app.pro_str_idx = -9;
    app.genCnt = 0;
    load_land(app, 0);
    map_chr_img_set(app);
}

void draw_way_home(GameLib& app, int speed) {
    constexpr float kStride = 1.5f;
    draw_pictures(app, speed);
    draw_lands(app, kStride * static_cast<float>(std::min(app.genCnt, arrival())), speed);
    draw_party(app);
    draw_dark(app);
}

bool draw_names(GameLib& app) {
    constexpr int kTop = 115, kClipHeight = 429, kRow = 52, kRows = 9;
    const auto& lines = GDAT::prologue2_str;
    if (app.genCnt >= app.pro_str_idx * kRowCounts + 260) ++app.pro_str_idx;
    setClipPush(app);
    setClip(app, -app.sys->screen_ofx, kTop, kPictureWidth + 2 * app.sys->screen_ofx, kClipHeight);
    for (int i = 0; i < kRows; ++i) {
        const int row = app.pro_str_idx + i;
        if (row < 0 || row >= lines.size()) continue;
        draw_row(app, lines[row], 128 + kRow * i - 2 * (app.genCnt % kRowCounts));
    }
    setClipPop(app);
    return app.genCnt <= length();
}

void end_roll(GameLib& app) {
    end_story_picture(app);
    for (const int slot : {kFirstSlot, kFirstSlot + 1}) image_delete(app, slot);
}

}  // namespace seirinki
