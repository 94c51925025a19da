#include "field/actors/drawing.h"

#include <algorithm>
#include <span>
#include <vector>

#include "data/tables/movement.h"
#include "effects/auras.h"
#include "field/actors/animation.h"
#include "field/actors/character_table.h"
#include "field/actors/crossings.h"
#include "field/actors/floating.h"
#include "field/actors/health.h"
#include "field/actors/hits.h"
#include "field/actors/land.h"
#include "field/actors/map_sprites.h"
#include "field/actors/props.h"
#include "field/actors/rides.h"
#include "field/map/map_drawing.h"
#include "field/map/views.h"
#include "render/event_patterns.h"
#include "render/pattern_tables.h"
#include "render/patterns.h"
#include "render/sprite_tables.h"
#include "render/water.h"
#include "state/game_system.h"
#include "state/picture_quality.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kFirstUnseen = 43, kFirstThing = 49, kTopThing = 80;
constexpr int kVehicleSheet = 12, kAirshipShadow = 517, kSmallAirshipShadow = 518;
constexpr int kLowFlight = 37, kMiddleOnly = 15, kZoomMargin = 640;

constexpr bool looks_right(int facing) { return facing == 0 || facing == 4 || facing == 7; }

bool flag2_set(const GameLib& app, int num, std::uint32_t bits) {
    return static_cast<std::uint32_t>(app.gchr_flg2[num]) & bits;
}

/// Whether a character is drawn above the upper layer of the map.
bool IsTopDispChar(const GameLib& app, int num) {
    return flag2_set(app, num, flag2::upper_pass) || app.gchr_image_num[num] == kTopThing;
}

bool flies_high(const GameLib& app, int num) { return num == app.plyIdx && in_airship(app); }

bool visible(const GameLib& app, int num) { return gchr_chk_life(app, num) && is_drawn(app, num); }

int zoomed_margin(const GameLib& app) {
    return app.sys->layer_zoom[1] != 1 || app.sys->zoom_normal_flg ? kZoomMargin : 0;
}

int chr_pat_get_sub(const GameLib& app, int set, int facing, int count) {
    if (set & ChrPtnData::kFixed) return set & ~ChrPtnData::kFixed;
    const auto pictures = pattern_lists(app).table("chr_ptn_tbl")[set];
    const std::size_t at = (facing & 3) * 4 + count / 10;
    return at < pictures.size() ? pictures[at] : -1;
}

int set_of(const GameLib& app, int image) {
    return static_cast<std::uint16_t>(picture_set(app, image));
}

/// Returns the offset from an image's patterns for straight facings to those for diagonal facings.
int diagonal_sides(int image, int facing) {
    if (facing < 4) return 0;
    if (image == image::ship || image == image::airship) return 1;
    if (image == 11 || image > 15) return 0;
    return image >= 14 ? 16 : 24;
}

/// Whether a character is in the area that the view shows. Other areas are beyond its walls, out of
/// sight.
bool in_shown_area(const GameLib& app, int num) {
    return num == app.plyIdx ||
           map_stop_area_chk(app, app.gchr_x[num], app.gchr_y[num]) == GetMapStopAreaView(app);
}

int opacity_of(const GameLib& app, int num) {
    if (!has(app, num, flag::fades_with_zoom)) return app.gchr_alpha[num];
    const float zoom = app.sys->layer_zoom[1];
    return zoom < 1.05f ? 10 : std::min(100, static_cast<int>((zoom - 1) * 200) + 10);
}

/// Returns a figure with a character's position, size and colours. The caller chooses its picture.
Figure figure_of(GameLib& app, int num) {
    Figure figure;
    figure.at = on_screen(app, app.gchr_x[num] + app.gchr_ofs_x[num],
                          app.gchr_y[num] + app.gchr_ofs_y[num] - app.gchr_ofy[num]);
    figure.above_ground = app.gchr_z[num] / kHeightUnit;
    figure.at.y -= static_cast<float>(figure.above_ground);
    if (app.gchr_add_pru_cnt[num]) figure.at.x += app.gchr_add_pru[num];
    figure.at.x += static_cast<float>(wince(app, num));
    if (isDispHoseiY(app, num)) figure.at.y -= DispHoseiY;
    figure.image = drawn_as(picture_of(app, num)).img;
    figure.opacity = opacity_of(app, num);
    figure.scale = {app.gchr_scaleW[num], app.gchr_scaleH[num]};
    figure.colour = app.gchr_color[num];
    return figure;
}

