#include "field/actors/field_menu.h"

#include <utility>

#include "activities/warps.h"
#include "data/tables/key_layouts.h"
#include "effects/bloom.h"
#include "field/actors/character_table.h"
#include "field/actors/events.h"
#include "field/actors/field_buttons.h"
#include "field/actors/shoes.h"
#include "field/actors/tap_walk.h"
#include "field/map/map_names.h"
#include "field/map/mini_map.h"
#include "input/buttons.h"
#include "input/cursor.h"
#include "input/gamepad.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "menu/cockpit.h"
#include "menu/engine/item_menu.h"
#include "menu/message_box.h"
#include "messages/field.h"
#include "party/elements.h"
#include "party/gear.h"
#include "party/party.h"
#include "party/roster.h"
#include "platform/records.h"
#include "platform/sound.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

using XdGUI::EPrefab;
using XdGUI::ETransition;
namespace Bridge = XdGUI::Bridge;

constexpr int kBarFrames = 10, kFadeFrames = 8, kFadeSpeed = 10;
constexpr int kBarLayout = 16;  ///< the menu bar's layout in `hard_key_tbl`
constexpr int kBarColumns = 2, kBarRows = 2;

std::int64_t button_key(FieldButton button) {
    return key_bits(KEY_DIR_0 + static_cast<int>(button));
}

void play_click_sound(GameLib& app) { snd_req_sub(app, sound::confirm, kChannelEffect); }

void show_refusal(GameLib& app, std::string_view message) {
    play_click_sound(app);
    dialog(app, message);
}

// The menu bar

void close_menu_bar(GameLib& app) {
    app.menu_open_flg = false;
    app.menu_open_anime = kBarFrames;
    sys_key_req_init(app);
}

/// Closes the menu bar when a screen opens. The bar stays open only if the player has chosen that
/// in the options and the bar has no cursor. A cursor would keep the party from walking afterwards.
void close_bar_for_screen(GameLib& app) {
    if (!get(app, saved::option_keep_menu_bar) || has_menu_bar_cursor(app))
        app.menu_open_flg = false;
}

void select_button_at(GameLib& app, int column, int row) {
    app.hard_key_x = static_cast<std::int8_t>(column);
    app.hard_key_y = static_cast<std::int8_t>(row);
    app.hard_key_now = static_cast<std::int16_t>(GDAT::hard_key_tbl[kBarLayout][row][column]);
}

/// Moves the cursor to the menu button, at the lower right of the menu bar.
void select_menu_button(GameLib& app) { select_button_at(app, kBarColumns - 1, kBarRows - 1); }

/// Opens the menu bar. If the player opens it by touch, it has no cursor, even if the player uses
/// keys afterwards, because those keys are meant for walking.
void open_menu_bar(GameLib& app, bool by_button) {
    constexpr int kNoCursor = 0;
    const bool uses_keys = by_button || get(app, saved::is_using_buttons);
    app.hard_key_idx = static_cast<std::int8_t>(uses_keys ? kBarLayout : kNoCursor);
    app.menu_open_flg = true;
    app.menu_open_anime = kBarFrames;
    app.cock_draw_alpha = 100;
    select_menu_button(app);
}

/// Handles the keys and the on-screen button that open or close the menu bar. Returns true if one
/// of them is held or was used.
bool handle_menu_bar_key(GameLib& app) {
    const bool is_key_pressed =
        IsButtonDownSoftKey(app, soft_key::toggle_bar) || app.joyTrg & kBufferedBarKey ||
        (app.menu_open_flg && IsButtonDownSoftKey(app, soft_key::close_bar));
    const bool is_button_held = app.joy & kSoftKey2, is_button_released = app.joyTrg & kSoftKey2;
    if (!is_key_pressed && !is_button_held) return false;
    if (!is_key_pressed && !is_button_released) return true;  // it acts when it is released
    if (get(app, saved::field_menu_locked)) return true;
    constexpr int kPadButtonDelay = 5;  // frames until the button beside it reacts
    app.pad_chg_wait = kPadButtonDelay;
    ply_next_pos_init(app);
    play_click_sound(app);
    if (app.menu_open_flg) {
        close_menu_bar(app);
    } else {
        open_menu_bar(app, is_key_pressed);
    }
    return true;
}

/// Replaces the confirm key by the key of the button under the cursor.
void press_selected_button(GameLib& app) {
    const std::int64_t key = button_key(static_cast<FieldButton>(app.hard_key_now));
    app.joyTrg = (app.joyTrg & ~kSelect) | key;
    app.joy |= key;
}

