#include "field/actors/field_buttons.h"

#include <cmath>

#include "effects/requests.h"
#include "features/mission_rewards.h"
#include "features/offers.h"
#include "features/sub_quests.h"
#include "features/warps.h"
#include "field/actors/behaviour.h"
#include "field/actors/bodies.h"
#include "field/actors/directions.h"
#include "field/actors/drawing.h"
#include "field/actors/field_menu.h"
#include "field/actors/first_steps.h"
#include "field/actors/health.h"
#include "field/actors/hits.h"
#include "field/actors/move_slots.h"
#include "field/actors/rides.h"
#include "field/actors/shoes.h"
#include "field/actors/virtual_pad.h"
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
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kLocked = 74;
constexpr int kEncounterBegins = 1, kButtonFrames = 10;
constexpr int kNoKey = 0;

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
constexpr Box kToggle = {7, 287, 72, 50};  ///< opens the closed menu bar

/// The closed menu bar: how far it is below the position that `top_edge` returns, its width and
/// height, and the height of the "bag is full" button below it.
constexpr int kBar = 277, kBarWide = 84, kBarHigh = 154, kBagHigh = 92;

int left_edge(const gameSystem& sys) { return sys.screen_ofx + (sys.kadomaruFlg ? 971 : 1044); }

/// Whether the closed menu bar covers an area of the map, given in pixels. `head` is how far a
/// picture extends above that area.
bool bar_covers(const GameLib& app, int top, int x, int y, int wide, int high, int head = 0) {
    const int left = left_edge(*app.sys), upper = top + kBar;
    const Vec2 at = on_screen(app, x, y);
    const int there_x = static_cast<int>(at.x), there_y = static_cast<int>(at.y);
    return there_x + wide > left && there_x < left + kBarWide && there_y + high > upper &&
           there_y - head < upper + kBarHigh;
}

/// Whether the menu bar hides the party's face. It may cover the feet.
bool hides_party(const GameLib& app, int top) {
    return bar_covers(app, top, app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx], kCell, kCell / 4);
}

/// Whether the menu bar covers a door. A tap on that door would press a button of the bar instead.
bool hides_door(const GameLib& app, int top) {
    constexpr int kWidest = 3 * kCell;  // wider warps are edges of the map
    for (int i = 0; i < app.worp_chr_cnt; ++i) {
        const int wide = app.worp_atr_size_x[i], high = app.worp_atr_size_y[i];
        if (app.worp_flg[i] != 0 && wide <= kWidest && high <= kWidest &&
            bar_covers(app, top, app.worp_x[i], app.worp_y[i], wide, high))
            return true;
    }
    return false;
}

/// Whether the closed menu bar would hide a box or a character that stays in its place.
bool hides_somebody(const GameLib& app, int top) {
    constexpr int kHead = 28;
    for (int num = 0; num < app.eveChrCnt; ++num) {
        const bool stays = num != app.plyIdx && app.gchr_move_type[num] == movement::stands;
        if (!stays || !gchr_chk_life(app, num) || has(app, num, flag::hidden) ||
            app.gchr_image_num[num] == 0)
            continue;
        if (bar_covers(app, top, app.gchr_x[num], app.gchr_y[num], kCell, kCell, kHead))
            return true;
    }
    return false;
}

bool is_in_the_way(const GameLib& app, int top) {
    return hides_party(app, top) || hides_somebody(app, top) || hides_door(app, top);
}

/// Whether the "bag is full" button is shown. It is hidden while it would cover a door. If the view
/// has reached the edge of the map, it is also hidden while it would cover a character, because the
/// view can't scroll any further to uncover that character.
bool shows_full_bag(const GameLib& app) {
    if (!bag_is_full(app) || app.menu_open_flg) return bag_is_full(app);
    const int as_far_down = app.sys->field_bar_top + kBagHigh;
    const bool at_edge = on_screen(app, app.gchr_x[app.plyIdx], 0).x > kMiddleX;
    return !hides_door(app, as_far_down) && !(at_edge && is_in_the_way(app, as_far_down));
}

