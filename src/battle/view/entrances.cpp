/*
 * Loads the models of battlers that join, puts them in a starting position, scale or opacity, and
 * then requests a gradual change to the final one. Removal requests a fade and the destruction of
 * the model together. Except for `move_enemy_in`, the functions ask `IsBtlEffectDrawOk` first and
 * skip the gradual change, or shorten it to one frame, if it returns false.
 */
#include "battle/view/entrances.h"

#include "battle/positions.h"
#include "battle/view/colours.h"
#include "battle/view/model_tweens.h"
#include "battle/view/models.h"
#include "effects/battle_effects.h"
#include "render/models.h"
#include "state/game_lib.h"

namespace seirinki {

void move_enemy_in(GameLib& app, int battler, int source_battler, int frames) {
    constexpr float kOutsideOffset = 11;
    const Vec3 start = source_battler < 0
                           ? tag_pos_vec_get(app, battler) + Vec3(kOutsideOffset, 0, 0)
                           : tag_pos_vec_get(app, source_battler);
    reload_enemy(app, battler);
    const Vec3 home = tag_pos_vec_get(app, battler);
    // The model has to be at `start` before the request, which names only the destination.
    M_postTranslate2(app, BtlChrObjIdxGet(app, battler), start.x, start.y, start.z);
    BtlObjPositionChgReq(app, battler, home, frames);
}

void grow_enemy(GameLib& app, BattlerIndex battler, int wait) {
    constexpr int kFrames = 20;
    reload_enemy(app, battler);
    // Without effects, the enemy simply stands there at the scale that the reload left.
    if (!IsBtlEffectDrawOk(app)) return;
    auto& [x_scale, y_scale, z_scale] = app.btl_chr_scale[battler];
    const Vec3 full_scale(x_scale, y_scale, z_scale);
    M_postScale(app, BtlChrObjIdxGet(app, battler), full_scale.x, 0, full_scale.z);
    y_scale = 0;  // `BtlObjScaleChgReq` starts from the current scale
    BtlObjScaleChgReq(app, battler, full_scale, kFrames, wait);
    // The stored scale must be the full one again, or the enemy would stay recorded as flat.
    y_scale = full_scale.y;
}

void show_companion(GameLib& app, int battler, int kind, int height) {
    constexpr int kFrames = 60, kWait = 20, kOpaque = 100;
    const bool fades_in = IsBtlEffectDrawOk(app);
    const int slot = BtlChrObjIdxGet(app, battler);
    ObjKeepDataDestroy(app, slot);
    ObjKeepDataDestroy(app, BtlChrObjIdxGetKage(app, battler));
    BtlHitogataModelLoad(app, battler, kind);
    app.btl_chr_scale[battler] = app.btl_chr_scale_kp[battler] = app.btl_nakama_scale[battler];
    app.btl_chr_height[battler] = app.btl_chr_dam_posY[battler] = static_cast<std::int16_t>(height);
    // The width follows from the height: 100 pixels high gives 75 wide.
    app.btl_chr_width[battler] = static_cast<std::int16_t>(height * 3 / 4);
    app.btl_chr_pos_ofs_x[battler] = 0;
    app.btl_chr_col[battler] = {1, 1, 1};
    app.btl_chr_alpha[battler] = fades_in ? 0 : kOpaque;
    // Alpha is stored as 0 to 100, but the colour takes 0 to 1.
    g3d_col_set_chr_sub(app, battler,
                        {1, 1, 1, static_cast<float>(app.btl_chr_alpha[battler]) / 100});
    if (fades_in) BtlObjAlphaChangeReq(app, battler, kOpaque, kFrames, kWait);
}

void remove_companion(GameLib& app, int battler) {
    constexpr int kFrames = 60, kWait = 20;
    const bool is_animated = IsBtlEffectDrawOk(app);
    const int frames = is_animated ? kFrames : 1, wait = is_animated ? kWait : 0;
    BtlObjAlphaChangeReq(app, battler, 0, frames, wait);
    // Gets the same duration and wait as the fade, so that both run on the same schedule.
    BtlObjDestroyReq(app, battler, frames, wait);
}

}  // namespace seirinki