/// Lets keys and gamepads move the cursor over the two rows of the open menu bar and press the
/// selected button. Returns true while a direction is held. If a finger touches the screen, for
/// example the on-screen pad, the player wants to walk, so the cursor doesn't move.
bool update_key_cursor(GameLib& app) {
    if (!has_menu_bar_cursor(app) || app.sys->touch_start().is_set()) return false;
    const auto moved_index = [&](int index, int count, std::int64_t back, std::int64_t forward) {
        int step = 0;
        if (app.joyCnt & forward) step = 1;
        if (app.joyCnt & back) step = -1;
        return next_index(index, step, count, is_only_repeat(app));
    };
    const bool has_swapped_rows = menu_bar_opens_down(app);
    const std::int64_t to_first_row = has_swapped_rows ? kDown : kUp,
                       to_last_row = has_swapped_rows ? kUp : kDown;
    const int column = moved_index(app.hard_key_x, kBarColumns, kLeft, kRight),
              row = moved_index(app.hard_key_y, kBarRows, to_first_row, to_last_row);
    if (column != app.hard_key_x || row != app.hard_key_y) {
        snd_req_sub(app, sound::cursor, kChannelEffect);
        select_button_at(app, column, row);
    }
    if (app.joyTrg & kSelect) press_selected_button(app);
    return (app.joy & kDirections) != 0;
}

/// Whether a finger touches the screen outside the open menu bar, which closes the bar.
bool is_finger_outside_bar(const GameLib& app) {
    const gameSystem& sys = *app.sys;
    const Point at{sys.touch_pos_x[sys.steering_finger], sys.touch_pos_y[sys.steering_finger]};
    // Touch positions are relative to the edge of the window, drawings to the edge of its middle
    // part.
    Box bar = menu_bar_area(app);
    bar.x += static_cast<int>(sys.draw_ofx);
    bar.y += static_cast<int>(sys.draw_ofy);
    return at.is_set() && !bar.touches(at);
}

// What the buttons do

/// Whether the menu was ever opened. Scenes check this.
constexpr SavedValue menu_opened = saved::save_byte(6460);

void TopMenuInit(GameLib& app) {
    Bridge::SetFadeSpeed(app, kFadeSpeed);
    Bridge::XdGUIBegin(
        app, {.screen = EPrefab::Menu00_TOP, .layer = 0, .trans = ETransition::FadeLayer});
    TopMenuDataInit(app);
}

/// Fades out the field behind a screen that opens over it.
void fade_out_field(GameLib& app, MenuState state) {
    app.mnuFlg = state;
    app.back_fade_flg = 1;
    app.menuFadeTime = app.menuFadeTime2 = kFadeFrames;
    app.sftKeyChg = soft_key_label::back;
    app.sftKeyChg2 = soft_key_label::none;
    app.sys->shared_data.key_spr_not_draw = 1;
    ply_next_pos_init(app);
    MapNameEffectClear(app);
    close_bar_for_screen(app);
}

void open_screen_over_field(GameLib& app, const XdGUI::ScreenRequest& screen) {
    Bridge::SetFadeSpeed(app, kFadeSpeed);
    Bridge::XdGUIBegin(app, screen);
    fade_out_field(app, kScreenOverField);
}

/// Stores the position from which the game continues if the player saves in the menu.
void store_position_for_menu(GameLib& app) {
    const auto player = app.plyIdx;
    set(app, saved::field_menu_open, 1);
    set(app, saved::player_x, app.gchr_object_x[player]);
    set(app, saved::player_y, app.gchr_object_y[player]);
    set(app, saved::player_start_facing, app.gchr_muki[player]);
}

void FieldMenuSaveInit(GameLib& app) {
    constexpr int kSaveFromField = 6;
    store_position_for_menu(app);
    open_screen_over_field(app, {.screen = EPrefab::MenuSystemTab,
                                 .layer = 4,
                                 .phase = kSaveFromField,
                                 .trans = ETransition::FadeLayer});
    cock_half_wait_init(app);
    sys_key_req_init(app);
}

void open_world_map(GameLib& app) {
    constexpr int kOwnTabs = -1;
    open_screen_over_field(app, {.screen = EPrefab::Game01_Walk,
                                 .layer = 0,
                                 .phase = kOwnTabs,
                                 .trans = ETransition::FadeLayer});
    app.bk_gamPha = std::exchange(app.gamPha, kPhaseFieldMenu);
}

