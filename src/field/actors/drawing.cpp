#include "field/actors/drawing.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "data/tables/movement.h"
#include "effects/auras.h"
#include "field/actors/animation.h"
#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/current_ride.h"
#include "field/actors/field_damage.h"
#include "field/actors/floating.h"
#include "field/actors/map_sprites.h"
#include "field/actors/props.h"
#include "field/actors/terrain.h"
#include "field/map/map_drawing.h"
#include "field/map/views.h"
#include "render/event_patterns.h"
#include "render/pattern_tables.h"
#include "render/patterns.h"
#include "render/sprite_tables.h"
#include "render/water.h"
#include "state/game_system.h"
#include "state/picture_quality.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kFirstInvisibleImage = 43, kFirstObjectImage = 49, kTopObjectImage = 80;
constexpr int kVehicleSheet = 12, kAirshipShadowPattern = 517, kSmallAirshipShadowPattern = 518;
constexpr int kLowFlightHeight = 37, kZoomMargin = 640;

constexpr bool is_facing_right(int facing) { return direction_of(facing).x > 0; }

/// Whether a character is drawn above the upper layer of the map.
bool IsTopDispChar(const GameLib& app, int num) {
    return has_flags2(app, num, character_flag2::above_map) ||
           app.gchr_image_num[num] == kTopObjectImage;
}

bool is_player_airship(const GameLib& app, int num) { return num == app.plyIdx && in_airship(app); }

bool is_present_near_view(const GameLib& app, int num) {
    return gchr_chk_life(app, num) && is_near_view(app, num);
}

int zoom_margin(const GameLib& app) {
    return app.sys->layer_zoom[kMapLayer] != 1 || app.sys->zoom_normal_flg ? kZoomMargin : 0;
}

int chr_pat_get_sub(const GameLib& app, int set, int facing, int count) {
    if (set & ChrPtnData::kFixed) return set & ~ChrPtnData::kFixed;
    const auto pictures = pattern_lists(app).table("chr_ptn_tbl")[set];
    const std::size_t at = straight_facing(facing) * kPicturesPerFacing + count / kCountsPerPicture;
    return at < pictures.size() ? pictures[at] : -1;
}

int unsigned_pattern_set(const GameLib& app, int image) {
    return static_cast<std::uint16_t>(pattern_set(app, image));
}

/// Whether the current picture is mirrored, and by how many quarter turns it is rotated.
bool is_mirrored(const GameLib& app) { return app.trans_mode >= kMirrored; }
int quarter_turns(const GameLib& app) { return app.trans_mode % kMirrored; }

/// Whether a character is in the area that the view shows. Other areas are beyond its walls, out of
/// sight.
bool is_in_visible_area(const GameLib& app, int num) {
    return num == app.plyIdx ||
           map_stop_area_chk(app, app.gchr_x[num], app.gchr_y[num]) == GetMapStopAreaView(app);
}

int opacity_of(const GameLib& app, int num) {
    if (!has_flags(app, num, character_flag::fades_with_zoom)) return app.gchr_alpha[num];
    constexpr int kMinOpacity = 10, kOpacityPerZoom = 200;  // percent
    const float zoom = app.sys->layer_zoom[kMapLayer];
    if (zoom < 1.05f) return kMinOpacity;
    return std::min(100, static_cast<int>((zoom - 1) * kOpacityPerZoom) + kMinOpacity);
}

/// Returns a figure with a character's position, size and colours. The caller chooses its picture.
CharacterSprite base_sprite(GameLib& app, int num) {
    CharacterSprite sprite;
    sprite.position = screen_position(app, app.gchr_x[num] + app.gchr_ofs_x[num],
                                      app.gchr_y[num] + app.gchr_ofs_y[num] - app.gchr_ofy[num]);
    sprite.height = app.gchr_z[num] / kHeightUnit;
    sprite.position.y -= static_cast<float>(sprite.height);
    if (app.gchr_add_pru_cnt[num]) sprite.position.x += app.gchr_add_pru[num];
    sprite.position.x += static_cast<float>(flinch_offset(app, num));
    if (isDispHoseiY(app, num)) sprite.position.y -= DispHoseiY;
    sprite.image = character_sprite(displayed_image(app, num)).img;
    sprite.opacity = opacity_of(app, num);
    sprite.scale = {app.gchr_scaleW[num], app.gchr_scaleH[num]};
    sprite.colour = app.gchr_color[num];
    return sprite;
}

