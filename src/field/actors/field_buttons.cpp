#include "field/actors/field_buttons.h"

#include <cmath>

#include "activities/feature_unlocks.h"
#include "activities/mission_rewards.h"
#include "activities/sub_quests.h"
#include "activities/warps.h"
#include "effects/requests.h"
#include "field/actors/behaviour.h"
#include "field/actors/character_flags.h"
#include "field/actors/collisions.h"
#include "field/actors/current_ride.h"
#include "field/actors/directions.h"
#include "field/actors/drawing.h"
#include "field/actors/field_damage.h"
#include "field/actors/field_menu.h"
#include "field/actors/move_slots.h"
#include "field/actors/shoes.h"
#include "field/actors/tap_walk.h"
#include "field/actors/virtual_pad.h"
#include "field/actors/walking_tutorial.h"
#include "input/keys.h"
#include "input/touches.h"
#include "menu/engine/item_menu.h"
#include "menu/walk_mode.h"
#include "party/waiting_gear.h"
#include "render/buttons.h"
#include "render/clip.h"
#include "render/colours.h"
#include "render/patterns.h"
#include "render/text.h"
#include "render/windows.h"
#include "script/field_lock.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kLockIcon = 74;
constexpr int kEncounterBegins = 1, kBarAnimationFrames = 10;
constexpr int kNoKey = 0;
constexpr int kBarButtonSize = 72, kDimmed = 25;  ///< brightness of disabled buttons, in percent

/// A button on the open menu bar. x is relative to the left edge of the closed bar.
struct BarButton {
    FieldButton button;
    std::string_view name;
    int icon, x, y;
};
constexpr BarButton kButtons[] = {
    {FieldButton::world_map, "世界地図", 59, -78, 269},
    {FieldButton::save, "セーブ", 53, 6, 269},
    {FieldButton::missions, "ミッション", 55, -78, 349},
    {FieldButton::menu, "メニュー", 57, 6, 349},
};
constexpr const BarButton& kMenuButton = kButtons[3];
constexpr Box kToggleArea = {7, 287, kBarButtonSize, 50};  ///< opens the closed menu bar
constexpr int kCloseButtonX = 5, kCloseButtonY = 194;      ///< closes the open menu bar

/// The closed menu bar: how far it is below the position that `bar_origin_y` returns, its width and
/// height, and the height of the "bag is full" button below it.
constexpr int kBarOffset = 277, kBarWidth = 84, kBarHeight = 154, kBagButtonHeight = 92;

/// Returns the left edge of the closed menu bar. On a screen with round corners, the bar is further
/// away from the edge.
int bar_left_edge(const gameSystem& sys) { return sys.screen_ofx + (sys.kadomaruFlg ? 971 : 1044); }

/// Whether the closed menu bar covers an area of the map, given in pixels. `extra_top` is how far a
/// picture extends above that area.
bool bar_covers(const GameLib& app, int top, int x, int y, int width, int height,
                int extra_top = 0) {
    const int left = bar_left_edge(*app.sys), upper = top + kBarOffset;
    const Vec2 at = screen_position(app, x, y);
    const int screen_x = static_cast<int>(at.x), screen_y = static_cast<int>(at.y);
    return screen_x + width > left && screen_x < left + kBarWidth && screen_y + height > upper &&
           screen_y - extra_top < upper + kBarHeight;
}

/// Whether the menu bar hides the party's face. It may cover the feet.
bool bar_hides_party(const GameLib& app, int top) {
    return bar_covers(app, top, app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx], kCellSize,
                      kCellSize / 4);
}

/// Whether the menu bar covers a door. A tap on that door would press a button of the bar instead.
bool bar_hides_door(const GameLib& app, int top) {
    constexpr int kMaxDoorSize = 3 * kCellSize;  // wider warps are edges of the map
    for (int i = 0; i < app.worp_chr_cnt; ++i) {
        const int width = app.worp_atr_size_x[i], height = app.worp_atr_size_y[i];
        if (app.worp_flg[i] != 0 && width <= kMaxDoorSize && height <= kMaxDoorSize &&
            bar_covers(app, top, app.worp_x[i], app.worp_y[i], width, height))
            return true;
    }
    return false;
}