/// Returns how far the menu bar is open, from 0 to 1. The bar moves fastest while it is almost
/// open.
float openness(const GameLib& app) {
    const int left = app.menu_open_anime;
    const auto eased = [](int t) {
        return t == 0 ? 0 : std::pow(98.0F, static_cast<float>(t) / kButtonFrames) / 98;
    };
    return app.menu_open_flg ? eased(kButtonFrames - left) : eased(left);
}

constexpr int kGrowsBy = 98;  ///< pixels by which the open menu bar is taller

/// Whether the party is in the upper right part of the screen because the view has reached the edge
/// of the map. The view can't scroll there, so whatever the menu bar covers stays covered.
bool in_corner_of_view(const GameLib& app) {
    const Vec2 party = on_screen(app, app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]);
    return party.x > kMiddleX && party.y < kPictureHeight / 2 - kCell;
}

/// Returns the value of `top_edge` for the closed menu bar. Usually the bar is in the upper corner,
/// away from clicks that make the party walk, or below the airship's button. It only moves lower if
/// the party is in that corner and the bar would hide the party, a character or a door.
int closed_top_edge(const GameLib& app) {
    constexpr int kMargin = 8, kLower = 90;
    const gameSystem& sys = *app.sys;
    if (IsAirShipWindowDrawChk(app)) return sys.screen_ofy;
    const int corner = kMargin - kBar - sys.screen_ofy, lower = sys.screen_ofy + kLower;
    const bool covers = is_in_the_way(app, corner);
    return covers && in_corner_of_view(app) && !hides_party(app, lower) ? lower : corner;
}

/// Returns the vertical position that all parts of the menu bar are relative to. The closed bar is
/// `kBar` pixels below it. The bar opens upwards if there is room for that, else downwards.
int top_edge(const GameLib& app) {
    const int closed = app.sys->field_bar_top;
    return bar_grows_down(app) ? closed + static_cast<int>(kGrowsBy * openness(app)) : closed;
}

Box bar_window(const GameLib& app) {
    const float open = openness(app);
    const int left = static_cast<int>(84 * open), up = static_cast<int>(kGrowsBy * open);
    return {left_edge(*app.sys) - left, top_edge(app) + kBar - up, 84 + left, 154 + up};
}

/// Returns the vertical position of a button's row, in pixels. While the menu bar opens downwards,
/// its two rows are swapped, so that the menu button stays in place: a player who presses there
/// wants the menu.
int row_of(const GameLib& app, const BarButton& drawn) {
    constexpr int kUpper = 269, kLower = 349;
    if (!bar_grows_down(app)) return drawn.y;
    return drawn.y + static_cast<int>((kUpper + kLower - 2 * drawn.y) * openness(app));
}

/// Returns the opacity of the menu bar in percent. The closed bar appears once the party has stood
/// still for a moment.
int get_top_field_menu_icon_alpha(const GameLib& app) {
    if (app.menu_open_flg) return 100;
    constexpr int kHidden = 20, kShown = 40;
    const int waited = app.cock_half_wait;
    int alpha = app.cock_draw_alpha;
    if (waited < kHidden) alpha = 0;
    if (waited >= kHidden && waited < kShown) alpha = alpha * (2 * waited - kShown) / kShown;
    return get(app, place::button_opacity) * alpha / 100;
}

/// Returns the key of a button, or `kNoKey` while the buttons don't react: while the menu bar
/// moves, while a message is shown, and for a moment after a battle. The battle's buttons were in
/// the same place, and the player may press them once too often.
int key_now(const GameLib& app, int key) {
    constexpr int kSlips = 60;
    const Box bar = field_bar_area(app);
    const Point last = app.sys->presses.read_at;
    const bool presses_on =
        app.buttons_rest > 0 && last.x > bar.x - kSlips && last.y < bar.y + bar.height + kSlips;
    return app.menu_open_anime > 0 || app.dialogFlg || presses_on ? kNoKey : key;
}

void draw_icon(GameLib& app, int icon, int x, int y, int alpha, bool bright) {
    draw_ptn_sub2(app, icon, static_cast<float>(x), static_cast<float>(y),
                  {.alpha = alpha, .light = bright ? 100 : 25});
}