/// Makes a figure glow: draws it a few more times with additive blending.
void draw_glow(GameLib& app, int num, CharacterSprite sprite) {
    if (app.gchr_blend_add_cnt[num] <= 0) return;
    sprite.shadow = CharacterSprite::Shadow::none;
    sprite.is_reflected = false;
    sprite.opacity = sprite.opacity * app.gchr_blend_add_num[num] / 100;
    constexpr int kNormal = 0, kAdditive = 1;
    app.sys->shared_data.alpha_mode = kAdditive;
    for (int i = 0; i < app.gchr_blend_add_cnt[num]; ++i) draw_chr(app, sprite);
    app.sys->shared_data.alpha_mode = kNormal;
}

void draw_object(GameLib& app, int num) {
    constexpr int kGlimmer = 524, kFaintGlimmer = 525;
    const int image = displayed_image(app, num), facing = app.gchr_muki[num];
    gchr_kubifuri_ctrl(app, num);
    gchr_endless_puru_ctrl(app, num);
    CharacterSprite sprite = base_sprite(app, num);
    sprite.pattern = chr_pat_get(app, image, facing, app.gchr_ptn_cnt[num]) +
                     animation_offset(image, static_cast<int>(app.sysTim));
    if (sprite.pattern == kGlimmer || sprite.pattern == kFaintGlimmer) {
        sprite.brightness = sprite.pattern == kGlimmer ? 70 : 40;
        sprite.pattern = chr_pat_get(app, image, facing, 0);
    }
    app.trans_mode = app.gchr_ang[num];
    const bool faces_right = character_sprite(image).is_side_view && is_facing_right(facing);
    // Mirroring a picture twice leaves it as it is.
    if (has_flags2(app, num, character_flag2::mirrored) != faces_right) app.trans_mode += kMirrored;
    if (IsEnableGchrFloating(app, num)) {
        if (!has_flags(app, num, character_flag::no_shadow))
            sprite.shadow = CharacterSprite::Shadow::object;
        UpdateGchrFloating(app, num);
    }
    draw_chr(app, sprite);
    draw_glow(app, num, sprite);
    draw_props_in_front(app, num, sprite, facing);
}

void top_draw_chr_req(GameLib& app, const CharacterSprite& sprite) {
    const int i = app.top_draw_cnt;
    if (i >= std::ssize(app.top_draw_idx)) return;
    ++app.top_draw_cnt;
    app.top_draw_idx[i] = sprite.image;
    app.top_draw_x[i] = static_cast<int>(sprite.position.x);
    app.top_draw_y[i] = static_cast<int>(sprite.position.y);
    app.top_draw_pat[i] = static_cast<std::int16_t>(sprite.pattern);
    app.top_draw_alpha[i] = sprite.opacity;
    app.top_draw_rgb_alpha[i] = sprite.brightness;
    app.top_draw_mode[i] = app.trans_mode;
}

/// Draws the party's ship or airship.
void draw_vehicle(GameLib& app, int num) {
    const int facing = app.gchr_muki[num], count = app.gchr_ptn_cnt[num];
    const bool is_flying = in_airship(app);
    CharacterSprite sprite = base_sprite(app, num);
    sprite.image = kVehicleSheet;
    app.trans_mode =
        is_facing_right(facing) || has_flags2(app, num, character_flag2::mirrored) ? kMirrored : 0;
    if (!is_flying) {
        sprite.pattern = chr_pat_get(app, image::ship, facing, count);
        return draw_chr(app, sprite);
    }
    sprite.pattern =
        app.air_ship_ofy < kLowFlightHeight ? kAirshipShadowPattern : kSmallAirshipShadowPattern;
    top_draw_chr_req(app, sprite);
    sprite.pattern = chr_pat_get(app, image::airship, facing, count);
    sprite.position.y -= app.air_ship_ofy;
    top_draw_chr_req(app, sprite);
}

int update_displayed_facing(GameLib& app, int num) {
    const bool looks_around = app.gchr_furu_cnt[num] > 0;
    int facing = app.gchr_muki[num];
    if (app.gchr_talk_flg[num] != -1 && !looks_around) facing = app.gchr_talk_flg[num];
    const int middle = kCellSize / 2;
    if (IsOnLadder(app, app.gchr_x[num] + middle, app.gchr_y[num] + middle)) facing = facing::up;
    return gchr_endless_rotate_ctrl(app, num, facing);
}

