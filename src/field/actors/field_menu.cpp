#include "field/actors/field_menu.h"

#include <utility>

#include "data/tables/key_layouts.h"
#include "effects/map_look.h"
#include "features/warps.h"
#include "field/actors/character_table.h"
#include "field/actors/events.h"
#include "field/actors/field_buttons.h"
#include "field/actors/shoes.h"
#include "field/actors/tap_walk.h"
#include "field/map/map_names.h"
#include "field/map/mini_map.h"
#include "input/buttons.h"
#include "input/cursor.h"
#include "input/keys.h"
#include "input/masks.h"
#include "input/pad.h"
#include "menu/cockpit.h"
#include "menu/engine/item_menu.h"
#include "menu/message_box.h"
#include "party/elements.h"
#include "party/gear.h"
#include "party/party.h"
#include "party/roster.h"
#include "platform/records.h"
#include "platform/sound.h"
#include "say/field.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

using XdGUI::EPrefab;
using XdGUI::ETransition;
namespace Bridge = XdGUI::Bridge;

constexpr int kBarFrames = 10, kFadeFrames = 8, kFadeSpeed = 10;
constexpr int kBarLayout = 16;  ///< the menu bar's layout in `hard_key_tbl`

std::int64_t key_of(FieldButton button) { return key_bits(KEY_DIR_0 + static_cast<int>(button)); }

void click(GameLib& app) { snd_req_sub(app, sound::confirm, kChannelEffect); }

void refuse_with(GameLib& app, std::string_view message) {
    click(app);
    dialog(app, message);
}

// The menu bar

void close_bar(GameLib& app) {
    app.menu_open_flg = false;
    app.menu_open_anime = kBarFrames;
    sys_key_req_init(app);
}

/// Closes the menu bar when a screen opens. The bar stays open only if the player has chosen that
/// in the options and the bar has no cursor. A cursor would keep the party from walking afterwards.
void leave_bar(GameLib& app) {
    if (!get(app, place::option_keep_menu_bar) || bar_has_cursor(app)) app.menu_open_flg = false;
}

void look_at(GameLib& app, int column, int row) {
    app.hard_key_x = static_cast<std::int8_t>(column);
    app.hard_key_y = static_cast<std::int8_t>(row);
    app.hard_key_now = static_cast<std::int16_t>(GDAT::hard_key_tbl[kBarLayout][row][column]);
}

/// Opens the menu bar. If the player opens it by touch, it has no cursor, even if the player uses
/// keys afterwards, because those keys are meant for walking.
void open_bar(GameLib& app, bool by_button) {
    const bool by_keys = by_button || get(app, place::keys_in_use);
    app.hard_key_idx = static_cast<std::int8_t>(by_keys ? kBarLayout : 0);
    app.menu_open_flg = true;
    app.menu_open_anime = kBarFrames;
    app.cock_draw_alpha = 100;
    look_at(app, 1, 1);
}

bool toggle_bar(GameLib& app) {
    const bool button = IsButtonDownSoftKey(app, soft_key::toggle_bar) ||
                        app.joyTrg & kEarlyBarKey ||
                        (app.menu_open_flg && IsButtonDownSoftKey(app, soft_key::close_bar));
    if (!button && !(app.joy & kSoft2)) return false;
    if (!button && !(app.joyTrg & kSoft2)) return true;
    if (get(app, place::field_menu_locked)) return true;
    app.pad_chg_wait = 5;
    ply_next_pos_init(app);
    click(app);
    app.menu_open_flg ? close_bar(app) : open_bar(app, button);
    return true;
}

/// Lets keys and gamepads move the cursor over the two rows of the open menu bar and press the
/// selected button. Returns true while a direction is held. If a finger touches the screen, for
/// example the on-screen pad, the player wants to walk, so the cursor doesn't move.
bool run_key_cursor(GameLib& app) {
    if (!bar_has_cursor(app) || app.sys->came_down().there()) return false;
    const auto along = [&](int place, std::int64_t back, std::int64_t on) {
        const int step = app.joyCnt & back ? -1 : app.joyCnt & on ? 1 : 0;
        return next_place(place, step, 2, only_held(app));
    };
    const bool turned = bar_grows_down(app);
    const int column = along(app.hard_key_x, kLeft, kRight),
              row = along(app.hard_key_y, turned ? kDown : kUp, turned ? kUp : kDown);
    if (column != app.hard_key_x || row != app.hard_key_y) {
        snd_req_sub(app, sound::cursor, kChannelEffect);
        look_at(app, column, row);
    }
    if (app.joyTrg & kSelect) {
        const std::int64_t key = key_of(static_cast<FieldButton>(app.hard_key_now));
        app.joyTrg = (app.joyTrg & ~kSelect) | key;
        app.joy |= key;
    }
    return (app.joy & kDirections) != 0;
}