/// Makes a figure glow: draws it a few more times with additive blending.
void glow(GameLib& app, int num, Figure figure) {
    if (app.gchr_blend_add_cnt[num] <= 0) return;
    figure.shadow = Figure::Shadow::none;
    figure.reflected = false;
    figure.opacity = figure.opacity * app.gchr_blend_add_num[num] / 100;
    app.sys->shared_data.alpha_mode = 1;
    for (int i = 0; i < app.gchr_blend_add_cnt[num]; ++i) draw_chr(app, figure);
    app.sys->shared_data.alpha_mode = 0;
}

void draw_thing(GameLib& app, int num) {
    constexpr int kGlimmer = 524, kFaintGlimmer = 525;
    const int image = picture_of(app, num), facing = app.gchr_muki[num];
    gchr_kubifuri_ctrl(app, num);
    gchr_endless_puru_ctrl(app, num);
    Figure figure = figure_of(app, num);
    figure.pattern = chr_pat_get(app, image, facing, app.gchr_ptn_cnt[num]) +
                     pattern_on(image, static_cast<int>(app.sysTim));
    if (figure.pattern == kGlimmer || figure.pattern == kFaintGlimmer) {
        figure.brightness = figure.pattern == kGlimmer ? 70 : 40;
        figure.pattern = chr_pat_get(app, image, facing, 0);
    }
    app.trans_mode = app.gchr_ang[num];
    const bool turned = drawn_as(image).has_sides && looks_right(facing);
    if (flag2_set(app, num, flag2::mirrored) != turned) app.trans_mode += kMirrored;
    if (IsEnableGchrFloating(app, num)) {
        if (!has(app, num, flag::no_shadow)) figure.shadow = Figure::Shadow::thing;
        UpdateGchrFloating(app, num);
    }
    draw_chr(app, figure);
    glow(app, num, figure);
    draw_props_before(app, num, figure, facing);
}

void top_draw_chr_req(GameLib& app, const Figure& figure) {
    const int i = app.top_draw_cnt;
    if (i >= std::ssize(app.top_draw_idx)) return;
    ++app.top_draw_cnt;
    app.top_draw_idx[i] = figure.image;
    app.top_draw_x[i] = static_cast<int>(figure.at.x);
    app.top_draw_y[i] = static_cast<int>(figure.at.y);
    app.top_draw_pat[i] = static_cast<std::int16_t>(figure.pattern);
    app.top_draw_alpha[i] = figure.opacity;
    app.top_draw_rgb_alpha[i] = figure.brightness;
    app.top_draw_mode[i] = app.trans_mode;
}

/// Draws the party's ship or airship.
void draw_vehicle(GameLib& app, int num) {
    const int facing = app.gchr_muki[num], count = app.gchr_ptn_cnt[num];
    const bool flies = in_airship(app);
    Figure figure = figure_of(app, num);
    figure.image = kVehicleSheet;
    app.trans_mode = looks_right(facing) || flag2_set(app, num, flag2::mirrored) ? kMirrored : 0;
    if (!flies) {
        figure.pattern = chr_pat_get(app, image::ship, facing, count);
        return draw_chr(app, figure);
    }
    figure.pattern = app.air_ship_ofy < kLowFlight ? kAirshipShadow : kSmallAirshipShadow;
    top_draw_chr_req(app, figure);
    figure.pattern = chr_pat_get(app, image::airship, facing, count);
    figure.at.y -= app.air_ship_ofy;
    top_draw_chr_req(app, figure);
}

int facing_shown(GameLib& app, int num) {
    const bool looks_around = app.gchr_furu_cnt[num] > 0;
    int facing = app.gchr_muki[num];
    if (app.gchr_talk_flg[num] != -1 && !looks_around) facing = app.gchr_talk_flg[num];
    const int middle = kCell / 2;
    if (IsOnLadder(app, app.gchr_x[num] + middle, app.gchr_y[num] + middle)) facing = 1;
    return gchr_endless_rotate_ctrl(app, num, facing);
}