CharacterSprite::Shadow shadow_of(const GameLib& app, int num) {
    const int image = app.gchr_image_num[num];
    if (has_flags(app, num, character_flag::no_shadow) || image < 1)
        return CharacterSprite::Shadow::none;
    if (image == image::airship) return CharacterSprite::Shadow::airship;
    return image < image::ship || is_additional_person(image) ? CharacterSprite::Shadow::person
                                                              : CharacterSprite::Shadow::none;
}

/// Returns the animation count to show. A walking character takes one step per stretch of ground,
/// at any speed. If the steps depended on time, the feet would seem to slide.
int animation_count(const GameLib& app, int num) {
    constexpr int kPixelsPerPicture = 26;
    if (IsIdling(app, num)) return app.gchr_ptn_cnt[num];
    const bool moves_vertically =
        app.gchr_muki[num] == facing::up || app.gchr_muki[num] == facing::down;
    const int position = moves_vertically ? app.gchr_y[num] : app.gchr_x[num];
    const int picture = position / kPixelsPerPicture % kPicturesPerFacing;
    return picture * kCountsPerPicture;
}

/// Whether there is no counter or wall directly below a character's feet on the screen.
bool is_ground_open_below(GameLib& app, int num) {
    const int x = app.gchr_x[num] + kCellSize / 2, y = app.gchr_y[num] + kCellSize / 2;
    return is_passable(app, map_data_get(app, x / kCellSize, y / kCellSize + 1));
}

/// Returns the figure of a person with this facing. Also sets `trans_mode`, which turns or mirrors
/// the picture.
CharacterSprite person_sprite(GameLib& app, int num, int facing) {
    const int image = displayed_image(app, num);
    CharacterSprite sprite = base_sprite(app, num);
    const int count = animation_count(app, num);
    app.trans_mode = app.gchr_ang[num];
    const bool mirrored = IsDMapIdlingChr(image) && is_facing_right(facing);
    if (mirrored || has_flags2(app, num, character_flag2::mirrored)) app.trans_mode += kMirrored;
    sprite.pattern =
        IsIdling(app, num)
            ? chr_pat_get_sub(app,
                              unsigned_pattern_set(app, image) + gchr_idling_ofs_get(image, facing),
                              facing, count)
            : chr_pat_get(app, image, facing, count);
    if (const auto event_pattern = EvePtnCtrl::GetPattern(app, num)) {
        sprite.image = event_pattern->img;
        sprite.pattern = event_pattern->ptn;
    }
    sprite.shadow = shadow_of(app, num);
    sprite.is_reflected = !IsTopDispChar(app, num);
    sprite.has_silhouette_shadow =
        graphics_quality(app) == GraphicsQuality::high && is_ground_open_below(app, num);
    constexpr int kKneelDepth = 9;
    if (is_kneeling(app, num)) sprite.kneel_depth = kKneelDepth;
    if (sprite.height == 0) {
        sprite.sink_depth =
            GetSink(app, static_cast<int>(sprite.position.x), static_cast<int>(sprite.position.y));
    }
    return sprite;
}

void draw_person(GameLib& app, int num) {
    const int facing = update_displayed_facing(app, num);
    gchr_kubifuri_ctrl(app, num);
    gchr_endless_puru_ctrl(app, num);
    gchr_endless_jump_ctrl(app, num);
    UpdateGchrFloating(app, num);
    if (num == app.plyIdx && !on_foot(app) && on_world_map(app)) return draw_vehicle(app, num);

    const CharacterSprite sprite = person_sprite(app, num, facing);
    draw_props_behind(app, num, sprite, facing);
    draw_chr(app, sprite);
    draw_glow(app, num, sprite);
    draw_props_in_front(app, num, sprite, facing);
}

/// Whether the current picture is rotated by a quarter turn, so that the character lies on its
/// side.
bool is_lying(const GameLib& app) { return quarter_turns(app) % 2 != 0; }

