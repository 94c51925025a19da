/*
 * Brings the game's data bundles into a usable state before the logo, one small piece of work per
 * frame. `data_set_up` must run first; `data_check` then draws the background and calls the
 * function for the step in `gamMod`, which moves on through `go_to`. The steps share the counters
 * in `gameSystem`: `data_download_idx` counts finished bundles, and `data_download_max` is the
 * length of the list in `data_download_tbl`. Network work is only ordered here with `request`, and
 * `task_done` picks up the outcome in a later frame.
 */
#include "core/data_phases.h"

#include <algorithm>
#include <string>
#include <utility>

#include "core/host_work.h"
#include "core/phases.h"
#include "data/texts/interface.h"
#include "menu/panel.h"
#include "platform/bundles.h"
#include "platform/data_files.h"
#include "platform/download.h"
#include "platform/download_work.h"
#include "platform/records.h"
#include "platform/sound.h"
#include "platform/version.h"
#include "render/colours.h"
#include "render/images.h"
#include "render/shapes.h"
#include "render/sprites.h"
#include "render/text.h"
#include "render/windows.h"
#include "runtime/log.h"
#include "say/system.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Steps of the data check. The current step is stored in `gamMod`.
enum DataStep : int {
    kLookAround = 23,
    kVerify = 25,
    kAskFirst = 26,
    kAskRepair = 27,
    kFetch = 28,
    kCancelled = 29,
    kFailed = 30,
    kComplete = 31,
    // Runs before `kVerify`, although its number is higher.
    kAskForNews = 32,
};

// The first attempt counts as one of the four, so a file that keeps failing is requested four
// times, with three pauses of 180 frames between the attempts.
constexpr int kMostTries = 4, kFramesBetweenTries = 180;
constexpr int kBackPicture = 3, kBackSheet = 3;

void go_to(GameLib& app, DataStep step) {
    app.gamMod = step;
    if (step != kVerify) image_ptn_set_name_png(app, "set", kBackPicture, "", -1, kBackSheet);
    panel_cursor_set(app, 0);
}

void start_game(GameLib& app) {
    app.gamPha = kPhaseLogo;
    app.sys->back_enable_flg = 0;
    app.fade_cnt = -1;
    app.fade_read_flg = false;
}

void remember_version(GameLib& app) {
    set(app, place::data_version, version_code());
    store_system_record(app);
}

void reset_counters(GameLib& app) {
    gameSystem& sys = *app.sys;
    sys.data_download_idx = sys.data_download_retry_cnt = 0;
    sys.data_download_progress = sys.data_download_progress_add = 0;
    sys.final_gage_len = 0;
}

// The result flag is set back before the order is placed, so that `task_done` can't take the
// result of the previous file for this one.
void request(GameLib& app, HostLoad task) {
    app.sys->data_download_end_flg = kDownloadRuns;
    app.sys->data_download_progress_add = 0;
    app.sys->host_load_req = task;
}

// Leaves this step in the same frame. The list is filled with all bundles only if none exists; in
// the other cases it stays empty, because `verify` appends to it.
void look_around(GameLib& app) {
    reset_counters(app);
    app.sys->data_download_max = 0;
    if (file_server_set(app) && !any_bundle_there(app)) {
        for (int i = 0; i < kBundles; ++i) app.sys->data_download_tbl[i] = static_cast<int16_t>(i);
        app.sys->data_download_max = kBundles;
        go_to(app, kAskFirst);
    } else if (file_server_set(app) && get(app, place::data_version) != version_code()) {
        begin_waiting(app);
        request(app, kFetchDigest);
        go_to(app, kAskForNews);
    } else {
        go_to(app, kVerify);
    }
}

/// Checks one bundle per frame, so that the screen never freezes for long.
void verify(GameLib& app) {
    gameSystem& sys = *app.sys;
    const int16_t bundle = sys.data_download_idx++;
    if (!check_bundle(app, bundle)) sys.data_download_tbl[sys.data_download_max++] = bundle;
    if (sys.data_download_idx < kBundles) return;
    sys.data_download_idx = 0;
    // If the server didn't answer in `ask_for_news`, the question is left out, since a repair
    // would need that same server.
    if (sys.data_download_max > 0 && file_server_set(app) && !sys.download->silent) {
        go_to(app, kAskRepair);
        return;
    }
    if (sys.data_download_max > 0) {
        rt::log(
            "some data bundles are missing or damaged; the game reads the unbundled files instead");
    }
    start_game(app);
}