Figure::Shadow shadow_of(const GameLib& app, int num) {
    const int image = app.gchr_image_num[num];
    if (has(app, num, flag::no_shadow) || image < 1) return Figure::Shadow::none;
    if (image == image::airship) return Figure::Shadow::airship;
    return image < image::ship || is_further_person(image) ? Figure::Shadow::person
                                                           : Figure::Shadow::none;
}

/// Returns the animation count to show. A walking character takes one step per stretch of ground,
/// at any speed. If the steps depended on time, the feet would seem to slide.
int shown_count(const GameLib& app, int num) {
    constexpr int kStretch = 26, kPictures = 4, kPerPicture = 10;
    if (IsIdling(app, num)) return app.gchr_ptn_cnt[num];
    const bool upright = app.gchr_muki[num] == 1 || app.gchr_muki[num] == 3;
    return (upright ? app.gchr_y[num] : app.gchr_x[num]) / kStretch % kPictures * kPerPicture;
}

/// Whether there is no counter or wall directly below a character's feet on the screen.
bool is_open_before(GameLib& app, int num) {
    const int x = app.gchr_x[num] + kCell / 2, y = app.gchr_y[num] + kCell / 2;
    return passable(app, map_data_get(app, x / kCell, y / kCell + 1));
}

/// Returns the figure of a person with this facing. Also sets `trans_mode`, which turns or mirrors
/// the picture.
Figure person(GameLib& app, int num, int facing) {
    const int image = picture_of(app, num);
    Figure figure = figure_of(app, num);
    const int count = shown_count(app, num);
    app.trans_mode = app.gchr_ang[num];
    const bool mirrored = IsDMapIdlingChr(image) && looks_right(facing);
    if (mirrored || flag2_set(app, num, flag2::mirrored)) app.trans_mode += kMirrored;
    figure.pattern =
        IsIdling(app, num)
            ? chr_pat_get_sub(app, set_of(app, image) + gchr_idling_ofs_get(image, facing), facing,
                              count)
            : chr_pat_get(app, image, facing, count);
    if (const auto played = EvePtnCtrl::GetPattern(app, num)) {
        figure.image = played->img;
        figure.pattern = played->ptn;
    }
    figure.shadow = shadow_of(app, num);
    figure.reflected = !IsTopDispChar(app, num);
    figure.lying_shadow = picture_quality(app) == PictureQuality::high && is_open_before(app, num);
    constexpr int kFoldedLegs = 9;
    if (kneels(app, num)) figure.lowered = kFoldedLegs;
    if (figure.above_ground == 0) {
        figure.sunk = GetSink(app, static_cast<int>(figure.at.x), static_cast<int>(figure.at.y));
    }
    return figure;
}

void draw_person(GameLib& app, int num) {
    const int facing = facing_shown(app, num);
    gchr_kubifuri_ctrl(app, num);
    gchr_endless_puru_ctrl(app, num);
    gchr_endless_jump_ctrl(app, num);
    UpdateGchrFloating(app, num);
    if (num == app.plyIdx && !on_foot(app) && on_world_map(app)) return draw_vehicle(app, num);

    const Figure figure = person(app, num, facing);
    draw_props_behind(app, num, figure, facing);
    draw_chr(app, figure);
    glow(app, num, figure);
    draw_props_before(app, num, figure, facing);
}

/// Draws a person's shadow as a flattened copy of the figure, on the ground in front of its feet.
/// `cut` is the part of the sheet that shows the figure: x, y, width, height. Returns false if it
/// draws nothing: it only draws with the highest picture quality and on open ground.
bool draw_lying_shadow(GameLib& app, const Figure& figure, float x, float ground,
                       std::span<const short> cut) {
    constexpr int kUpsideDown = 2;
    constexpr float kLength = 0.42F, kStrength = 0.34F, kFeet = 3;
    if (figure.shadow != Figure::Shadow::person || !figure.lying_shadow ||
        figure.above_ground > 0 || app.trans_mode % 2 != 0)
        return false;
    std::int8_t& mirrored = app.sys->shared_data.sprite_hanten_flg;
    const std::int8_t before = mirrored;
    mirrored = static_cast<std::int8_t>(before + kUpsideDown);
    const float shorter = static_cast<float>(cut[3]) * (1 - kLength) / 2;  // scaling is centred
    IdrawImageNumCut(app, figure.image, x, ground + kFeet - shorter,
                     {cut[0], cut[1], cut[2], cut[3]},
                     {.scale = {figure.scale.x, figure.scale.y * kLength},
                      .colour = {0.04F, 0.06F, 0.2F, 1},
                      .alpha = kStrength * static_cast<float>(figure.opacity) / 100});
    mirrored = before;
    return true;
}

