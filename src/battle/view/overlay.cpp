#include "battle/view/overlay.h"

#include <array>
#include <span>
#include <string_view>

#include "battle/commands/phase_history.h"
#include "battle/flow/after_action_phase.h"
#include "battle/flow/battle_series.h"
#include "battle/flow/phases.h"
#include "battle/keys.h"
#include "battle/view/inspected_enemy.h"
#include "battle/view/target_panel.h"
#include "battle/view/victory.h"
#include "data/tables/battle_commands.h"
#include "data/texts/interface.h"
#include "messages/battle.h"
#include "render/buttons.h"
#include "render/patterns.h"
#include "render/pulses.h"
#include "render/windows.h"
#include "state/game_system.h"
#include "state/message_flags.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Texts that wait for a tap anywhere.
constexpr int kTapToContinueFlags = message_flag::speech | message_flag::stolen_item;

/// Whether the player can currently end automatic battle.
bool can_stop_auto_battle(const GameLib& app) {
    const bool shows_theft_message = app.btl_pha == battle_phase::after_action &&
                                     app.moji_time > 0 &&
                                     app.steal_msg_idx != app.steal_msg_draw_idx;
    return app.btl_auto_flg && app.btl_auto_flg_keep && !app.battle_end_flg &&
           !(app.btl_moji_flg & kTapToContinueFlags) && !shows_theft_message &&
           app.btlPhaEndChk != after_action_step::chest_contents;
}

/// Draws a round button with its label below. The button pulses while the player uses keys.
void draw_command_button(GameLib& app, const Point2& at, int key, int icon, int label) {
    constexpr float kPulseSeconds = 1, kLabelTop = 56, kLabelZoom = 50;
    const bool uses_keys = get(app, saved::is_using_buttons);
    const int zoom = uses_keys ? ping_pong_num_getT(app, 105, 95, kPulseSeconds) : 100;
    const int brightness = uses_keys ? ping_pong_num_getT(app, 100, 60, kPulseSeconds) : 100;
    const int width = get_ptn_width(app, icon), height = get_ptn_height(app, icon);
    const float centring = static_cast<float>(100 - zoom) / 200;
    const float x = at.x + static_cast<float>(width) * centring;
    const float y = at.y + static_cast<float>(height) * centring;
    draw_ptn_sub2(app, icon, x, y, {.zoom = Vec2(zoom), .brightness = brightness});
    sys_key_req(app, key, static_cast<int>(at.x), static_cast<int>(at.y), width, height);
    draw_ptn_center(app, label, at.x + static_cast<float>(width) / 2, at.y + kLabelTop,
                    {.zoom = Vec2(kLabelZoom)});
}

void BtlAutoKaijyoButtonDraw(GameLib& app) {
    constexpr int kIcon = 38, kLabel = 787;
    if (!can_stop_auto_battle(app)) return;
    Point2 at = GDAT::command_str_tbl[get(app, saved::option_commands_left)];
    at.x -= static_cast<float>(app.sys->screen_ofx);
    draw_command_button(app, at, battle_key::stop_auto_battle, kIcon, kLabel);
}

void BtlEscapeAskDraw(GameLib& app) {
    const std::array<std::string_view, 2> question{message::leave_the_fight,
                                                   message::winnings_will_be_lost};
    // The second line is only for chains of battles, in which the party can lose what it has won so
    // far.
    const std::size_t lines = chain_battle_index(app) > 0 ? 2 : 1;
    const std::array<std::string_view, 2> answers{GDAT::esc_ask_str[0], GDAT::esc_ask_str[1]};
    constexpr int kX = 5, kY = 220;
    sel_window_draw_sub(app, kX, kY,
                        {.lines = std::span(question).first(lines),
                         .answers = answers,
                         .unavailable = {},
                         .selected = app.genFlg & 1,
                         .first_key = battle_key::first_escape_answer});
}

/// Lets the player tap anywhere on the screen, except at the top.
void register_tap_anywhere(GameLib& app) {
    constexpr int kTop = 64;
    const gameSystem& sys = *app.sys;
    sys_key_req(app, battle_key::tap_anywhere, -sys.screen_ofx, kTop - sys.screen_ofy,
                sys.screen_width, sys.screen_height - kTop);
}

/// Whether the number of hits is shown. It is shown from the second hit on. While an action runs,
/// it is also shown after the first hit, because more may follow. While the player chooses a
/// command, it isn't shown.
bool shows_hit_count(const GameLib& app) {
    const bool is_choosing = can_inspect_enemies(app) ||
                             (is_player_choosing(app) && app.btl_pha != battle_phase::command);
    return !is_choosing && (app.skl_combo_draw_num > 1 || is_player_watching(app));
}

/// Updates the displays of the number of hits and of the total damage. They disappear with the
/// victory.
void update_hit_displays(GameLib& app) {
    if (!app.battle_end_flg) {
        app.ComboNumData = {shows_hit_count(app) ? app.skl_combo_draw_num : 0, app.hitFadeTime};
        app.TDamageNumData = {app.btlTotalDamage, app.tdamFadeTime};
    } else if (is_victory(app)) {
        app.ComboNumData = {};
        app.TDamageNumData = {};
    }
}

}  // namespace

void BtlMenuDraw(GameLib& app) {
    update_hit_displays(app);
    BtlAutoKaijyoButtonDraw(app);
    if (app.btl_pha == battle_phase::confirm_escape && !app.btl_auto_flg) BtlEscapeAskDraw(app);
    draw_target_panel(app);
    if (can_inspect_enemies(app)) make_inspected_enemies_tappable(app);
    if ((app.btl_moji_flg & kTapToContinueFlags) || app.zenmetu_flg || is_player_watching(app)) {
        register_tap_anywhere(app);
    }
}

}  // namespace seirinki
