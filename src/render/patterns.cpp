/*
 * Turns pattern numbers, cuts of images and cells of map sheets into requests to draw. The pattern
 * functions look up image slot and rectangle with `find_pattern`, get the texture from
 * `texture_slot` and hand both to the sprite functions. The functions for images and map cells
 * fill a `PictureQuad` instead, which ends up in `drawImage`. `trans_mode` and `sprite_hanten_flg`
 * are shared state that changes how some of them draw, so the flag has to be reset after a
 * mirrored pattern.
 */
#include "render/patterns.h"

#include "render/colours.h"
#include "render/sprite_quad.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// The position of a pattern in its sheet.
struct Pattern {
    int image = -1;  ///< -1 for a number that doesn't exist
    Cut cut;
};

// Each pattern has one entry in `all_idx` and four in `all_ptn`, so the rectangle of pattern 3 is
// at entries 12 to 15. If the number or its image slot is out of range, the result has `image` -1.
Pattern find_pattern(const GameLib& app, int ptn) {
    if (ptn < 0 || ptn >= static_cast<int>(app.all_idx.size())) return {};
    const int image = app.all_idx[ptn];
    if (image < 0 || image >= kImageSlots) return {};
    const std::int16_t* rectangle = &app.all_ptn[ptn * 4];
    return {image, {rectangle[0], rectangle[1], rectangle[2], rectangle[3]}};
}

int texture_slot(const GameLib& app, const Pattern& p) {
    // Without the test, -1 would be used as an index into `all_img`.
    return p.image == -1 ? -1 : app.sys->shared_data.all_img[p.image];
}

/// Returns the rotation in degrees for `trans_mode`. Values from 4 also mirror the picture; for
/// these, sets `sprite_hanten_flg`.
int apply_trans_mode(GameLib& app) {
    const int mode = app.trans_mode;
    if (mode < 0 || mode > 7) return 0;
    // The flag is only set here. The caller has to clear it after drawing, or later pictures that
    // use it would be mirrored as well.
    if (mode >= 4) app.sys->shared_data.sprite_hanten_flg = 1;
    // Mode 6, for example, mirrors and turns by 6 % 4 * 90 = 180 degrees.
    return mode % 4 * 90;
}

struct Blending {
    int flag = 0;
    int alpha = 100;
};

// `alpha` is ignored for `kHalfOpaquePattern` and `kPatternWithDrawReqAlpha`, which bring their
// own opacity. Unknown values of `alpha_flg` are treated like `kNormalPattern`.
Blending blending_of(const GameLib& app, int alpha_flg, int alpha) {
    switch (alpha_flg) {
        case kHalfOpaquePattern:
            return {.alpha = 50};
        case kAdditivePattern:
            return {.flag = kAdditive, .alpha = alpha};
        case kPatternWithDrawReqAlpha:
            return {.alpha = app.draw_req_alpha};
        default:
            return {.alpha = alpha};
    }
}

/// Returns the scale of characters for `chr_draw_scale_half_flg`.
float character_scale(int flag) {
    if (flag == 0) return 1;
    // Values other than 0 and 2 mean half size.
    return flag == 2 ? 0.3F : 0.5F;
}

}  // namespace

void draw_ptn_sub(GameLib& app, int ptn, float x, float y, int scalex, int scaley, int alpha_flg) {
    const Pattern p = find_pattern(app, ptn);
    if (p.image == -1 || app.img_type_tbl[p.image] != kImageInUse) return;
    // Must come after the return above; otherwise a pattern that isn't drawn would leave the
    // mirror flag set for the next picture.
    const int turn = apply_trans_mode(app);
    const Blending blending = blending_of(app, alpha_flg, 100);
    SprReqSub(
        app, texture_slot(app, p), x, y, p.cut,
        {.zoom = {scalex, scaley}, .turn = turn, .flags = blending.flag, .alpha = blending.alpha});
    app.sys->shared_data.sprite_hanten_flg = 0;  // `apply_trans_mode` may have set it
}

void draw_ptn_sub_rgb(GameLib& app, int ptn, float x, float y, int scalex, int scaley,
                      int alpha_flg, int rgb, int alpha) {
    const Pattern p = find_pattern(app, ptn);
    if (p.image == -1 || app.img_type_tbl[p.image] != kImageInUse) return;
    const int turn = apply_trans_mode(app);
    const Blending blending = blending_of(app, alpha_flg, alpha);
    // `SprReqSubRGB` gets the scale as a factor, so a `scalex` of 150 becomes 1.5.
    SprReqSubRGB(app, texture_slot(app, p), x, y, p.cut, static_cast<float>(scalex) / 100,
                 static_cast<float>(scaley) / 100, turn, blending.flag, blending.alpha, rgb);
    app.sys->shared_data.sprite_hanten_flg = 0;  // `apply_trans_mode` may have set it
}

[[gnu::flatten]]  // inlines every call, because screens draw thousands of patterns
void draw_ptn_sub2(GameLib& app, int ptn, float x, float y, const SpriteStyle& style) {
    const Pattern p = find_pattern(app, ptn);
    draw_sprite(app, texture_slot(app, p), x, y, p.cut, style);
}