/// Continues without the server, using the existing bundles as they are.
void give_up(GameLib& app, DataStep step) {
    // News about changed bundles is dropped first, and only then are the bundles checked, so the
    // check runs without it. The results aren't needed, because the player goes on with whatever
    // is there.
    forget_news(app);
    for (int bundle = 0; bundle < kBundles; ++bundle) check_bundle(app, bundle);
    remember_version(app);
    go_to(app, step);
}

// Works on the list that `look_around` or `verify` has left in `data_download_tbl`. The wait timer
// starts before the first order; `task_done` restarts it after each bundle that arrives.
void start_fetching(GameLib& app) {
    reset_counters(app);
    begin_waiting(app);
    request(app, kFetchBundle);
    go_to(app, kFetch);
}

void ask_first(GameLib& app) {
    const std::string size = std::to_string(app.sys->dl_all_size);
    const int answer = panel_ctrl(
        app, {.lines = lines_of(say::data_is_needed(size)),
              .buttons = {std::string(GDAT::res_down_str[1]), std::string(GDAT::res_down_str[2])}});
    // The answers are the positions of the buttons. Any other value leaves the step as it is, so
    // the panel runs again in the next frame.
    if (answer == 0) start_fetching(app);
    if (answer == 1) give_up(app, kCancelled);
}

void ask_repair(GameLib& app) {
    const int answer = panel_ctrl(app, {.y = 244,
                                        .h = 120,
                                        .lines = lines_of(say::data_is_needed_again),
                                        .text_y = 266,
                                        .buttons = {std::string(GDAT::res_redown_str[0]),
                                                    std::string(GDAT::res_redown_str[1])},
                                        .button_y = 408});
    if (answer == 0) start_fetching(app);
    if (answer == 1) give_up(app, kCancelled);
}

void draw_progress(GameLib& app, const std::string& text, int count) {
    gameSystem& sys = *app.sys;
    constexpr int kWidth = 560, kFull = 65536;
    const int done = (sys.data_download_progress_add + sys.data_download_progress) * kFull;
    // With 5 files, one finished and the next at 25 percent, the value is 125 * 65536 / 500 =
    // 16384, or 140 of 560 pixels. If that file then fails, the sum drops to 100 and the value to
    // 13107, but the lower bound holds the bar at 16384. `count` must be above 0.
    sys.final_gage_len = std::clamp(done / (count * 100), sys.final_gage_len, kFull);
    const int filled = sys.final_gage_len * kWidth / kFull;
    window_draw(app, 268, 360, kWidth + 40, 90, kWindowPanel);
    fillRectGradationRGB(app, 288, 380, kWidth, 50, 0xff5500, 0xffff00, 100, 100, 1);
    // Covers the part still to come. The gradient beneath has the full width, so its colours keep
    // their places while the bar grows.
    fillRectRGB(app, 288 + filled, 380, kWidth - filled, 50, 0xff101430);
    setColor(app, 0xffffff);
    app.huti_col = 0;
    drawString_sub(app, text, kMiddleX, 394, kCentred | kOutlined);
}

/// Waits for the host to finish the task, with a pause between two attempts. Returns true in the
/// frame in which the task is done.
bool task_done(GameLib& app, HostLoad task) {
    gameSystem& sys = *app.sys;
    if (app.genCnt > 0) {
        // `genCnt` is above 0 only after a failed attempt. The new order goes out in the frame in
        // which it reaches 0, and its result is looked at from the next frame on.
        if (--app.genCnt == 0) request(app, task);
        return false;
    }
    if (sys.data_download_end_flg == kDownloadRuns) return false;
    sys.data_download_progress_add = 0;
    if (sys.data_download_end_flg == kDownloadDone) {
        sys.data_download_retry_cnt = 0;
        sys.data_download_progress += 100;
        // Each bundle gets a fresh waiting time, while the digests share the one that began in
        // `look_around`.
        if (task == kFetchBundle) begin_waiting(app);
        ++sys.data_download_idx;
        return true;
    }
    // Without this, the same failure would be counted again in the next frame and use up the
    // attempts at once. After the last attempt `genCnt` stays 0, so no further order follows.
    sys.data_download_end_flg = kDownloadRuns;
    if (++sys.data_download_retry_cnt < kMostTries) app.genCnt = kFramesBetweenTries;
    return false;
}

// A file that hasn't failed yet isn't given up, however long it takes; the waiting time only cuts
// short the repeated attempts.
bool out_of_tries(const GameLib& app) {
    const int tries = app.sys->data_download_retry_cnt;
    return tries >= kMostTries || (tries > 0 && waited_in_vain(app));
}

/// Whether the game's data files are available, in bundles or as single files. Only tries to read
/// one of them.
bool can_play(const GameLib& app) { return bool(read_data_file(app, "set1_150")); }

