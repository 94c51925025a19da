/*
 * Runs the data check as a state machine: `start_data_check` resets it, then each call of
 * `run_data_check` hands control to the function for the step in `gamMod`. `choose_step` picks the
 * way in: a question before a full download, a comparison of digests, or verification alone.
 * Verification collects failing bundles in `data_download_tbl`, the list for a repair download.
 * The host does the transfers: `request_task` leaves an order, and `poll_task` watches
 * `data_download_end_flg` for the result. The check ends in the logo phase, or quits the game if a
 * download was cancelled or failed and no game data can be read.
 */
#include "core/data_check_phases.h"

#include <algorithm>
#include <string>
#include <utility>

#include "core/host_state.h"
#include "core/phases.h"
#include "data/texts/interface.h"
#include "menu/panel.h"
#include "messages/system.h"
#include "platform/bundles.h"
#include "platform/data_files.h"
#include "platform/download.h"
#include "platform/download_state.h"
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
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Steps of the data check. The current step is stored in `gamMod`.
enum DataStep : int {
    kChooseStep = 23,
    kVerify = 25,
    kConfirmDownload = 26,
    kConfirmRepair = 27,
    kDownload = 28,
    kCancelled = 29,
    kFailed = 30,
    kComplete = 31,
    kCheckForUpdates = 32,
};

constexpr int kMaxTries = 4, kFramesBetweenTries = 180;
constexpr int kBackgroundImage = 3, kBackgroundSheet = 3;

// Enters a step. The background picture is loaded here for the steps that show it; `kVerify` has a
// plain black screen and does without. Resetting the cursor keeps the position from one panel from
// carrying over to the next.
void set_step(GameLib& app, DataStep step) {
    app.gamMod = step;
    if (step != kVerify)
        image_ptn_set_name_png(app, "set", kBackgroundImage, "", -1, kBackgroundSheet);
    set_panel_cursor(app, 0);
}

void finish_data_check(GameLib& app) {
    app.gamPha = kPhaseLogo;
    app.sys->back_enable_flg = 0;
    // `show_logo` counts this up from -1 and takes a false `fade_read_flg` as its first frame.
    // Both must be set here, because `start_data_check` has changed `fade_cnt` to 0.
    app.fade_cnt = -1;
    app.fade_read_flg = false;
}

// `choose_step` compares the stored value with the program's version code, so digests aren't
// requested again until that code changes. This also holds after a failed or declined download.
void store_data_version(GameLib& app) {
    set(app, saved::data_version, version_code());
    store_system_record(app);
}

// Leaves `data_download_max` and `data_download_tbl` alone, because `start_download` calls this
// when they already hold the list of bundles to fetch.
void reset_counters(GameLib& app) {
    gameSystem& sys = *app.sys;
    sys.data_download_idx = sys.data_download_retry_cnt = 0;
    sys.data_download_progress = sys.data_download_progress_add = 0;
    sys.final_gage_len = 0;
}

void request_task(GameLib& app, HostLoad task) {
    app.sys->data_download_end_flg = kDownloadRunning;
    app.sys->data_download_progress_add = 0;
    app.sys->host_load_req = task;
}

// The order of the tests matters: without any bundle there is nothing to compare, so the whole set
// is offered at once. Without a file server, only the local verification remains.
void choose_step(GameLib& app) {
    reset_counters(app);
    app.sys->data_download_max = 0;
    if (has_file_server(app) && !has_any_bundle(app)) {
        for (int i = 0; i < kBundles; ++i) app.sys->data_download_tbl[i] = static_cast<int16_t>(i);
        app.sys->data_download_max = kBundles;
        set_step(app, kConfirmDownload);
    } else if (has_file_server(app) && get(app, saved::data_version) != version_code()) {
        start_wait_timer(app);
        request_task(app, kFetchDigest);
        set_step(app, kCheckForUpdates);
    } else {
        set_step(app, kVerify);
    }
}

/// Checks one bundle per frame, so that the screen never freezes for long.
void verify_next_bundle(GameLib& app) {
    gameSystem& sys = *app.sys;
    const int16_t bundle = sys.data_download_idx++;
    // Failing bundles are packed at the front of the table: if only bundles 1 and 3 fail, it
    // starts with 1, 3 and `data_download_max` becomes 2. This relies on a count of 0 on entry,
    // which `choose_step` has set for both ways into this step.
    if (!select_bundle_copy(app, bundle)) sys.data_download_tbl[sys.data_download_max++] = bundle;
    if (sys.data_download_idx < kBundles) return;
    sys.data_download_idx = 0;
    if (sys.data_download_max > 0 && has_file_server(app) && !sys.download->has_timed_out) {
        set_step(app, kConfirmRepair);
        return;
    }
    if (sys.data_download_max > 0) {
        rt::log(
            "some data bundles are missing or damaged; the game reads the unbundled files instead");
    }
    finish_data_check(app);
}