/// Whether the closed menu bar would hide a box or a character that stays in its place.
bool bar_hides_character(const GameLib& app, int top) {
    constexpr int kExtraTop = 28;
    for (int num = 0; num < app.eveChrCnt; ++num) {
        const bool is_stationary =
            num != app.plyIdx && app.gchr_move_type[num] == movement::stationary;
        if (!is_stationary || !is_present(app, num) || app.gchr_image_num[num] == 0) continue;
        if (bar_covers(app, top, app.gchr_x[num], app.gchr_y[num], kCellSize, kCellSize, kExtraTop))
            return true;
    }
    return false;
}

bool bar_hides_anything(const GameLib& app, int top) {
    return bar_hides_party(app, top) || bar_hides_character(app, top) || bar_hides_door(app, top);
}

/// Whether the "bag is full" button is shown. It is hidden while it would cover a door. If the view
/// has reached the edge of the map, it is also hidden while it would cover a character, because the
/// view can't scroll any further to uncover that character.
bool shows_full_bag_button(const GameLib& app) {
    if (!is_bag_full(app)) return false;
    if (app.menu_open_flg) return true;
    const int bag_button_top = app.sys->field_bar_top + kBagButtonHeight;
    const bool at_edge = screen_position(app, app.gchr_x[app.plyIdx], 0).x > kCentreX;
    return !bar_hides_door(app, bag_button_top) &&
           !(at_edge && bar_hides_anything(app, bag_button_top));
}

/// Returns how far the menu bar is open, from 0 to 1. The bar moves fastest while it is almost
/// open.
float open_fraction(const GameLib& app) {
    const int frames_left = app.menu_open_anime;
    const auto eased = [](int frame) {
        constexpr float kBase = 98;
        if (frame == 0) return 0.0F;
        return std::pow(kBase, static_cast<float>(frame) / kBarAnimationFrames) / kBase;
    };
    return app.menu_open_flg ? eased(kBarAnimationFrames - frames_left) : eased(frames_left);
}

constexpr int kOpenExtraHeight = 98;  ///< pixels by which the open menu bar is taller

/// Whether the party is in the upper right part of the screen because the view has reached the edge
/// of the map. The view can't scroll there, so whatever the menu bar covers stays covered.
bool is_party_in_corner(const GameLib& app) {
    const Vec2 party = screen_position(app, app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]);
    return party.x > kCentreX && party.y < kCanvasHeight / 2 - kCellSize;
}

/// Returns the value of `bar_origin_y` for the closed menu bar. Usually the bar is in the upper
/// corner, away from clicks that make the party walk, or below the airship's button. It only moves
/// lower if the party is in that corner and the bar would hide the party, a character or a door.
int closed_bar_origin_y(const GameLib& app) {
    constexpr int kMargin = 8, kLower = 90;
    const gameSystem& sys = *app.sys;
    if (IsAirShipWindowDrawChk(app)) return sys.screen_ofy;
    const int corner = kMargin - kBarOffset - sys.screen_ofy, lower = sys.screen_ofy + kLower;
    const bool covers = bar_hides_anything(app, corner);
    return covers && is_party_in_corner(app) && !bar_hides_party(app, lower) ? lower : corner;
}

/// Returns the vertical position that all parts of the menu bar are relative to. The closed bar is
/// `kBarOffset` pixels below it. The bar opens upwards if there is room for that, else downwards.
int bar_origin_y(const GameLib& app) {
    const int closed = app.sys->field_bar_top;
    return menu_bar_opens_down(app)
               ? closed + static_cast<int>(kOpenExtraHeight * open_fraction(app))
               : closed;
}

Box bar_area(const GameLib& app) {
    const float fraction = open_fraction(app);
    const int added_width = static_cast<int>(kBarWidth * fraction),
              added_height = static_cast<int>(kOpenExtraHeight * fraction);
    return {bar_left_edge(*app.sys) - added_width, bar_origin_y(app) + kBarOffset - added_height,
            kBarWidth + added_width, kBarHeight + added_height};
}

