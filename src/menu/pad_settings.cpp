/*
 * Runs the screen of pad settings and, apart from that, the key that changes how the player walks.
 * The screen has four items: 0 and 1 are the two sides of the switch, 2 and 3 the buttons that can
 * be exchanged. `gpad_config_init` puts the cursor on the present setting; then each
 * `gpad_config_ctrl` applies the input, draws the result and registers the items' key areas again.
 * The item is held in both `selOption` and `_selNum`, and a difference between them means that the
 * cursor has moved. Changes are stored at once.
 */
#include "menu/pad_settings.h"

#include <algorithm>

#include "data/texts/interface.h"
#include "field/actors/character_table.h"
#include "field/actors/route.h"
#include "field/actors/tap_walk.h"
#include "input/cursor.h"
#include "input/keys.h"
#include "platform/records.h"
#include "platform/sound.h"
#include "render/buttons.h"
#include "render/colours.h"
#include "render/shapes.h"
#include "render/text.h"
#include "render/windows.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kRowTop = 112, kRowStep = 60;
constexpr int kLabelColour = 0xfcff00, kIdleColour = 0x808080;
constexpr int kSwitchTag = 11, kButtonTag = 12;

/// Items of the two buttons that can be exchanged, below the switch's two.
constexpr int kFirstButton = 2, kButtons = 2;

/// White that fades to grey and back while the cursor rests on something.
int cursor_colour(const GameLib& app) {
    // Eighteen frames make a round: frame 0 gives 0x100, frames 8 and 9 give 0x80. The cap at 0xff
    // keeps the brightest value from spilling into the next colour channel.
    const int frame = app.sysTim % 18;
    const int grey = std::min(0xff, 0x100 - std::min(frame, 17 - frame) * 0x10);
    return grey << 16 | grey << 8 | grey;
}

void register_item(GameLib& app, int item, int tag, int x, int y, int width) {
    sys_key_req_num_tag(app, item, tag);
    // The area is as high as a row step and starts 16 above the text, so neighbouring rows touch
    // without overlapping: 96 to 156, then 156 to 216.
    sys_key_req(app, KEY_DIR_0 + item, x, y - 16, width, 60);
    app.sys->dim_key_flg = true;  // the cursor walks here although the tags are others
}

void draw_backdrop(GameLib& app) {
    fillRectGradationRGB(app, -app.sys->screen_ofx, 0, app.sys->screen_width, kPictureHeight,
                         0x141a3c, 0x3a3f7d, 100, 100, 0);
    window_draw(app, 248, kRowTop - 32, 640, 3 * kRowStep + 28, kWindowPanel);
    setColor(app, 0xffffff);
    setFont(app, 24);
    drawStringCenter(app, "コントローラー設定", kMiddleX, 24);
    setFont(app, 18);
}

void draw_switch(GameLib& app) {
    setColor(app, kLabelColour);
    drawString(app, GDAT::gpad_opt_str[0], 296, kRowTop);
    const int on = get(app, place::gamepad_on);
    for (int item = 0; item < 2; ++item) {
        const int x = item ? 774 : 646;
        const bool here = app.selOption == item;
        setColor(app, here ? cursor_colour(app) : item == on ? 0xffffff : kIdleColour);
        drawStringCenter(app, item ? "ON" : "OFF", static_cast<float>(x), kRowTop);
        register_item(app, item, kSwitchTag, x - 50, kRowTop, 100);
    }
}

void draw_buttons(GameLib& app) {
    for (int row = 0; row < kButtons; ++row) {
        const int item = kFirstButton + row, y = kRowTop + (1 + row) * kRowStep;
        setColor(app, kLabelColour);
        drawString(app, GDAT::gpad_opt_str[1 + row], 296, static_cast<float>(y));
        // Stored numbers count from 4, so 4 is the first entry of the table. For a number outside
        // it no name is drawn.
        const int button = get(app, place::gamepad_buttons[row]) - 4;
        setColor(app, app.selOption == item ? cursor_colour(app) : 0xffffff);
        if (button >= 0 && button < GDAT::gpad_opt_btn_str.size())
            drawStringCenter(app, GDAT::gpad_opt_btn_str[button], 710, static_cast<float>(y));
        register_item(app, item, kButtonTag, 596, y, 228);
    }
}