/// Continues without the server, using the existing bundles as they are.
void continue_offline(GameLib& app, DataStep step) {
    delete_stale_digests(app);
    // `run_download` selects the new copies only after the last file has arrived. If it stopped
    // halfway, the bundles already fetched are still unselected, so all bundles are gone through
    // here. Those that fail are passed over.
    for (int bundle = 0; bundle < kBundles; ++bundle) select_bundle_copy(app, bundle);
    store_data_version(app);
    set_step(app, step);
}

void start_download(GameLib& app) {
    reset_counters(app);
    start_wait_timer(app);
    request_task(app, kFetchBundle);
    set_step(app, kDownload);
}

/// Handles the answer to a question whether to download data.
void answer_download_question(GameLib& app, int answer) {
    enum { kDownloadNow, kContinueOffline };
    if (answer == kDownloadNow) start_download(app);
    if (answer == kContinueOffline) continue_offline(app, kCancelled);
}

void confirm_download(GameLib& app) {
    constexpr int kDownloadText = 1, kCancelText = 2;  // 0 = external storage, not offered
    const std::string size = std::to_string(app.sys->dl_all_size);
    const int answer = run_panel(app, {.lines = split_lines(message::data_is_needed(size)),
                                       .buttons = {std::string(GDAT::res_down_str[kDownloadText]),
                                                   std::string(GDAT::res_down_str[kCancelText])}});
    answer_download_question(app, answer);
}

void confirm_repair(GameLib& app) {
    const int answer = run_panel(app, {.y = 244,
                                       .h = 120,
                                       .lines = split_lines(message::data_is_needed_again),
                                       .text_y = 266,
                                       .buttons = {std::string(GDAT::res_redown_str[0]),
                                                   std::string(GDAT::res_redown_str[1])},
                                       .button_y = 408});
    answer_download_question(app, answer);
}

void draw_progress(GameLib& app, const std::string& text, int count) {
    gameSystem& sys = *app.sys;
    constexpr int kLeft = 288, kTop = 380, kWidth = 560, kHeight = 50, kFrameWidth = 20;
    constexpr int kFullProgress = 65536;
    // Each of the `count` files has 100 percent. The bar never goes back.
    const int percent = sys.data_download_progress_add + sys.data_download_progress;
    // For example, with 4 files, two finished (200) and the third at 50 percent, this is 250 *
    // 65536 / 400 = 40960, which fills 350 of the 560 pixels. `count` must not be 0; the callers
    // pass `kBundles` or the length of a list that isn't empty.
    const int progress = percent * kFullProgress / (count * 100);
    sys.final_gage_len = std::clamp(progress, sys.final_gage_len, kFullProgress);
    const int filled = sys.final_gage_len * kWidth / kFullProgress;
    window_draw(app, kLeft - kFrameWidth, kTop - kFrameWidth, kWidth + 2 * kFrameWidth,
                kHeight + 2 * kFrameWidth, kWindowPanel);
    fillRectGradationRGB(app, kLeft, kTop, kWidth, kHeight, 0xff5500, 0xffff00, 100, 100, 1);
    fillRectRGB(app, kLeft + filled, kTop, kWidth - filled, kHeight, 0xff101430);
    setColor(app, 0xffffff);
    app.huti_col = 0;
    drawString_sub(app, text, kCentreX, 394, kCentred | kOutlined);
}

/// Waits for the host to finish the task, with a pause between two attempts. Returns true in the
/// frame in which the task is done.
bool poll_task(GameLib& app, HostLoad task) {
    gameSystem& sys = *app.sys;
    if (app.genCnt > 0) {
        --app.genCnt;
        if (app.genCnt == 0) request_task(app, task);
        return false;
    }
    if (sys.data_download_end_flg == kDownloadRunning) return false;
    sys.data_download_progress_add = 0;
    if (sys.data_download_end_flg == kDownloadDone) {
        sys.data_download_retry_cnt = 0;
        sys.data_download_progress += 100;  // percent of one file
        // The time limit applies to each bundle separately, but to all digests together: their
        // timer is started once, in `choose_step`.
        if (task == kFetchBundle) start_wait_timer(app);
        ++sys.data_download_idx;
        // The result flag still says done, so the caller must request the next file or change the
        // step. Otherwise the same file would be counted again in the next frame.
        return true;
    }
    // Clears the failure, so that it is counted once. After the fourth failure, no pause is set
    // and nothing more is requested; the caller notices through `is_out_of_tries` in the same
    // frame.
    sys.data_download_end_flg = kDownloadRunning;
    ++sys.data_download_retry_cnt;
    if (sys.data_download_retry_cnt < kMaxTries) app.genCnt = kFramesBetweenTries;
    return false;
}

// The timer alone doesn't end a transfer. It matters only once an attempt at the current file has
// failed, so a slow first attempt may run on.
bool is_out_of_tries(const GameLib& app) {
    const int tries = app.sys->data_download_retry_cnt;
    return tries >= kMaxTries || (tries > 0 && has_timed_out(app));
}