/// Draws a person's shadow as a flattened copy of the figure, on the ground in front of its feet.
/// `source` is the part of the sheet that shows the figure. Returns false if it draws nothing: it
/// only draws with the highest picture quality and on open ground.
bool draw_silhouette_shadow(GameLib& app, const CharacterSprite& sprite, float x, float ground,
                            const Cut& source) {
    constexpr int kUpsideDown = 2;
    constexpr float kHeightRatio = 0.42F, kOpacity = 0.34F, kFeetHeight = 3;
    if (sprite.shadow != CharacterSprite::Shadow::person || !sprite.has_silhouette_shadow ||
        sprite.height > 0 || is_lying(app))
        return false;
    std::int8_t& flip_flags = app.sys->shared_data.sprite_hanten_flg;
    const std::int8_t previous_flags = flip_flags;
    flip_flags = static_cast<std::int8_t>(previous_flags + kUpsideDown);
    const float centring_offset =
        static_cast<float>(source.h) * (1 - kHeightRatio) / 2;  // scaling is centred
    IdrawImageNumCut(app, sprite.image, x, ground + kFeetHeight - centring_offset, source,
                     {.scale = {sprite.scale.x, sprite.scale.y * kHeightRatio},
                      .colour = {0.04F, 0.06F, 0.2F, 1},
                      .alpha = kOpacity * static_cast<float>(sprite.opacity) / 100});
    flip_flags = previous_flags;
    return true;
}

void draw_shadow(GameLib& app, const CharacterSprite& sprite, float x, float ground, int width) {
    constexpr int kWidth = 36, kHeight = 17, kSheetLeft = 2, kPersonTop = 1000, kObjectTop = 490;
    const int top = sprite.shadow == CharacterSprite::Shadow::object ? kObjectTop : kPersonTop;
    // The higher a figure is above the ground, the smaller is its shadow.
    const float shrinkage = static_cast<float>(sprite.height) / 100;
    Vec2 scale = {std::max(0.f, sprite.scale.x - shrinkage),
                  std::max(0.f, sprite.scale.y - shrinkage)};
    // Scaling is centred, so the feet of an enlarged figure are further down, and its shadow, too.
    constexpr int kFigureHeight = 65;
    const float added_percent = scale.y * 100 - 100;
    const int vertical_offset = static_cast<int>(kFigureHeight * added_percent / 100 / 2);
    // The shadow is wider than the body, so that it shows where a person stands, even directly
    // below a wall.
    if (sprite.shadow == CharacterSprite::Shadow::person) scale = {scale.x * 1.4F, scale.y * 1.2F};
    constexpr float kAlphaPerPercent = 0.007F;  // for a transparent figure
    const float alpha =
        sprite.opacity < 100 ? static_cast<float>(sprite.opacity) * kAlphaPerPercent : 1;
    const auto previous_mode = std::exchange(app.trans_mode, kUntransformed);
    IdrawImageNumCut(app, sprite.image, x + static_cast<float>(width / 2 - kWidth / 2),
                     ground + static_cast<float>(vertical_offset),
                     {kSheetLeft, top, kWidth, kHeight}, {.scale = scale, .alpha = alpha});
    app.trans_mode = previous_mode;
}

/// Draws the shadow of a figure, whose picture is at (`x`, `y`) and shows the part `source` of its
/// sheet.
void draw_figure_shadow(GameLib& app, const CharacterSprite& sprite, float x, float y,
                        const Cut& source) {
    if (sprite.shadow == CharacterSprite::Shadow::none) return;
    if (sprite.shadow == CharacterSprite::Shadow::airship) {
        return draw_chr(app,
                        {sprite.image, kAirshipShadowPattern, sprite.position, sprite.opacity});
    }
    constexpr int kStandingOffset = 13, kLyingOffset = 33;
    const int ground_offset = is_lying(app) ? kLyingOffset : kStandingOffset;
    const float ground = y + static_cast<float>(source.h - ground_offset + sprite.height);
    const bool has_silhouette = draw_silhouette_shadow(app, sprite, x, ground, source);
    if (!has_silhouette) draw_shadow(app, sprite, x, ground, source.w);
}

/// Draws the reflection of a figure in the water below it. The figure's picture is at (`x`, `y`)
/// and `height` pixels high, but only `visible_part` of its sheet is reflected.
void draw_reflection(GameLib& app, const CharacterSprite& sprite, float x, float y, int height,
                     const Cut& visible_part) {
    // The reflection is as far below the ground as the figure is above it.
    const int feet = static_cast<int>(y) + height + 2 * sprite.height;
    CharaShadowDraw(app, sprite.image, static_cast<int>(x), feet - kFeetOffset, visible_part,
                    sprite.scale, SYSDAT::map_ref_tbl, static_cast<float>(sprite.opacity) / 100);
}