void open_missions(GameLib& app) {
    constexpr int kMissionTabs = 19;
    Bridge::XdGUIStack(app, {.screen = EPrefab::Menu_ComTab,
                             .layer = 1,
                             .phase = kMissionTabs,
                             .cname = "Menu06_Trophy_Tab"});
    open_screen_over_field(app, {.screen = EPrefab::Menu06_Trophy,
                                 .layer = 0,
                                 .phase = -1,
                                 .trans = ETransition::FadeLayer});
    app.bk_gamPha = std::exchange(app.gamPha, kPhaseFieldMenu);
}

/// Starts the event in which the player chooses the shoes to wear.
void request_shoe_choice(GameLib& app) {
    close_bar_for_screen(app);
    request_event(app, event_kind::shoes);
}

void press_button(GameLib& app, FieldButton button) {
    if (get(app, saved::field_menu_locked) || !is_button_active(app, button)) return;
    if (const auto reason = locked_button_message(app, button); !reason.empty())
        return show_refusal(app, reason);
    play_click_sound(app);
    switch (button) {
        case FieldButton::world_map:
            return open_world_map(app);
        case FieldButton::save:
            return FieldMenuSaveInit(app);
        case FieldButton::menu:
            return TopMenuInit(app);
        case FieldButton::missions:
            return open_missions(app);
        case FieldButton::shoes:
            return request_shoe_choice(app);
        case FieldButton::bag:
            fade_out_field(app, kEngineMenuOpen);
            return menu_item_init(app);
    }
}

/// Handles one button, which acts when it is released. Returns true while the button is held or
/// used, so that the party does nothing else.
bool handle_button(GameLib& app, FieldButton button) {
    std::int64_t key = button_key(button);
    if (button == FieldButton::menu) key |= kSoftKey1;  // the device's menu key
    const bool opens_map = button == FieldButton::world_map && !app.menu_open_flg &&
                           IsButtonDownSoftKey(app, soft_key::world_map);
    const bool opens_bag = button == FieldButton::bag && is_button_active(app, button) &&
                           Input_GetButtonDown(app, Button::west);
    const bool is_gamepad_press = opens_map || opens_bag;
    if (is_gamepad_press) {  // use the gamepad's cursor at once in the list that opens
        begin_button_use(*app.sys);
        xplay_ctrl(app);
    }
    const bool is_pressed = app.joyTrg & key || is_gamepad_press;
    if (is_pressed) press_button(app, button);
    return is_pressed || app.joy & key;
}

/// Handles the key that switches the mini map to the next larger size, or from the largest to the
/// smallest. Returns true while the key is held or used.
bool handle_mini_map_key(GameLib& app) {
    constexpr int kMapImage = 60;
    const std::int64_t key = key_bits(KEY_DIR_0 + kMiniMapKey);
    const bool is_used = app.joyTrg & key || IsButtonDownSoftKey(app, soft_key::mini_map);
    if (!is_used) return app.joy & key;
    const bool has_mini_map = app.map_size_x != 0 && app.sys->shared_data.all_img[kMapImage] != -1;
    if (!has_mini_map) return true;
    play_click_sound(app);
    const int next_size = get(app, saved::mini_map_size) + 1;
    const bool was_largest = next_size > max_mini_map_size(app) || app.isMini44DrawArea;
    set(app, saved::mini_map_size, was_largest ? 1 : next_size);
    store_system_record(app);
    return true;
}

/// Handles the button for switching between the airship and its cabin. Returns true while the
/// button is held or used.
bool handle_cabin_button(GameLib& app) {
    const bool is_gamepad_press = Input_GetButtonDown(app, Button::left_stick);
    const std::int64_t key = key_bits(KEY_DIR_0 + kCabinKey);
    const bool is_held = is_gamepad_press || app.joy & key;
    const bool is_used = is_gamepad_press || app.joyTrg & key;
    if (!IsAirShipWindowDrawChk(app) || !is_held) return false;
    if (!is_used) return true;
    play_click_sound(app);
    request_warp(app, WarpTarget::cabin);
    return true;
}

/// Handles all buttons except the one that switches between running and walking. Returns true while
/// one of them is held or used.
bool handle_buttons(GameLib& app) {
    using enum FieldButton;
    if (handle_button(app, menu) || handle_menu_bar_key(app)) return true;
    for (const FieldButton button : {save, world_map, missions, shoes, bag}) {
        if (handle_button(app, button)) return true;
    }
    return handle_cabin_button(app) || handle_mini_map_key(app);
}