void draw_shadow(GameLib& app, const Figure& figure, float x, float ground, int width) {
    constexpr int kWidth = 36, kHeight = 17, kLeft = 2, kTop = 1000, kThingTop = 490;
    const int top = figure.shadow == Figure::Shadow::thing ? kThingTop : kTop;
    const float smaller = static_cast<float>(figure.above_ground) / 100;
    Vec2 scale = {std::max(0.f, figure.scale.x - smaller), std::max(0.f, figure.scale.y - smaller)};
    const float lower = static_cast<float>(static_cast<int>(65 * (scale.y * 100 - 100) / 200));
    // The shadow is wider than the body, so that it shows where a person stands, even directly
    // below a wall.
    if (figure.shadow == Figure::Shadow::person) scale = {scale.x * 1.4F, scale.y * 1.2F};
    const float strength = figure.opacity < 100 ? static_cast<float>(figure.opacity) * 0.007f : 1;
    const int turn = app.trans_mode;
    app.trans_mode = 0;
    IdrawImageNumCut(app, figure.image, x + static_cast<float>(width / 2 - kWidth / 2),
                     ground + lower, {kLeft, top, kWidth, kHeight},
                     {.scale = scale, .alpha = strength});
    app.trans_mode = static_cast<std::int16_t>(turn);
}

/// Whether objects can hide a character: its picture stands upright on the ground, and isn't drawn
/// above everything anyway.
bool can_be_covered(const GameLib& app, int num) {
    const int image = picture_of(app, num);
    const bool person = (image > 0 && image < kFirstUnseen) || is_further_person(image);
    const bool turns = has(app, num, flag::turns_forwards) || has(app, num, flag::turns_backwards);
    return person && !turns && visible(app, num) && in_shown_area(app, num) &&
           !has(app, num, flag::hidden) && !has(app, num, flag::blinking) &&
           !IsTopDispChar(app, num);
}

void show_covered(GameLib& app, int num) {
    constexpr float kThin = 0.4F;
    constexpr int kHalf = kCell / 2;
    if (!can_be_covered(app, num)) return;
    const Figure figure = person(app, num, facing_shown(app, num));
    const auto cut = pattern_lists(app).table("chr_ptn")[figure.pattern];
    const bool upright = app.trans_mode % kMirrored == 0 && figure.scale == Vec2(1);
    const bool mirrored = app.trans_mode >= kMirrored;
    app.trans_mode = 0;
    if (cut.size() < 6 || !upright || figure.opacity <= 0 || figure.lowered > 0) return;
    const int x = static_cast<int>(figure.at.x) + app.scr_ofs_x - cut[4];
    const int y = static_cast<int>(figure.at.y) + app.scr_ofs_y - cut[5] + figure.sunk;
    const int to_map_x = app.scr_x - app.scr_ofs_x + app.sys->screen_ofx;
    const int to_map_y = app.scr_y - app.scr_ofs_y + app.sys->screen_ofy;
    const int left = x + to_map_x, top = y + to_map_y;
    const int right = left + cut[2], bottom = top + cut[3] - figure.sunk;
    if (left < 0 || top < 0) return;
    const int feet = app.gchr_y[num] + kHalf;
    // The leader only shows through if its upper body is hidden, not if just its legs are behind a
    // table.
    const bool shines_through = num == app.plyIdx && cover_at(app, (left + right) / 2, top + kHalf,
                                                              feet) == Cover::in_front;
    app.sys->shared_data.sprite_hanten_flg = mirrored;
    for (int row = top, below; row < bottom; row = below) {
        below = std::min(bottom, (row / kHalf + 1) * kHalf);
        for (int from = left, to; from < right; from = to) {
            to = std::min(right, (from / kHalf + 1) * kHalf);
            const Cover cover = cover_at(app, from, row, feet);
            if (cover == Cover::none || (cover == Cover::in_front && !shines_through)) continue;
            const int along = mirrored ? right - to : from - left;
            IdrawImageNumCut(app, figure.image, static_cast<float>(from - to_map_x),
                             static_cast<float>(row - to_map_y),
                             {cut[0] + along, cut[1] + row - top, to - from, below - row},
                             {.colour = figure.colour,
                              .alpha = (cover == Cover::behind ? 1 : kThin) *
                                       static_cast<float>(figure.opacity) / 100});
        }
    }
    app.sys->shared_data.sprite_hanten_flg = 0;
}