/// Whether a finger touches the screen outside the open menu bar, which closes the bar.
bool finger_elsewhere(const GameLib& app) {
    const gameSystem& sys = *app.sys;
    const Point at{sys.touch_pos_x[sys.guide], sys.touch_pos_y[sys.guide]};
    // Touch positions are relative to the edge of the window, drawings to the edge of its middle
    // part.
    Box bar = field_bar_area(app);
    bar.x += static_cast<int>(sys.draw_ofx);
    bar.y += static_cast<int>(sys.draw_ofy);
    return at.there() && !bar.touches(at);
}

// What the buttons do

/// Whether the menu was ever opened. Scenes check this.
constexpr Place menu_opened = place::save_byte(6460);

void TopMenuInit(GameLib& app) {
    Bridge::SetFadeSpeed(app, kFadeSpeed);
    Bridge::XdGUIBegin(
        app, {.screen = EPrefab::Menu00_TOP, .layer = 0, .trans = ETransition::FadeLayer});
    TopMenuDataInit(app);
}

/// Fades out the field behind a screen that opens over it.
void step_back(GameLib& app, MenuState behind) {
    app.mnuFlg = behind;
    app.back_fade_flg = 1;
    app.menuFadeTime = app.menuFadeTime2 = kFadeFrames;
    app.sftKeyChg = 2;
    app.sftKeyChg2 = 0;
    app.sys->shared_data.key_spr_not_draw = 1;
    ply_next_pos_init(app);
    MapNameEffectClear(app);
    leave_bar(app);
}

void open_over_field(GameLib& app, const XdGUI::Opening& screen) {
    Bridge::SetFadeSpeed(app, kFadeSpeed);
    Bridge::XdGUIBegin(app, screen);
    step_back(app, kScreenOverField);
}

/// Stores the position from which the game continues if the player saves in the menu.
void note_menu_place(GameLib& app) {
    const auto leader = app.plyIdx;
    set(app, place::field_menu_open, 1);
    set(app, place::player_x, app.gchr_object_x[leader]);
    set(app, place::player_y, app.gchr_object_y[leader]);
    set(app, place::player_start_facing, app.gchr_muki[leader]);
}

void FieldMenuSaveInit(GameLib& app) {
    constexpr int kSaveFromField = 6;
    note_menu_place(app);
    open_over_field(app, {.screen = EPrefab::MenuSystemTab,
                          .layer = 4,
                          .phase = kSaveFromField,
                          .trans = ETransition::FadeLayer});
    cock_half_wait_init(app);
    sys_key_req_init(app);
}

void open_world_map(GameLib& app) {
    constexpr int kTabsOfTheirOwn = -1;
    open_over_field(app, {.screen = EPrefab::Game01_Walk,
                          .layer = 0,
                          .phase = kTabsOfTheirOwn,
                          .trans = ETransition::FadeLayer});
    app.bk_gamPha = std::exchange(app.gamPha, kPhaseFieldMenu);
}

void open_missions(GameLib& app) {
    constexpr int kMissionTabs = 19;
    Bridge::XdGUIStack(app, {.screen = EPrefab::Menu_ComTab,
                             .layer = 1,
                             .phase = kMissionTabs,
                             .cname = "Menu06_Trophy_Tab"});
    open_over_field(app, {.screen = EPrefab::Menu06_Trophy,
                          .layer = 0,
                          .phase = -1,
                          .trans = ETransition::FadeLayer});
    app.bk_gamPha = std::exchange(app.gamPha, kPhaseFieldMenu);
}

/// Starts the event in which the player chooses the shoes to wear.
void change_shoes(GameLib& app) {
    leave_bar(app);
    request_event(app, event_kind::shoes);
}

void press(GameLib& app, FieldButton button) {
    if (get(app, place::field_menu_locked) || !answers(app, button)) return;
    if (const auto reason = refusal(app, button); !reason.empty()) return refuse_with(app, reason);
    click(app);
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
            return change_shoes(app);
        case FieldButton::bag:
            step_back(app, kEngineMenuOpen);
            return menu_item_init(app);
    }
}

/// Handles one button, which acts when it is released. Returns true while the button is held or
/// used, so that the party does nothing else.
bool hear(GameLib& app, FieldButton button) {
    std::int64_t key = key_of(button);
    if (button == FieldButton::menu) key |= kSoft1;  // the device's menu key
    const bool map = button == FieldButton::world_map && !app.menu_open_flg &&
                     IsButtonDownSoftKey(app, soft_key::world_map);
    const bool bag = button == FieldButton::bag && answers(app, button) &&
                     Input_GetButtonDown(app, Button::west);
    const bool pad = map || bag;
    if (pad) {  // use the gamepad's cursor at once in the list that opens
        app.sys->gpad_btn_on_cnt = kButtonsInUse;
        xplay_ctrl(app);
    }
    const bool chosen = app.joyTrg & key || pad;
    if (chosen) press(app, button);
    return chosen || app.joy & key;
}