/// Whether objects can hide a character: its picture stands upright on the ground, and isn't drawn
/// above everything anyway.
bool can_be_covered(const GameLib& app, int num) {
    const int image = displayed_image(app, num);
    const bool person = (image > 0 && image < kFirstInvisibleImage) || is_additional_person(image);
    const bool is_spinning = has_flags(app, num, character_flag::spins_forwards) ||
                             has_flags(app, num, character_flag::spins_backwards);
    return person && !is_spinning && is_present_near_view(app, num) &&
           is_in_visible_area(app, num) && !has_flags(app, num, character_flag::hidden) &&
           !has_flags(app, num, character_flag::blinking) && !IsTopDispChar(app, num);
}

/// Calls `draw(piece)` for each part of a rectangle that is in one half cell of the map.
template <class Draw>
void for_each_half_cell(const PixelRect& area, Draw draw) {
    constexpr int kHalfCell = kCellSize / 2;
    const int right = area.x + area.w, bottom = area.y + area.h;
    for (int top = area.y, next_top; top < bottom; top = next_top) {
        next_top = std::min(bottom, (top / kHalfCell + 1) * kHalfCell);
        for (int left = area.x, next_left; left < right; left = next_left) {
            next_left = std::min(right, (left / kHalfCell + 1) * kHalfCell);
            draw(PixelRect{left, top, next_left - left, next_top - top});
        }
    }
}

/// Draws the parts of a character's picture again that the map has covered, if they should be
/// visible.
void redraw_covered_parts(GameLib& app, int num, const CharacterSprite& sprite,
                          const CharacterPattern& pattern, bool mirrored) {
    constexpr float kShowThroughAlpha = 0.4F;
    constexpr int kHalfCell = kCellSize / 2;
    const Cut& source = pattern.area;
    const int x = static_cast<int>(sprite.position.x) + app.scr_ofs_x - pattern.origin_x;
    const int y =
        static_cast<int>(sprite.position.y) + app.scr_ofs_y - pattern.origin_y + sprite.sink_depth;
    const int to_map_x = app.scr_x - app.scr_ofs_x + app.sys->screen_ofx;
    const int to_map_y = app.scr_y - app.scr_ofs_y + app.sys->screen_ofy;
    const PixelRect picture = {x + to_map_x, y + to_map_y, source.w, source.h - sprite.sink_depth};
    if (picture.x < 0 || picture.y < 0) return;
    const int feet = app.gchr_y[num] + kHalfCell;
    // The leader only shows through if its upper body is hidden, not if just its legs are behind a
    // table.
    const bool shows_through =
        num == app.plyIdx &&
        cover_at(app, picture.centre().x, picture.y + kHalfCell, feet) == Cover::in_front;
    app.sys->shared_data.sprite_hanten_flg = mirrored;
    for_each_half_cell(picture, [&](const PixelRect& piece) {
        const Cover cover = cover_at(app, piece.x, piece.y, feet);
        if (cover == Cover::none || (cover == Cover::in_front && !shows_through)) return;
        const int left_offset = piece.x - picture.x,
                  right_offset = picture.x + picture.w - (piece.x + piece.w);
        IdrawImageNumCut(app, sprite.image, static_cast<float>(piece.x - to_map_x),
                         static_cast<float>(piece.y - to_map_y),
                         {source.x + (mirrored ? right_offset : left_offset),
                          source.y + piece.y - picture.y, piece.w, piece.h},
                         {.colour = sprite.colour,
                          .alpha = (cover == Cover::behind ? 1 : kShowThroughAlpha) *
                                   static_cast<float>(sprite.opacity) / 100});
    });
    app.sys->shared_data.sprite_hanten_flg = 0;
}

/// Draws a character again where the map has covered it. Only upright pictures of normal size are
/// supported.
void redraw_if_covered(GameLib& app, int num) {
    if (!can_be_covered(app, num)) return;
    const CharacterSprite sprite = person_sprite(app, num, update_displayed_facing(app, num));
    // `person_sprite` has set `trans_mode`.
    const bool is_upright = quarter_turns(app) == 0, mirrored = is_mirrored(app);
    app.trans_mode = kUntransformed;
    const auto pattern = character_pattern(app, sprite.pattern);
    if (pattern && is_upright && sprite.scale == Vec2(1) && sprite.opacity > 0 &&
        sprite.kneel_depth <= 0)
        redraw_covered_parts(app, num, sprite, *pattern, mirrored);
}