/// Returns the vertical position of a button's row, in pixels. While the menu bar opens downwards,
/// its two rows are swapped, so that the menu button stays in place: a player who presses there
/// wants the menu.
int button_row_y(const GameLib& app, const BarButton& button) {
    constexpr int kUpper = 269, kLower = 349;
    if (!menu_bar_opens_down(app)) return button.y;
    return button.y + static_cast<int>((kUpper + kLower - 2 * button.y) * open_fraction(app));
}

/// Returns the opacity of the menu bar in percent. The closed bar appears once the party has stood
/// still for a moment.
int get_top_field_menu_icon_alpha(const GameLib& app) {
    if (app.menu_open_flg) return 100;
    constexpr int kHiddenFrames = 20, kShownFrames = 40;
    const int idle_frames = app.cock_half_wait;
    int alpha = app.cock_draw_alpha;
    if (idle_frames < kHiddenFrames) alpha = 0;
    if (idle_frames >= kHiddenFrames && idle_frames < kShownFrames)
        alpha = alpha * (2 * idle_frames - kShownFrames) / kShownFrames;
    return get(app, saved::button_opacity) * alpha / 100;
}

/// Returns the key of a button, or `kNoKey` while the buttons don't react: while the menu bar
/// moves, while a message is shown, and for a moment after a battle. The battle's buttons were in
/// the same place, and the player may press them once too often.
int active_key(const GameLib& app, int key) {
    constexpr int kSlipDistance = 60;
    const Box area = menu_bar_area(app);
    const Point last_press = app.sys->buffered_input.overlay_press;
    const bool is_repeated_press = app.button_bar_cooldown > 0 &&
                                   last_press.x > area.x - kSlipDistance &&
                                   last_press.y < area.y + area.height + kSlipDistance;
    const bool is_active = app.menu_open_anime <= 0 && !app.dialogFlg && !is_repeated_press;
    return is_active ? key : kNoKey;
}

void draw_icon(GameLib& app, int icon, int x, int y, int alpha, int brightness = 100) {
    draw_ptn_sub2(app, icon, static_cast<float>(x), static_cast<float>(y),
                  {.alpha = alpha, .brightness = brightness});
}

/// Whether a button leads to something new: a reward, a finished quest or a gift.
bool has_news(const GameLib& app, FieldButton button) {
    if (get(app, saved::menu_locked)) return false;
    if (button == FieldButton::missions) return has_available_rewards(app);
    return button == FieldButton::menu && (SubQuestClearCheck(app) || has_free_shop_offer(app));
}

void draw_news_icon(GameLib& app, int x, int y, int alpha) {
    constexpr int kNewsIcon = 203;
    draw_icon(app, kNewsIcon, x + 48, y - 8, alpha);
}

void draw_button(GameLib& app, const BarButton& button, int alpha) {
    const bool usable = !get(app, saved::field_menu_locked) &&
                        locked_button_message(app, button.button).empty() &&
                        is_button_active(app, button.button);
    const int button_id = static_cast<int>(button.button);
    const bool is_selected = has_menu_bar_cursor(app) && app.hard_key_now == button_id;
    const int x = bar_left_edge(*app.sys) + button.x,
              y = bar_origin_y(app) + button_row_y(app, button);
    const int press_offset = draw_win_cur_area(
        app, x, y, kBarButtonSize, kBarButtonSize, is_selected ? kWindowCellLit : kWindowCell,
        active_key(app, KEY_DIR_0 + button_id),
        {.alpha = alpha, .brightness = usable || is_selected ? 100 : kDimmed});
    draw_icon(app, button.icon, x + 2 + press_offset, y + 2 + press_offset, alpha,
              usable ? 100 : kDimmed);
    if (!usable) draw_icon(app, kLockIcon, x + 2, y + 2, alpha * 80 / 100);
    if (usable && has_news(app, button.button)) draw_news_icon(app, x, y, alpha);
    if (button.button == FieldButton::menu) draw_key_hint(app, "Ｍ", "R3", x + 48, y + 50, alpha);
}

