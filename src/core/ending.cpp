/*
 * Leads from the last scene to a saved, cleared game and back to the title. The staff roll moves
 * through its steps in `proPha`, whose replay flag decides at the end whether the player returns
 * to the field or goes on to the notice and the save screen. Before that screen opens,
 * `create_clear_data` replaces the state of the game and sets `clr_save_flg`. If the player leaves
 * at any point on the way, `save_on_exit` uses this flag and the current phase to find out what
 * still has to be created and saved.
 */
#include "core/ending.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "core/battle_phases.h"
#include "core/menu_frame.h"
#include "core/phases.h"
#include "core/staff_roll.h"
#include "data/texts/notices.h"
#include "field/map/map_music.h"
#include "field/map/views.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "menu/menu_background.h"
#include "party/new_game_plus.h"
#include "platform/adverts.h"
#include "platform/clock.h"
#include "platform/records.h"
#include "platform/saves.h"
#include "platform/sound.h"
#include "render/colours.h"
#include "render/images.h"
#include "render/layers.h"
#include "render/patterns.h"
#include "render/shapes.h"
#include "render/sprites.h"
#include "render/text.h"
#include "render/windows.h"
#include "script/story_picture.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"
#include "ui/framework/item_phase.h"

namespace seirinki {
namespace {

namespace Bridge = XdGUI::Bridge;

/// Steps of the staff roll (`proPha`).
enum { kRollStart = 0, kRollFadeIn = 5, kRollRunning = 6, kRollFadeOut = 7, kReplayFlag = 16 };

constexpr int kRollFadeTime = 20;

// Keeps the replay flag, which shares `proPha` with the step: in a replay, 16 | 5 = 21 becomes 16
// | 6 = 22. Steps must therefore stay below 16.
void set_roll_step(GameLib& app, int step) {
    app.proPha = static_cast<std::int8_t>(step | (app.proPha & kReplayFlag));
}

void clear_to_black(GameLib& app) {
    fillRectRGB(app, 0, 0, kCanvasWidth, kCanvasHeight, 0xff000000);
}

/// A tap anywhere counts as the confirm key.
void accept_tap_anywhere(GameLib& app) {
    sys_key_req(app, KEY_DIR_SELECT, 0, 0, kCanvasWidth, kCanvasHeight);
}

/// Resets the zoom of the room in which the last scene took place, so that it doesn't affect the
/// following screens.
void reset_zoom(GameLib& app) { app.sys->layer_zoom.fill(1); }

// In the notice, タミー explains what a cleared game offers. She stands at the table where the
// cleared game will continue.
constexpr int kNarratorImage = 5, kNarratorSheet = 77,
              kNoticePicture = 54;  // image slot, sheet, story picture

// `credit_idx` is the page of the notice, so page 0 uses sheet 77 and page 1 sheet 78.
void show_narrator(GameLib& app) {
    image_ptn_set_name_png(app, "set1", kNarratorImage, "", -1, kNarratorSheet + app.credit_idx);
}

/// Replaces the state of the game with the one in which it continues after the ending
/// (`clear_save_make`). From now on, this new state is saved.
void create_clear_data(GameLib& app) {
    // Has to come first, because the flags below belong to the new state.
    clear_save_make(app);
    app.clr_save_flg = 1;
    app.title_jump = 1;
    set(app, saved::game_cleared, 1);
    set(app, saved::title_variant, 1);
}

// A player who knows the notice gets here straight from the staff roll, so the picture and the
// narrator's image may never have been loaded.
void start_clear_save(GameLib& app) {
    end_story_picture(app);
    image_delete(app, kNarratorImage);
    create_clear_data(app);
    store_system_record(app);
    app.gamPha = kPhaseClearData;
}

// `credit_idx` has to be reset before `show_narrator`, which picks the sheet by it.
void start_clear_notice(GameLib& app) {
    reset_zoom(app);
    constexpr int kFramesWithoutKeys = 30;
    app.credit_idx = 0;
    app.genCnt = kFramesWithoutKeys;
    app.sftKeyChg2 = 0;
    app.gamPha = kPhaseClearNotice;
    show_story_picture(app, kNoticePicture, kFramesWithoutKeys);
    show_narrator(app);
}

/// Returns to the place on the field where the player opened the staff roll.
void return_from_roll(GameLib& app) {
    constexpr int kCameraFrames = 5;  // frames in which the camera is reset
    // Brings back the zoom that `replay_staff_roll` put aside, since the start of the roll set all
    // zooms to 1.
    app.sys->layer_zoom[kMapLayer] = std::exchange(app.bk_layer_zoom, 0.0F);
    cameraReset(app);
    app.sys->camResetCount = kCameraFrames;
    map_bgm_req_set(app);
    clearKeyData(app);
    efe_set(app, kFadeIn, kRollFadeTime);
    app.gamPha = kPhaseField;
}

void finish_roll(GameLib& app) {
    // In the frame in which the fade-out ends, `update_fade` draws no effect. Without this, the
    // journey just drawn would flash up at full brightness.
    clear_to_black(app);
    end_roll(app);
    app.efe_draw_flg = 0;
    bgm_stop(app);
    // The replay check needs `gamPha` to be still that of the staff roll, and both branches change
    // it.
    is_staff_roll_replay(app) ? return_from_roll(app) : continue_after_roll(app);
}

/// Advances the transition (a fade in or out) by one frame. Returns true once it has finished.
bool update_fade(GameLib& app) {
    disp_efe_ctrl(app);
    if (app.efe_draw_flg & kEffectEnded) return true;
    efe_draw(app);
    return false;
}

/// Whether the player ends the replay of the staff roll early.
bool is_replay_cancelled(const GameLib& app) {
    return is_staff_roll_replay(app) && app.joyTrg & (kSoftKey1 | kCancel);
}

void draw_ending_lines(GameLib& app, const List<std::string_view>& lines, int top, int step) {
    for (int i = 0; i < lines.size(); ++i)
        drawString_sub(app, lines[i], kCentreX, static_cast<float>(top + i * step),
                       kPlain | kCentred);
}

}  // namespace

void continue_after_roll(GameLib& app) {
    const bool knows_notice = get(app, saved::clear_count) != 0;
    knows_notice ? start_clear_save(app) : start_clear_notice(app);
}

// The flag alone isn't enough: it stays in `proPha` after a replay has returned to the field.
bool is_staff_roll_replay(const GameLib& app) {
    return app.gamPha == kPhaseStaffRoll && app.proPha & kReplayFlag;
}

// The two phases cover the time before the cleared state exists, `clr_save_flg` the time after it
// was created.
bool has_unsaved_clear(const GameLib& app) {
    return (app.gamPha == kPhaseStaffRoll && !is_staff_roll_replay(app)) ||
           app.gamPha == kPhaseClearNotice || app.clr_save_flg == 1;
}

void save_on_exit(GameLib& app) {
    if (has_unsaved_clear(app)) {
        // Once the flag is set, the state is already the new one and must not be converted a
        // second time.
        if (!app.clr_save_flg) create_clear_data(app);
    } else {
        const bool can_save = finish_won_battle(app);
        // Without a won battle to finish, the menu's own autosave takes over and the save below is
        // skipped.
        if (!can_save) return autosave_in_menu(app);
    }
    game_save(app, now_get_game_time(app), kAutoSlot);
}

// For the first showing, `proPha` has to be 0 on entry; only a replay sets it in this file.
int run_staff_roll(GameLib& app) {
    constexpr int kMusic = 0, kFastSpeed = 8;
    clear_to_black(app);
    accept_tap_anywhere(app);
    const int speed = (app.joy | app.joyPad) & kSelect ? kFastSpeed : 1;
    app.genCnt += speed;
    switch (app.proPha & ~kReplayFlag) {
        case kRollStart:
            reset_zoom(app);
            bgm_req(app, kMusic);
            play_ambience(app, -1);
            set_roll_step(app, kRollFadeIn);
            efe_set(app, kFadeIn, kRollFadeTime);
            break;
        case kRollFadeIn:
            if (!update_fade(app)) break;
            start_roll(app);
            set_roll_step(app, kRollRunning);
            break;
        case kRollRunning:
            draw_journey(app, speed);
            // `draw_credits` stands first so that the credits are still drawn in the frame in
            // which the player cancels. Outside a replay, the roll can be sped up but not
            // cancelled.
            if (!draw_credits(app) || is_replay_cancelled(app)) {
                set_roll_step(app, kRollFadeOut);
                efe_set(app, kFadeOut, kRollFadeTime);
            }
            break;
        case kRollFadeOut:
            draw_journey(app, speed);
            if (update_fade(app)) finish_roll(app);
            break;
    }
    return kNoNextPhase;
}

int replay_staff_roll(GameLib& app) {
    // Must be read before `kRollStart` runs, because that step resets the zoom.
    app.bk_layer_zoom = app.sys->layer_zoom[kMapLayer];
    app.proPha = kReplayFlag | kRollStart;
    app.gamPha = kPhaseStaffRoll;
    return kPhaseStaffRoll;
}

// Opens the notice without a staff roll before it, so it blackens the screen and stops the music
// as `finish_roll` would. It doesn't look at `clear_count`.
int enter_clear_notice(GameLib& app) {
    clear_to_black(app);
    bgm_stop(app);
    start_clear_notice(app);
    return kNoNextPhase;
}

int run_clear_notice(GameLib& app) {
    constexpr int kArrow = 141, kPages = 2;
    constexpr bool kWithListPanel = false;
    clear_to_black(app);
    draw_menu_back(app, 100, kWithListPanel);
    draw_story_picture(app);
    window_draw(app, 18, 20, 1100, 600, kWindowPanel, {.alpha = 80});
    SprReqSub(app, app.sys->shared_data.all_img[kNarratorImage], 22, 276, kWholePicture);
    setFont(app, 24);
    setColor(app, 0xffffff);
    app.credit_idx == 0 ? draw_ending_lines(app, GDAT::clear_save_str, 210, 40)
                        : draw_ending_lines(app, GDAT::clear_news_str, 92, 36);
    setFont(app, 18);
    draw_ptn(app, kArrow, 970, 552 + app.curMov);
    accept_tap_anywhere(app);
    // Presses count only from the 31st frame, so a tap left over from speeding up the roll doesn't
    // skip the first page.
    if (app.genCnt > 0) {
        --app.genCnt;
    } else if (app.joyTrg & kSelect) {
        snd_req_sub(app, sound::confirm, kChannelEffect);
        ++app.credit_idx;
        // The first press turns page 0 into page 1. The second makes `credit_idx` 2, which equals
        // `kPages`, and leads to saving.
        app.credit_idx == kPages ? start_clear_save(app) : show_narrator(app);
    }
    return kNoNextPhase;
}

int open_clear_save_screen(GameLib& app) {
    constexpr int kFadeSpeed = 10, kTabLayer = 4;
    clear_to_black(app);
    if (Bridge::IsActive(app)) return kNoNextPhase;
    Bridge::SetFadeSpeed(app, kFadeSpeed);
    Bridge::XdGUIBegin(app, {.screen = XdGUI::EPrefab::MenuSystemTab,
                             .layer = kTabLayer,
                             .phase = XdGUI::SystemTabPha::SaveOnly,
                             .trans = XdGUI::ETransition::FadeLayer});
    app.gamPha = kPhaseClearDataShown;
    return kPhaseClearDataShown;
}

int save_and_return_to_title(GameLib& app) {
    clear_to_black(app);
    draw_menu_back(app, 100);
    // Waits until the save screen has closed. If `clr_save_flg` is still set then, `save_on_exit`
    // writes the cleared game to the automatic slot before the title returns.
    if (Bridge::IsActive(app)) return kNoNextPhase;
    save_on_exit(app);
    app.efe_draw_flg = 0;
    app.gamPha = kPhaseTitleSetUp;
    RequestShowGameAds(app, TypeGameAds::TitleRet);
    return kNoNextPhase;
}

}  // namespace seirinki