/// Sorts the first `count` characters of `chr_sort_tbl` from back to front. Characters further down
/// are in front. Sorts in place, to avoid allocating memory.
void sort_characters_to_draw(GameLib& app, int count) {
    for (int i = 1; i < count; ++i) {
        const std::int16_t num = app.chr_sort_tbl[i];
        int to = i;
        for (; to > 0 && app.gchr_y[app.chr_sort_tbl[to - 1]] > app.gchr_y[num]; --to) {
            app.chr_sort_tbl[to] = app.chr_sort_tbl[to - 1];
        }
        app.chr_sort_tbl[to] = num;
    }
}

/// Whether characters of this type are drawn first, because they are flat on the ground and never
/// hide others.
bool is_drawn_first(int type) {
    return type == character_type::floor_object || type == character_type::airborne ||
           type == character_type::exit || type == character_type::intangible;
}

}  // namespace

std::optional<CharacterPattern> character_pattern(const GameLib& app, int row) {
    const auto values = pattern_lists(app).table("chr_ptn")[row];
    if (values.size() < 6) return std::nullopt;
    return CharacterPattern{
        .area = {.x = values[0], .y = values[1], .w = values[2], .h = values[3]},
        .origin_x = values[4],
        .origin_y = values[5]};
}

int height_above_cell(const GameLib& app, int num) {
    const auto pattern =
        character_pattern(app, chr_pat_get(app, app.gchr_image_num[num], app.gchr_muki[num], 0));
    return pattern ? pattern->origin_y : kPersonHeightAboveCell;
}

Vec2 screen_position(const GameLib& app, int x, int y) {
    return {static_cast<float>(x - app.scr_x - app.sys->screen_ofx),
            static_cast<float>(y - app.scr_y - app.sys->screen_ofy)};
}

bool is_near_view(const GameLib& app, int num) {
    return is_in_view(app, num, app.gchr_x[num], app.gchr_y[num], kCellSize + zoom_margin(app));
}

bool is_cell_near_view(const GameLib& app, int x, int y) {
    const int margin = kCellSize + zoom_margin(app);
    const PixelRect visible_area = {app.scr_x - margin, app.scr_y - margin,
                                    app.scr_put_dot_size_x + 2 * margin,
                                    app.scr_put_dot_size_y + 2 * margin};
    return visible_area.overlaps({x, y, kCellSize, kCellSize});
}

int pattern_set(const GameLib& app, int image) {
    const bool listed = image < std::ssize(app.image_ptn);
    return listed ? app.image_ptn[image] : static_cast<std::int16_t>(character_sprite(image).ptn);
}

int chr_pat_get(const GameLib& app, int image, int facing, int count) {
    const int set = unsigned_pattern_set(app, image);
    const bool is_fixed = set & ChrPtnData::kFixed;  // one pattern for all facings
    const bool is_other_row = is_diagonal(facing) && !is_fixed;
    const int row = is_other_row ? set + pattern_offsets(image).walking_diagonally : set;
    return chr_pat_get_sub(app, row, facing, count);
}

void draw_chr(GameLib& app, const CharacterSprite& sprite) {
    const auto pattern = character_pattern(app, sprite.pattern);
    const bool loaded = app.img_type_tbl[sprite.image] == kImageInUse;
    if (!pattern || !loaded || sprite.opacity <= 0) return;
    const int height = pattern->area.h;
    const float x = sprite.position.x + static_cast<float>(app.scr_ofs_x - pattern->origin_x);
    const float y = sprite.position.y + static_cast<float>(app.scr_ofs_y - pattern->origin_y);
    const int hidden_height =
        std::clamp(std::max(sprite.sink_depth, sprite.kneel_depth), 0, height);
    Cut visible_part = pattern->area;
    visible_part.h -= hidden_height;

    // These flags apply to every sprite that is drawn until they are cleared.
    std::int8_t& flip_flags = app.sys->shared_data.sprite_hanten_flg;
    flip_flags = is_mirrored(app);
    if (sprite.is_reflected && quarter_turns(app) == 0)
        draw_reflection(app, sprite, x, y, height, visible_part);
    draw_figure_shadow(app, sprite, x, y, pattern->area);
    // An airship's shadow is drawn by `draw_chr`, too, which clears the flags at its end.
    flip_flags = is_mirrored(app);
    const float light = static_cast<float>(sprite.brightness) / 100;
    const Colour colour = {sprite.colour.r * light, sprite.colour.g * light,
                           sprite.colour.b * light, sprite.colour.a};
    IdrawImageNumCut(app, sprite.image, x, y + static_cast<float>(hidden_height), visible_part,
                     {.scale = sprite.scale,
                      .colour = colour,
                      .alpha = sprite.colour.a * static_cast<float>(sprite.opacity) / 100});
    flip_flags = 0;
}