bool is_party_walking(const GameLib& app) {
    return app.movKey || app.ply_next_pos_x != -1 || app.ply_next_pos_y != -1;
}

}  // namespace

std::string_view locked_button_message(const GameLib& app, FieldButton button) {
    constexpr int kMapLockedFlag = 108;  // story flag: the map is locked for a while
    const bool locked = get(app, saved::menu_locked) != 0;
    switch (button) {
        case FieldButton::menu:
            return locked ? message::menu_opens_later : "";
        case FieldButton::save:
            if (locked) return message::saving_opens_later;
            return get(app, saved::no_save_area) ? message::no_saving_here : "";
        case FieldButton::missions:
            return locked ? message::missions_open_later : "";
        case FieldButton::world_map:
            if (get(app, saved::world_map_unlocked)) return "";
            return get(app, saved::story_flags[kMapLockedFlag]) ? message::no_world_map_now
                                                                : message::world_map_opens_later;
        case FieldButton::shoes:
        case FieldButton::bag:
            return "";
    }
    return "";
}

bool is_button_active(GameLib& app, FieldButton button) {
    if (!locked_button_message(app, button).empty()) return true;  // a press shows the message
    switch (button) {
        case FieldButton::menu:
            return Bridge::has_screen(app, EPrefab::Menu00_TOP);
        case FieldButton::save:
            return Bridge::has_screen(app, EPrefab::MenuSystemTab);
        case FieldButton::missions:
            return Bridge::has_screen(app, EPrefab::Menu06_Trophy);
        case FieldButton::world_map:
            return Bridge::has_screen(app, EPrefab::Game01_Walk);
        case FieldButton::shoes:
            return can_change_shoes(app);
        case FieldButton::bag:
            return is_bag_full(app);
    }
    return false;
}

bool has_menu_bar_cursor(const GameLib& app) {
    return app.menu_open_flg && app.hard_key_idx == kBarLayout;
}

bool handle_pace_key(GameLib& app) {
    const bool is_pressed =
        app.joyTrg & kBufferedPaceKey || IsButtonDownSoftKey(app, soft_key::change_pace);
    if (!can_change_shoes(app) || !is_pressed) return false;
    if (get(app, saved::field_menu_locked)) return true;
    play_click_sound(app);
    if (app.menu_open_flg) {
        request_shoe_choice(app);
    } else {
        set(app, saved::dash_on, !get(app, saved::dash_on));
    }
    return true;
}

bool FieldMenuCtrl(GameLib& app) {
    if (Bridge::IsActive(app)) return true;
    app.sys->shared_data.key_spr_not_draw = 0;
    const bool cursor_moves = update_key_cursor(app);
    if (app.menu_open_flg && !cursor_moves && (is_party_walking(app) || is_finger_outside_bar(app)))
        close_menu_bar(app);
    if (handle_pace_key(app)) return true;
    if (is_party_walking(app)) return false;
    if (handle_buttons(app) || cursor_moves) return true;
    // The last scene may have finished a quest. Count them again once taps make the party walk.
    if (app.ply_next_pos_wait == 0) quest_clear_reset(app);
    return false;
}

void TopMenuDataInit(GameLib& app) {
    set(app, menu_opened, 1);
    app.mnuFlg = kTopMenuOpen;
    app.sftKeyChg = app.sftKeyChg2 = soft_key_label::none;
    app.genCnt = 0;
    store_position_for_menu(app);
    app.show_chr = 0;
    app.player_max = static_cast<std::int8_t>(player_num_get(app));
    app.menuBackFadeTime = kFadeFrames;
    app.jidou_muki = -1;
    close_bar_for_screen(app);
    app.sys->shared_data.key_spr_not_draw = 1;
    cock_half_wait_init(app);
    ply_next_pos_init(app);
    MapNameEffectClear(app);
    SetChrUseZokuTbl(app);
    wep_work_err_chk(app);
}

void TopMenuEnd(GameLib& app) {
    app.sftKeyChg2 = soft_key_label::map;
    app.menu_left_at = app.sysTim;
    MapBloomOn(app);
    if (app.menu_open_flg) select_menu_button(app);
    ResetAtrSizePlayer(app);
}

}  // namespace seirinki
