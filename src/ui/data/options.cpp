#include "ui/data/options.h"

#include <algorithm>

#include "data/engine/menus.h"
#include "data/tables/options.h"
#include "data/texts/notices.h"
#include "data/texts/options.h"
#include "effects/bloom.h"
#include "menu/walk_mode.h"
#include "messages/system.h"
#include "party/roster.h"
#include "platform/device_services.h"
#include "platform/quality_and_language.h"
#include "platform/records.h"
#include "platform/sound.h"
#include "platform/version.h"
#include "render/models.h"
#include "script/message.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"
#include "ui/framework/screen_state.h"

namespace seirinki {
namespace {

enum OptionId : int {
    kVolumeReset = 0,
    kMusicVolume = 1,
    kEffectVolume = 2,
    kMoveMode = 4,
    kPadSettings = 5,
    kVibration = 8,
    kDifficulty = 11,
    kTextSpeed = 27,
    kQuality = 31,
    kKeepAutoBattle = 33,
};
/// An option with at least this many values is shown as a gauge.
constexpr int kMinGaugeValues = 100;

/// Returns where an option is stored, or an empty place for an option without a value of its own,
/// such as the one that resets the volumes.
SavedValue option_storage(int option) {
    const int byte = GDAT::sys_sav_tbl[option];
    return byte < 0 ? SavedValue{} : saved::sys_byte(byte);
}

bool is_locked_on_title(const GameLib& app, int option) {
    return SYSDAT::nonTitleChageOption.contains(option) && app.title_jump != 0;
}

/// Applies the option for walking. Its first values are the modes in which the party walks to a
/// tapped place, the values from `kFirstPadMode` on are the sizes of the on-screen pad.
void apply_move_mode(GameLib& app, int option_value) {
    make_walk_mode_permanent(app);
    const bool uses_pad = option_value >= kFirstPadMode;
    if (uses_pad) {
        set(app, saved::last_pad_size, option_value - kFirstPadMode);
    } else {
        set(app, saved::last_tap_mode, option_value);
    }
    app.event_after_chk_time = 1;  // moves the party onto the grid on which routes start
}

/// Applies the effect volume and plays a sample sound, at most once every nine frames while a gauge
/// is dragged.
void preview_effect_volume(GameLib& app) {
    constexpr int kSampleInterval = 9;
    snd_vol_chg(app);
    int& next_sample = screen_state(app).next_volume_sample;
    if (app.sysTim < next_sample) return;
    next_sample = app.sysTim + kSampleInterval;
    snd_req_sub(app, sound::confirm, kChannelEffect);
}

/// Applies the graphics quality: to the lights immediately, to the models when the next battle
/// reloads them.
void apply_quality(GameLib& app, int quality) {
    CHK_GSYS::setQuality(app, quality);
    app.qualityLevelSetFlg = true;  // the next frame uses the new resolution
    ImageEffectRset(app);
    for (int character = 0; character < kCharacters; ++character) {
        deleteSceneObjectRec(app, character);
        deleteSceneObjectRec(app, model_slot::shadows + character);
    }
    deleteSceneObjectRec(app, model_slot::background);
}

void apply_option_effects(GameLib& app, int option, int value) {
    constexpr int kSampleVibration = 6;
    switch (option) {
        case kMusicVolume:
            snd_vol_chg(app);
            // Start the music, because it may have been off until now.
            return bgm_req(app, app.sys->shared_data.bgm_no);
        case kEffectVolume:
            return preview_effect_volume(app);
        case kVibration:
            return vib_time_set(app, kSampleVibration);
        case kDifficulty:
            return set(app, saved::difficulty, value);
        case kMoveMode:
            return apply_move_mode(app, value);
        case kTextSpeed:
            return txt_spd_chg(app);
        case kQuality:
            return apply_quality(app, value);
        case kKeepAutoBattle:
            if (!value) app.btl_auto_flg_keep = false;  // forget the auto mode of the last battle
            return;
        default:
            return;
    }
}

}  // namespace

int GetOptionItemValue(GameLib& app, int option) {
    if (is_locked_on_title(app, option)) return 0;
    const SavedValue storage = option_storage(option);
    const int highest_value = GDAT::opt_idx_cnt[option] - 1;
    const bool is_invalid = get(app, storage) > highest_value;
    if (is_invalid) set(app, storage, highest_value);
    return get(app, storage);
}

std::string_view GetOptionButtonText(GameLib& app, int option) {
    if (is_locked_on_title(app, option)) return "タイトルでは変更不可";
    const auto values = MSTR::opt_dat_str[option];
    const auto value = static_cast<std::size_t>(GetOptionItemValue(app, option));
    return value < values.size() ? std::string_view(values.begin()[value]) : "";
}

namespace XdGUI::Bridge::Option {

void apply_option(GameLib& app, int option, int value) {
    set(app, option_storage(option), value);
    apply_option_effects(app, option, value);
}

namespace {

void change_option(GameLib& app, int option, int value) {
    if (value == GetOptionItemValue(app, option)) return;
    apply_option(app, option, value);
    store_system_record(app);
}

/// Resets the volumes if the player has confirmed this. Returns what the screen has to do next.
Setting reset_volumes(GameLib& app, bool is_confirmed) {
    if (!is_confirmed) return OPT_SETTING_VOL_RESET;
    change_option(app, kMusicVolume, kDefaultVolume);
    change_option(app, kEffectVolume, kDefaultVolume);
    return OPT_SETTING_VOL_RESET_OK;
}

}  // namespace

void SetOptionDat(GameLib& app, int option, int value) {
    int& next_step = app.sys->spc_setting_flg;  // of the options screen
    if (option < 0) return;
    if (is_locked_on_title(app, option)) {
        next_step = OPT_SETTING_TITLE_ERR;
    } else if (option == kPadSettings) {
        next_step = OPT_SETTING_PAD;
    } else if (option == kVolumeReset) {
        next_step = reset_volumes(app, value != 0);
    } else {
        change_option(app, option, value);
    }
}

int ItemMax() { return GDAT::opt_dat_idx.size(); }
int GetType(int row) { return GDAT::opt_dat_idx[row]; }

std::string_view GetListItemName(int row) {
    const int option = GetType(row);
    if (option >= 0) return MSTR::opt_idx_str[option];
    const int heading = -option - 1;  // headings have the numbers -1, -2 and so on
    return MSTR::opt_group_str[heading];
}

bool IsGauge(int row) { return GetSelectMax(row) >= kMinGaugeValues; }

int GetSelectMax(int row) { return IsHeadItem(row) ? -1 : GDAT::opt_idx_cnt[GetType(row)]; }

int GetSelectNum(GameLib& app, int row) {
    return IsHeadItem(row) ? -1 : GetOptionItemValue(app, GetType(row));
}

std::string_view GetSelectText(GameLib& app, int row) {
    if (IsHeadItem(row) || IsGauge(row)) return "";
    return GetOptionButtonText(app, GetType(row));
}

std::vector<std::string_view> GetGuide(const GameLib& app, int row) {
    if (IsHeadItem(row)) return {};
    if (is_locked_on_title(app, GetType(row))) return {message::not_on_title, "", ""};
    const Lines<3> lines = MSTR::opt_setumei_tbl[GetType(row)];
    return {lines.begin(), lines.end()};
}

bool IsNonArrowDrawOption(int row) {
    return IsHeadItem(row) || SYSDAT::nonDrawOptionDat.contains(GetType(row));
}

bool IsNonTitleChangeOption(int row) {
    return IsHeadItem(row) || SYSDAT::nonTitleChageOption.contains(GetType(row));
}

bool IsTitleChageItem(const GameLib& app, int row) {
    return !is_locked_on_title(app, GetType(row));
}

std::string GetVertion(const GameLib& app, int mode) {
    if (mode == 0) return app.sys->ver_str;
    return "[Build]\n" + build_date() + "\n[Res]\n" + app.sys->ver_str_res;
}

std::string GetLicenseText() {
    std::string text;
    for (const std::string_view line : GDAT::FontLicensesStr) text.append(line).append("\n");
    return text;
}

void GotoEula(GameLib& app) { eulaView(app); }

bool HatakeInjusticeUnLockSelect(GameLib& app) {
    constexpr int kUnlockTaps = 10;
    const bool has_violations = get(app, saved::clock_violations) || get(app, saved::thaw_locked);
    if (get(app, saved::violation_reset_used) || !has_violations) return false;
    ++app.hatakeResetTapCount;
    if (app.hatakeResetTapCount < kUnlockTaps) return false;
    app.hatakeResetTapCount = 0;
    for (const SavedValue saved_value : {saved::thaw_locked, saved::clock_violation_counted,
                                         saved::clock_violations, saved::clock_violations_shown}) {
        set(app, saved_value, 0);
    }
    set(app, saved::violation_reset_used, 1);
    store_system_record(app);
    return true;
}

namespace {

void add_opacity(GameLib& app, SavedValue option) {
    constexpr int kStep = 10, kMax = 100;
    const int new_opacity = get(app, option) + kStep;
    set(app, option, new_opacity > kMax ? kStep : new_opacity);
    store_system_record(app);
}

}  // namespace

int GetPadAlpha(const GameLib& app) { return get(app, saved::pad_opacity); }
int GetKeyAlpha(const GameLib& app) { return get(app, saved::button_opacity); }
void AddPadAlpha(GameLib& app) { add_opacity(app, saved::pad_opacity); }
void AddKeyAlpha(GameLib& app) { add_opacity(app, saved::button_opacity); }

}  // namespace XdGUI::Bridge::Option
}  // namespace seirinki
