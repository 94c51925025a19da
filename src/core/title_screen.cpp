#include "core/title_screen.h"

#include <algorithm>
#include <array>

#include "activities/daily_bonus.h"
#include "core/boot_phases.h"
#include "core/host_state.h"
#include "core/phases.h"
#include "core/quit_dialog.h"
#include "core/title_background.h"
#include "input/cursor.h"
#include "input/devices.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "menu/backdrop.h"
#include "messages/system.h"
#include "platform/clock.h"
#include "platform/device_services.h"
#include "platform/news.h"
#include "platform/saves.h"
#include "platform/sound.h"
#include "render/buttons.h"
#include "render/colours.h"
#include "render/images.h"
#include "render/patterns.h"
#include "render/requests.h"
#include "render/shapes.h"
#include "render/sprites.h"
#include "render/text.h"
#include "runtime/memory.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/screens/system/text_screens.h"

namespace seirinki {
namespace {

constexpr int kTitleMusic = 0;
constexpr int kNotice = 12;  ///< the picture shown at startup
constexpr int kContactItem = 6, kQuitItem = 8;
constexpr int kContactKey = 24, kWebKey = 25, kQuitKey = 27;
constexpr int kDialogKey = 20;

struct Choice {
    std::string_view text;
    int x, y;
    int key;
};
constexpr std::array<Choice, title_choice::count> kChoices{{
    {"ニューゲーム", 266, 450, 14},
    {"自動セーブから", 266, 513, 26},
    {"ロードゲーム", 478, 450, 16},
    {"オプション", 690, 450, 17},
    {"ヘルプ", 478, 513, 15},
    {"レビュー", 690, 513, 19},
}};

bool is_available(const GameLib& app, int item) {
    if (item == title_choice::automatic_save) return app.sys->game_q_save_data == 1;
    if (item == title_choice::review) return has_store_page(app);
    return item != title_choice::load || app.ttlDsp;
}

void draw_choices(GameLib& app) {
    for (int i = 0; i < title_choice::count; ++i) {
        const Choice& choice = kChoices[i];
        draw_ptn_key_sub(app, choice.text,
                         {.x = choice.x,
                          .y = choice.y,
                          .key = app.titleDataLoadErr ? 0 : choice.key,
                          .idx = i,
                          .csr = app.selNum,
                          .unavailable = !is_available(app, i)});
    }
}

void draw_contact_button(GameLib& app) {
    if (app.sys->otoiawase_wait > 0) return;
    const gameSystem& sys = *app.sys;
    draw_ptn_key_sub(app, "攻略/お問合せ",
                     {.x = sys.screen_ofx + 913,
                      .y = sys.screen_ofy + 5,
                      .w = 198,
                      .h = 34,
                      .key = app.titleDataLoadErr ? 0 : kContactKey,
                      .idx = kContactItem,
                      .csr = app.selNum});
}

/// Draws the quit button. In full-screen mode, the window has no button to close it, so a player
/// who only has a mouse needs this one to leave.
void draw_quit_button(GameLib& app) {
    const gameSystem& sys = *app.sys;
    draw_ptn_key_sub(app, "ゲームを終了",
                     {.x = 25 - sys.screen_ofx,
                      .y = sys.screen_ofy + 5,
                      .w = 160,
                      .h = 34,
                      .key = app.titleDataLoadErr ? 0 : kQuitKey,
                      .idx = kQuitItem,
                      .csr = app.selNum});
}

void set_title_cursor(GameLib& app, int item) { app.selNum = app.sys->shared_data._selNum = item; }

/// Handles taps and clicks before the menu opens: they end the logo, then complete the animation,
/// then open the menu. Returns true while the menu has to wait.
bool update_title_intro(GameLib& app) {
    if (app.logo_cnt == -1 && !app.tapStartFlg) return false;
    const gameSystem& sys = *app.sys;
    sys_key_req(app, KEY_DIR_SELECT, -sys.screen_ofx, -sys.screen_ofy, sys.screen_width,
                sys.screen_height);
    if (!(app.joyTrg & kSelect) && !GKEY::CheckGamePadDown(app, rt::PadButton::start)) return true;
    if (app.logo_cnt != -1) {
        app.logo_cnt = -1;
    } else if (app.fade_cnt || app.titleAnimTime) {
        app.fade_cnt = app.titleAnimTime = 0;
        return true;
    } else {
        constexpr int kDoubleClick = 24;
        app.tapStartFlg = false;
        set_initial_move_mode(app);
        app.sys->otoiawase_wait = kDoubleClick;
    }
    snd_req_sub(app, sound::confirm, kChannelEffect);
    return true;
}

/// Whether the automatic save was chosen and is corrupted, but the previous one can still be
/// loaded.
bool can_load_previous(const GameLib& app) {
    return app.returnPadCursor == title_choice::automatic_save &&
           app.sys->host->can_load_previous_save;
}

void load_automatic_save(GameLib& app, RecordCopy copy);

void close_no_data_dialog(GameLib& app) {
    if (!IsFinishDialog(app, kDialogKey)) return;
    snd_req_sub(app, sound::confirm, kChannelEffect);
    app.titleDataLoadErr = false;
    sys_key_work_init(app);
    if (can_load_previous(app)) {
        app.returnPadCursor = -1;
        return load_automatic_save(app, RecordCopy::previous);
    }
    if (app.returnPadCursor == -1) return;
    set_title_cursor(app, app.returnPadCursor);
    check_dem_key_csr_pos_set(app, app.returnPadCursor, -1);
    app.returnPadCursor = -1;
}

/// Opens a dialog that explains why a choice on the title isn't available. The title continues
/// afterwards.
void explain_unavailable(GameLib& app, int item) {
    snd_req_sub(app, sound::confirm, kChannelEffect);
    app.titleDataLoadErr = true;
    app.returnPadCursor = static_cast<int16_t>(item);
    app.dialogAniTime = 0;
    sys_key_work_init(app);
}

std::string_view unavailable_message(const GameLib& app) {
    if (app.returnPadCursor == title_choice::review) return message::no_reviews_now;
    if (app.returnPadCursor != title_choice::automatic_save || !app.sys->game_q_save_data)
        return message::nothing_to_load;
    return can_load_previous(app) ? message::automatic_save_damaged
                                  : load_error_message(app.sys->host->autosave_state);
}

/// Whether the terms of use have to be shown first, because the player hasn't accepted them yet.
bool isChangeEulaQuestion(const GameLib& app, int item) {
    return item <= title_choice::load && eulaCheck(app);
}

void choose_item(GameLib& app, int item) {
    if (!is_available(app, item)) return explain_unavailable(app, item);
    const bool only_moves = item != app.selNum && !app.sys->touch_mode;
    set_title_cursor(app, item);
    snd_req_sub(app, only_moves ? sound::cursor : sound::confirm, kChannelEffect);
    if (only_moves) return;
    news_window_release(app);
    app.sftKeyChg = app.sftKeyChg2 = -1;
    app.sftKeyNum = app.sftKeyNum2 = 0;
    app.joy_wait = 2;
    app.continue_flg = app.worpFlg = 0;
    app.efe_draw_flg = 0;
    if (isChangeEulaQuestion(app, item)) {
        app.sys->selNumMemEula = item;
        app.gamPha = kPhaseAgreementEntry;
        return;
    }
    changeNextPhasePhaTit(app, item);
}

/// Returns the item of the title menu whose key was pressed in the previous frame, or -1.
int pressed_item(const GameLib& app) {
    for (const int item :
         {title_choice::new_game, title_choice::help, title_choice::load, title_choice::options,
          title_choice::review, title_choice::automatic_save}) {
        if (app.joyOldOffTrg & key_bits(kChoices[item].key)) return item;
    }
    return -1;
}

void load_automatic_save(GameLib& app, RecordCopy copy) {
    HostState& host = *app.sys->host;
    host.autosave_state = game_load(app, kAutoSlot, copy);
    if (host.autosave_state != SlotState::saved) {
        host.can_load_previous_save = is_only_backup_intact(app, kAutoSlot);
        return explain_unavailable(app, title_choice::automatic_save);
    }
    snd_stop(app, kChannelMusic);
    snd_stop(app, kChannelEffect);
    app.not_flip_cnt = 2;
}

/// Checks once per day, as soon as the date is known, whether the player gets a daily bonus.
void check_daily_bonus(GameLib& app) {
    if (app.RouletteDayResetFlg || app.sys->date_request) return;
    app.RouletteDayResetFlg = true;
    if (is_time_verified(app)) reward_daily_bonus_chk(app, getUtcTime(app));
}

/// Opens the player's email program. Players who are stuck use this button to ask for help. If
/// there is no support address, it opens the help page about how the story continues.
void open_contact(GameLib& app) {
    if (has_support_mail(app)) {
        app.gamPha = kPhaseSupportMail;
        return;
    }
    changeNextPhasePhaTit(app, title_choice::help);
    app.help_idx = XdGUI::direct_help_index(XdGUI::kStoryTopic);
}

/// Handles the buttons of the title. Returns whether one of them was pressed.
bool handle_title_buttons(GameLib& app) {
    // START activates the item under the cursor, like the confirm button.
    if (GKEY::CheckGamePadDown(app, rt::PadButton::start) && !app.sys->otoiawase_wait)
        app.sys->sys_menu_csr_select = true;
    const int item = pressed_item(app);
    if (item >= 0) {
        choose_item(app, item);
        return true;
    }
    const bool quit = app.joyOldOffTrg & key_bits(kQuitKey),
               contact = app.joyOldOffTrg & key_bits(kContactKey),
               web = app.joyTrg & key_bits(kWebKey);
    if (!quit && !contact && !web) return false;
    snd_req_sub(app, sound::confirm, kChannelEffect);
    if (!quit) news_window_release(app);
    if (quit)
        open_quit_dialog(app);
    else if (contact)
        open_contact(app);
    else
        app.gamPha = kPhaseWebPage;
    return true;
}

void update_title_timers(GameLib& app) {
    if (app.fade_cnt > 0) {
        --app.fade_cnt;
    } else if (app.titleAnimTime > 0) {
        --app.titleAnimTime;
        if (!app.titleAnimTime) rt::release_free_memory();  // all images are loaded
    }
    // For `otoiawase_wait` frames, presses are ignored, because they may be the second half of a
    // double click. A direction key shows that the player isn't double-clicking.
    int& ignored_frames = app.sys->otoiawase_wait;
    if (app.joyNowTrg & kDirections) ignored_frames = 0;
    if (ignored_frames > 0) {
        --ignored_frames;
        app.joyTrg = 0;
    }
}

}  // namespace

int title_choice_key(std::string_view text) {
    const auto choice = std::ranges::find(kChoices, text, &Choice::text);
    return choice == kChoices.end() ? -1 : choice->key;
}

void TitleDraw(GameLib& app) {
    if (!app.titleCtrlEnd) return;
    draw_title(app);
    if (!app.tapStartFlg) {
        draw_choices(app);
        draw_contact_button(app);
        draw_quit_button(app);
        if (app.titleDataLoadErr) dialog_style_msg_draw(app, unavailable_message(app), kDialogKey);
    }
    constexpr int kFadeInFrames = 90;
    if (app.fade_cnt < 1) return;
    req_flush(app, false, 0);
    fill_screen(app, static_cast<std::uint32_t>(app.fade_cnt * 255 / kFadeInFrames) << 24);
}

void TitleCtrl(GameLib& app) {
    gameSystem& sys = *app.sys;
    app.titleCtrlEnd = true;
    app.title_jump = 0;
    if (sys.game_q_save_data == -1) sys.game_q_save_data = quick_save_chk(app);
    bgm_req(app, kTitleMusic, 0);

    if (app.titleDataLoadErr) {
        close_no_data_dialog(app);
        return;
    }
    int& selected_item = sys.shared_data._selNum;
    if (selected_item == -1) {
        selected_item = app.selNum;
        check_dem_key_csr_pos_set(app, app.selNum, -1);
    }
    app.selNum = selected_item;

    check_daily_bonus(app);
    const bool is_animated = app.fade_cnt || app.titleAnimTime;
    if (!is_animated) news_window_ctrl(app);
    const bool is_waiting = update_title_intro(app) || app.game_end_flg == kQuitRequested;
    if (!is_waiting && !is_animated && !sys.daily_bonus_flg && handle_title_buttons(app)) return;
    update_title_timers(app);
}

void changeNextPhasePhaTit(GameLib& app, int item) {
    constexpr int kMenuFadeFrames = 8;
    switch (item) {
        case title_choice::new_game:
            app.gamPha = kPhaseNewGame;
            app.menuBackFadeTime = kMenuFadeFrames;
            return;
        case title_choice::automatic_save:
            load_automatic_save(app, RecordCopy::current);
            return;
        case title_choice::load:
            app.gamPha = kPhaseLoad;
            break;
        case title_choice::options:
            app.gamPha = kPhaseOptions;
            app.selOpt = app.sftKeyChg = 0;
            break;
        case title_choice::help:
            app.gamPha = kPhaseHelp;
            app.help_idx = 0;
            app.sftKeyChg = 0;
            break;
        case title_choice::review:
            app.gamPha = kPhaseReview;
            break;
        default:
            return;
    }
    app.title_jump = 1;
    app.not_flip_cnt = item == title_choice::help ? 0 : 1;
    if (item != title_choice::review) app.menuBackFadeTime = kMenuFadeFrames;
}

void init_start_draw(GameLib& app) {
    constexpr float kPictureWidth = 1024, kPictureHeight = 512;  // is stretched to the screen
    fill_screen(app, 0xffffffff);
    SprReqSub(app, app.sys->shared_data.sys_tex_font[kNotice], 0, 0, kWholePicture,
              {.zoom = {100 * kCanvasWidth / kPictureWidth, 100 * kCanvasHeight / kPictureHeight}});
}

void init_start_end(GameLib& app) { key_picture_delete(app, kNotice); }

}  // namespace seirinki