void fetch_bundles(GameLib& app) {
    gameSystem& sys = *app.sys;
    const int count = sys.data_download_max;
    const int current = std::min(sys.data_download_idx + 1, count);
    draw_progress(app, say::data_comes(std::to_string(current), std::to_string(count)), count);
    if (task_done(app, kFetchBundle)) {
        if (sys.data_download_idx < count) {
            request(app, kFetchBundle);
            return;
        }
        for (int i = 0; i < count; ++i) check_bundle(app, sys.data_download_tbl[i]);
        remember_version(app);
        go_to(app, kComplete);
    } else if (out_of_tries(app)) {
        give_up(app, kFailed);
    }
}

/// Asks the server which bundles have changed. If it doesn't respond, the game starts with the
/// existing bundles.
void ask_for_news(GameLib& app) {
    gameSystem& sys = *app.sys;
    const int current = std::min(sys.data_download_idx + 1, kBundles);
    draw_progress(app, say::data_is_compared(std::to_string(current), std::to_string(kBundles)),
                  kBundles);
    const bool done = task_done(app, kFetchDigest);
    if (done && sys.data_download_idx < kBundles) {
        request(app, kFetchDigest);
        return;
    }
    // Two cases go on from here: all digests have arrived, or the attempts are used up. Both store
    // the version, so an unanswered comparison isn't repeated at the next start with the same
    // version code.
    if (!done && !out_of_tries(app)) return;
    if (!done) {
        sys.download->silent = waited_in_vain(app);
        forget_news(app);
    }
    remember_version(app);
    // `verify` uses the same index to walk through the bundles and must find it at 0; after a full
    // comparison it stands at `kBundles`.
    reset_counters(app);
    go_to(app, kVerify);
}

void say_complete(GameLib& app) {
    const int answer = panel_ctrl(app, {.y = 290,
                                        .h = 120,
                                        .lines = {say::data_has_come},
                                        .text_y = 338,
                                        .buttons = {"ゲームを始める"},
                                        .button_y = 478});
    if (answer == 0) start_game(app);
}

// Serves both `kCancelled` and `kFailed`. The label of the button and its effect depend on the
// same test, so it offers to start the game only if `set1_150` can be read.
void say_end(GameLib& app) {
    const bool plays = can_play(app);
    Panel panel{.y = 230,
                .h = 152,
                .lines = lines_of(say::download_failed),
                .text_y = 260,
                .line_height = 32,
                .buttons = {plays ? "ゲームを始める" : "終了"},
                .button_y = 470};
    if (app.gamMod == kCancelled) {
        panel.lines = {plays ? say::played_without_download : say::download_given_up};
        panel.text_y = 294;
    }
    if (panel_ctrl(app, panel) != 0) return;
    plays ? start_game(app) : quit_game(app);
}

void draw_back(GameLib& app) {
    fill_screen(app, 0xff000000);
    if (app.gamMod == kLookAround || app.gamMod == kVerify) return;
    const int picture = app.sys->shared_data.all_img[kBackPicture];
    SprReqSub(app, picture, -125, -67, kWhole);
}

}  // namespace

bool download_runs(const GameLib& app) {
    const bool over = app.gamMod == kCancelled || app.gamMod == kFailed || app.gamMod == kComplete;
    // The step alone isn't enough, because `start_game` changes the phase but not `gamMod`.
    return app.gamPha == kPhaseDownload && !over;
}

int data_set_up(GameLib& app) {
    app.gamMod = kLookAround;
    // A leftover `genCnt` would make `task_done` count down a pause before it looks at the first
    // result.
    app.fade_cnt = app.genCnt = 0;
    app.sys->back_enable_flg = 1;
    app.gamPha = kPhaseDownload;
    return kPhaseDownload;
}

int data_check(GameLib& app) {
    draw_back(app);
    // Reading the flag also clears it; otherwise every following frame would play the sound and
    // call `give_up` again.
    if (std::exchange(app.sys->dataDownLoadCancel, false)) {
        snd_req_sub(app, sound::confirm, kChannelEffect);
        give_up(app, kCancelled);
    }
    switch (app.gamMod) {
        case kLookAround:
            look_around(app);
            break;
        case kVerify:
            verify(app);
            break;
        case kAskFirst:
            ask_first(app);
            break;
        case kAskRepair:
            ask_repair(app);
            break;
        case kFetch:
            fetch_bundles(app);
            break;
        case kAskForNews:
            ask_for_news(app);
            break;
        case kComplete:
            say_complete(app);
            break;
        default:
            say_end(app);
    }
    return kWait;
}

}  // namespace seirinki