void draw_ptn_sub2(GameLib& app, int ptn, float x, float y, const SpriteStyle& style,
                   const CutChange& change) {
    const Pattern p = find_pattern(app, ptn);
    // The changes are added to the rectangle from the table, so a `change.w` of -10 draws a
    // pattern that is 40 wide with a width of 30.
    const Cut cut{p.cut.x + change.x, p.cut.y + change.y, p.cut.w + change.w, p.cut.h + change.h};
    SprReqSub(app, texture_slot(app, p), x, y, cut, style);
}

void draw_ptn(GameLib& app, int ptn, float x, float y) { draw_ptn_sub(app, ptn, x, y, 100, 100); }
void draw_ptn_half(GameLib& app, int ptn, float x, float y) {
    draw_ptn_sub(app, ptn, x, y, 50, 50);
}

void draw_ptn_center(GameLib& app, int ptn, float x, float y, const SpriteStyle& style) {
    // The zoom loses its fraction and both divisions round down, which keeps the shift in whole
    // pixels: a width of 45 at zoom 150 gives 67, and x moves left by 33.
    const int width = ptn_getWidthNor(app, ptn) * static_cast<int>(style.zoom.x) / 100;
    draw_ptn_sub2(app, ptn, x - static_cast<float>(width / 2), y, style);
}

int get_ptn_width(const GameLib& app, int ptn) {
    const Pattern p = find_pattern(app, ptn);
    return texture_slot(app, p) == -1 ? 0 : p.cut.w;
}
int get_ptn_height(const GameLib& app, int ptn) {
    const Pattern p = find_pattern(app, ptn);
    return texture_slot(app, p) == -1 ? 0 : p.cut.h;
}
int ptn_getWidthNor(const GameLib& app, int num) { return find_pattern(app, num).cut.w; }
int ptn_getHeightNor(const GameLib& app, int num) { return find_pattern(app, num).cut.h; }

void IdrawImageNumCut(GameLib& app, int num, float x, float y, const Cut& cut,
                      const CutStyle& style) {
    gameSystem& sys = *app.sys;
    if (num < 0 || num >= kImageSlots) return;
    // Half of the pixels by which scaling enlarges the cut.
    const auto centring_offset = [](float scale, float size) {
        // At scale 1.5, a size of 45 grows by 22.5, which is cut to 22 and halved to 11. Below
        // scale 1 the offset is negative and moves the picture right or down.
        return static_cast<float>(static_cast<int>((scale - 1) * size) / 2);
    };
    PictureQuad quad;
    quad.texture = sys.shared_data.all_img[num];
    // Has to be set before the position, which is calculated from the converted size and not from
    // that of `cut`.
    quad.cut = cut_area(app, quad.texture, cut);
    quad.position = {x - centring_offset(style.scale.x, quad.cut.w),
                     y - centring_offset(style.scale.y, quad.cut.h)};
    quad.scale = style.scale * character_scale(sys.chr_draw_scale_half_flg);
    // Only the rotation is taken from `trans_mode`: mode 5 turns by 90 degrees, but mirroring
    // depends on `sprite_hanten_flg` alone.
    quad.turn = static_cast<float>((app.trans_mode & 3) * 90);
    quad.colour = {style.colour.r, style.colour.g, style.colour.b, style.alpha};
    constexpr int kAdditiveImages = 1;  // value of `alpha_mode`
    quad.additive = sys.shared_data.alpha_mode == kAdditiveImages;
    quad.hanten = sys.shared_data.sprite_hanten_flg;
    drawImage(sys, quad);
}

void drawAtPointMapBuff_WriteScale(GameLib& app, int tex_idx, float x, float y, const Cut& cut,
                                   int dsx, int dsy, float roll, int hanten, int ofsx, int ofsy) {
    // Also protects the calculation of `quad.scale` from a division by 0.
    if (tex_idx == -1 || cut.w <= 0 || cut.h <= 0) return;
    PictureQuad quad;
    quad.texture = tex_idx;
    quad.position = {x, y};
    quad.cut = Area(cut.x, cut.y, cut.w, cut.h);
    // A cut of 60 × 30 that is drawn at 30 × 30 gets the scale (0.5, 1).
    quad.scale = Vec2(dsx, dsy) / Vec2(cut.w, cut.h);
    quad.turn = roll;
    quad.colour = app.sys->mapwritecol;
    quad.hanten = hanten;
    draw_cell(*app.sys, quad, {ofsx, ofsy});
}

void drawAtPointMapBuff_Write(GameLib& app, int tex_idx, float x, float y, const Cut& cut,
                              float roll, int hanten, int ofsx, int ofsy) {
    // The cut's own size as the target size gives a scale of 1.
    drawAtPointMapBuff_WriteScale(app, tex_idx, x, y, cut, cut.w, cut.h, roll, hanten, ofsx, ofsy);
}

void drawImageNum(GameLib& app, int idx, float x, float y) {
    const int size = app.map_cel_size, columns = app.map_cel_line_x;
    constexpr int kMaxCell = 255;
    // `columns` is a divisor below, so it must not be 0.
    if (idx < 0 || idx > kMaxCell || columns <= 0) return;
    // Cells are counted row by row. With 8 columns and a cell size of 60, cell 10 is in column 2
    // of row 1, so its cut starts at (120, 60).
    drawAtPointMapBuff_Write(app, app.sys->shared_data.map_write_texture, x, y,
                             {idx % columns * size, idx / columns * size, size, size});
}

}  // namespace seirinki