/// Draws the button for entering or leaving the cabin of the flying airship.
void AirShipWindowDraw(GameLib& app) {
    constexpr int kFrame = 153, kAirship = 247, kWhite = 0xffffff, kFontSize = 12;
    const gameSystem& sys = *app.sys;
    const int x = sys.screen_ofx + (sys.kadomaruFlg ? 952 : 1006), y = sys.screen_ofy + 14;
    const int alpha = get(app, saved::button_opacity) * app.cock_draw_alpha / 100;
    draw_icon(app, kFrame, x - 12, y - 8, alpha);
    const int press_offset =
        draw_win_cur_area(app, x, y, kBarButtonSize, kBarButtonSize, kWindowCell,
                          active_key(app, KEY_DIR_0 + kCabinKey), {.alpha = alpha});
    draw_icon(app, kAirship, x + 2 + press_offset, y + 2 + press_offset, alpha);
    const int font = setFont(app, kFontSize);
    setColor(app, kWhite);
    drawString_sub(app, get(app, saved::map) < 1 ? "船内へ" : "フィールドへ",
                   static_cast<float>(x + kBarButtonSize / 2 + press_offset),
                   static_cast<float>(y + 50 + press_offset), kCentred | kOutlined);
    setFont(app, font);
    draw_key_hint(app, "Ｐ", "L3", x + 48, y + 2, alpha);
}

/// Draws the button that opens or closes the menu bar.
void draw_toggle_button(GameLib& app, int alpha) {
    constexpr int kOpenIcon = 51, kCloseIcon = 52;
    const bool open = app.menu_open_flg;
    const int x = bar_left_edge(*app.sys) + (open ? kCloseButtonX : kToggleArea.x);
    const int y = bar_origin_y(app) + (open ? kCloseButtonY : kToggleArea.y);
    const int press_offset =
        draw_win_cur_area(app, x, y, kToggleArea.width, kToggleArea.height, kWindowCell,
                          active_key(app, KEY_DIR_SOFT2), {.alpha = alpha});
    draw_icon(app, open ? kCloseIcon : kOpenIcon, x + 2 + press_offset, y + 2 + press_offset,
              alpha);
    if (!open && !app.menu_open_anime && has_news(app, FieldButton::missions))
        draw_news_icon(app, x, y, alpha);
    draw_key_hint(app, "Ｃ", "Ｙ", x + 48, y + 28, alpha);
}

/// Draws a button outside the menu bar, with its own panel and label.
void draw_named_button(GameLib& app, FieldButton button, int x, int y, int icon,
                       std::string_view name, int font_size, int alpha) {
    constexpr int kPaleGold = 0xfff1c4;
    window_draw(app, x - 6, y - 2, 84, 84, kWindowPanel, {.alpha = alpha});
    const int press_offset =
        draw_win_cur_area(app, x, y, kBarButtonSize, kBarButtonSize, kWindowCell,
                          active_key(app, KEY_DIR_0 + static_cast<int>(button)), {.alpha = alpha});
    draw_icon(app, icon, x + 2 + press_offset, y + 2 + press_offset, alpha);
    const int font = setFont(app, font_size);
    setColor(app, kPaleGold, alpha * 255 / 100);
    drawString_sub(app, name, static_cast<float>(x + kBarButtonSize / 2 + press_offset),
                   static_cast<float>(y + 54 + press_offset), kCentred | kOutlined);
    setFont(app, font);
}

/// Draws the shoe button beside the open menu bar once the party has shoes to change into.
void draw_shoes_button(GameLib& app, int alpha) {
    constexpr int kBoots = 36, kFontSize = 12;
    constexpr std::string_view kKeyboardKey = "Ｒ", kGamepadButton = "Ｒ";
    const int x = bar_left_edge(*app.sys) - 162, y = bar_origin_y(app) + 349;
    draw_named_button(app, FieldButton::shoes, x, y, kBoots, equipped_shoes_name(app), kFontSize,
                      alpha);
    draw_key_hint(app, kKeyboardKey, kGamepadButton, x + 48, y + 2, alpha);
}