/// Whether the game's data files are available, in bundles or as single files. Only tries to read
/// one of them.
bool has_game_data(const GameLib& app) { return bool(read_data_file(app, "set1_150")); }

void run_download(GameLib& app) {
    gameSystem& sys = *app.sys;
    const int count = sys.data_download_max;
    const int current = std::min(sys.data_download_idx + 1, count);
    draw_progress(app, message::data_comes(std::to_string(current), std::to_string(count)), count);
    if (poll_task(app, kFetchBundle)) {
        if (sys.data_download_idx < count) {
            request_task(app, kFetchBundle);
            return;
        }
        for (int i = 0; i < count; ++i) select_bundle_copy(app, sys.data_download_tbl[i]);
        store_data_version(app);
        set_step(app, kComplete);
    } else if (is_out_of_tries(app)) {
        continue_offline(app, kFailed);
    }
}

/// Asks the server which bundles have changed. If it doesn't respond, the game starts with the
/// existing bundles.
void check_for_updates(GameLib& app) {
    gameSystem& sys = *app.sys;
    const int current = std::min(sys.data_download_idx + 1, kBundles);
    draw_progress(app, message::data_is_compared(std::to_string(current), std::to_string(kBundles)),
                  kBundles);
    if (poll_task(app, kFetchDigest)) {
        if (sys.data_download_idx < kBundles) return request_task(app, kFetchDigest);
    } else {
        if (!is_out_of_tries(app)) return;
        // Makes `verify_next_bundle` leave out the repair question. Four quick failures within the
        // time limit leave this false, and the question can still appear.
        sys.download->has_timed_out = has_timed_out(app);
        delete_stale_digests(app);
    }
    store_data_version(app);
    reset_counters(app);
    set_step(app, kVerify);
}

constexpr int kOnlyButton = 0;  ///< answer of a panel with a single button

void show_completion(GameLib& app) {
    const int answer = run_panel(app, {.y = 290,
                                       .h = 120,
                                       .lines = {message::data_has_come},
                                       .text_y = 338,
                                       .buttons = {"ゲームを始める"},
                                       .button_y = 478});
    if (answer == kOnlyButton) finish_data_check(app);
}

void show_failure(GameLib& app) {
    const bool is_playable = has_game_data(app);
    Panel panel{.y = 230,
                .h = 152,
                .lines = split_lines(message::download_failed),
                .text_y = 260,
                .line_height = 32,
                .buttons = {is_playable ? "ゲームを始める" : "終了"},
                .button_y = 470};
    if (app.gamMod == kCancelled) {
        panel.lines = {is_playable ? message::played_without_download : message::download_given_up};
        panel.text_y = 294;
    }
    const int answer = run_panel(app, panel);
    if (answer != kOnlyButton) return;
    is_playable ? finish_data_check(app) : quit_game(app);
}

void draw_data_background(GameLib& app) {
    fill_screen(app, 0xff000000);
    // The picture isn't available in these steps: `choose_step` makes the first call of
    // `set_step`, and entering `kVerify` doesn't load it.
    if (app.gamMod == kChooseStep || app.gamMod == kVerify) return;
    const int picture = app.sys->shared_data.all_img[kBackgroundImage];
    SprReqSub(app, picture, -125, -67, kWholePicture);  // larger than the screen
}

}  // namespace

// The phase is tested too, because `finish_data_check` leaves `gamMod` unchanged: after a
// verification without problems, it is still `kVerify` when the logo phase begins.
bool is_data_check_running(const GameLib& app) {
    const bool finished =
        app.gamMod == kCancelled || app.gamMod == kFailed || app.gamMod == kComplete;
    return app.gamPha == kPhaseDownload && !finished;
}

int start_data_check(GameLib& app) {
    app.gamMod = kChooseStep;
    app.fade_cnt = app.genCnt = 0;
    app.sys->back_enable_flg = 1;
    app.gamPha = kPhaseDownload;
    return kPhaseDownload;
}

int run_data_check(GameLib& app) {
    draw_data_background(app);
    // The flag is cleared as it is read, so one cancellation takes effect once. It applies in any
    // step, and the switch below then shows the panel for `kCancelled` in the same frame.
    if (std::exchange(app.sys->dataDownLoadCancel, false)) {
        snd_req_sub(app, sound::confirm, kChannelEffect);
        continue_offline(app, kCancelled);
    }
    switch (app.gamMod) {
        case kChooseStep:
            choose_step(app);
            break;
        case kVerify:
            verify_next_bundle(app);
            break;
        case kConfirmDownload:
            confirm_download(app);
            break;
        case kConfirmRepair:
            confirm_repair(app);
            break;
        case kDownload:
            run_download(app);
            break;
        case kCheckForUpdates:
            check_for_updates(app);
            break;
        case kComplete:
            show_completion(app);
            break;
        default:
            show_failure(app);
    }
    return kNoNextPhase;
}

}  // namespace seirinki