/// Switches the mini map to the next larger size, or from the largest to the smallest.
bool change_mini_map(GameLib& app) {
    constexpr int kPicture = 60;
    const std::int64_t key = key_bits(KEY_DIR_0 + kMiniMapKey);
    if (!(app.joyTrg & key) && !IsButtonDownSoftKey(app, soft_key::mini_map)) return app.joy & key;
    if (app.map_size_x == 0 || app.sys->shared_data.all_img[kPicture] == -1) return true;
    click(app);
    const int size = get(app, place::mini_map_size) + 1;
    set(app, place::mini_map_size, size > largest_mini_map(app) || app.isMini44DrawArea ? 1 : size);
    store_system_record(app);
    return true;
}

/// Handles the button for switching between the airship and its cabin.
bool change_cabin(GameLib& app) {
    const bool button = Input_GetButtonDown(app, Button::left_stick);
    const std::int64_t key = key_bits(KEY_DIR_0 + kCabinKey);
    if (!IsAirShipWindowDrawChk(app) || !(button || app.joy & key)) return false;
    if (!button && !(app.joyTrg & key)) return true;
    click(app);
    request_warp(app, WarpTo::cabin);
    return true;
}

bool walks(const GameLib& app) {
    return app.movKey || app.ply_next_pos_x != -1 || app.ply_next_pos_y != -1;
}

}  // namespace

std::string_view refusal(const GameLib& app, FieldButton button) {
    constexpr int kMapClosed = 108;  // story flag: the map is locked for a while
    const bool locked = get(app, place::menu_locked) != 0;
    switch (button) {
        case FieldButton::menu:
            return locked ? say::menu_opens_later : "";
        case FieldButton::save:
            if (locked) return say::saving_opens_later;
            return get(app, place::no_save_area) ? say::no_saving_here : "";
        case FieldButton::missions:
            return locked ? say::missions_open_later : "";
        case FieldButton::world_map:
            if (get(app, place::world_map_known)) return "";
            return get(app, place::story_bits[kMapClosed]) ? say::no_world_map_now
                                                           : say::world_map_opens_later;
        case FieldButton::shoes:
        case FieldButton::bag:
            return "";
    }
    return "";
}

bool answers(GameLib& app, FieldButton button) {
    if (!refusal(app, button).empty()) return true;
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
            return has_shoes(app);
        case FieldButton::bag:
            return bag_is_full(app);
    }
    return false;
}

bool bar_has_cursor(const GameLib& app) {
    return app.menu_open_flg && app.hard_key_idx == kBarLayout;
}

bool change_pace(GameLib& app) {
    const bool asks = app.joyTrg & kEarlyPaceKey || IsButtonDownSoftKey(app, soft_key::change_pace);
    if (!has_shoes(app) || !asks) return false;
    if (get(app, place::field_menu_locked)) return true;
    click(app);
    if (app.menu_open_flg) {
        change_shoes(app);
    } else {
        set(app, place::dash_on, !get(app, place::dash_on));
    }
    return true;
}

bool FieldMenuCtrl(GameLib& app) {
    if (Bridge::IsActive(app)) return true;
    app.sys->shared_data.key_spr_not_draw = 0;
    const bool cursor_moves = run_key_cursor(app);
    if (app.menu_open_flg && !cursor_moves && (walks(app) || finger_elsewhere(app))) close_bar(app);
    if (change_pace(app)) return true;
    if (walks(app)) return false;
    using enum FieldButton;
    if (hear(app, menu) || toggle_bar(app)) return true;
    for (const FieldButton button : {save, world_map, missions, shoes, bag}) {
        if (hear(app, button)) return true;
    }
    if (change_cabin(app) || change_mini_map(app) || cursor_moves) return true;
    if (app.ply_next_pos_wait == 0) quest_clear_reset(app);
    return false;
}

void TopMenuDataInit(GameLib& app) {
    set(app, menu_opened, 1);
    app.mnuFlg = kTopMenuOpen;
    app.sftKeyChg = app.sftKeyChg2 = 0;
    app.genCnt = 0;
    note_menu_place(app);
    app.show_chr = 0;
    app.player_max = static_cast<std::int8_t>(player_num_get(app));
    app.menuBackFadeTime = kFadeFrames;
    app.jidou_muki = -1;
    leave_bar(app);
    app.sys->shared_data.key_spr_not_draw = 1;
    cock_half_wait_init(app);
    ply_next_pos_init(app);
    MapNameEffectClear(app);
    SetChrUseZokuTbl(app);
    wep_work_err_chk(app);
}

void TopMenuEnd(GameLib& app) {
    app.sftKeyChg2 = 4;
    app.left_menu_at = app.sysTim;
    MapBloomOn(app);
    if (app.menu_open_flg) look_at(app, 1, 1);
    ResetAtrSizePlayer(app);
}

}  // namespace seirinki
