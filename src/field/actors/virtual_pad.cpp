#include "field/actors/virtual_pad.h"

#include <algorithm>

#include "data/engine/keys.h"
#include "field/actors/character_flags.h"
#include "field/actors/current_ride.h"
#include "field/actors/vehicles.h"
#include "input/keys.h"
#include "menu/walk_mode.h"
#include "platform/records.h"
#include "render/sprites.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

enum Picture : int { kButton = 0, kButtonPressed = 1, kPad = 2, kPadSize = 2 };
constexpr int kButtonSize = 128, kEncounter = 1;

bool is_pad_visible(const GameLib& app) {
    return uses_pad(app) && !get(app, saved::is_using_buttons);
}

/// Returns the opacity of the pad and the confirm button. Both fade while the party walks.
int update_opacity(GameLib& app) {
    constexpr int kIdleFrames = 40, kMinAlpha = 40, kMaxAlpha = 100, kAlphaStep = 10;
    const bool is_walking = app.sys->shared_data.key_deg != -1 || (app.joy & kDirections);
    app.cock_half_wait =
        static_cast<std::int8_t>(is_walking ? 0 : std::min(kIdleFrames, app.cock_half_wait + 1));
    const int alpha_step = app.cock_half_wait < kIdleFrames ? -kAlphaStep : kAlphaStep;
    app.cock_draw_alpha = static_cast<std::int8_t>(
        std::clamp(app.cock_draw_alpha + alpha_step, kMinAlpha, kMaxAlpha));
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
    constexpr int kMaxRight = 424, kMaxDown = 270;
    const ImageSize picture = SYSDAT::image_file_size[kPadSize];
    const auto limited = [&](int moved, int max_extent, int length) {
        return static_cast<std::int16_t>(
            std::min(moved, std::max(0, max_extent - length * pad_size_percent(app) / 100)));
    };
    const KeyOfs moved = app.sys->shared_data.key_disp_ofs[0];
    return {limited(moved.ofsX, kMaxRight, picture.width),
            limited(moved.ofsY, kMaxDown, picture.height)};
}

void draw_pad(GameLib& app, int alpha) {
    const gameSystem& sys = *app.sys;
    const KeyOfs offset = pad_offset(app);
    const int size = pad_size_percent(app), edge = sys.kadomaruFlg ? 0 : 27;
    SprReqSub(app, sys.shared_data.sys_tex_font[pad_picture(app)],
              static_cast<float>(offset.ofsX - edge - sys.disp_size_ofs + 73),
              static_cast<float>(offset.ofsY + sys.screen_ofy + 340), kWholePicture,
              {.zoom = Vec2(size), .alpha = alpha});
    // The touch area is larger than the picture, so that a finger can leave the picture and
    // continue to steer.
    constexpr int kTouchPadding = 180;
    const ImageSize picture = SYSDAT::image_file_size[kPadSize];
    sys_key_req_num_tag(app, 0, key_tag::virtual_pad);
    sys_key_req(app, KEY_DIR_MOVE, offset.ofsX - sys.disp_size_ofs - edge - 17,
                offset.ofsY + sys.screen_ofy + 250, picture.width * size / 100 + kTouchPadding,
                picture.height * size / 100 + kTouchPadding, KEY_ON_PROC_ANA);
}

/// Returns the quarter of the button's picture with the icon of its action, or `kWholePicture` if
/// there is none.
Cut action_icon(ConfirmAction button) {
    switch (button) {
        case ConfirmAction::none:
        case ConfirmAction::confirm:
            return kWholePicture;
        case ConfirmAction::board:
            return {0, kButtonSize, kButtonSize, kButtonSize};
        case ConfirmAction::leave:
            return {kButtonSize, kButtonSize, kButtonSize, kButtonSize};
        case ConfirmAction::take_off:
            return {kButtonSize, 0, kButtonSize, kButtonSize};
    }
    return kWholePicture;
}

void draw_confirm_button(GameLib& app, ConfirmAction button, int alpha) {
    const gameSystem& sys = *app.sys;
    const bool is_pressed = app.joy & kSelect;
    const int picture = sys.shared_data.sys_tex_font[is_pressed ? kButtonPressed : kButton];
    const int x = sys.disp_size_ofs + 922, y = sys.screen_ofy + 468,
              press_offset = is_pressed ? 1 : 0;
    const auto draw = [&](int no, Cut cut) {
        SprReqSub(app, no, static_cast<float>(x + press_offset),
                  static_cast<float>(y + press_offset), cut, {.alpha = alpha});
    };
    draw(picture, {0, 0, kButtonSize, kButtonSize});
    const Cut icon_area = action_icon(button);
    if (icon_area.w > 0) draw(sys.shared_data.sys_tex_font[kButton], icon_area);
    constexpr int kTouchPadding = 20;
    sys_key_req(app, KEY_DIR_SELECT, x - kTouchPadding, y - kTouchPadding,
                kButtonSize + 2 * kTouchPadding, kButtonSize + 2 * kTouchPadding);
}

}  // namespace

int pad_size_percent(const GameLib& app) {
    switch (get(app, saved::option_move_mode)) {
        case walk_mode::large_pad:
            return 120;
        case walk_mode::small_pad:
            return 80;
        default:
            return 100;
    }
}

void key_pos_chg(GameLib& app, int x, int y) {
    KeyOfs& moved = app.sys->shared_data.key_disp_ofs[0];
    moved.ofsX = x;
    moved.ofsY = y;
}

void key_pos_save(GameLib& app) {
    const KeyOfs& moved = app.sys->shared_data.key_disp_ofs[0];
    set(app, saved::pad_x, moved.ofsX);
    set(app, saved::pad_y, moved.ofsY);
    store_system_record(app);
}

ConfirmAction select_btn_typ_get(const GameLib& app) {
    switch (static_cast<VehicleAction>(app.ship_btn_ctrl_typ)) {
        case VehicleAction::leave:
            return ConfirmAction::leave;
        case VehicleAction::board:
            return ConfirmAction::board;
        case VehicleAction::take_off:
            if (!in_airship(app)) return ConfirmAction::take_off;
            break;  // the ship has taken off in this frame
        case VehicleAction::none:
            if (current_ride(app) == Ride::moored_ship) return ConfirmAction::take_off;
    }
    return is_pad_visible(app) ? ConfirmAction::confirm : ConfirmAction::none;
}

void VirtualPadDraw(GameLib& app) {
    if (app.encounter_transition_mode == kEncounter) return;
    const int alpha = update_opacity(app);
    int& hidden_frames = app.sys->draw_btn_spc;  // until the confirm button appears again
    if (hidden_frames > 0) --hidden_frames;
    const bool is_standing = app.ply_move_wait == 0 && has_arrived(app, app.plyIdx);
    constexpr int kAfterFlying = 8;
    if (!is_standing && in_airship(app)) hidden_frames = kAfterFlying;
    const ConfirmAction button =
        app.gchr_rinsetu_idx != -1 ? ConfirmAction::confirm : select_btn_typ_get(app);
    if (is_standing && hidden_frames == 0 && button != ConfirmAction::none) {
        draw_confirm_button(app, button, alpha);
    }
    if (is_pad_visible(app)) draw_pad(app, get(app, saved::pad_opacity) * alpha / 100);
}

}  // namespace seirinki
