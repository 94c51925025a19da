#include "core/quit_dialog.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

#include "common/random.h"
#include "core/ending.h"
#include "core/host_state.h"
#include "core/phases.h"
#include "core/title_background.h"
#include "data/texts/interface.h"
#include "data/texts/options.h"
#include "effects/battle_effects.h"
#include "effects/bloom.h"
#include "field/map/map_drawing.h"
#include "field/map/map_names.h"
#include "input/cursor.h"
#include "input/keys.h"
#include "menu/backdrop.h"
#include "menu/question.h"
#include "messages/system.h"
#include "platform/adverts.h"
#include "platform/purse.h"
#include "platform/saves.h"
#include "platform/sound.h"
#include "render/buttons.h"
#include "render/colours.h"
#include "render/model_layers.h"
#include "render/patterns.h"
#include "render/shapes.h"
#include "render/text.h"
#include "render/windows.h"
#include "script/scene_tint.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "ui/framework/bridge.h"
#include "ui/framework/driver.h"
#include "ui/framework/effect.h"

namespace seirinki {
namespace {

constexpr int kWalkerPattern = 170;
constexpr int kWalkerWidth = 64;
constexpr int kWalkerTop = 546;

bool is_on_title(const GameLib& app) {
    return app.gamPha == kPhaseTitleSetUp || app.gamPha == kPhaseTitleReturn ||
           app.gamPha == kPhaseTitle || app.gamPha == kPhaseDownload;
}

/// Returns the text that tells the player where the game will continue after a return to the title.
std::string_view return_consequence(const GameLib& app, std::string_view autosave_text) {
    if (has_unsaved_clear(app)) return message::cleared_game_is_kept;
    if (!has_been_saved(app)) return message::nothing_saved_yet;
    if (has_current_autosave(app)) return autosave_text;
    return has_any_save(app) ? message::back_to_last_save : message::nothing_saved_yet;
}

/// Returns the question to ask: on the title, whether to quit the program; elsewhere, whether to
/// return to the title.
Question quit_question(const GameLib& app) {
    constexpr int kBackToTitle = 4;
    const auto make_question = [](std::string text, std::string_view no, std::string_view yes) {
        return Question{.text = std::move(text), .answers = {std::string(yes), std::string(no)}};
    };
    if (is_on_title(app))
        return make_question(message::end_the_game, GDAT::ask_str[0], GDAT::ask_str[1]);
    const DialogText text = MSTR::menu_sel_tbl[kBackToTitle];
    const std::string_view consequence = return_consequence(app, text.question[1]);
    return make_question(std::string(text.question[0]) + "\n" + std::string(consequence),
                         text.answers[0], text.answers[1]);
}

int right_edge(const GameLib& app) { return 2 * app.sys->screen_ofx + kCanvasWidth; }

constexpr bool kOpening = false, kClosing = true;

/// Call with `kOpening` when the question opens. This pauses a battle behind the question and hides
/// its models, because parts of them would show through. Call with `kClosing` when the question
/// closes. This resumes the battle, which requests its models again by itself.
void EndDialogBtlMapChk(GameLib& app, bool is_closing) {
    const bool battle = app.battle_flg || app.battle_end_flg;
    if (!is_closing) hide_models(app);
    pause_battle_effects(app, !is_closing);
    if (is_closing && battle) BtlBloomOn(app, app.keep_btl_field);
}

void show_quit_dialog(GameLib& app) {
    EndDialogBtlMapChk(app, kOpening);
    XdGUI::Driver::SetEnabled(app, false);
    XdGUI::Bridge::Effect::MenuEffectAllDestory(app);
    app.title_idx = app.selNum;
    app.end_idx = 1;  // preselects "no"
    app.sys->shared_data._selNum = -1;
    app.end_y_anime = static_cast<int16_t>(srnd(app) % (right_edge(app) - kWalkerWidth));
    app.end_y_anime_add = static_cast<int16_t>(srnd(app) % 2 * 2 - 1);  // -1 = left, 1 = right
    app.end_y_spd = static_cast<uint8_t>(srnd(app) % 4);
    app.end_y_jump = false;
    app.game_end_flg = kQuitDialogOpen;
}

/// Draws the map with its current lighting, so that night doesn't turn into day behind the
/// question.
void draw_lit_map(GameLib& app) {
    gctrl_v2_ctrl_draw(app);
    draw_scene_tint(app);
    draw_map_lights(app);
}

/// Draws the title or the map, dimmed, behind the question, so that the player sees where the game
/// would continue. A battle isn't drawn.
void draw_behind_question(GameLib& app) {
    constexpr int kShadeAlpha = 150;
    const bool is_open = app.game_end_flg == kQuitDialogOpen;
    if (is_open && app.gamPha == kPhaseTitle)
        draw_title(app);
    else if (is_open && app.gamPha == kPhaseField)
        draw_lit_map(app);
    else
        return fill_screen(app, 0xff000000);
    back_mesh_draw(app, kShadeAlpha);
}

/// Draws the ground on which a figure walks below the question. It is a window like that of the
/// question, but so low that only its upper part is visible.
void draw_walkway(GameLib& app) {
    constexpr int kGroundY = kWalkerTop + 30, kHeight = 120;
    const int margin = app.sys->screen_ofx;
    window_draw(app, -margin, app.sys->screen_ofy + kGroundY, 2 * margin + kCanvasWidth, kHeight,
                kWindowWide);
}

/// Returns how high the walker is above the ground, in pixels. Also advances its jump.
int update_walker_height(GameLib& app) {
    constexpr int kJumpFrames = 75, kMaxHeight = 62, kStepLength = 12, kStepHeight = 3;
    if (!app.end_y_jump) {  // bobs up and down while walking
        const int steps = std::abs(app.end_y_anime) / kStepLength;
        return steps % 2 * kStepHeight;
    }
    const int frames_from_top = app.end_jump_time - kJumpFrames / 2;
    ++app.end_jump_time;
    if (app.end_jump_time >= kJumpFrames) app.end_y_jump = false;
    return static_cast<int>(kMaxHeight - 0.045 * frames_from_top * frames_from_top);
}

/// Moves the walker. Beyond the edge of the screen it turns back, or continues from the other edge.
void move_walker(GameLib& app) {
    constexpr int kTurnPercent = 60;
    app.end_y_anime = static_cast<int16_t>(app.end_y_anime + app.end_y_anime_add * app.end_y_spd);
    const bool out_left = app.end_y_anime < -kWalkerWidth;
    const bool out_right = app.end_y_anime > right_edge(app);
    if (!out_left && !out_right) return;
    const bool turns = srnd(app) % 100 < kTurnPercent;
    if (turns) app.end_y_anime_add = static_cast<int16_t>(-app.end_y_anime_add);
    const bool continues_on_left = turns ? out_left : out_right;
    app.end_y_anime = static_cast<int16_t>(continues_on_left ? -kWalkerWidth : right_edge(app));
}

/// Draws a figure that walks below the question, and jumps now and then. A figure that stands still
/// jumps all the time.
void draw_walker(GameLib& app) {
    constexpr int kFramesPerJump = 30;  // on average
    draw_walkway(app);
    const int height = update_walker_height(app);
    gameSystem& sys = *app.sys;
    sys.shared_data.sprite_hanten_flg = app.end_y_anime_add > 0;
    draw_ptn_sub2(app, kWalkerPattern, static_cast<float>(app.end_y_anime - sys.screen_ofx),
                  static_cast<float>(sys.screen_ofy - height + kWalkerTop));
    sys.shared_data.sprite_hanten_flg = 0;
    move_walker(app);
    if (!app.end_y_jump && (app.end_y_spd == 0 || srnd(app) % kFramesPerJump == 0)) {
        app.end_y_jump = true;
        app.end_jump_time = 0;
    }
}

void stay_in_game(GameLib& app) {
    app.game_end_flg = kQuitClosed;
    if (app.gamPha == kPhaseTitle) {
        sys_key_work_init(app);
        app.selNum = app.title_idx;
        app.sys->shared_data._selNum = -1;
    }
    EndDialogBtlMapChk(app, kClosing);
    if (!is_on_title(app)) MapBloomOn(app);
    XdGUI::Driver::SetEnabled(app, true);
}

void leave_game(GameLib& app) {
    constexpr int kFadeFrames = 10;
    // Star stones spent or found in a battle count even if the player leaves the battle early.
    const int stones = std::exchange(app.btl_shouhi_agp_num, 0);
    if (stones) kakin_dat_add(app, stones, kStoreNow);
    if (is_on_title(app)) {
        quit_game(app);
        return;
    }
    efe_set(app, kFadeOut, kFadeFrames);
    app.game_end_flg = kLeavingToTitle;
}

/// Removes everything of the running game from the screen, and starts the phase `next_phase`.
void close_game(GameLib& app, int next_phase) {
    app.efe_draw_flg = 0;
    app.sys->wk.gui_command = GCOM::GUICOM_NONE;  // cancels a warp that has already started
    MapNameEffectClear(app);
    XdGUI::Driver::SetEnabled(app, true);
    XdGUI::Bridge::XdGUIEnd(app);
    // Notify the screens that they are being closed, so that they also remove their other objects,
    // such as the text field for names.
    XdGUI::Driver::EndLayer(app, -1);
    app.isSoftKeyRetMojiNext = app.ChartDrawFlg = false;
    // While these flags report an open menu or a cleared game, `save_on_exit` saves the game.
    // At this point, that could overwrite a newer save.
    app.mnuFlg = app.clr_save_flg = 0;
    app.gamPha = static_cast<decltype(app.gamPha)>(next_phase);
    app.game_end_flg = kQuitClosed;
}

/// Fades the question out, then saves and returns to the title.
void go_to_title(GameLib& app) {
    disp_efe_ctrl(app);
    if (is_transition_running(app)) return efe_draw(app);
    fill_screen(app, 0xff000000);
    save_on_exit(app);
    close_game(app, kPhaseTitleSetUp);
    RequestShowGameAds(app, TypeGameAds::TitleRet);
}

/// Returns the answer that the cursor is on. If the cursor isn't on an answer yet, puts it on the
/// preselected one.
int selected_answer(GameLib& app) {
    int& cursor = app.sys->shared_data._selNum;
    if (cursor == -1) {
        cursor = app.end_idx;
        check_dem_key_csr_pos_set(app, app.end_idx, -1);
    }
    return std::clamp(cursor, 0, 1);
}

void handle_answer(GameLib& app) {
    constexpr int kLeave = 0, kStay = 1, kAnswerCount = 2;
    const int answer = chosen_answer(app, kAnswerCount);
    if (answer == kLeave) leave_game(app);
    if (answer == kStay) stay_in_game(app);
}

}  // namespace

void abort_game(GameLib& app) {
    EndDialogBtlMapChk(app, kOpening);
    XdGUI::Bridge::Effect::MenuEffectAllDestory(app);
    for (const int channel : {kChannelMusic, kChannelEffect}) snd_stop(app, channel);
    app.btl_shouhi_agp_num = 0;
    close_game(app, kPhaseBoot);
}

void open_quit_dialog(GameLib& app) {
    if (app.game_end_flg != kNotQuitting || !app.sys->back_enable_flg) return;
    app.game_end_flg = kQuitRequested;
    app.joy_wait = 3;
    app.not_flip_cnt = 1;
}

void draw_end_dialog(GameLib& app) {
    if (app.game_end_flg == kQuitOpening) {
        show_quit_dialog(app);
        return;
    }
    if (app.game_end_flg == kQuitClosed) return;
    ++app.sysTim;
    ++app.mapTim;

    app.end_idx = static_cast<uint8_t>(selected_answer(app));
    draw_behind_question(app);
    quit_question(app).draw(app, app.end_idx);
    draw_walker(app);
    app.game_end_flg == kLeavingToTitle ? go_to_title(app) : handle_answer(app);
}

}  // namespace seirinki
