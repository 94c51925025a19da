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
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kVisibleRows = 9;
constexpr int kTicksPerRow = 26;  ///< the names rise by one row each time `genCnt` grows by this

/// Returns the value of `genCnt` at which the last row has left the screen.
int roll_duration() {
    constexpr int kTicksOnScreen = 238;  // how long a row takes from the bottom to the top
    return GDAT::prologue2_str.size() * kTicksPerRow + kTicksOnScreen;
}

/// Returns the value of `genCnt` at which the party arrives home. It stops and turns to the player
/// during the last names.
int arrival_tick() {
    constexpr int kTicksAtHome = 600;
    return roll_duration() - kTicksAtHome;
}

// ---- the story's pictures, one after the other

constexpr std::array kPictures{16, 23, 24, 25, 26, 33, 55, 56, 32, 30, 54};
constexpr int kPictureCount = static_cast<int>(kPictures.size());

/// Returns the story picture at position `index`. One of the pictures has the girl's original name
/// drawn into it. If the player has given her another name, a different picture is used instead.
int picture_at(const GameLib& app, int index) {
    constexpr int kErne = 3, kNamePicture = 26, kNamelessPicture = 175;
    const int picture = kPictures[index];
    const bool is_renamed = get(app, saved::custom_party_names(kErne, 0)) != 0;
    return picture == kNamePicture && is_renamed ? kNamelessPicture : picture;
}

void draw_pictures(GameLib& app, int speed) {
    constexpr int kFadeTicks = 90;
    const int ticks_per_picture = roll_duration() / kPictureCount;
    const int index = app.genCnt / ticks_per_picture,
              remaining = ticks_per_picture - app.genCnt % ticks_per_picture;
    if (index < kPictureCount) {
        const bool is_fading_out = remaining <= kFadeTicks && index + 1 < kPictureCount;
        show_story_picture(app, is_fading_out ? 0 : picture_at(app, index), kFadeTicks / speed);
    }
    draw_story_picture(app);
    constexpr std::uint32_t kDusk = 0x78060a1e;
    fillRectRGB(app, 0, 0, kCanvasWidth, kCanvasHeight, kDusk);
}

// ---- the party's walk home

/// Sheets of the landscapes, in the order of the journey.
constexpr std::array kLandscapeSheets{69, 70, 71, 72, 73, 74, 75, 76, 69};
constexpr int kFirstLandscapeSlot = 5;

void load_landscape(GameLib& app, int index) {
    image_ptn_set_name_png(app, "set1", kFirstLandscapeSlot + index % 2, "", -1,
                           kLandscapeSheets[index]);
}

void draw_landscape(GameLib& app, int index, float distance, float alpha) {
    const int slot = kFirstLandscapeSlot + index % 2;
    const int width = app.sys->tex_width[slot], height = app.sys->tex_height[slot];
    if (width <= 0) return;
    const auto tile_width = static_cast<float>(width);
    const auto margin = static_cast<float>(app.sys->screen_ofx);
    const auto top = static_cast<float>(kCanvasHeight + app.sys->screen_ofy - height);
    for (float x = -margin - std::fmod(distance, tile_width); x < kCanvasWidth + margin;
         x += tile_width)
        IdrawImageNumCut(app, slot, x, top, kWholePicture, {.alpha = alpha});
}

/// Draws the landscapes. Each one fades in over the previous one, which then fades out.
void draw_landscapes(GameLib& app, float distance, int speed) {
    constexpr int kFadeTicks = 100, kHomeTicks = 300;
    constexpr int last = static_cast<int>(kLandscapeSheets.size()) - 1;
    const int ticks_per_landscape = (arrival_tick() - kHomeTicks) / last,
              index = std::min(app.genCnt / ticks_per_landscape, last),
              elapsed_ticks = app.genCnt - index * ticks_per_landscape;
    const bool is_first_frame = elapsed_ticks < speed;
    if (is_first_frame) load_landscape(app, index);
    // From 0 to 1, this landscape fades in. From 1 to 2, the previous one fades out.
    const float fade = 2 * static_cast<float>(elapsed_ticks) / kFadeTicks;
    if (index > 0 && fade < 2) draw_landscape(app, index - 1, distance, std::min(2 - fade, 1.f));
    draw_landscape(app, index, distance, index > 0 ? std::min(fade, 1.f) : 1);
}

/// Fades in the first landscape and the party together, from black.
void draw_fade_from_black(GameLib& app) {
    constexpr int kFadeTicks = 60, kOpaque = 255;
    const int black_alpha = kOpaque - std::min(app.genCnt, kFadeTicks) * kOpaque / kFadeTicks;
    if (black_alpha > 0)
        fillRectRGB(app, 0, 0, kCanvasWidth, kCanvasHeight,
                    static_cast<std::uint32_t>(black_alpha) << 24);
}

struct Pose {
    int facing, step;
    float x, jump;
};

void draw_hero(GameLib& app, int image, const Pose& pose) {
    constexpr float kScale = 1.3f, kGroundY = 622;
    constexpr int kRight = 0, kShadowOffsetY = 14;
    constexpr int kShadowLeft = 2, kShadowTop = 1000, kShadowWidth = 36, kShadowHeight = 17;
    const int sheet = character_sprite(image).img;
    const int pattern = chr_pat_get(app, image, pose.facing, pose.step);
    const auto source = pattern_lists(app).table("chr_ptn")[pattern];
    if (source.size() < 4) return;
    const float feet = kGroundY + static_cast<float>(app.sys->screen_ofy);
    const Cut part{source[0], source[1], source[2], source[3]};
    const auto width = static_cast<float>(part.w), height = static_cast<float>(part.h);
    IdrawImageNumCut(app, sheet, pose.x - kShadowWidth / 2.f, feet - kShadowOffsetY,
                     {kShadowLeft, kShadowTop, kShadowWidth, kShadowHeight},
                     {.scale = Vec2(kScale)});
    auto& mirrored = app.sys->shared_data.sprite_hanten_flg;
    mirrored = pose.facing == kRight;
    // Images are scaled around their centre.
    IdrawImageNumCut(app, sheet, pose.x - width / 2, feet - height * (1 + kScale) / 2 - pose.jump,
                     part, {.scale = Vec2(kScale)});
    mirrored = 0;
}

