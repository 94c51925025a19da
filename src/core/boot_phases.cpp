#include "core/boot_phases.h"

#include <algorithm>
#include <array>
#include <string>
#include <string_view>
#include <utility>

#include "common/random.h"
#include "common/text.h"
#include "core/host_state.h"
#include "core/phases.h"
#include "core/quit_dialog.h"
#include "core/title_screen.h"
#include "input/gamepad.h"
#include "input/keys.h"
#include "menu/message_box.h"
#include "menu/walk_mode.h"
#include "messages/system.h"
#include "platform/data_files.h"
#include "platform/records.h"
#include "platform/sound.h"
#include "platform/version.h"
#include "render/images.h"
#include "render/shapes.h"
#include "runtime/machine.h"
#include "state/game_system.h"
#include "state/picture_quality.h"
#include "state/save_layout.h"
#include "state/window_flags.h"

namespace seirinki {
namespace {

constexpr double kLogoSeconds = 2;
constexpr int kFadeFrames = 10;
/// How many times the engine runs before the logo appears. Usually nothing is visible until then,
/// so all these engine passes take place within one displayed frame.
constexpr int kPassesToLogo = 8;

void fill_black(GameLib& app, int alpha) {
    fill_screen(app, static_cast<std::uint32_t>(std::clamp(alpha, 0, 255)) << 24);
}

// Bits of `kComputerFlags`. The other bits are defined in `menu/walk_mode.h`.
constexpr int kDetected = 1, kHasGpu = 2, kHasTouchscreen = 4;

int detect_hardware(const GameLib& app) {
    const rt::Machine& machine = *app.sys->host->machine;
    const bool touch = machine.devices.has(rt::DeviceEvent::touchscreen);
    return kDetected | (machine.has_gpu() ? kHasGpu : 0) | (touch ? kHasTouchscreen : 0);
}

/// An option whose default depends on the computer: it is `default_with_feature` if the computer
/// has the feature `feature` (a bit of `kComputerFlags`), otherwise `default_without_feature`.
struct HardwareOption {
    SavedValue option;
    int feature, default_with_feature, default_without_feature;