/// Whether characters of this type are drawn first, because they are flat on the ground and never
/// hide others.
bool drawn_at_once(int type) { return type == 2 || type == 11 || type == 12 || type == 14; }

}  // namespace

int drawn_above(const GameLib& app, int num) {
    const int row = chr_pat_get(app, app.gchr_image_num[num], app.gchr_muki[num], 0);
    if (row < 0) return kPersonAbove;
    const auto cut = pattern_lists(app).table("chr_ptn")[row];
    return cut.size() < 6 ? kPersonAbove : cut[5];
}

Vec2 on_screen(const GameLib& app, int x, int y) {
    return {static_cast<float>(x - app.scr_x - app.sys->screen_ofx),
            static_cast<float>(y - app.scr_y - app.sys->screen_ofy)};
}

bool is_drawn(const GameLib& app, int num) {
    return in_view(app, num, app.gchr_x[num], app.gchr_y[num], kCell + zoomed_margin(app));
}

bool cell_in_view(const GameLib& app, int x, int y) {
    const int margin = kCell + zoomed_margin(app);
    const Body shown = {app.scr_x - margin, app.scr_y - margin, app.scr_put_dot_size_x + 2 * margin,
                        app.scr_put_dot_size_y + 2 * margin};
    return shown.overlaps({x, y, kCell, kCell});
}

int picture_set(const GameLib& app, int image) {
    const bool listed = image < std::ssize(app.image_ptn);
    return listed ? app.image_ptn[image] : static_cast<std::int16_t>(drawn_as(image).ptn);
}

int chr_pat_get(const GameLib& app, int image, int facing, int count) {
    const int set = set_of(app, image);
    if (set & ChrPtnData::kFixed) return chr_pat_get_sub(app, set, facing, count);
    return chr_pat_get_sub(app, set + diagonal_sides(image, facing), facing, count);
}

void draw_chr(GameLib& app, const Figure& figure) {
    const auto cut = pattern_lists(app).table("chr_ptn")[figure.pattern];
    const bool loaded = app.img_type_tbl[figure.image] == 1;
    if (cut.size() < 6 || !loaded || figure.opacity <= 0) return;
    const int width = cut[2], height = cut[3];
    const float x = figure.at.x + static_cast<float>(app.scr_ofs_x - cut[4]);
    const float y = figure.at.y + static_cast<float>(app.scr_ofs_y - cut[5]);
    const int sink = std::clamp(std::max(figure.sunk, figure.lowered), 0, height);

    std::int8_t& mirrored = app.sys->shared_data.sprite_hanten_flg;
    mirrored = app.trans_mode >= kMirrored;
    if (figure.reflected && app.trans_mode % kMirrored == 0) {
        const int feet = static_cast<int>(y) + height + 2 * figure.above_ground;
        CharaShadowDraw(app, figure.image, static_cast<int>(x), feet - kStandsAbove,
                        {cut[0], cut[1], width, height - sink}, figure.scale, SYSDAT::map_ref_tbl,
                        static_cast<float>(figure.opacity) / 100);
    }
    const bool lying = app.trans_mode % 2 != 0;  // a quarter turn: the character lies on its side
    constexpr int kFeet = 13, kSide = 33;
    const float ground =
        y + static_cast<float>(height - (lying ? kSide : kFeet) + figure.above_ground);
    if (figure.shadow == Figure::Shadow::airship) {
        Figure shadow = {figure.image, kAirshipShadow, figure.at, figure.opacity};
        draw_chr(app, shadow);
        mirrored = app.trans_mode >= kMirrored;
    } else if (figure.shadow != Figure::Shadow::none &&
               !draw_lying_shadow(app, figure, x, ground, cut)) {
        draw_shadow(app, figure, x, ground, width);
    }
    const float light = static_cast<float>(figure.brightness) / 100;
    const Colour colour = {figure.colour.r * light, figure.colour.g * light,
                           figure.colour.b * light, figure.colour.a};
    IdrawImageNumCut(app, figure.image, x, y + static_cast<float>(sink),
                     {cut[0], cut[1], width, height - sink},
                     {.scale = figure.scale,
                      .colour = colour,
                      .alpha = figure.colour.a * static_cast<float>(figure.opacity) / 100});
    mirrored = 0;
}