/// A button pressed on one row that the other row holds: the rows exchange their buttons.
void exchange_buttons(GameLib& app) {
    const int pressed = app.sys->gpad_opt_chg_btn;
    if (pressed == -1) return;
    // Cleared before the checks, so that a button that doesn't fit isn't tried again in the next
    // frame.
    app.sys->gpad_opt_chg_btn = -1;
    const Place first = place::gamepad_buttons[0], second = place::gamepad_buttons[1];
    const bool on_first = app.sys->gpad_opt_chg_num == kFirstButton;
    // Any other button is ignored, so the rows always keep the same pair. With 4 and 5 stored,
    // pressing 5 on the first row gives 5 and 4; pressing 4 there does nothing.
    if (pressed != get(app, on_first ? second : first)) return;
    const int kept = get(app, first);
    set(app, first, get(app, second));
    set(app, second, kept);
    snd_req_sub(app, sound::confirm, kChannelEffect);
    store_system_record(app);
}

/// The cursor, or a finger, chooses; on the switch that also sets it.
void follow_cursor(GameLib& app) {
    int item = app.sys->shared_data._selNum;
    bool tapped = false;
    // Touches are looked for on the switch alone, and they win over the cursor.
    for (int i = 0; i < 2; ++i) {
        if (!(app.joyTrg & key_bits(KEY_DIR_0 + i))) continue;
        item = i;
        tapped = true;
    }
    // A resting cursor ends here; otherwise the sound would play and the record be stored in every
    // frame.
    if (item < 0 || item == app.selOption) return;
    if (!tapped && item <= 1 && app.selOption > 1) {
        // From the rows below, the cursor comes to what is set and changes nothing.
        item = get(app, place::gamepad_on);
        // The visible cursor has to follow: if it went from item 2 to OFF while ON is set, it is
        // moved to ON.
        check_dem_key_csr_pos_set(app, item, -1);
    }
    // Both must be equal again, or the next frame would take the same move for a new one.
    app.selOption = app.sys->shared_data._selNum = item;
    snd_req_sub(app, sound::cursor, kChannelEffect);
    if (item > 1) return;
    set(app, place::gamepad_on, item);
    store_system_record(app);
}

}  // namespace

void gpad_config_init(GameLib& app) {
    app.sftKeyChg2 = 0;
    app.sftKeyChg = 2;
    app.selOption = app.sys->shared_data._selNum = get(app, place::gamepad_on);
    check_dem_key_csr_pos_set(app, app.selOption, -1);
}

bool gpad_config_ctrl(GameLib& app) {
    app.sys->shared_data.key_spr_not_draw = 0;
    // Input comes before drawing, so a change shows in the same frame.
    exchange_buttons(app);
    follow_cursor(app);
    draw_backdrop(app);
    draw_switch(app);
    draw_buttons(app);
    draw_ptn_key_sub(app, "戻る", {.x = 20, .y = 20, .key = KEY_DIR_SOFT1, .in_menu = false});
    if (!(app.joyTrg & kSoft1)) return true;
    snd_req_sub(app, sound::confirm, kChannelEffect);
    app.selOpt = app.selOption = 0;
    return false;
}

void pad_chg_chk(GameLib& app) {
    constexpr int kToggleKey = 41, kFirstPadMode = 2;
    const bool menu_rests = app.menu_open_flg && !app.menu_open_anime;
    // -1 in both coordinates means that there is no target.
    const bool walks_to_a_tap = app.ply_next_pos_x != -1 || app.ply_next_pos_y != -1;
    if (!app.key_pad_chg_draw || app.pad_chg_wait || !menu_rests || walks_to_a_tap) return;
    if (get(app, place::keys_in_use) || !(app.joyTrg & key_bits(kToggleKey))) return;

    snd_req_sub(app, sound::confirm, kChannelEffect);
    // The target and the route belong to the old way of walking and are dropped before the mode
    // changes.
    ply_next_pos_init(app);
    route_ctrl_init(app, Forget::everything);
    const bool by_pad = get(app, place::option_move_mode) >= kFirstPadMode;
    // Modes 0 and 1 are for taps, those from 2 on for the pad. A last pad size of 1 gives mode 3;
    // from there the key leads back to the last tap mode.
    const int mode =
        by_pad ? get(app, place::last_tap_mode) : get(app, place::last_pad_size) + kFirstPadMode;
    set(app, place::option_move_mode, mode);
    if (mode == 0) app.event_after_chk_time = 1;
    ResetAtrSizePlayer(app);
}

}  // namespace seirinki