/// Whether a button leads to something new: a reward, a finished quest or a gift.
bool has_news(const GameLib& app, FieldButton button) {
    if (get(app, place::menu_locked)) return false;
    if (button == FieldButton::missions) return rewards_wait(app);
    return button == FieldButton::menu && (SubQuestClearCheck(app) || shop_gives(app));
}

void draw_news(GameLib& app, int x, int y, int alpha) {
    constexpr int kNews = 203;
    draw_icon(app, kNews, x + 48, y - 8, alpha, true);
}

void draw_button(GameLib& app, const BarButton& drawn, int alpha) {
    const bool usable = !get(app, place::field_menu_locked) && refusal(app, drawn.button).empty() &&
                        answers(app, drawn.button);
    const int number = static_cast<int>(drawn.button);
    const bool lit = bar_has_cursor(app) && app.hard_key_now == number;
    const int x = left_edge(*app.sys) + drawn.x, y = top_edge(app) + row_of(app, drawn);
    const int sunk = draw_win_cur_area(app, x, y, 72, 72, lit ? kWindowCellLit : kWindowCell,
                                       key_now(app, KEY_DIR_0 + number),
                                       {.alpha = alpha, .light = usable || lit ? 100 : 25});
    draw_icon(app, drawn.icon, x + 2 + sunk, y + 2 + sunk, alpha, usable);
    if (!usable) draw_icon(app, kLocked, x + 2, y + 2, alpha * 80 / 100, true);
    if (usable && has_news(app, drawn.button)) draw_news(app, x, y, alpha);
    if (drawn.button == FieldButton::menu) draw_key_letter(app, "Ｍ", "R3", x + 48, y + 50, alpha);
}

/// Draws the button for entering or leaving the cabin of the flying airship.
void AirShipWindowDraw(GameLib& app) {
    constexpr int kFrame = 153, kAirship = 247, kWhite = 0xffffff, kSize = 12;
    const gameSystem& sys = *app.sys;
    const int x = sys.screen_ofx + (sys.kadomaruFlg ? 952 : 1006), y = sys.screen_ofy + 14;
    const int alpha = get(app, place::button_opacity) * app.cock_draw_alpha / 100;
    draw_icon(app, kFrame, x - 12, y - 8, alpha, true);
    const int sunk = draw_win_cur_area(app, x, y, 72, 72, kWindowCell,
                                       key_now(app, KEY_DIR_0 + kCabinKey), {.alpha = alpha});
    draw_icon(app, kAirship, x + 2 + sunk, y + 2 + sunk, alpha, true);
    const int font = setFont(app, kSize);
    setColor(app, kWhite);
    drawString_sub(app, get(app, place::map) < 1 ? "船内へ" : "フィールドへ",
                   static_cast<float>(x + 36 + sunk), static_cast<float>(y + 50 + sunk),
                   kCentred | kOutlined);
    setFont(app, font);
    draw_key_letter(app, "Ｐ", "L3", x + 48, y + 2, alpha);
}

/// Draws the button that opens or closes the menu bar.
void draw_toggle(GameLib& app, int alpha) {
    constexpr int kOpen = 51, kClose = 52;
    const bool open = app.menu_open_flg;
    const int x = left_edge(*app.sys) + (open ? 5 : kToggle.x);
    const int y = top_edge(app) + (open ? 194 : kToggle.y);
    const int sunk = draw_win_cur_area(app, x, y, kToggle.width, kToggle.height, kWindowCell,
                                       key_now(app, KEY_DIR_SOFT2), {.alpha = alpha});
    draw_icon(app, open ? kClose : kOpen, x + 2 + sunk, y + 2 + sunk, alpha, true);
    if (!open && !app.menu_open_anime && has_news(app, FieldButton::missions))
        draw_news(app, x, y, alpha);
    draw_key_letter(app, "Ｃ", "Ｙ", x + 48, y + 28, alpha);
}