void gchr_disp(GameLib& app, int num) {
    const int image = picture_of(app, num);
    const bool nowhere = app.gchr_x[num] == 0 && app.gchr_y[num] == 0;
    if (image == 0 || nowhere || has(app, num, flag::hidden) || !in_shown_area(app, num)) return;
    if (has(app, num, flag::blinking) && app.sysTim / 2 % 2 == 0) return;
    gchr_color_wait_ctrl(app, num);
    gchr_scale_wait_ctrl(app, num);
    if (app.gchr_ofy_tim[num] > 0 && --app.gchr_ofy_tim[num] == 0) app.gchr_ofy[num] = 0;
    if (image >= kFirstUnseen && image < kFirstThing) return;
    if (image < kFirstThing || is_further_person(image)) {
        draw_person(app, num);
    } else {
        draw_thing(app, num);
    }
    app.trans_mode = 0;
    if (app.gchr_efe_obj[num] != ObjectRef{}) {
        place_aura(app, num, figure_of(app, num).at + Vec2(kCell / 2));
    }
    app.sys->chr_draw_scale_half_flg = 0;
}

void show_covered_people(GameLib& app) {
    for (int num = app.eveChrCnt - 1; num >= 0; --num) {
        if (num != app.plyIdx) show_covered(app, num);
    }
    if (on_foot(app)) show_covered(app, app.plyIdx);
}

void char_disp_sub2(GameLib& app) {
    for (int num = app.eveChrCnt - 1; num >= 0; --num) {
        if (app.gchr_char_type[num] == kMiddleOnly && visible(app, num)) gchr_disp(app, num);
    }
}

void char_disp(GameLib& app) {
    char_map_spr_draw(app, 0);
    int count = 0;
    for (int num = app.eveChrCnt - 1; num >= 0; --num) {
        const int type = app.gchr_char_type[num];
        if (!visible(app, num) || type == kMiddleOnly || IsTopDispChar(app, num)) continue;
        if (num == app.plyIdx && ride_of(app) == Ride::airship) continue;
        if (drawn_at_once(type)) {
            gchr_disp(app, num);
        } else {
            app.chr_sort_tbl[count++] = static_cast<std::int16_t>(num);
        }
    }
    // Characters further down are drawn in front. Sorted in place, to avoid allocating memory.
    for (int i = 1; i < count; ++i) {
        const std::int16_t num = app.chr_sort_tbl[i];
        int to = i;
        for (; to > 0 && app.gchr_y[app.chr_sort_tbl[to - 1]] > app.gchr_y[num]; --to) {
            app.chr_sort_tbl[to] = app.chr_sort_tbl[to - 1];
        }
        app.chr_sort_tbl[to] = num;
    }
    for (int i = 0; i < count; ++i) gchr_disp(app, app.chr_sort_tbl[i]);
    draw_flying_props(app);
}

void char_disp_sub(GameLib& app) {
    char_map_spr_draw(app, 1);
    for (int num = app.eveChrCnt - 1; num >= 0; --num) {
        if (!visible(app, num)) continue;
        const bool on_bridge = app.sys->m_IsDrawMapMLC && IsUpCharMultiLevelCrossing(app, num);
        if (flies_high(app, num) || IsTopDispChar(app, num) || on_bridge) gchr_disp(app, num);
    }
}

void top_draw_chr_disp(GameLib& app) {
    for (int i = 0; i < app.top_draw_cnt; ++i) {
        Figure figure;
        figure.image = app.top_draw_idx[i];
        figure.pattern = app.top_draw_pat[i];
        figure.at = {app.top_draw_x[i], app.top_draw_y[i]};
        figure.opacity = app.top_draw_alpha[i];
        figure.brightness = app.top_draw_rgb_alpha[i];
        app.trans_mode = app.top_draw_mode[i];
        draw_chr(app, figure);
    }
    app.trans_mode = 0;
}

}  // namespace seirinki