/// Draws the "bag is full" button below the menu bar. It opens the bag, so that the party can make
/// room for what it finds.
void draw_full_bag_button(GameLib& app, int alpha) {
    constexpr int kBackpack = 95, kFontSize = 14;
    constexpr std::string_view kKeyboardKey = "Ｘ", kGamepadButton = "Ｘ";
    const int x = bar_left_edge(*app.sys) + 6, y = bar_origin_y(app) + 438;
    draw_named_button(app, FieldButton::bag, x, y, kBackpack, "荷物整理", kFontSize, alpha);
    if (first_waiting_item(app)) draw_news_icon(app, x, y, alpha);
    draw_key_hint(app, kKeyboardKey, kGamepadButton, x - 4, y + 2, alpha);
}

/// Draws the button that switches between walking by taps and walking with the pad.
void FieldPadBtnDraw(GameLib& app, int alpha) {
    constexpr int kPadModeKey = 41, kTapIcon = 35, kPadIcon = 204;
    if (!app.key_pad_chg_draw) return;
    const int x = bar_left_edge(*app.sys) - 78, y = bar_origin_y(app) + 189;
    const int key = app.pad_chg_wait > 0 ? kNoKey : active_key(app, kPadModeKey);
    const int press_offset = draw_win_cur_area(app, x, y, kBarButtonSize, kBarButtonSize,
                                               kWindowCell, key, {.alpha = alpha});
    draw_icon(app, uses_pad(app) ? kPadIcon : kTapIcon, x + 2 + press_offset, y + 2 + press_offset,
              alpha);
}

/// Draws the name of the button under the cursor. It takes the place of the walking mode button,
/// which is only shown to players who use touch.
void draw_button_name(GameLib& app, const BarButton& button, int alpha) {
    constexpr int kPaleGold = 0xfff1c4, kFontSize = 15, kCentreOffset = -42, kTopOffset = 218;
    const bool has_room = has_menu_bar_cursor(app) && !app.key_pad_chg_draw;
    if (!has_room || app.hard_key_now != static_cast<int>(button.button)) return;
    const int font = setFont(app, kFontSize);
    setColor(app, kPaleGold, alpha * 255 / 100);
    drawString_sub(app, button.name, static_cast<float>(bar_left_edge(*app.sys) + kCentreOffset),
                   static_cast<float>(bar_origin_y(app) + kTopOffset), kCentred);
    setFont(app, font);
}

/// The closed menu bar is hidden while the party walks. Keeps its touch areas active nevertheless,
/// for a player who presses one of its buttons just after the bar has disappeared.
void keep_touch_areas(GameLib& app) {
    const int left = bar_left_edge(*app.sys), top = bar_origin_y(app);
    const int menu = active_key(app, KEY_DIR_0 + static_cast<int>(kMenuButton.button));
    if (menu == kNoKey) return;
    sys_key_req(app, menu, left + kMenuButton.x, top + kMenuButton.y, kBarButtonSize,
                kBarButtonSize);
    sys_key_req(app, KEY_DIR_SOFT2, left + kToggleArea.x, top + kToggleArea.y, kToggleArea.width,
                kToggleArea.height);
}

void draw_bar(GameLib& app) {
    const Box area = bar_area(app);
    const int alpha = get_top_field_menu_icon_alpha(app);
    if (alpha == 0) return keep_touch_areas(app);
    window_draw(app, area.x, area.y, area.width, area.height, kWindowPanel, {.alpha = alpha});
    const bool is_moving = app.menu_open_anime > 0;
    if (is_moving) {
        setClipPush(app);
        setClip(app, area.x, area.y, area.width, area.height);
    }
    draw_toggle_button(app, alpha);
    if (app.menu_open_flg) {
        FieldPadBtnDraw(app, alpha);
        if (!is_moving && can_change_shoes(app)) draw_shoes_button(app, alpha);
        for (const BarButton& button : kButtons) {
            draw_button(app, button, alpha);
            draw_button_name(app, button, alpha);
        }
    } else {
        draw_button(app, kMenuButton, alpha);
    }
    if (!is_moving && shows_full_bag_button(app)) draw_full_bag_button(app, alpha);
    if (is_moving) setClipPop(app);
}

