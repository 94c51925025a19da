/*
 * Keeps still pictures in a counted array and draws them one layer at a time. Adding a picture
 * records the height of the map cell under it, and a solid picture then marks that cell as having
 * no floor. Removing the pictures writes the recorded heights back, so it must happen while the
 * heights of the same map are still loaded.
 */
#include "field/actors/map_sprites.h"

#include "field/actors/collisions.h"
#include "field/actors/drawing.h"
#include "field/actors/terrain.h"
#include "render/sprite_tables.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

std::int8_t* cell_level(GameLib& app, const ChrSpr& picture) {
    const int mx = picture.x / kCellSize, my = picture.y / kCellSize;
    return map_dat_height_get(app, mx, my) < 0 ? nullptr : &app.map_dat_height[mx][my];
}

}  // namespace

// Forgets the pictures without restoring any cell heights; `char_map_spr_finish` restores them.
void char_map_spr_init(GameLib& app) { app.sys->ChrSprCnt = 0; }

void char_map_spr_req(GameLib& app, const ChrSpr& picture) {
    gameSystem& sys = *app.sys;
    // A picture that no longer fits is dropped, and its cell stays as it is.
    if (sys.ChrSprCnt >= std::ssize(sys.memChrSpr)) return;
    ChrSpr& stored = sys.memChrSpr[sys.ChrSprCnt];
    ++sys.ChrSprCnt;
    stored = picture;
    std::int8_t* level = cell_level(app, picture);
    // Replaces the caller's `map_high`. The level must be read before the cell is marked, or the
    // mark itself would be restored later.
    stored.map_high = level ? *level : 0;
    if (level && picture.type == character_type::solid) *level = kNoFloor;
}

void char_map_spr_finish(GameLib& app) {
    // Remove the pictures in reverse order. Two pictures may be in one cell, and the original level
    // of the cell must be restored last.
    while (app.sys->ChrSprCnt > 0) {
        --app.sys->ChrSprCnt;
        const ChrSpr& picture = app.sys->memChrSpr[app.sys->ChrSprCnt];
        std::int8_t* level = cell_level(app, picture);
        if (level) *level = static_cast<std::int8_t>(picture.map_high);
    }
}

void char_map_spr_draw(GameLib& app, MapPictureLayer layer) {
    for (int i = 0; i < app.sys->ChrSprCnt; ++i) {
        const ChrSpr& picture = app.sys->memChrSpr[i];
        if (picture.layer != layer || !is_cell_near_view(app, picture.x, picture.y)) continue;
        CharacterSprite sprite;
        sprite.image = character_sprite(picture.sprno).img;
        sprite.pattern = chr_pat_get(app, picture.sprno, picture.muki, 0);
        sprite.position = screen_position(app, picture.x, picture.y);
        sprite.opacity = picture.alpha;
        draw_chr(app, sprite);
    }
}

}  // namespace seirinki