void gchr_disp(GameLib& app, int num) {
    const int image = displayed_image(app, num);
    const bool nowhere = app.gchr_x[num] == 0 && app.gchr_y[num] == 0;
    if (image == 0 || nowhere || has_flags(app, num, character_flag::hidden) ||
        !is_in_visible_area(app, num))
        return;
    const bool is_blink_frame = app.sysTim / 2 % 2 == 0;
    if (has_flags(app, num, character_flag::blinking) && is_blink_frame) return;
    gchr_color_wait_ctrl(app, num);
    gchr_scale_wait_ctrl(app, num);
    if (app.gchr_ofy_tim[num] > 0) {  // the picture is only raised for this number of frames
        --app.gchr_ofy_tim[num];
        if (app.gchr_ofy_tim[num] == 0) app.gchr_ofy[num] = 0;
    }
    if (image >= kFirstInvisibleImage && image < kFirstObjectImage) return;
    if (image < kFirstObjectImage || is_additional_person(image)) {
        draw_person(app, num);
    } else {
        draw_object(app, num);
    }
    app.trans_mode = kUntransformed;
    if (app.gchr_efe_obj[num] != ObjectRef{}) {
        move_aura(app, num, base_sprite(app, num).position + Vec2(kCellSize / 2));
    }
    app.sys->chr_draw_scale_half_flg = 0;
}

void redraw_covered_people(GameLib& app) {
    for (int num = app.eveChrCnt - 1; num >= 0; --num) {
        if (num != app.plyIdx) redraw_if_covered(app, num);
    }
    if (on_foot(app)) redraw_if_covered(app, app.plyIdx);
}

void char_disp_sub2(GameLib& app) {
    for (int num = app.eveChrCnt - 1; num >= 0; --num) {
        if (app.gchr_char_type[num] == character_type::below_middle_layer &&
            is_present_near_view(app, num))
            gchr_disp(app, num);
    }
}

void char_disp(GameLib& app) {
    char_map_spr_draw(app, kBelowUpperLayer);
    int count = 0;
    for (int num = app.eveChrCnt - 1; num >= 0; --num) {
        const int type = app.gchr_char_type[num];
        if (!is_present_near_view(app, num) || type == character_type::below_middle_layer ||
            IsTopDispChar(app, num))
            continue;
        if (num == app.plyIdx && current_ride(app) == Ride::airship) continue;
        if (is_drawn_first(type)) {
            gchr_disp(app, num);
        } else {
            app.chr_sort_tbl[count] = static_cast<std::int16_t>(num);
            ++count;
        }
    }
    sort_characters_to_draw(app, count);
    for (int i = 0; i < count; ++i) gchr_disp(app, app.chr_sort_tbl[i]);
    draw_flying_props(app);
}

void char_disp_sub(GameLib& app) {
    char_map_spr_draw(app, kAboveUpperLayer);
    for (int num = app.eveChrCnt - 1; num >= 0; --num) {
        if (!is_present_near_view(app, num)) continue;
        const bool on_bridge = app.sys->m_IsDrawMapMLC && IsUpCharMultiLevelCrossing(app, num);
        if (is_player_airship(app, num) || IsTopDispChar(app, num) || on_bridge)
            gchr_disp(app, num);
    }
}

void top_draw_chr_disp(GameLib& app) {
    for (int i = 0; i < app.top_draw_cnt; ++i) {
        CharacterSprite sprite;
        sprite.image = app.top_draw_idx[i];
        sprite.pattern = app.top_draw_pat[i];
        sprite.position = {app.top_draw_x[i], app.top_draw_y[i]};
        sprite.opacity = app.top_draw_alpha[i];
        sprite.brightness = app.top_draw_rgb_alpha[i];
        app.trans_mode = app.top_draw_mode[i];
        draw_chr(app, sprite);
    }
    app.trans_mode = kUntransformed;
}

}  // namespace seirinki