bool can_show_menu_bar(const GameLib& app) {
    return !app.mnuFlg && !get(app, saved::field_menu_locked) && !app.efe_wait_pha;
}

/// Whether the menu bar is shown. The closed bar is hidden while the party walks.
bool is_menu_bar_visible(const GameLib& app) {
    const bool is_walking = app.joy & kDirections || app.ply_next_pos_x != -1;
    return app.menu_open_flg || !is_walking;
}

/// Draws the button for the airship's cabin, if there is one. Taps on it don't make the party walk.
void update_cabin_button(GameLib& app) {
    constexpr int kLeft = 940, kWidth = 196, kHeight = 92;
    const bool is_shown = IsAirShipWindowDrawChk(app);
    const Box area =
        is_shown ? Box{app.sys->screen_ofx + kLeft, 0, kWidth, kHeight} : Box{0, 0, 0, 0};
    setTapMoveCancelArea(app, TapCancelArea::cabin_button, area);
    if (is_shown) AirShipWindowDraw(app);
}

void update_menu_bar(GameLib& app) {
    const bool is_visible = is_menu_bar_visible(app);
    // A hidden bar keeps its position, except below the button for the airship's cabin.
    if (is_visible || IsAirShipWindowDrawChk(app))
        app.sys->field_bar_top = closed_bar_origin_y(app);
    // Taps on the menu bar don't make the party walk. While the bar is hidden, a finger that steers
    // the party may move across its area.
    if (is_visible || !touch_posi_ctrl(app))
        setTapMoveCancelArea(app, TapCancelArea::menu_bar, menu_bar_area(app));
    if (is_visible) {
        draw_bar(app);
    } else {
        keep_touch_areas(app);
    }
}

}  // namespace

bool menu_bar_opens_down(const GameLib& app) {
    return app.sys->field_bar_top + kBarOffset < kOpenExtraHeight - app.sys->screen_ofy;
}

Box menu_bar_area(const GameLib& app) {
    constexpr int kShoesButtonWidth = 84;
    const int shoes_width = app.menu_open_flg && can_change_shoes(app) ? kShoesButtonWidth : 0;
    const int bag_height = shows_full_bag_button(app) ? kBagButtonHeight : 0;
    const Box bar = bar_area(app);
    return {bar.x - shoes_width, bar.y, bar.width + shoes_width, bar.height + bag_height};
}

bool IsAirShipWindowDrawChk(const GameLib& app) {
    if (is_in_cabin(app)) return true;
    return on_world_map(app) && current_ride(app) == Ride::airship;
}

void FieldBtnDraw(GameLib& app) {
    const bool is_hidden = app.sys->shared_data.key_spr_not_draw || app.mnuFlg || app.dialogFlg ||
                           app.gamPha != kPhaseField ||
                           app.encounter_transition_mode == kEncounterBegins;
    setTapMoveCancelArea(app, TapCancelArea::menu_bar);  // removes the area of the last frame
    if (is_hidden) return;
    if (is_scene_running(app)) {
        // In a few scenes, the player walks in order to catch a character.
        if (is_chase_running(app)) VirtualPadDraw(app);
        return;
    }
    draw_health(app);
    draw_walking_hint(app);
    draw_leader_hint(app);
    draw_running_hint(app);
    app.key_pad_chg_draw = !get(app, saved::is_using_buttons);
    VirtualPadDraw(app);
    update_cabin_button(app);
    if (can_show_menu_bar(app)) update_menu_bar(app);
    if (app.menu_open_anime > 0) --app.menu_open_anime;
    if (app.button_bar_cooldown > 0) --app.button_bar_cooldown;
}

}  // namespace seirinki