/// Draws the party, led by アルベ. At home the heroes turn round one after the other, each with a
/// small jump.
void draw_party(GameLib& app) {
    constexpr int kFirstImage = 2, kHeroes = 6, kSpacing = 84, kTurnDelayTicks = 18,
                  kJumpTicks = 20, kJumpHeight = 14;
    constexpr int kRight = 0, kDown = 3, kWalkTicks = 40, kStandingStep = 10;
    constexpr int kTicksBeforeFirstTurn = 40;
    constexpr float kMiddleHero = 2.5f;
    for (int hero = kHeroes - 1; hero >= 0; --hero) {
        const int ticks_since_arrival = app.genCnt - arrival_tick(),
                  ticks_since_turn =
                      ticks_since_arrival - kTicksBeforeFirstTurn - hero * kTurnDelayTicks;
        Pose pose{ticks_since_turn > 0 ? kDown : kRight,
                  ticks_since_arrival > 0 ? kStandingStep : app.genCnt % kWalkTicks,
                  kCentreX + kSpacing * (kMiddleHero - static_cast<float>(hero)), 0};
        if (ticks_since_turn > 0 && ticks_since_turn < kJumpTicks) {
            const float t = static_cast<float>(ticks_since_turn) / kJumpTicks;
            // a parabola that reaches `kJumpHeight` after half of the time
            pose.jump = 4 * kJumpHeight * t * (1 - t);
        }
        draw_hero(app, kFirstImage + hero, pose);
    }
}

// ---- the names

/// Returns the opacity of a name at height `y`, from 0 to 1. Names fade in above the landscape and
/// fade out before the upper edge.
float opacity_at(int y) {
    constexpr int kTop = 118, kBottom = 486, kFadeHeight = 60;
    return std::clamp(static_cast<float>(std::min(y - kTop, kBottom - y)) / kFadeHeight, 0.f, 1.f);
}

/// Returns the text of a line, with the names chosen by the player. "アル", a short form of
/// アルベ's name, becomes the first half of the name chosen for アルベ.
std::string credit_text(const GameLib& app, std::string_view line) {
    if (line != "アル") return get_pname_chg(app, line);
    const std::u32string whole = rt::to_utf32(get_chr_name(app, 0));
    return rt::to_utf8(whole.substr(0, (whole.size() + 1) / 2));
}

/// Draws a line. A heading consists of two lines: a small one in English, and below it one in the
/// language of the game.
void draw_row(GameLib& app, const RollLine& line, int y) {
    constexpr int kHeadingColour = 6, kSmallFontSize = 17, kLargeFontSize = 30, kNameFontSize = 26,
                  kSmallOffset = 24;
    const std::string text = credit_text(app, line.text);
    const bool is_small = text.starts_with("―");
    int font_size = line.colour == kHeadingColour ? kLargeFontSize : kNameFontSize;
    if (is_small) {
        font_size = kSmallFontSize;
        y += kSmallOffset;
    }
    setFont(app, font_size);
    setColor(app, SYSDAT::col_tbl[line.colour], static_cast<int>(255 * opacity_at(y)));
    drawString_sub(app, text, kCentreX, static_cast<float>(y), kOutlined | kCentred);
}

}  // namespace

void start_roll(GameLib& app) {
    app.pro_str_idx = -kVisibleRows;
    app.genCnt = 0;
    load_landscape(app, 0);
    map_chr_img_set(app);
}

void draw_journey(GameLib& app, int speed) {
    constexpr float kStride = 1.5f;
    draw_pictures(app, speed);
    draw_landscapes(app, kStride * static_cast<float>(std::min(app.genCnt, arrival_tick())), speed);
    draw_party(app);
    draw_fade_from_black(app);
}

bool draw_credits(GameLib& app) {
    constexpr int kTop = 115, kClipHeight = 429, kRowHeight = 52, kFirstRowY = 128;
    constexpr int kPixelsPerTick = kRowHeight / kTicksPerRow;
    const auto& lines = GDAT::prologue2_str;
    // `pro_str_idx` is the first visible row. It starts at `-kVisibleRows`, when the screen is
    // empty.
    const int passed_rows = app.pro_str_idx + kVisibleRows;
    if (app.genCnt >= (passed_rows + 1) * kTicksPerRow) ++app.pro_str_idx;
    setClipPush(app);
    setClip(app, -app.sys->screen_ofx, kTop, kCanvasWidth + 2 * app.sys->screen_ofx, kClipHeight);
    for (int i = 0; i < kVisibleRows; ++i) {
        const int row = app.pro_str_idx + i;
        if (row < 0 || row >= lines.size()) continue;
        draw_row(app, lines[row],
                 kFirstRowY + kRowHeight * i - kPixelsPerTick * (app.genCnt % kTicksPerRow));
    }
    setClipPop(app);
    return app.genCnt <= roll_duration();
}

void end_roll(GameLib& app) {
    end_story_picture(app);
    for (const int slot : {kFirstLandscapeSlot, kFirstLandscapeSlot + 1}) image_delete(app, slot);
}

}  // namespace seirinki