    int value(int features) const {
        return features & feature ? default_with_feature : default_without_feature;
    }
};
constexpr std::array kHardwareOptions{
    HardwareOption{saved::option_quality, kHasGpu, static_cast<int>(GraphicsQuality::standard),
                   static_cast<int>(GraphicsQuality::low)},
    // Without a touchscreen, the party is moved by clicks.
    HardwareOption{saved::option_move_mode, kHasTouchscreen, kFirstPadMode, 0},
};

/// Returns the new value of `kComputerFlags` for a computer with the features `now`. The on-screen
/// pad is suspended while a game that has used it runs without a touchscreen.
int updated_computer_flags(const GameLib& app, int before, int now) {
    const int kept_flags = before & (kFirstRunFlag | kPadAutoEnabledFlag);
    const bool had_touchscreen = before & kHasTouchscreen, has_touchscreen = now & kHasTouchscreen;
    const bool had_pad = had_touchscreen && get(app, saved::option_move_mode) == kFirstPadMode;
    const bool was_pad_suspended = before & kPadSuspendedFlag;
    const bool is_pad_suspended = !has_touchscreen && (had_pad || was_pad_suspended);
    return now | kept_flags | (is_pad_suspended ? kPadSuspendedFlag : 0);
}

/// Adapts the options when the game folder has moved to another computer. Options that differ from
/// the defaults of the previous computer stay unchanged, because the player has chosen them.
void adapt_to_hardware(GameLib& app) {
    const int before = get(app, kComputerFlags), now = detect_hardware(app);
    set(app, kComputerFlags, updated_computer_flags(app, before, now));
    for (const HardwareOption& entry : kHardwareOptions) {
        // A touchscreen alone doesn't change how the party is moved, because a player who has moved
        // it by clicking can do the same with a finger. The on-screen pad only comes back if it was
        // in use before the game was moved to a computer without a touchscreen.
        const bool keeps_move_mode = entry.feature == kHasTouchscreen && now & kHasTouchscreen &&
                                     !(before & kPadSuspendedFlag);
        const bool has_old_default = before && get(app, entry.option) == entry.value(before);
        if (has_old_default && !keeps_move_mode) set(app, entry.option, entry.value(now));
    }
}

/// Copies the stored system record to `sys_save`. Returns false if there is none.
bool load_system_record(GameLib& app) {
    if (app.gamIniFlg) return false;
    auto& stored = app.any_buff;
    const int size = getRecord(app, record::system, std::span(stored).first(app.sys_save.size()));
    const bool is_valid = size > 0 && stored[0] != 0;
    if (is_valid) std::copy_n(stored.begin(), app.sys_save.size(), app.sys_save.begin());
    return is_valid;
}

/// Completes the system record of a new player, which already contains most defaults.
void create_system_record(GameLib& app) {
    const int features = detect_hardware(app);
    set(app, kComputerFlags,
        features | kFirstRunFlag | (features & kHasTouchscreen ? kPadAutoEnabledFlag : 0));
    for (const HardwareOption& entry : kHardwareOptions)
        set(app, entry.option, entry.value(features));
    app.gamIniFlg = false;
    app.scr_flg.fill(0);
    app.scr_hensu.fill(0);
    set(app, saved::terms_accepted, 1);
    set(app, saved::system_record_exists, 1);
}

void read_system_record(GameLib& app) {
    const bool has_record = load_system_record(app);
    if (!has_record) return create_system_record(app);
    const int milliseconds = static_cast<int>(running_seconds(app) * 1000);
    restore_prize_draw_seed(app, milliseconds % 1000 + 1);  // a different seed at each start
    adapt_to_hardware(app);
}

void show_warning(GameLib& app, std::string_view text, std::string_view advice) {
    if (app.dialogFlg) return;
    app.diaSubStr = advice;
    dialog(app, text);
}

void show_folder_warning(GameLib& app, std::string_view text) {
    if (!app.dialogFlg) app.dia_sub_str[0] = app.sys->mem_path;
    show_warning(app, text, message::look_at_save_folder);
}

/// Keeps a second copy of the game from running, because the two copies would overwrite each
/// other's progress. Shows a message first. Then brings the window of the other copy to the front
/// and quits.
int quit_second_copy(GameLib& app) {
    HostState& host = *app.sys->host;
    if (std::exchange(host.storage_warning_shown, true)) {
        host.storage_lock->request_focus();
        quit_game(app);
    } else {
        show_warning(app, message::already_open, message::play_in_other_window);
    }
    return kEndFrame;
}

/// Explains that the system record can't be read. An unreadable record may contain all of the
/// player's progress, so it is never overwritten, and the game quits.
int quit_with_unreadable_record(GameLib& app) {
    if (std::exchange(app.sys->host->storage_warning_shown, true)) {
        quit_game(app);
    } else {
        app.dia_sub_str[0] = blocking_record_path(app);
        app.dia_sub_str[1] = message::move_this_file;
        show_warning(app, message::no_system_data, message::look_at_save_folder);
    }
    return kEndFrame;
}

/// Moves the on-screen pad to the position that the player has chosen.
void restore_pad_position(GameLib& app) {
    KeyOfs& pad_offset = app.sys->shared_data.key_disp_ofs[0];
    pad_offset.ofsX = get(app, saved::pad_x);
    pad_offset.ofsY = get(app, saved::pad_y);
}

/// Returns the version of the data files, which is the start of `set1_150` up to the second colon.
std::string data_version(const GameLib& app) {
    constexpr std::size_t kMaxLength = 50;
    const rt::FileContent file = read_data_file(app, "set1_150");
    const std::string_view text = rt::as_text(file.bytes).substr(0, kMaxLength);
    return std::string(text.substr(0, text.find(':', text.find(':') + 1)));
}

void set_version_texts(GameLib& app) {
    gameSystem& sys = *app.sys;
    const std::string version = ver_str_get();
    sys.ver_str = "Ver." + version;
    sys.ver_str2 = PeriodDelete(version);
    sys.ver_str_res = data_version(app);
}

}  // namespace

void set_initial_move_mode(GameLib& app) {
    const int features = get(app, kComputerFlags);
    if (!(features & kFirstRunFlag)) return;
    set(app, kComputerFlags, features & ~kFirstRunFlag);
    if (app.sys->devices->touches().empty()) set(app, saved::option_move_mode, 0);
}

void restart_game(GameLib& app) {
    abort_game(app);
    app.sys->wk.GameMode = host_mode::starting;
    app.dialogFlg = 0;
    app.sys->host->storage_warning_shown = false;
    show_warning(app, message::played_elsewhere, message::newer_play_is_read);
}

int boot(GameLib& app) {
    fill_black(app, 255);
    app.sftKeyChg = app.sftKeyChg2 = -1;
    app.sftKeyNum = app.sftKeyNum2 = 0;
    app.sys->shared_data.sys_window_flg = window_flag::booting;
    HostState& host = *app.sys->host;
    if (host.storage_lock->is_taken()) return quit_second_copy(app);
    if (!_initRecordStore(app)) return quit_with_unreadable_record(app);
    read_system_record(app);
    if (!can_store(app) && !host.storage_warning_shown) {
        host.storage_warning_shown = true;
        show_folder_warning(app, message::nothing_can_be_saved);
        return kEndFrame;
    }
    snd_vol_chg(app);
    restore_pad_position(app);
    set_pad_enabled(app, true);
    if (gpad_btn_data_init_chk(app)) gpad_btn_data_init(app);
    app.sys->shared_data._selNum = -1;
    app.sys->shared_data.key_spr_not_draw = 1;
    app.draw_gage_len = 0;
    app.get_res_mode = 1;
    app.fade_cnt = -1;
    app.fade_read_flg = false;
    app.logoFadeTime = kFadeFrames;
    app.gamPha = kPhaseDownloadSetUp;
    app.not_flip_cnt = kPassesToLogo;
    return kNoNextPhase;
}

int show_logo(GameLib& app) {
    const auto now = static_cast<float>(running_seconds(app));
    const bool is_first_frame = !app.fade_read_flg;
    if (is_first_frame) {
        app.fade_read_flg = true;
        app.logoTime = now;
        app.sys->host->machine->set_margin_brightness(1);  // white margins, like the logo screen
    }
    // `logoFadeTime` counts the frames of the fade-in, and `logoFadeTime2` those of the fade-out.
    constexpr int kFramesBeforeFadeOut = 5;
    if (!app.logoFadeTime2 && now - app.logoTime >= kLogoSeconds) {
        ++app.fade_cnt;
        if (app.fade_cnt >= kFramesBeforeFadeOut) app.logoFadeTime2 = kFadeFrames;
    }
    init_start_draw(app);
    if (app.logoFadeTime) {
        fill_black(app, app.logoFadeTime * 255 / kFadeFrames);
        --app.logoFadeTime;
        // The logo is fully visible and doesn't move at this point, so the player doesn't notice
        // how long loading takes.
        if (app.logoFadeTime == 0)
            char_font_set(app, kSystemSheets | kCharacterPatterns | kFieldKeys);
    } else if (app.logoFadeTime2) {
        fill_black(app, (kFadeFrames + 1 - app.logoFadeTime2) * 255 / kFadeFrames);
        --app.logoFadeTime2;
        if (app.logoFadeTime2 == 0) app.gamPha = kPhaseVersion;
    }
    return kNoNextPhase;
}

int init_version_texts(GameLib& app) {
    app.sys->game_q_save_data = -1;
    app.fade_cnt = 0;
    app.sys->host->machine->set_margin_brightness(kMarginBrightness);
    set_version_texts(app);
    init_start_end(app);
    set(app, saved::option_models_kept, 0);
    return kPhaseTitleEntry;
}

/// Shows a white screen for `logo_cnt` frames. A tap leaves only the last `kFadeOutFrames` of them,
/// in which `fade_cnt` counts up.
int run_white_hold(GameLib& app) {
    constexpr int kFadeOutFrames = 4;
    fill_screen(app, 0xffffffff);
    if (app.logo_cnt == 0) {
        app.genCnt = 0;
        app.gamPha = kPhaseTitleSetUp;
        return kNoNextPhase;
    }
    sys_key_req(app, KEY_DIR_0, 0, 0, kCanvasWidth, kCanvasHeight);
    const bool tapped = app.joyTrg & (kSelect | key_bits(KEY_DIR_0));
    if (app.fade_cnt == 0 && tapped) {
        snd_req_sub(app, sound::confirm, kChannelEffect);
        app.logo_cnt = kFadeOutFrames;
        app.fade_cnt = 1;
        return kNoNextPhase;
    }
    --app.logo_cnt;
    const bool is_fading_out = app.logo_cnt <= kFadeOutFrames;
    if (is_fading_out)
        ++app.fade_cnt;
    else if (app.fade_cnt != 0)
        --app.fade_cnt;
    return kNoNextPhase;
}

int start_black_hold(GameLib& app) {
    constexpr int kBlackFrames = 16;
    app.genCnt = kBlackFrames;
    app.gamPha = kPhaseBlackHolding;
    return kPhaseBlackHolding;
}

int run_black_hold(GameLib& app) {
    fill_black(app, 255);
    if (app.genCnt == 0) {
        app.gamPha = kPhaseTitleSetUp;
    } else {
        --app.genCnt;
    }
    return kNoNextPhase;
}

}  // namespace seirinki
