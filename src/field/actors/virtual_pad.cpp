#include "field/actors/virtual_pad.h"

#include <algorithm>

#include "data/engine/keys.h"
#include "field/actors/bodies.h"
#include "field/actors/rides.h"
#include "input/keys.h"
#include "platform/records.h"
#include "render/sprites.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

enum Picture : int { kButton = 0, kButtonPressed = 1, kPad = 2, kPadSize = 2 };
constexpr int kHalf = 128, kEncounter = 1;

bool pad_shown(const GameLib& app) {
    return get(app, place::option_move_mode) > 1 && !get(app, place::keys_in_use);
}

/// Returns the opacity of the pad and the confirm button. Both fade while the party walks.
int opacity(GameLib& app) {
    constexpr int kRest = 40, kFaint = 40, kFull = 100, kStep = 10;
    const bool walks = app.sys->shared_data.key_deg != -1 || (app.joy & kDirections);
    app.cock_half_wait =
        static_cast<std::int8_t>(walks ? 0 : std::min(kRest, app.cock_half_wait + 1));
    const int towards = app.cock_half_wait < kRest ? -kStep : kStep;
    app.cock_draw_alpha =
        static_cast<std::int8_t>(std::clamp(app.cock_draw_alpha + towards, kFaint, kFull));
    return app.cock_draw_alpha;
}

int pad_picture(const GameLib& app) {
    const SHARED_DATA& shared = app.sys->shared_data;
    const auto& keys = SYSDAT::padKeyTbl;
    const auto pressed = std::find(keys.begin(), keys.end(), shared.analog_key_dir_flg);
    if (shared.analog_key_dir_flg == 0 || pressed == keys.end()) return kPad;
    return SYSDAT::key_img_tbl[pressed - keys.begin()];
}

/// Returns how far the player has moved the pad from its usual position. A pad that was enlarged
/// afterwards is moved less far, so that it doesn't extend below the screen or cover the party.
KeyOfs pad_offset(const GameLib& app) {
    // The distance from the usual position to the right and lower edge of the area in which the
    // options let the player move the pad (`area` in Menu00_Option02_Pad.xml).
    constexpr int kRight = 424, kBelow = 270;
    const PictureSize picture = SYSDAT::image_file_size[kPadSize];
    const auto limited = [&](int moved, int room, int length) {
        return static_cast<std::int16_t>(
            std::min(moved, std::max(0, room - length * pad_size(app) / 100)));
    };
    const KeyOfs moved = app.sys->shared_data.key_disp_ofs[0];
    return {limited(moved.ofsX, kRight, picture.width),
            limited(moved.ofsY, kBelow, picture.height)};
}

void draw_pad(GameLib& app, int alpha) {
    const gameSystem& sys = *app.sys;
    const KeyOfs moved = pad_offset(app);
    const int size = pad_size(app), edge = sys.kadomaruFlg ? 0 : 27;
    SprReqSub(app, sys.shared_data.sys_tex_font[pad_picture(app)],
              static_cast<float>(moved.ofsX - edge - sys.disp_size_ofs + 73),
              static_cast<float>(moved.ofsY + sys.screen_ofy + 340), kWhole,
              {.zoom = Vec2(size), .alpha = alpha});
    // The touch area is larger than the picture, so that a finger can leave the picture and
    // continue to steer.
    constexpr int kAround = 180;
    const PictureSize picture = SYSDAT::image_file_size[kPadSize];
    sys_key_req_num_tag(app, 0, 6);
    sys_key_req(app, KEY_DIR_MOVE, moved.ofsX - sys.disp_size_ofs - edge - 17,
                moved.ofsY + sys.screen_ofy + 250, picture.width * size / 100 + kAround,
                picture.height * size / 100 + kAround, KEY_ON_PROC_ANA);
}

/// Returns the quarter of the button's picture with the icon of its action, or `kWhole` if there is
/// none.
Cut icon(ConfirmButton button) {
    switch (button) {
        case ConfirmButton::none:
        case ConfirmButton::confirm:
            return kWhole;
        case ConfirmButton::board:
            return {0, kHalf, kHalf, kHalf};
        case ConfirmButton::leave:
            return {kHalf, kHalf, kHalf, kHalf};
        case ConfirmButton::rise:
            return {kHalf, 0, kHalf, kHalf};
    }
    return kWhole;
}

void draw_confirm(GameLib& app, ConfirmButton button, int alpha) {
    const gameSystem& sys = *app.sys;
    const bool pressed = app.joy & kSelect;
    const int picture = sys.shared_data.sys_tex_font[pressed ? kButtonPressed : kButton];
    const int x = sys.disp_size_ofs + 922, y = sys.screen_ofy + 468, sunk = pressed ? 1 : 0;
    const auto draw = [&](int no, Cut cut) {
        SprReqSub(app, no, static_cast<float>(x + sunk), static_cast<float>(y + sunk), cut,
                  {.alpha = alpha});
    };
    draw(picture, {0, 0, kHalf, kHalf});
    const Cut what = icon(button);
    if (what.w > 0) draw(sys.shared_data.sys_tex_font[kButton], what);
    constexpr int kAround = 20;
    sys_key_req(app, KEY_DIR_SELECT, x - kAround, y - kAround, kHalf + 2 * kAround,
                kHalf + 2 * kAround);
}

}  // namespace

int pad_size(const GameLib& app) {
    const int mode = get(app, place::option_move_mode);
    return mode == 3 ? 120 : mode == 4 ? 80 : 100;
}

void key_pos_chg(GameLib& app, int x, int y) {
    KeyOfs& moved = app.sys->shared_data.key_disp_ofs[0];
    moved.ofsX = x;
    moved.ofsY = y;
}

void key_pos_save(GameLib& app) {
    const KeyOfs& moved = app.sys->shared_data.key_disp_ofs[0];
    set(app, place::pad_x, moved.ofsX);
    set(app, place::pad_y, moved.ofsY);
    store_system_record(app);
}

ConfirmButton select_btn_typ_get(const GameLib& app) {
    using enum ConfirmButton;
    const ConfirmButton plain = pad_shown(app) ? confirm : none;
    const int ahead = app.ship_btn_ctrl_typ;
    if (in_airship(app)) return ahead == 1 ? leave : plain;
    if (ride_of(app) == Ride::moored_ship) return ahead == 1 ? leave : rise;
    if (!on_foot(app)) return ahead == 1 ? leave : ahead == 2 ? rise : plain;
    if (ahead == 2) return rise;  // the airship rises as soon as the party is aboard
    return ahead == 3 ? board : plain;
}

void VirtualPadDraw(GameLib& app) {
    if (app.map_effect_mode == kEncounter) return;
    const int alpha = opacity(app);
    if (app.sys->draw_btn_spc > 0) --app.sys->draw_btn_spc;
    const bool rests = app.ply_move_wait == 0 && arrived(app, app.plyIdx);
    constexpr int kAfterFlying = 8;
    if (!rests && in_airship(app)) app.sys->draw_btn_spc = kAfterFlying;
    const ConfirmButton button =
        app.gchr_rinsetu_idx != -1 ? ConfirmButton::confirm : select_btn_typ_get(app);
    if (rests && app.sys->draw_btn_spc == 0 && button != ConfirmButton::none) {
        draw_confirm(app, button, alpha);
    }
    if (pad_shown(app)) draw_pad(app, get(app, place::pad_opacity) * alpha / 100);
}

}  // namespace seirinki