/// Draws a button outside the menu bar, with its own panel and label.
void draw_named_button(GameLib& app, FieldButton button, int x, int y, int icon,
                       std::string_view name, int size, int alpha) {
    constexpr int kPaleGold = 0xfff1c4;
    window_draw(app, x - 6, y - 2, 84, 84, kWindowPanel, {.alpha = alpha});
    const int sunk =
        draw_win_cur_area(app, x, y, 72, 72, kWindowCell,
                          key_now(app, KEY_DIR_0 + static_cast<int>(button)), {.alpha = alpha});
    draw_icon(app, icon, x + 2 + sunk, y + 2 + sunk, alpha, true);
    const int font = setFont(app, size);
    setColor(app, kPaleGold, alpha * 255 / 100);
    drawString_sub(app, name, static_cast<float>(x + 36 + sunk), static_cast<float>(y + 54 + sunk),
                   kCentred | kOutlined);
    setFont(app, font);
}

/// Draws the shoe button beside the open menu bar once the party has shoes to change into.
void draw_shoes(GameLib& app, int alpha) {
    constexpr int kBoots = 36;
    const int x = left_edge(*app.sys) - 162, y = top_edge(app) + 349;
    draw_named_button(app, FieldButton::shoes, x, y, kBoots, worn_shoes(app), 12, alpha);
    draw_key_letter(app, "Ｒ", "Ｒ", x + 48, y + 2, alpha);
}

/// Draws the "bag is full" button below the menu bar. It opens the bag, so that the party can make
/// room for what it finds.
void draw_full_bag(GameLib& app, int alpha) {
    constexpr int kBackpack = 95;
    const int x = left_edge(*app.sys) + 6, y = top_edge(app) + 438;
    draw_named_button(app, FieldButton::bag, x, y, kBackpack, "荷物整理", 14, alpha);
    if (waiting_item(app)) draw_news(app, x, y, alpha);
    draw_key_letter(app, "Ｘ", "Ｘ", x - 4, y + 2, alpha);
}

/// Draws the button that switches between walking by taps and walking with the pad.
void FieldPadBtnDraw(GameLib& app, int alpha) {
    constexpr int kKey = 41, kByTaps = 35, kByPad = 204;
    if (!app.key_pad_chg_draw) return;
    const int x = left_edge(*app.sys) - 78, y = top_edge(app) + 189;
    const int key = app.pad_chg_wait > 0 ? kNoKey : key_now(app, kKey);
    const int sunk = draw_win_cur_area(app, x, y, 72, 72, kWindowCell, key, {.alpha = alpha});
    const bool by_pad = get(app, place::option_move_mode) >= kFirstPadMode;
    draw_icon(app, by_pad ? kByPad : kByTaps, x + 2 + sunk, y + 2 + sunk, alpha, true);
}

/// Draws the name of the button under the cursor. It takes the place of the walking mode button,
/// which is only shown to players who use touch.
void draw_name(GameLib& app, const BarButton& button, int alpha) {
    constexpr int kPaleGold = 0xfff1c4, kSize = 15, kMiddle = -42, kTop = 218;
    const bool free = bar_has_cursor(app) && !app.key_pad_chg_draw;
    if (!free || app.hard_key_now != static_cast<int>(button.button)) return;
    const int font = setFont(app, kSize);
    setColor(app, kPaleGold, alpha * 255 / 100);
    drawString_sub(app, button.name, static_cast<float>(left_edge(*app.sys) + kMiddle),
                   static_cast<float>(top_edge(app) + kTop), kCentred);
    setFont(app, font);
}

/// The closed menu bar is hidden while the party walks. Keeps its touch areas active nevertheless,
/// for a player who presses one of its buttons just after the bar has disappeared.
void keep_keys(GameLib& app) {
    const int left = left_edge(*app.sys), top = top_edge(app);
    const int menu = key_now(app, KEY_DIR_0 + static_cast<int>(kMenuButton.button));
    if (menu == kNoKey) return;
    sys_key_req(app, menu, left + kMenuButton.x, top + kMenuButton.y, 72, 72);
    sys_key_req(app, KEY_DIR_SOFT2, left + kToggle.x, top + kToggle.y, kToggle.width,
                kToggle.height);
}

void draw_bar(GameLib& app) {
    const Box area = bar_window(app);
    const int alpha = get_top_field_menu_icon_alpha(app);
    if (alpha == 0) return keep_keys(app);
    window_draw(app, area.x, area.y, area.width, area.height, kWindowPanel, {.alpha = alpha});
    const bool moves = app.menu_open_anime > 0;
    if (moves) {
        setClipPush(app);
        setClip(app, area.x, area.y, area.width, area.height);
    }
    draw_toggle(app, alpha);
    if (app.menu_open_flg) {
        FieldPadBtnDraw(app, alpha);
        if (!moves && has_shoes(app)) draw_shoes(app, alpha);
        for (const BarButton& button : kButtons) {
            draw_button(app, button, alpha);
            draw_name(app, button, alpha);
        }
    } else {
        draw_button(app, kMenuButton, alpha);
    }
    if (!moves && shows_full_bag(app)) draw_full_bag(app, alpha);
    if (moves) setClipPop(app);
}

void setTapMoveCancelArea(GameLib& app, const Box& area, std::size_t number = 0) {
    gameSystem& sys = *app.sys;
    sys.tapCancelAreaX[number] = area.x + static_cast<int>(sys.draw_ofx);
    sys.tapCancelAreaY[number] = area.y + static_cast<int>(sys.draw_ofy);
    sys.tapCancelAreaW[number] = area.width;
    sys.tapCancelAreaH[number] = area.height;
}

bool has_bar(const GameLib& app) {
    return !app.mnuFlg && !get(app, place::field_menu_locked) && !app.efe_wait_pha;
}

/// Whether the menu bar is shown. The closed bar is hidden while the party walks.
bool bar_shown(const GameLib& app) {
    const bool walks = app.joy & kDirections || app.ply_next_pos_x != -1;
    return app.menu_open_flg || !walks;
}

}  // namespace

bool bar_grows_down(const GameLib& app) {
    return app.sys->field_bar_top + kBar < kGrowsBy - app.sys->screen_ofy;
}

Box field_bar_area(const GameLib& app) {
    constexpr int kShoes = 84;
    const int more = app.menu_open_flg && has_shoes(app) ? kShoes : 0;
    const int below = shows_full_bag(app) ? kBagHigh : 0;
    const Box bar = bar_window(app);
    return {bar.x - more, bar.y, bar.width + more, bar.height + below};
}

bool IsAirShipWindowDrawChk(const GameLib& app) {
    if (in_cabin(app)) return true;
    return on_world_map(app) && ride_of(app) == Ride::airship;
}

void FieldBtnDraw(GameLib& app) {
    const bool covered = app.sys->shared_data.key_spr_not_draw || app.mnuFlg || app.dialogFlg ||
                         app.gamPha != kPhaseField || app.map_effect_mode == kEncounterBegins;
    setTapMoveCancelArea(app, {0, 0, 0, 0});
    if (covered) return;
    if (scene_runs(app)) {
        if (party_chases(app)) VirtualPadDraw(app);
        return;
    }
    draw_health(app);
    tell_how_to_walk(app);
    tell_who_leads(app);
    tell_how_to_run(app);
    app.key_pad_chg_draw = !get(app, place::keys_in_use);
    VirtualPadDraw(app);
    const bool flies = IsAirShipWindowDrawChk(app);
    setTapMoveCancelArea(app, flies ? Box{app.sys->screen_ofx + 940, 0, 196, 92} : Box{0, 0, 0, 0},
                         4);
    if (flies) AirShipWindowDraw(app);
    if (has_bar(app)) {
        const bool shown = bar_shown(app);
        if (shown || flies) app.sys->field_bar_top = closed_top_edge(app);
        // Taps on the menu bar don't make the party walk. While the bar is hidden, a finger that
        // steers the party may move across its area.
        if (shown || !touch_posi_ctrl(app)) setTapMoveCancelArea(app, field_bar_area(app));
        shown ? draw_bar(app) : keep_keys(app);
    }
    if (app.menu_open_anime > 0) --app.menu_open_anime;
    if (app.buttons_rest > 0) --app.buttons_rest;
}

}  // namespace seirinki
